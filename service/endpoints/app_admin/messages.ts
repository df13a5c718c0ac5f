/*
 * Turns orders, draws and claims into one shape of message for the shop's desk. A request picks a
 * tab by `status`: the one for orders blends sales and draws by time, and other tabs read the
 * claims. Rows are filtered and paged first, then one of three builders shapes what is left, with
 * `about` giving the fields that they share.
 */
import type { Value } from '../../../src/domain/answers'
import { DAY, localDateTime } from '../../../src/domain/dates'
import { messageTabs, type OrderMessage } from '../../../src/domain/sales/desk-order'
import { ownClaimTypes } from '../../../src/domain/sales/own-claim'
import { pageOf, rowsOf, type Call, type Handlers } from '../../handler'
import type { Draw } from '../../world/draws/draws'
import { asOf } from '../../world/draws/series'
import { merged } from '../../world/grouped'
import type { World } from '../../world/index'
import type { Carried } from '../../world/parcels/parcels'
import type { Claim } from '../../world/sales/claims'
import type { Order, Seller } from '../../world/sales/order'

const OUTSIDE = 1
const BEANS = 3

const sources: Record<Seller, string> = {
  mall: '商城',
  points: '积分商城',
  sale: '限时抢购',
  market: '潮物市场',
  partner: '精选商品',
  cards: '电子卡券',
  tmall: '天猫',
}

const linesOf = (lines: readonly Carried[]) =>
  lines.map(({ id, name, picture }) => ({ id, goods: { goodsWarehouse: { cover_pic: picture, name } } }))

const about = ({ id, no, person }: Pick<Order, 'id' | 'no' | 'person'>, at: number, plugin_name: string) => ({
  id,
  order_no: no,
  nickname: person.nickname,
  created_at: localDateTime(at),
  plugin_name,
})

function ordered(order: Order): OrderMessage {
  // One paid payment with money in it is enough for the order to count as paid outside, whatever
  // has paid the rest.
  const paidOutside = order.payments.some(({ state, price }) => state === 'paid' && price.money)
  return {
    ...about(order, order.paidAt ?? order.madeAt, sources[order.seller]),
    sign: 'goods',
    pay_type: paidOutside ? OUTSIDE : BEANS,
    detail: linesOf(order.lines),
  }
}

/** What somebody drew; once they have some of it sent out, with what was sent. */
function drawn({ lottery }: World, draw: Draw): OrderMessage {
  const { person, at, series, box, won, count } = draw
  const shipment = lottery.shipments.ofDraw(draw)
  const order = lottery.orders.ofDraw(draw)
  // Prepaid money counts first, and a prepaid 0 stays 0. Without it the price due counts, but just
  // for an order whose purse is `outside`. A draw with no order goes by its own `paid`.
  const money = order?.prepaid?.money ?? (order?.purse === 'outside' ? order.price.due : 0)
  const paidOutside = order ? money > 0 : draw.paid > 0
  const kinds = new Map<string, number>()
  // Prizes of one tier are added up: A, B and A with 1, 2 and 3 pieces give A 4 and B 2.
  for (const { prize, num } of won) kinds.set(prize.tier, (kinds.get(prize.tier) ?? 0) + num)
  return {
    ...about({ id: draw.id, no: shipment?.no ?? order?.no ?? '', person }, at, '盲盒'),
    sign: 'blind_box',
    pay_type: paidOutside ? OUTSIDE : BEANS,
    detail: linesOf(shipment?.lines ?? []),
    user: { userInfo: { avatar: person.avatar } },
    lotteryRecord: {
      box_id: box,
      seriesData: { name: asOf(series, at).name },
      lottery_kinds: [...kinds].map(([kinds, num]) => ({ kinds, num })),
      payCount: count,
    },
  }
}

function claimed(claim: Claim): OrderMessage {
  const { kind, lines, order, at } = claim
  const [{ id, name, picture }] = lines
  // A refund lists its lines. Other kinds show their first line alone, as an object and not a
  // list.
  const isRefund = kind === 'refund'
  return {
    ...about(claim, at, sources[order.seller]),
    sign: 'goods',
    pay_type: OUTSIDE,
    type: ownClaimTypes[kind],
    detail: isRefund ? linesOf(lines) : { id, goods_info: { goods_attr: { cover_pic: picture, name } } },
  }
}

export const messages = {
  /** What has happened with orders since a moment, the latest first. */
  order_message({ world, number }: Call<{ days: Value; page: Value; status: Value }>) {
    const days = number('days')
    // Without `days` the moment is 0, so no message is too old.
    const since = days ? world.now() - days * DAY : 0
    const page = number('page', 1)
    const tab = number('status', messageTabs.orders)
    if (tab !== messageTabs.orders) {
      // Two booleans are compared: the tab for refunds keeps refunds, and any other tab that gets
      // here keeps the claims that are none.
      const isWanted = ({ kind, at }: Claim) => at >= since && (kind === 'refund') === (tab === messageTabs.refunds)
      return { list: pageOf(world.claims.all().filter(isWanted).reverse(), page).rows.map(claimed) }
    }
    const all = merged<{ at: number; order: Order } | Draw>(
      ({ at }) => at,
      world.lottery.draws.latest(since),
      world.sales.latest(since),
    )
    // An order comes wrapped in `order`, which tells it from a draw. A draw with a count of 0
    // makes no message.
    const rows = rowsOf(all, (one) => 'order' in one || one.count > 0, page)
    return { list: rows.map((one) => ('order' in one ? ordered(one.order) : drawn(world, one))) }
  },
} satisfies Handlers
