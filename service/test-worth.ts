import { CERTAIN } from './world/campaigns/nine-grids'
import type { World } from './world/index'
import type { Account } from './world/people/accounts'
import { coupon, prop, ringDraws, type Reward } from './world/rewards'

export const YUAN = 100
const POSTAGE = 12 * YUAN

/**
 * What something is worth, in cents: points and money by the cent, goods by their price, and what makes the next purchase cheaper nine
 * tenths of the most that it saves, since it expires.
 */
export function worthOf(world: World, { kind, amount, id = 0 }: Reward): number {
  const { coupons, goods, lottery, nineGrids } = world
  const ofOne = {
    points: () => 1,
    beans: () => YUAN,
    cash: () => YUAN,
    coins: () => YUAN,
    experience: () => 0,
    goods: () => lottery.boxes.prize(id).value,
    coupon: () => (coupons.kind(id).off || coupons.kind(id).cap || POSTAGE) * 0.9,
    prop: () => lottery.props.kind(id).most * 0.9,
    draw: () =>
      nineGrids.grid(id).prizes.reduce((sum, { gives, styleId = 0, chance }) => {
        const won = gives ? worthOf(world, gives) : (goods.byStyle(styleId)?.style.price ?? 0)
        return sum + (won * chance) / CERTAIN
      }, 0),
  } satisfies Record<Reward['kind'], () => number>
  return amount * ofOne[kind]()
}

/** The same of everything that somebody has. */
export function fortuneOf(world: World, person: Account): number {
  const { coupons, lottery, nineGrids, redPackets, rewards } = world
  const { points, beans, cash, coins } = person.purse
  const held: Reward[] = [
    ...coupons
      .of(person.id)
      .filter(({ order }) => !order)
      .map(({ kind }) => coupon(kind.id)),
    ...lottery.props.of(person.id).map(({ kind }) => prop(kind.id)),
    ...nineGrids.all.map(({ id }) => ringDraws(id, rewards.drawsOf(person, id))),
  ]
  const aside = [...nineGrids.drawnBy(person), ...redPackets.packetsOf(person)].flatMap(({ piece }) => piece ?? [])
  return (
    points +
    beans +
    cash +
    coins +
    held.reduce((sum, reward) => sum + worthOf(world, reward), 0) +
    aside.reduce((sum, { style }) => sum + style.price, 0) +
    lottery.bag.lying(person.id).reduce((sum, { prize }) => sum + prize.value, 0)
  )
}
