/*
 * Plays people who use the shop at random: a habit typically reads a list with `sees`, picks one
 * of the actions that the app's own domain rules offer for an entry, and sends it with `taps`.
 * `sees` yields the data of an answer, while `taps` yields the whole answer, since its code and
 * message decide how to go on. Habits pass nothing to each other directly: what one has done,
 * another finds again in the lists or in `world`. Where money is due the answer goes to `pays`,
 * and some orders must then be sent once more with the number they were given. Where there is
 * nothing to pick, a habit ends quietly.
 */
import { expect } from 'vitest'
import { codes, type ApiResponse } from '../../src/domain/api-response'
import { is } from '../../src/domain/flags'
import { methodsOf } from '../../src/domain/methods'
import { inYuan, toCents } from '../../src/domain/money/money'
import { addressTypes } from '../../src/domain/parcels/address'
import { LARGEST_PACK_ORDER } from '../../src/domain/parcels/pack-order'
import { pickUpDays, pickUpText, slotsOf } from '../../src/domain/parcels/pick-up'
import { marketClaimActions, marketClaimTabs, type MarketClaimEntry } from '../../src/domain/sales/market-claim'
import { isReturnable, marketActions, marketClaim, marketTabs, type MarketOrder } from '../../src/domain/sales/market-order'
import { ownClaimActions, ownClaimChoices, type OwnClaim, type ReturnLine } from '../../src/domain/sales/own-claim'
import { buyerActions, claimable, stageOf, type OwnOrder } from '../../src/domain/sales/own-order'
import { isExchangeOpen, partnerClaimActions, type PartnerClaim } from '../../src/domain/sales/partner-claim'
import { partnerStates, sentActions, type SentOrder, type WaitingOrder } from '../../src/domain/sales/partner-order'
import { endpointNames } from '../endpoints/index'
import type { Goods } from '../world/goods/goods'
import { base64, buysAt, consigneeOf, homeOf, enoughOf, marketParts, places } from './checkouts'
import { drawing } from './draws'
import type { Habits, Life } from './life'

/**
 * The form for sending goods back, shared by the shop's own claims and those of the market; both
 * name the claim `refund_id`.
 */
export const wayBack = ({ person, oneIn }: Life, refund_id: unknown) => ({
  refund_id,
  refund_phone: person.mobile,
  refund_express: `YT${oneIn(2)}`,
  refund_express_name: '圆通',
})

/** What people do in the shop, asked as the app asks it. Whoever lets them do something new adds it here. */
export const buying: Habits = {
  ...drawing,
  buys: buysAt(...places),
}

/** Whatever is asked by an address alone. Whoever ends their login there removes their account. */
const pages = endpointNames.filter((name) => methodsOf(name)[0] === 'GET' && name !== 'app_api.log_out')

/** What becomes of it afterwards: whatever their lists offer. */
export const owning: Habits = {
  /** Opens some page or other, about something that may have been theirs. No answer fails, whatever has become of it. */
  async looksAround({ sees, pick, world, person }) {
    // Orders come first, so claims and shipments are among these six only for people with fewer
    // than six orders.
    const own = [...world.sales.of(person), ...world.claims.of(person), ...world.lottery.shipments.of(person)].slice(0, 6)
    for (let page = 0; page < 6; page++) {
      const [order, series, goods] = [pick(own), pick(world.series), pick(world.goods.mall.goods)]
      // The order's id stands here twice to be picked more often. Without an order both are
      // undefined, and such a pick becomes 0.
      const id = pick([order?.id, order?.id, series.id, goods.id]) ?? 0
      const about = { order_id: order?.id ?? 0, order_no: order?.no ?? '', series_id: series.id, goods_id: goods.id }
      // One set of fields serves whichever page was picked, so its values need not fit that page
      // or each other.
      await sees(pick(pages), { id, ...about, box_id: 1, type: pick([0, 1, 2, 3]), status: pick([0, 1, 2, 3, 4]), page: 1 })
    }
  },
  async paysAtLast({ paysAtLast }) {
    await paysAtLast()
  },
  /** Whoever asks what became of an order hears how it stands now, as the list does. */
  async looksBack({ looksBack, sees }) {
    const order = (await looksBack())?.order
    // The list is read after the answer, so both tell of the same moment. If there was no order to
    // look back on, or the list doesn't show it, nothing is compared.
    const listed = ((await sees('new_order.list')) as OwnOrder[]).find(({ order_no }) => order_no === order?.no)
    // The list knows finer stages than the answer does: whatever is neither closed nor unpaid has
    // to be told as paid.
    if (listed) expect(order?.state).toBe({ closed: 'closed', unpaid: 'unpaid' }[stageOf(listed) as string] ?? 'paid')
  },
  async seesToOrders({ sees, taps, pays, pick }) {
    const order = pick((await sees('new_order.list')) as OwnOrder[])
    // Without an order the action is undefined too, and none of the branches below runs.
    const action = order && pick(buyerActions(order))
    const { id } = order ?? {}
    // The method is named because this endpoint is asked in two ways: by GET here, and by POST
    // with a cause when `complains` wants a whole order cancelled.
    if (action === 'cancel') await taps('order.cancel', { id }, { method: 'GET' })
    if (action === 'confirm') await taps('order.confirm', { id })
    if (action === 'appraise') {
      // One appraisal for each line of the order, sent as JSON text within the form.
      const appraiseData = JSON.stringify(
        order.detail.map((line) => ({ id: line.id, content: '很好', grade_level: 3, pic_list: [] })),
      )
      await taps('order.appraise', { order_id: id, appraiseData }, { method: 'POST' })
    }
    if (action === 'pay') {
      const { data } = await taps('order.list_pay_data', { id })
      // `list_pay_data` calls the payment `id`, whereas `pays` looks for `pay_id`, so its data is
      // put into the shape of an answer to an order.
      await pays({ data: { pay_id: data?.id } } as ApiResponse)
    }
  },
  async seesToMarketOrders({ sees, taps, canPay, pays, pick }) {
    // Each tab is a list of its own; they are read together and merged, so that an order in any
    // state can be picked.
    const tabs = await Promise.all(marketTabs.map(({ id }) => sees('vexo_shopping_market.shop_list', { status: id })))
    const order = pick(tabs.flatMap(({ data }) => data as MarketOrder[]))
    const action = order && pick(marketActions(order))
    const { id, status, detail } = order ?? {}
    if (action === 'cancel') await taps('vexo_shopping_market.order_cancel', { id })
    if (action === 'receive') await taps('vexo_shopping_market.received', { id })
    if (action === 'pay') {
      const terms = { id, use_balance: pick([0, 1]), use_integral: pick([0, 1]) }
      const trail = await sees('vexo_shopping_market.repay_trail', terms)
      // Somebody who uses a purse goes ahead without asking whether they can pay outside; `canPay`
      // is asked only when both flags are 0.
      const isPayable = terms.use_balance || terms.use_integral || (await canPay())
      // The price parts come from the trail made with these same `terms`. Other terms could give
      // another price, so both requests share one object.
      if (trail && isPayable) await pays(await taps('vexo_shopping_market.re_create', terms, { parts: marketParts(trail) }))
    }
    if (action === 'claim') {
      // Each returnable piece is chosen by itself, with two entries of three in its favour. It may
      // happen that none is, and then there is nothing to claim.
      const chosen = detail.filter((goods) => isReturnable(goods) && pick([true, true, false]))
      if (!chosen.length) return
      // The domain calls it `scaleType` and the endpoint `refund_type`; everything else in the
      // claim is passed on as it is.
      const { scaleType: refund_type, ...claim } = marketClaim({ id: id!, status: status ?? null }, detail, chosen)
      const wish = { ...claim, refund_type }
      // The trial must succeed before the claim is made, and both get the same wish. The reason is
      // added only to the claim.
      if (!(await sees('vexo_shopping_market.refund_trail', wish))) return
      await taps('vexo_shopping_market.refund_apply', { ...wish, apply_refund_reason: '不喜欢' })
    }
  },
  async seesToPartnerOrders(life) {
    const { sees, taps, canPay, pays, pick, oneIn, person } = life
    // Only one of the two states is listed at a time: sent orders can be received, waiting ones
    // are cancelled or sent out.
    const status = pick([partnerStates.waiting, partnerStates.sent])
    const order = pick((await sees('jd.order_list', { status })) as (WaitingOrder & SentOrder)[])
    if (!order) return
    const { order_sn } = order
    if (status === partnerStates.sent) {
      if (pick(sentActions(status, false, order)) === 'receive') await taps('jd.receipt', { order_sn })
    } else if (oneIn(2)) await taps('jd.cancelle_order', { order_sn })
    else {
      const consignee = consigneeOf(life)
      const { sku_id, sku_num } = order
      const asked = { addressDetailStr: consignee.consignee_address, sku_id, sku_num }
      const { totalFreight: price } = await sees('jd.freight', asked)
      // `toCents` brings the freight to the unit of the purse. Somebody whose beans don't cover it
      // goes on only if they can pay outside.
      if (toCents(price) > person.purse.beans && !(await canPay())) return
      const form = { ...consignee, order_sn: [order_sn], price }
      const answer = await taps('jd.send_out_order', form, { total: price })
      await pays(answer)
      // When payment is due, the answer's message is the number of the order to be paid. The same
      // form goes out a second time with that number, but only once `jd_express` confirms it; any
      // other code needs no second round.
      const isPaid = answer.code === codes.paymentDue && (await sees('jd.jd_express', { order_no: answer.msg }))
      if (isPaid) await taps('jd.send_out_order', { ...form, order_no: answer.msg }, { total: price })
    }
  },

  /** Wants money back, or other goods, wherever that is offered. */
  async complains(life) {
    const { sees, taps, pick } = life
    const order = pick(((await sees('new_order.list')) as OwnOrder[]).filter(claimable))
    if (!order) return
    const { id } = order
    const { detail } = await sees('order.detail', { id })
    // `claimable` tells what can be claimed: the order as a whole, which is cancelled with a
    // cause, or else single lines, which are refunded one at a time below.
    if (claimable(order) === 'order') {
      if (is(detail.cancel_status, 0)) await taps('order.cancel', { id, cause: '不想要了' }, { method: 'POST' })
      return
    }
    // A line with an obstacle can't be claimed, so only the others are candidates.
    const line = pick((detail.detail as ReturnLine[]).filter(({ obstacle }) => !obstacle))
    if (!line) return
    const { type } = pick(ownClaimChoices(line))
    const form = { id, detail_id: line.id, type, cause: '其他', refund_price: line.refund_price_text }
    await taps('order.refund', { ...form, image_list: [await life.photographs()] })
  },
  async seesToClaims(life) {
    const { sees, taps, pick } = life
    const { list } = await sees('order.list')
    // Claims hang on their orders in this list, so they are gathered from all orders before one is
    // picked.
    const claim = pick((list as { refund_list: OwnClaim[] }[]).flatMap(({ refund_list }) => refund_list))
    const action = claim && pick(ownClaimActions(claim))
    if (action === 'withdraw') await taps('order.refund_cancel', { refund_id: claim.id })
    if (action === 'send') await taps('order.refund_express', wayBack(life, claim.id))
  },
  async seesToMarketClaims(life) {
    const { sees, taps, pick } = life
    const tabs = await Promise.all(marketClaimTabs.map(({ id }) => sees('vexo_shopping_market.refund_list', { status: id })))
    const { id } = pick(tabs.flatMap(({ data }) => data as MarketClaimEntry[])) ?? {}
    // What can be done is judged by the claim's detail, not by its entry in the list, which gives
    // only the id. Without a claim no detail is asked for.
    const action = id && pick(marketClaimActions(await sees('vexo_shopping_market.refund_detail', { id })))
    if (action === 'cancel') await taps('vexo_shopping_market.refund_cancel', { refund_id: id })
    if (action === 'send') await taps('vexo_shopping_market.refund_express', wayBack(life, id))
  },
  async exchangesOfPartner(life) {
    const { sees, taps, pick, time } = life
    const all = (await sees('jd.after_sales_list')) as PartnerClaim[]
    // The first exchange that can still be cancelled. If it isn't cancelled this time, the habit
    // goes on to ask for a new one.
    const asked = all.find((claim) => partnerClaimActions(claim).includes('cancel'))
    if (asked && pick([true, false])) return void (await taps('jd.cancel_after_sales', asked))
    const goods = pick(all.filter(isExchangeOpen))
    // The service is asked first whether these goods can be exchanged at all; without a yes
    // nothing is sent.
    if (!goods || !(await sees('jd.query_afs_enable', goods))) return
    // The day and its first slot are both worked out from the shop's clock, so that the slot fits
    // the time at which it is asked for.
    const day = pick(pickUpDays(time.now))
    const { consignee_name: name, consignee_mobile: phone, consignee_address: afs_address } = consigneeOf(life)
    await taps('jd.after_sales_lunch', {
      child_order_sn: goods.child_order_sn,
      reason: '破损',
      question_desc: '盒子破了',
      question_img: [await life.photographs()],
      ...{ name, phone, afs_address },
      pick_up_date: pickUpText(day, slotsOf(day, time.now)[0]),
    })
  },

  /** Has prizes sent home. */
  async ships({ sees, taps, canPay, pays, pick }) {
    const series = pick(await sees('question.bagCategoryList'))
    if (!series) return
    const { lottery_data_tj: prizes } = await sees('blind_box.get_detail', series as object)
    // Locked prizes stay in the bag, so what `locksPrizes` does narrows the choice here.
    const chosen = pick(prizes.filter((prize: any) => is(prize.can_delivery) && !is(prize.isLock)))
    if (!chosen) return
    // Either one piece or as many as there are, up to what one parcel order may hold. With 3 in
    // the bag that is 1 or 3, provided the limit is no lower.
    const pack_order = JSON.stringify([{ ...chosen, num: pick([1, Math.min(chosen.num, LARGEST_PACK_ORDER)]) }])
    const postage_coupon_id = pick(await sees('disassemble_cards.postageCoupon'))?.id ?? 0
    // The quote depends on the prizes and the coupon, so the order below repeats both and brings
    // back the quote's token and price.
    const quote = await sees('blind_box.pack_order', { pack_order, postage_coupon_id })
    const { address, token, express_price, needPay } = quote
    if (!address || (needPay && !(await canPay()))) return
    const form = { pack_order, address: JSON.stringify(address), token, express_price, order_no: '', postage_coupon_id }
    const answer = await taps('blind_box.complete_order', form)
    await pays(answer)
    if (answer.code !== codes.paymentDue) return
    const { status, token: proof } = await sees('blind_box.express_info', { order_no: answer.msg })
    // After payment the order is sent again with its number, and with the token from
    // `express_info` in place of the quote's. Any status but 2 leaves it at that.
    if (is(status, 2)) await taps('blind_box.complete_order', { ...form, order_no: answer.msg, token: proof })
  },
  /** Turns prizes into goods, cards or money. */
  async advances(life) {
    const { sees, taps, pick, person, world } = life
    const goods = pick([...world.goods.front.goods, ...world.advancements.offers, ...world.goods.partner.goods])
    // Only partner goods have a `sku` here, and they go by the id of their first style. All others
    // go by their own id, and the missing `sku` later marks them as such.
    const sku = world.goods.partner.byId(goods.id) && (goods as Goods).styles[0]
    const advance_id = sku?.id ?? goods.id
    const bag = await sees('disassemble_cards.get_advance_bag', { advance_id })
    // Without enough prizes in the bag for these goods the habit ends here.
    const chosen = bag && enoughOf(bag)
    if (!chosen) return
    const [to, sku_id, sku_num, uuids] = [consigneeOf(life), advance_id, chosen.num, base64(chosen.ids)]
    // Goods without a `sku` can only be exchanged. Partner goods may go this way too, or be saved
    // for later, or be sent out at once.
    if (!sku || pick([true, false]))
      return void (await taps('blind_box.advance_exchange', { ...to, advance_id, uuids, username: '我', account: '1' }))
    const { totalFreight: price } = await sees('jd.freight', { addressDetailStr: to.consignee_address, sku_id, sku_num })
    if (pick([true, false])) return void (await taps('jd.save_advance', { sku_id, uuids }))
    // The freight is paid from the beans alone here: if they don't cover it, nothing is sent, and
    // nobody is asked to pay outside.
    if (toCents(price) <= person.purse.beans)
      await taps('jd.Jd_send_out_order_merge', { ...to, sku_id, sku_num, uuids, price }, { total: price })
  },
  /** The same goods for points and 岚豆. */
  async buysFromFront({ taps, pick, world }) {
    const { id: advance_id, styles } = pick(world.goods.front.goods)
    const { id: detail_id, stock, worth } = world.advancements.find(advance_id, pick(styles).id)
    const form = { advance_id, detail_id, uuids: '', useIntegral: 1, useBalance: pick([0, 1]) }
    // Goods that are out of stock aren't asked for. The total is told in yuan, while `worth` is in
    // cents.
    if (stock) await taps('blind_box.advance_exchange', form, { total: inYuan(worth) })
  },
  /** Keeps a prize from being used, or lets it go again. */
  async locksPrizes({ sees, taps, pick }) {
    const series = pick(await sees('question.bagCategoryList'))
    const prize = series && pick((await sees('blind_box.get_detail', series as object)).lottery_data_tj)
    // The flag is the opposite of the present state, so picking the same prize twice unlocks it
    // again.
    if (prize) await taps('blind_box.bag_lock', { goods_id: prize.goods_id, is_lock: is(prize.isLock) ? 0 : 1 })
  },
  /** Lives somewhere else from now on. */
  async moves(life) {
    const { id, province_id, city_id, district_id, name, mobile } = homeOf(life)
    const form = { name, mobile, province_id, city_id, district_id, detail: '新家2号', type: addressTypes.region }
    const { data } = await life.taps('user.address', form)
    // The old address is removed last, and only if the new one was accepted; the other way round,
    // a refusal would leave the person without a home for the habits that follow.
    if (!data) return
    await life.taps('user.address_default', { id: data.id, is_default: 1, type: addressTypes.region })
    await life.taps('user.address_destroy', { id })
  },
  async composes({ sees, taps, pick }) {
    const series = pick(await sees('blind_box.compose_config'))
    if (!series) return
    const { series_id, goods_alias } = series
    const own = await sees('blind_box.my_compose_list', { series_id, goods_alias: goods_alias[0].goods_alias })
    // Turns counts into single pieces: 2 of goods 7 and 1 of goods 9 become [7, 7, 9], of which
    // the first three are sent as "7,7,9". With fewer than three pieces just those are sent, and
    // the review decides.
    const goods = own.flatMap(({ goods_id, num }: any) => Array(num).fill(goods_id))
    const told = await taps('blind_box.review', { series_id, goods_id: goods.slice(0, 3).join() })
    // The review's `rules` stand beside its `data`, not in it, and both go back to start the
    // composing. Without data there is nothing to start.
    if (told.data) await taps('blind_box.start_compose', { rules: JSON.stringify(told.rules), user_bug_hot_list: told.data })
  },
}
