import { codes, type RefusalData } from '../../../src/domain/api-response'
import { ORDERED_ALONE } from '../../../src/domain/goods/market-goods'
import { couponTypes } from '../../../src/domain/sales/coupon'
import { freightFor, isReached } from '../parcels/freight'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import { waresOf, type createCoupons } from './coupons'
import type { Amounts, Line, Payment, Price, Terms, Wish } from './order'

type Goods = Pick<Wish, 'seller' | 'address' | 'given' | 'store' | 'waits'> & { lines: Line[] }

const sum = (lines: readonly Line[], of: (line: Line) => number) =>
  lines.reduce((total, line) => total + of(line) * line.count, 0)

/**
 * Points first, then 岚豆, then cash; whatever is left is money. What came into a purse since the person saw what it gives stays
 * there.
 */
function spread(has: Omit<Amounts, 'money'>, due: number, asked: number, { purses = [], shown = {} }: Terms): Amounts {
  if (has.points < asked) refuse('积分不足')
  let money = due
  const take = (name: 'points' | 'beans' | 'cash', besides = 0) => {
    const free = Math.max(0, Math.min(has[name], shown[name] ?? Infinity) - besides)
    const taken = purses.includes(name) ? Math.min(free, money) : 0
    money -= taken
    return taken
  }
  const points = asked + take('points', asked)
  return { points, beans: take('beans'), cash: take('cash'), money }
}

/** Another address would do: the app leads there. */
const OUT_OF_REACH: RefusalData = { change: 'address' }

/** The one source of every total. */
export function createPrices(coupons: ReturnType<typeof createCoupons>) {
  /** `held` is what the same order has set aside already: that can be spent on it anew. */
  function price(person: Account, wish: Goods, terms: Terms, held?: Payment): Price {
    const { seller, address, given, lines } = wish
    // Prizes are brought for nothing, wherever their winner lives.
    const isBrought = !wish.store && !wish.waits && !given
    if (address && !given && lines.some(({ goods }) => !isReached(goods, address.province_id, seller)))
      refuse('抱歉，该地区暂不支持配送，请更换收货地址', codes.refused, OUT_OF_REACH)
    const goods = given ? 0 : sum(lines, (line) => line.price)
    const asked = given ? 0 : sum(lines, (line) => line.points)
    const count = sum(lines, () => 1)
    const freight = isBrought
      ? freightFor(
          seller,
          sum(lines, (line) => line.price),
          count,
        )
      : 0
    const off = couponOff(person, { seller, given, lines }, freight, terms.coupon, held?.no)
    const offFreight = terms.coupon && isForPostage(person, terms.coupon) ? off : 0
    const whole = goods + freight - off

    const ahead = lines.find(({ preSale }) => preSale?.deposit)
    if (ahead && lines.length > 1) refuse(`${ahead.goods.name}：${ORDERED_ALONE}`)
    const deposit = sum(lines, ({ preSale }) => preSale?.deposit ?? 0)
    const worth = sum(lines, ({ preSale }) => (preSale?.deposit ? preSale.worth : 0))
    const later = deposit && !given ? Math.max(0, whole - worth) : 0
    const due = later ? deposit : whole
    return { goods, freight, off, offFreight, due, later, ...spread(purse(person, held), due, asked, terms) }
  }

  const isForPostage = ({ id }: Account, coupon: number) => coupons.own(id, coupon).kind.type === couponTypes.postage

  function couponOff(person: Account, { seller, given, lines }: Goods, freight: number, coupon = 0, holder?: string): number {
    if (!coupon) return 0
    const { id } = person
    if (isForPostage(person, coupon))
      // Nothing is spent on free postage.
      return freight && coupons.price(id, coupon, [{ cents: freight, is: ['postage'] }], holder)
    const bought = given ? [] : lines.map((line) => ({ cents: line.price * line.count, is: waresOf(line.goods) }))
    // The partner's coupons count for the whole sum.
    return coupons.price(id, coupon, seller === 'partner' ? [...bought, { cents: freight }] : bought, holder)
  }

  const purse = ({ purse: { points, beans, cash } }: Account, held?: Payment) => ({
    points: points + (held?.price.points ?? 0),
    beans: beans + (held?.price.beans ?? 0),
    cash: cash + (held?.price.cash ?? 0),
  })

  return {
    price,
    /** What was left after the deposit. */
    rest: (person: Account, { price: first }: Payment, terms: Terms, held?: Payment): Price => {
      const due = first.later
      return { ...first, due, later: 0, ...spread(purse(person, held), due, 0, terms) }
    },
  }
}

export type Prices = ReturnType<typeof createPrices>
