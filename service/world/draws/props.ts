import { dayStart } from '../../../src/domain/dates'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import type { Order } from './orders'

/** Pays a part of a draw back in points. */
const REBATE = 1

/** A card that can be had. */
export interface PropKind {
  id: number
  type: number
  name: string
  desc: string
  /** The share of a draw's price that comes back, and how many points at most. */
  back: number
  most: number
  /** How long it is good; always without it. */
  days?: number
}

export interface PropCard {
  id: number
  owner: number
  kind: PropKind
  /** Until then it can be played. */
  end: number
  usedFor: string
}

const all: PropKind[] = [
  { id: 1, type: REBATE, name: '一成返还卡', desc: '抽赏后返还一成金额的积分，最多500积分', back: 0.1, most: 500 },
  {
    id: 2,
    type: REBATE,
    name: '两成返还卡',
    desc: '抽赏后返还两成金额的积分，最多1000积分',
    back: 0.2,
    most: 1000,
    days: 30,
  },
]

/** Cards that somebody can play with a draw. */
export function createProps({ now }: Env, first: Account, books: Books) {
  const cards: PropCard[] = []
  const listeners = new Set<(card: Readonly<PropCard>) => void>()

  const kind = (id: number): PropKind => all.find((entry) => entry.id === id) ?? refuse('道具卡不存在')
  /** Whole days, today and so many more. */
  const endOf = ({ days }: PropKind): number => (days ? dayStart(now(), days + 1) : Infinity)
  function give(owner: number, id: number): void {
    const card = { id: cards.length + 1, owner, kind: kind(id), end: endOf(kind(id)), usedFor: '' }
    cards.push(card)
    for (const tell of listeners) tell(card)
  }
  /** The card that an order was made with may end before the money comes. */
  const isGood = ({ id, usedFor, end }: PropCard, order?: Order) => !usedFor && (now() < end || order?.card === id)
  const of = (owner: number, order?: Order): PropCard[] => cards.filter((card) => card.owner === owner && isGood(card, order))

  give(first.id, 1)
  give(first.id, 1)

  return {
    kind,
    endOf,
    of: (owner: number): PropCard[] => of(owner),
    give,
    /** Hears of every card that somebody gets. */
    onGiven: (listener: (card: Readonly<PropCard>) => void) => void listeners.add(listener),
    has: (account: Account, id: number, order?: Order): boolean => of(account.id, order).some((card) => card.id === id),
    /** Plays a card with a draw that was paid; gives the points that it brings back. */
    use(order: Order, id: number): number {
      const { no, account, state, price } = order
      if (state !== 'done') refuse('订单尚未完成')
      if (cards.some(({ usedFor }) => usedFor === no)) refuse('该订单已使用过道具卡')
      const card = of(account.id, order).find((own) => !id || own.id === id) ?? refuse('没有可用的道具卡')
      card.usedFor = no
      const { back, most } = card.kind
      const points = Math.min(most, Math.floor((price.original - price.coupon) * back))
      books.move({ person: account, kind: 'prop', title: `${card.kind.name}返还`, order: no, points })
      return points
    },
  }
}

export type Props = ReturnType<typeof createProps>
