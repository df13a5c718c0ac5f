/*
 * Turns events of the shop into letters on the buyers' system board. `writeToBuyers` subscribes to
 * parcels, orders, claims, the bank and shipments; for each event one group of functions finds the
 * words and another the place that the letter opens. The place depends mostly on the seller,
 * because each has its own pages, and some orders can only be reached through a list.
 */
import { DAY, localMinute } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { linkTo } from '../../src/kit/query'
import { amountsInWords } from '../records/own-claims'
import { isShipment, type OrderOrShipment } from '../records/own-orders'
import { childNumber, tabOf } from '../records/partner-orders'
import { pagePlay } from '../world/draws/series'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { boards, leads, type Letter } from '../world/people/messages'
import { agreement, kindNames, type Claim, type ClaimNews } from '../world/sales/claims'
import { titleOf, type News, type Order } from '../world/sales/order'

/**
 * The pages expect different parameters, so a path can't be swapped for another without changing
 * the query built for it below.
 */
const OWN_ORDER = '/pages/order/order-detail/order-detail'
const MARKET_ORDER = '/plugins/jingdong/vexo-shopping-order-detail/vexo-shopping-order-detail'
const CARD_ORDER = '/pages/cardCoupon/order-detail/index'
const PARTNER_ORDERS = '/plugins/jingdong/advancedCar/advancedCar'
const PARTNER_PARCELS = '/pages/app_admin/express/express'
const OWN_CLAIMS = '/pages/order/refund-detail/refund-detail'
const MARKET_CLAIM = '/plugins/jingdong/vexo-shopping-order-detail/vexo-shopping-order-returned'
const PARTNER_CLAIMS = '/plugins/jingdong/requestExchange/requestExchange'

/**
 * The part of a letter that says what it opens: a page with its link, a series, or just the list
 * of orders.
 */
type Place = Omit<Letter, 'board' | 'text'>

/** Where the buyer finds an order. */
function pageOf(own: OrderOrShipment): Place {
  // A shipment has no seller of its own and counts as `mall`, which brings it to the same page as
  // an own order.
  const seller = isShipment(own) ? 'mall' : own.seller
  if (seller === 'cards') return { lead: leads.page, link: linkTo(CARD_ORDER, { id: own.id, orderNum: own.no }) }
  // Opens the tab of the list in which the order stands now, not the order itself. The cast holds
  // because a shipment can't get here.
  if (seller === 'partner') return { lead: leads.page, link: linkTo(PARTNER_ORDERS, { selectedTypeId: tabOf(own as Order) }) }
  return { lead: leads.page, link: `${seller === 'market' ? MARKET_ORDER : OWN_ORDER}?id=${own.id}` }
}

/** Where the buyer sees what was sent on its way. The partner's orders have no page, and leave their list when they are received. */
function pageOfParcels(own: OrderOrShipment): Place {
  if (isShipment(own) || own.seller !== 'partner') return pageOf(own)
  return { lead: leads.page, link: linkTo(PARTNER_PARCELS, { type: 'jd', order_sn: own.no }) }
}

/** Where they find what they have asked for. */
function pageOfClaim({ id, order, lines }: Claim): Place {
  // The market's page takes the id of the claim, the own page that of the order.
  if (order.seller === 'market') return { lead: leads.page, link: linkTo(MARKET_CLAIM, { id }) }
  if (order.seller !== 'partner') return { lead: leads.page, link: linkTo(OWN_CLAIMS, { id: order.id }) }
  // This page reads its parameters as JSON from a single query value; the first line of the claim
  // decides the child number.
  const params = JSON.stringify({ child_order_sn: childNumber(order, lines[0]) })
  return { lead: leads.page, link: linkTo(PARTNER_CLAIMS, { params }) }
}

/** Where somebody finds what they wanted to pay. */
function placeOf({ lottery, sales }: World, person: Account, number: string): Place {
  // A payment number may belong to an order or to a draw. Orders are searched first, by all their
  // payments; if neither knows the number, the letter opens the list of orders.
  const order = sales.of(person).find(({ payments }) => payments.some(({ no }) => no === number))
  if (order) return pageOf(order)
  const draw = lottery.orders.of(person).find(({ no }) => no === number)
  return draw ? { lead: leads.series, about: draw.series.id, playId: pagePlay(draw.series) } : { lead: leads.orders }
}

function newsInWords({ advancements, claims, now, sales }: World, order: Order, news: News): string {
  // A refund can cover part of an order, so its title is made from the refunded lines and not from
  // the whole order.
  const title = titleOf(news.kind === 'refund' ? news : order)
  if (news.kind === 'dropped') return `您的${title}订单已被商家取消`
  if (news.kind === 'rest') {
    // The same news comes twice, and the time left decides the words: with three days to go the
    // rest can be paid, with exactly one day or less it is still unpaid.
    const isEnding = news.until - now() <= DAY
    const begin = isEnding ? `您还未支付${title}的尾款` : `您预订的${title}可以支付尾款了`
    return `${begin}，请在${localMinute(news.until)}前支付，逾期订单关闭，定金不予退还`
  }
  const amounts = amountsInWords(news.amounts)
  if (news.kind === 'lapsed') return `您未在期限内支付${title}的尾款，订单已关闭，定金（${amounts}）不予退还`
  // Whoever sent goods back for new ones reads why they get something else.
  const wanted = news.lines.flatMap((line) => claims.about(order, line))
  // A refund while an exchange is still `returning` means that no new goods could be given.
  const isSoldOut = wanted.some(({ kind, state }) => kind === 'exchange' && state === 'returning')
  // Empty `amounts` mean that no money goes back, so the text speaks of a cancelled order instead
  // of a refund.
  const text = amounts
    ? `您的${title}${isSoldOut ? '已无货可换，' : ''}已退款，${amounts}已原路退回`
    : `您的${title}${isSoldOut ? '已无货可换' : '订单已取消'}`
  // Returns before the prize is looked at, so a letter gets at most one of the two endings.
  if (advancements.isTurnedBack(order)) return `${text}，进阶材料已退回赏袋`
  // The prize is offered again only if no other order has claimed it since.
  return order.win && !sales.isOrdered(order.win) ? `${text}，奖品可重新兑换` : text
}

function claimInWords(claim: Claim, news: ClaimNews): string {
  const { kind, order, answer } = claim
  const title = titleOf(claim)
  const wish = `${title}的${kindNames[kind]}申请`
  // All four texts are built whichever is wanted, so `store` may be absent here for claims that
  // have nothing to do with one. The `Record` type demands words for each kind of news.
  const words: Record<ClaimNews, string> = {
    agreed: `您对${wish}${agreement(claim)}`,
    refused: `您对${wish}未通过：${answer}`,
    lapsed: `您未在期限内寄回商品，${wish}已关闭`,
    toFetch: `您换新的${title}已备好，请到${order.store?.name}领取`,
  }
  return words[news]
}

/** Writes to buyers about their parcels, their money, and what they have asked for. */
export function writeToBuyers(world: World): void {
  const { accounts, bank, claims, lottery, messages, parcels, sales } = world
  const write = (person: Account, text: string, place: Place) => messages.send(person, { board: boards.system, text, ...place })

  parcels.onSent(({ carrier, no, lines, content }, own) => {
    // Names the first line and counts them all: three lines give the first name and 等3种.
    const more = lines.length > 1 ? `等${lines.length}种` : ''
    // Where the parcel has `content`, that is told in place of a carrier and number.
    const way = content ? `已发出：${content}` : `已由${carrier.name}寄出，运单号${no}`
    write(own.person, `您的${lines[0].name}${more}${way}`, pageOfParcels(own as OrderOrShipment))
  })
  sales.onNews((order, news) => write(order.person, newsInWords(world, order, news), pageOf(order)))
  // New goods waiting at the store are fetched with the order, so that letter opens the order; the
  // others open the claim.
  claims.onNews((claim, news) =>
    write(claim.person, claimInWords(claim, news), news === 'toFetch' ? pageOf(claim.order) : pageOfClaim(claim)),
  )
  bank.onTurnedAway(({ number, subject, cents }, person) => {
    // Whoever paid without having an account here has no board to write to.
    if (!accounts.byId(person.id)) return
    write(person, `您为${subject}支付的￥${inYuan(cents)}未能成交，已原路退回`, placeOf(world, person, number))
  })
  lottery.shipments.onCancelled((shipment) => {
    // Shipping money is mentioned only if some was paid; a price of 0 gives back the goods alone.
    const back = shipment.price ? '赏品和运费已退回' : '赏品已退回赏袋'
    write(shipment.person, `您申请发货的赏品已被商家取消发货，${back}`, pageOf(shipment))
  })
  // Every change of every order comes by here, and only card orders that stand at `sent` lead to a
  // letter.
  sales.onChange((order) => {
    const { seller, state, person, lines } = order
    if (seller === 'cards' && state === 'sent') write(person, `您购买的${lines[0].name}已发放，请在订单中查看卡密`, pageOf(order))
  })
}
