import { DAY } from '../../../src/domain/dates'
import type { Address } from '../../../src/domain/parcels/address'
import type { CardSecret } from '../goods/card-goods'
import type { CartLine } from '../goods/carts'
import type { Goods, PreSale } from '../goods/goods'
import type { Pieces } from '../goods/stock'
import type { Carried, Consignment } from '../parcels/parcels'
import type { Store } from '../parcels/places'
import type { Shown } from '../shown'

/** Who sells: decides what bringing it costs, and in which list its orders stand. */
export type Seller = 'mall' | 'points' | 'sale' | 'market' | 'partner' | 'cards' | 'tmall'

/** The purses that can pay for goods, in the order in which they are emptied. */
export const spendable = ['points', 'beans', 'cash'] as const
export type Spendable = (typeof spendable)[number]

/** Where money comes from or goes back to: points whole, everything else in cents. */
export type Amounts = Record<Spendable, number> & {
  /** Through Alipay, WeChat or a bank. */
  money: number
}

/** How somebody wants to pay. */
export interface Terms {
  /** Number 0 is no coupon. */
  coupon?: number
  /** The ticked purses. */
  purses?: readonly Spendable[]
  /** What the purses don't cover can be paid outside. */
  outside?: boolean
  /** The price that they saw, and the address: another one is refused. */
  shown?: Shown
}

/** Who gets the goods, and where; whatever else is known of the address stays with it. */
export type Receiver = Readonly<Pick<Address, 'name' | 'mobile' | 'address' | 'province_id'> & Partial<Address>>

/** Lines of a cart, by their numbers. */
export interface Cart {
  lines: CartLine[]
  ids: readonly number[]
}

/** Goods that somebody wants to have. */
export interface Wish extends Terms {
  seller: Seller
  pieces: Pieces[]
  /** Read once: it may change or go in the address book. */
  address?: Receiver
  remark?: string
  /** The lines of a cart that are ordered, and leave it with the order: whoever orders them again finds them gone. */
  cart?: Cart
  /** Won or exchanged before: the goods cost nothing any more. */
  given?: boolean
  /** Names what was won or exchanged, such as "code/LIPIN": that brings its goods once. */
  win?: string
  /** Where the person fetches them. */
  store?: Store
  /** The goods stay with the seller until their owner has them sent out, who pays for that then. */
  waits?: boolean
}

/** What one payment comes to, in cents. */
export interface Price extends Amounts {
  goods: number
  freight: number
  /** What the coupon takes off. */
  off: number
  /** How much of that is postage. */
  offFreight: number
  /** Asked now; points that goods cost beside their price come on top. */
  due: number
  /** Left to pay later, after a deposit. */
  later: number
}

/** One goods of an order, as it was when it was ordered. */
export interface Line extends Pieces, Carried {
  /** For one, in cents, and in points beside that. */
  price: number
  points: number
  /** What one costs less for being a member, in cents. */
  saved: number
  /** What electronic cards are redeemed with, one for each; known once they are paid. */
  secrets: CardSecret[]
  /** What comes with each piece, as it was promised. */
  coupons: NonNullable<Goods['coupons']>
  /** It was ordered before it was there, on these terms. */
  preSale?: PreSale
  refund?: Refund
}

/** An amount that is due once. */
export interface Payment {
  /** Names its bill, what it moved in the books, and its coupon. */
  no: string
  part: 'all' | 'deposit' | 'rest' | 'freight'
  state: 'open' | 'paid' | 'dropped'
  price: Price
  coupon: number
  /** When it can be paid. */
  from: number
  until: number
  paidAt?: number
  /** For the phone's cashier, once somebody asked for it. */
  bill: string
}

export interface Refund {
  /** Of the refund. */
  no: string
  at: number
  /** Nobody has bought the lines any more: the shop has them again, or kept nothing of what was paid for them. */
  isUndone: boolean
  amounts: Amounts
  /** What no longer counts as spent, in cents. */
  spent: number
}

/** What becomes of an order without its buyer, who has to hear of it. */
export type News =
  /** Money went back for some of its goods. */
  | { kind: 'refund'; lines: readonly Line[]; amounts: Amounts }
  /** The rest can be paid after its deposit, until then: told when that begins, and before it ends. */
  | { kind: 'rest'; until: number }
  /** A deposit is lost. */
  | { kind: 'lapsed'; amounts: Amounts }
  /** The shop doesn't wait for its payment any more. */
  | { kind: 'dropped' }

/** unpaid: nothing or a deposit is paid; paid: to be sent; sent: all parcels have left; done: received; closed: given up, or all money back. */
export type OrderState = 'unpaid' | 'paid' | 'sent' | 'done' | 'closed'

export interface Order extends Consignment {
  /** Names it for payment pages and lists. */
  id: number
  seller: Seller
  lines: Line[]
  win?: string
  remark: string
  madeAt: number
  /** When it was paid whole. */
  paidAt?: number
  closedAt?: number
  /** The last one is what is due, or was. */
  payments: Payment[]
  refunds: Refund[]
  /** Its buyer has said what they think of it. */
  appraised?: boolean
}

/** So long after they were received, goods can be given back. */
const CLAIMS = 7 * DAY

/** When nothing of it can be given back any more, once it was received. */
export const settlesAt = ({ doneAt }: Consignment): number => (doneAt ?? Infinity) + CLAIMS
export const isSettled = (consignment: Consignment, now: number): boolean => now >= settlesAt(consignment)

/** Whether goods have left the shop. */
export const hasLeft = ({ parcels, doneAt, toFetch = [] }: Consignment, line: Line): boolean =>
  !toFetch.includes(line) && (doneAt !== undefined || parcels.some(({ lines }) => lines.includes(line)))

/** Which goods of an order are still in the shop: neither sent nor fetched. */
export const stays = (order: Order) => (line: Line) => !line.secrets.length && !hasLeft(order, line)

export const titleOf = ({ lines }: { lines: readonly Pick<Line, 'name'>[] }) =>
  lines.length > 1 ? `${lines[0].name} 等${lines.length}种商品` : lines[0].name

export const paymentOf = ({ payments }: Order): Payment => payments[payments.length - 1]

/** Whether an amount is paid: by this payment, or by another one that took its place, perhaps on another phone. */
export const isPaidFor = ({ payments }: Order, { part }: Payment): boolean =>
  payments.some((one) => one.part === part && one.state === 'paid')

/** Whether something of it is paid, be it a deposit. */
export const isBegun = ({ payments }: Order): boolean => payments.some(({ state }) => state === 'paid')

/** Why it can't be paid like this any more. */
export function whyOver(order: Order, payment: Payment): string {
  if (isPaidFor(order, payment)) return '订单已支付'
  return order.state === 'closed' ? '订单已关闭' : '付款方式已更改，请重新付款'
}

/** How long the rest can be paid after a deposit, once that has begun. */
const REST_OPEN = 3 * DAY

/** When the rest for goods is paid whose deposit is paid now. */
export function restTime({ preSale }: Pick<Line, 'preSale'>, now: number): { from: number; until: number } {
  const from = preSale?.due ?? now
  return { from, until: from + REST_OPEN }
}

/** What bringing it costs: asked with the order, or when goods that waited with their seller were sent out. */
export const freightOf = ({ payments: [first, ...later] }: Order): number =>
  later.reduce((sum, { part, price }) => sum + (part === 'freight' ? price.freight : 0), first.price.freight)

/** What was due first, as it was last to be paid: its coupon counts. */
export const firstPrice = ({ payments }: Order): Price =>
  (payments.findLast(({ part }) => part === 'all' || part === 'deposit') as Payment).price

/** The postage that its buyer pays: a coupon may take it off. */
export const ownFreightOf = (order: Order): number => freightOf(order) - firstPrice(order).offFreight

/** Its deposit is lost: the rest wasn't paid in time. */
export const isLapsed = ({ state, payments, refunds }: Order): boolean =>
  state === 'closed' && !refunds.length && payments.some(({ part, state }) => part === 'deposit' && state === 'paid')

function sumOf(all: readonly Amounts[]): Amounts {
  const sum: Amounts = { points: 0, beans: 0, cash: 0, money: 0 }
  for (const amounts of all) for (const name of [...spendable, 'money'] as const) sum[name] += amounts[name]
  return sum
}
/** Everything that was paid for an order, refunds not counted. */
export const paidFor = ({ payments }: Order): Amounts =>
  sumOf(payments.flatMap(({ state, price }) => (state === 'paid' ? [price] : [])))
/** Everything that went back of it. */
export const refundedFor = ({ refunds }: Order): Amounts => sumOf(refunds.map(({ amounts }) => amounts))

/** The payments that are there. */
export const paidOf = ({ payments }: Order): Payment[] => payments.filter(({ state }) => state === 'paid')
/** What counts as spent of everything that was paid: bringing goods that waited doesn't. */
export const spentFor = (order: Order): number =>
  paidOf(order).reduce((sum, { part, price }) => sum + (part === 'freight' ? 0 : price.due), 0)
