import { expect } from 'vitest'
import { codes, type ApiResponse } from '../../src/domain/api-response'
import { standings } from '../../src/domain/draws/queue'
import { saleStates } from '../../src/domain/draws/series'
import { endpoints, type EndpointName } from '../../src/domain/endpoints'
import { is } from '../../src/domain/flags'
import type { MarketCartLine } from '../../src/domain/goods/market-goods'
import { inYuan, toCents } from '../../src/domain/money/money'
import { addressTypes } from '../../src/domain/parcels/address'
import { pickUpDays, pickUpText, slotsOf } from '../../src/domain/parcels/pick-up'
import { marketClaimActions, marketClaimTabs, type MarketClaimEntry } from '../../src/domain/sales/market-claim'
import { isReturnable, marketActions, marketClaim, marketTabs, type MarketOrder } from '../../src/domain/sales/market-order'
import { ownClaimActions, ownClaimChoices, type OwnClaim, type ReturnLine } from '../../src/domain/sales/own-claim'
import { buyerActions, claimable, stageOf, type OwnOrder } from '../../src/domain/sales/own-order'
import { isExchangeOpen, partnerClaimActions, type PartnerClaim } from '../../src/domain/sales/partner-claim'
import { partnerStates, sentActions, type SentOrder, type WaitingOrder } from '../../src/domain/sales/partner-order'
import { findHandler } from '../endpoints/index'
import { methodsOf } from '../methods'
import type { Goods } from '../world/goods/goods'
import type { Habits, Life } from './life'

/** What somebody orders on a page, and the price that it names. */
interface Page {
  name: EndpointName
  data: object
  total?: string
  parts?: Record<string, string>
}

const homeOf = ({ world, person }: Life) => world.addresses.defaultOf(person.id)!
const consigneeOf = (life: Life) => {
  const { name, mobile, address } = homeOf(life)
  return { consignee_name: name, consignee_mobile: mobile, consignee_address: address }
}
const base64 = (ids: readonly number[]) => btoa(JSON.stringify(ids))

/** The same through the cart, with what lay there before. */
async function outOfCart({ does, sees }: Life, wanted: object[]) {
  for (const goods of wanted) await does('vexo_shopping_market.add', goods)
  const { data: lines } = await sees('vexo_shopping_market.list')
  return (lines as MarketCartLine[])
    .filter(({ trouble }) => !trouble)
    .map(({ id: cart_id, goods_id, rule_id, goods_num: num }) => ({ cart_id, goods_id, rule_id, num }))
}

/** One that fits what is bought, and what is left to pay with it. */
async function couponFor({ sees, pick }: Life, goods: object, price: string) {
  const { coupon_list_can_use: fitting } = await sees('jd.user_coupon_jd', { ...goods, payTotal: price })
  const { id: coupon_id = 0, sub_price: coupon_discount_price = 0 } = pick([undefined, ...fitting]) ?? {}
  return { coupon_id, coupon_discount_price, total: inYuan(Math.max(0, toCents(price) - toCents(coupon_discount_price))) }
}

/** Half of them want what has come last, which is also what the owner works on. */
const choose = <T>({ pick, oneIn }: Life, goods: readonly T[]) => pick(oneIn(2) ? goods.slice(-8) : goods)

/** Everywhere that goods are sold; nothing where a page says that they can't be had. */
const checkouts = {
  async mall(life) {
    const goods = choose(life, life.world.goods[life.pick(['mall', 'mall', 'points'] as const)].goods)
    const goods_list = [{ id: goods.id, goods_attr_id: life.pick(goods.styles).id, num: life.pick([1, 1, 2]) }]
    const [located] = life.world.addresses.of(life.person.id, { type: addressTypes.located })
    const merchant = { mch_id: 0, goods_list, store_id: life.pick([1, 2]), address_id: located.id }
    const coupons = await life.sees('order.usable_coupon_list', { form_data: JSON.stringify(merchant) })
    const list = [{ ...merchant, user_coupon_id: life.pick(coupons?.list ?? [])?.id ?? 0 }]
    const data = { form_data: JSON.stringify({ address_id: homeOf(life).id, list }) }
    const shown = await life.sees('mch.order_preview', data)
    if (!shown || shown.list[0].goods_list[0].address_disabled) return undefined
    return {
      name: goods.points ? 'integral_mall.order_submit' : 'mch.order_submit',
      data,
      total: shown.total_price,
      parts: { points: String(shown.total_integral) },
    }
  },
  async market(life) {
    const { goods } = life.world.goods.market
    const special = goods.filter(({ preSale, limit }) => preSale || (limit && life.oneIn(4)))
    const chosen = life.pick([[choose(life, special)], [choose(life, goods)], [choose(life, goods), choose(life, goods)]])
    const wanted = chosen.map(({ id, least, styles }) => ({
      goods_id: id,
      rule_id: life.pick(styles).id,
      num: least + life.pick([0, 0, 1]),
    }))
    const data = {
      goods: life.oneIn(3) ? await outOfCart(life, wanted) : wanted,
      address_id: homeOf(life).id,
      use_integral: life.pick([0, 1]),
      use_balance: life.pick([0, 1]),
    }
    const shown = await life.sees('vexo_shopping_market.trail', data)
    if (!data.use_integral && !data.use_balance && !(await life.canPay())) return undefined
    return shown && { name: 'vexo_shopping_market.create', data, parts: marketParts(shown) }
  },
  async partner(life) {
    const { id, styles, least } = choose(life, life.world.goods.partner.goods)
    const sku_info = JSON.stringify([{ sku_id: styles[0].id, sku_num: least }])
    const consignee = consigneeOf(life)
    const shown = await life.sees('jd.change_area', { sku_info, addressDetailStr: consignee.consignee_address })
    if (!shown || styles[0].stock < least) return undefined
    const price = inYuan(styles[0].price * least + toCents(shown.totalFreight))
    const { total, ...coupon } = await couponFor(life, { goods_id: id }, price)
    return { name: 'jd.balance_pay', data: { ...consignee, sku_info, price, pay_type: 'multiple', ...coupon }, total }
  },
  async flashSale(life) {
    const { id: goods_id } = choose(life, life.world.goods.sale.goods)
    const shown = await life.sees('panicBuying.order_preview', { goods_id })
    if (!shown) return undefined
    const { total, ...coupon } = await couponFor(life, { goods_id }, shown.price)
    const data = { goods_id, address_id: homeOf(life).id, pay_type: 'multiple', ...coupon }
    return { name: 'panicBuying.order_submit', data, total }
  },
  async cards(life) {
    const { id: advance_id, styles } = life.pick(life.world.advancements.cards)
    const { id: detail_id, price: cents } = life.pick(styles)
    const price = inYuan(cents)
    const { total, ...coupon } = await couponFor(life, { advance_id }, price)
    return { name: 'market.card_coupon_place', data: { advance_id, detail_id, price, pay_type: 'multiple', ...coupon }, total }
  },
  /** The partner's own pages, which leave the payment to the app. */
  async partnerSite({ sees, canPay, visits, pick, world }) {
    const page = await visits('partner/order', { goods: pick(world.goods.mall.goods).id })
    const [, order_no] = /order_no: "(\w+)"/.exec(page) ?? []
    if (!order_no) return undefined
    const terms = { order_no, pay_type: 2, use_integral: pick([1, 2]), use_balance: pick([1, 2]) }
    const shown = await sees('newHome.tmallTrail', terms)
    if (shown.need_pay && !(await canPay())) return undefined
    const { use_balance: cash, use_integral: points, order_amount: total } = shown
    const prizes =
      pick([true, false]) && enoughOf({ ...(await sees('jd.avdance_stuff_v2', { price: total })), advance_total: total })
    if (prizes) return { name: 'newHome.createOrder', data: { order_no, pay_type: 1, material: prizes.ids.join() }, total }
    return { name: 'newHome.createOrder', data: terms, total, parts: { cash, points: String(points) } }
  },
  async counter(life) {
    const { data } = await life.sees('new_integral.integral_goods_list')
    const { id, integral, left_stock } = life.pick(data)
    if (!left_stock) return undefined
    const { name, mobile, address } = homeOf(life)
    return { name: 'new_integral.exchange', data: { id, name, mobile, address }, parts: { points: String(integral) } }
  },
} satisfies Record<string, (life: Life) => Promise<Page | undefined>>

/** Buys something in one of these. */
export const buysAt =
  (...places: (keyof typeof checkouts)[]) =>
  async (life: Life): Promise<void> => {
    const page = await checkouts[life.pick(places)](life)
    if (page) await life.pays(await life.taps(page.name, page.data, page))
  }

const marketParts = (trail: Record<string, string>) => ({
  goods: trail.totalPrice,
  freight: trail.postageFee,
  money: trail.realPay,
  beans: trail.balanceDiscount,
  points: String(toCents(trail.integralDiscount)),
})

interface Materials {
  all_bags: { uuids: number[]; cost_price: string }[]
  /** What one of it costs, and how many can be had. */
  advance_total: string
  max_num?: number
}

/** The dearest prizes that cover what is to be had, as their numbers travel, and how many that brings; nothing where they don't. */
function enoughOf({ all_bags, advance_total, max_num = 1 }: Materials) {
  const pieces = all_bags.flatMap(({ uuids, cost_price }) => uuids.map((id) => ({ id, worth: toCents(cost_price) })))
  const price = toCents(advance_total)
  let value = 0
  const chosen = pieces.reverse().filter(({ worth }) => value < price && (value += worth))
  if (!max_num || value < price) return undefined
  return { ids: chosen.map(({ id }) => id), num: Math.min(max_num, Math.floor(value / price)) }
}

export const wayBack = ({ person, oneIn }: Life, refund_id: unknown) => ({
  refund_id,
  refund_phone: person.mobile,
  refund_express: `YT${oneIn(2)}`,
  refund_express_name: '圆通',
})

/** As many draws of a box as its page offers, in their turn where others wait, too. */
async function drawFrom({ sees, does, taps, canPay, pays, pick, oneIn }: Life, wanted: { series_id: number; box_id: number }) {
  const { series_id } = wanted
  const page = await sees('blind_box.boxes', wanted)
  if (!page || !is(page.series_data.status, saleStates.onSale)) return
  const { box_id, cardRemain, can_buy_all, need_queue } = page.currentBoxesData
  const at = { series_id, box_id }
  const standing = need_queue ? (await does('blind_box.join_queue', at)).queue_status : standings.turn
  if (standing !== standings.turn) return oneIn(2) && void (await does('blind_box.out_queue', at))
  const offered = page.btnNumChecked.map(Number).filter((count: number) => count <= cardRemain)
  const num = pick([...offered, ...(is(can_buy_all) ? [cardRemain] : [])])
  if (!num) return
  const { s_open_times, time_data } = page.times_setting
  const times = pick([1, 1, ...(is(s_open_times) ? time_data.map(Number) : [])])
  const mayLock = is(page.lock_box_data.can_use_lock_box) && !page.lock_box_data.lock_user_current
  if (mayLock && oneIn(2)) await taps('blind_box.start_lock_box', at)

  const { coupon_list_can_use: coupons } = await sees('blind_box.user_coupon', {
    series_id,
    payTotal: page.series_data.price * num * times,
  })
  const [coupon] = oneIn(2) ? coupons : []
  const [card] = coupon ? [] : (await sees('blind_box.get_my_valid_prop')).available
  const choice = {
    ...at,
    type: 2,
    num,
    times,
    use_pulse: pick([1, 2]),
    user_coupon_id: coupon?.id ?? 0,
    prop_id: card?.id ?? 0,
  }
  const price = await sees('order.trail', choice)
  if (!price) return
  const pay_type = pick([...((await canPay()) ? ['app_alipay'] : []), 'market', 'bag'])
  const form = { ...choice, pay_type, userBalance: price.userBalance }
  const { data: order } = await taps('order.create_order', form, { total: price.totalAmount })
  if (!order) return
  const bill = await taps('order.pay', { order_no: order.order_no, pay_type })
  // It can be paid from a purse, too, while the cashier stands open.
  if (oneIn(6)) await does('order.pay', { order_no: order.order_no, pay_type: pick(['market', 'bag']) })
  await pays(bill)
  await sees('order.get_result', { order_no: order.order_no })
}

/** What people do in the shop, asked as the app asks it. Whoever lets them do something new adds it here. */
export const buying: Habits = {
  /** Some go on as long as it is fun. */
  async draws(life) {
    const at = { series_id: life.pick(life.world.series).id, box_id: life.pick([0, 0, 1, 2, 3]) }
    do await drawFrom(life, at)
    while (life.oneIn(2))
  },
  async buysAhead({ sees, taps, canPay, pays, pick, world }) {
    if (!(await canPay())) return
    const choice = { type: 1, series_id: pick(world.series).id, num: pick([1, 5, 10]), use_pulse: pick([1, 2]) }
    const price = await sees('order.trail', choice)
    if (!price) return
    const form = { ...choice, pay_type: 'app_alipay', userBalance: price.userBalance }
    const { data: order } = await taps('order.create_order', form, { total: price.totalAmount })
    if (order) await pays(await taps('order.pay', { order_no: order.order_no, pay_type: 'app_alipay' }))
  },
  async opensDraws({ sees, does, pick }) {
    const { data } = await sees('order.my_box')
    if (!data.length) return
    const { series_id, t_total } = pick(data)
    await does('order.open_box', { series_id, num: pick([1, t_total]) })
  },

  buys: buysAt(...(Object.keys(checkouts) as (keyof typeof checkouts)[])),
}

/** What becomes of it afterwards: whatever their lists offer. */
/** Whatever is asked by an address alone. Whoever ends their login there removes their account. */
const pages = Object.entries(endpoints)
  .flatMap(([group, keys]) => keys.map((key) => `${group}.${key}` as EndpointName))
  .filter((name) => findHandler(name) && methodsOf(name)[0] === 'GET' && name !== 'app_api.log_out')

export const owning: Habits = {
  /** Opens some page or other, about something that may have been theirs. No answer fails, whatever has become of it. */
  async looksAround({ sees, pick, world, person }) {
    const own = [...world.sales.of(person), ...world.claims.of(person), ...world.lottery.shipments.of(person)].slice(0, 6)
    for (let page = 0; page < 6; page++) {
      const [order, series, goods] = [pick(own), pick(world.series), pick(world.goods.mall.goods)]
      const id = pick([order?.id, order?.id, series.id, goods.id]) ?? 0
      const about = { order_id: order?.id ?? 0, order_no: order?.no ?? '', series_id: series.id, goods_id: goods.id }
      await sees(pick(pages), { id, ...about, box_id: 1, type: pick([0, 1, 2, 3]), status: pick([0, 1, 2, 3, 4]), page: 1 })
    }
  },
  async paysAtLast({ paysAtLast }) {
    await paysAtLast()
  },
  /** Whoever asks what became of an order hears how it stands now, as the list does. */
  async looksBack({ looksBack, sees }) {
    const order = (await looksBack())?.order
    const listed = ((await sees('new_order.list')) as OwnOrder[]).find(({ order_no }) => order_no === order?.no)
    if (listed) expect(order?.state).toBe({ closed: 'closed', unpaid: 'unpaid' }[stageOf(listed) as string] ?? 'paid')
  },
  async seesToOrders({ sees, taps, pays, pick }) {
    const order = pick((await sees('new_order.list')) as OwnOrder[])
    const action = order && pick(buyerActions(order))
    const { id } = order ?? {}
    if (action === 'cancel') await taps('order.cancel', { id }, { method: 'GET' })
    if (action === 'confirm') await taps('order.confirm', { id })
    if (action === 'appraise') {
      const appraiseData = JSON.stringify(
        order.detail.map((line) => ({ id: line.id, content: '很好', grade_level: 3, pic_list: [] })),
      )
      await taps('order.appraise', { order_id: id, appraiseData }, { method: 'POST' })
    }
    if (action === 'pay') {
      const { data } = await taps('order.list_pay_data', { id })
      await pays({ data: { pay_id: data?.id } } as ApiResponse)
    }
  },
  async seesToMarketOrders({ sees, taps, canPay, pays, pick }) {
    const tabs = await Promise.all(marketTabs.map(({ id }) => sees('vexo_shopping_market.shop_list', { status: id })))
    const order = pick(tabs.flatMap(({ data }) => data as MarketOrder[]))
    const action = order && pick(marketActions(order))
    const { id, status, detail } = order ?? {}
    if (action === 'cancel') await taps('vexo_shopping_market.order_cancel', { id })
    if (action === 'receive') await taps('vexo_shopping_market.received', { id })
    if (action === 'pay') {
      const terms = { id, use_balance: pick([0, 1]), use_integral: pick([0, 1]) }
      const trail = await sees('vexo_shopping_market.repay_trail', terms)
      const isPayable = terms.use_balance || terms.use_integral || (await canPay())
      if (trail && isPayable) await pays(await taps('vexo_shopping_market.re_create', terms, { parts: marketParts(trail) }))
    }
    if (action === 'claim') {
      const chosen = detail.filter((goods) => isReturnable(goods) && pick([true, true, false]))
      if (!chosen.length) return
      const { scaleType: refund_type, ...claim } = marketClaim({ id: id!, status: status ?? null }, detail, chosen)
      const wish = { ...claim, refund_type }
      if (!(await sees('vexo_shopping_market.refund_trail', wish))) return
      await taps('vexo_shopping_market.refund_apply', { ...wish, apply_refund_reason: '不喜欢' })
    }
  },
  async seesToPartnerOrders(life) {
    const { sees, taps, canPay, pays, pick, oneIn, person } = life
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
      if (toCents(price) > person.purse.beans && !(await canPay())) return
      const form = { ...consignee, order_sn: [order_sn], price }
      const answer = await taps('jd.send_out_order', form, { total: price })
      await pays(answer)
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
    if (claimable(order) === 'order') {
      if (is(detail.cancel_status, 0)) await taps('order.cancel', { id, cause: '不想要了' }, { method: 'POST' })
      return
    }
    const line = pick((detail.detail as ReturnLine[]).filter(({ obstacle }) => !obstacle))
    if (!line) return
    const { type } = pick(ownClaimChoices(line))
    const form = { id, detail_id: line.id, type, cause: '其他', refund_price: line.refund_price_text }
    await taps('order.refund', { ...form, image_list: [await life.photographs()] })
  },
  async seesToClaims(life) {
    const { sees, taps, pick } = life
    const { list } = await sees('order.list')
    const claim = pick((list as { refund_list: OwnClaim[] }[]).flatMap(({ refund_list }) => refund_list))
    const action = claim && pick(ownClaimActions(claim))
    if (action === 'withdraw') await taps('order.refund_cancel', { refund_id: claim.id })
    if (action === 'send') await taps('order.refund_express', wayBack(life, claim.id))
  },
  async seesToMarketClaims(life) {
    const { sees, taps, pick } = life
    const tabs = await Promise.all(marketClaimTabs.map(({ id }) => sees('vexo_shopping_market.refund_list', { status: id })))
    const { id } = pick(tabs.flatMap(({ data }) => data as MarketClaimEntry[])) ?? {}
    const action = id && pick(marketClaimActions(await sees('vexo_shopping_market.refund_detail', { id })))
    if (action === 'cancel') await taps('vexo_shopping_market.refund_cancel', { refund_id: id })
    if (action === 'send') await taps('vexo_shopping_market.refund_express', wayBack(life, id))
  },
  async exchangesOfPartner(life) {
    const { sees, taps, pick, time } = life
    const all = (await sees('jd.after_sales_list')) as PartnerClaim[]
    const asked = all.find((claim) => partnerClaimActions(claim).includes('cancel'))
    if (asked && pick([true, false])) return void (await taps('jd.cancel_after_sales', asked))
    const goods = pick(all.filter(isExchangeOpen))
    if (!goods || !(await sees('jd.query_afs_enable', goods))) return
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
    const chosen = pick(prizes.filter((prize: any) => is(prize.can_delivery) && !is(prize.isLock)))
    if (!chosen) return
    const pack_order = JSON.stringify([{ ...chosen, num: pick([1, chosen.num]) }])
    const postage_coupon_id = pick(await sees('disassemble_cards.postageCoupon'))?.id ?? 0
    const quote = await sees('blind_box.pack_order', { pack_order, postage_coupon_id })
    const { address, token, express_price, needPay } = quote
    if (needPay && !(await canPay())) return
    const form = { pack_order, address: JSON.stringify(address), token, express_price, order_no: '', postage_coupon_id }
    const answer = await taps('blind_box.complete_order', form)
    await pays(answer)
    if (answer.code !== codes.paymentDue) return
    const { status, token: proof } = await sees('blind_box.express_info', { order_no: answer.msg })
    if (is(status, 2)) await taps('blind_box.complete_order', { ...form, order_no: answer.msg, token: proof })
  },
  /** Turns prizes into goods, cards or money. */
  async advances(life) {
    const { sees, taps, pick, person, world } = life
    const goods = pick([...world.goods.front.goods, ...world.advancements.offers, ...world.goods.partner.goods])
    const sku = world.goods.partner.byId(goods.id) && (goods as Goods).styles[0]
    const advance_id = sku?.id ?? goods.id
    const bag = await sees('disassemble_cards.get_advance_bag', { advance_id })
    const chosen = bag && enoughOf(bag)
    if (!chosen) return
    const [to, sku_id, sku_num, uuids] = [consigneeOf(life), advance_id, chosen.num, base64(chosen.ids)]
    if (!sku || pick([true, false]))
      return void (await taps('blind_box.advance_exchange', { ...to, advance_id, uuids, username: '我', account: '1' }))
    const { totalFreight: price } = await sees('jd.freight', { addressDetailStr: to.consignee_address, sku_id, sku_num })
    if (pick([true, false])) return void (await taps('jd.save_advance', { sku_id, uuids }))
    if (toCents(price) <= person.purse.beans)
      await taps('jd.Jd_send_out_order_merge', { ...to, sku_id, sku_num, uuids, price }, { total: price })
  },
  /** The same goods for points and 岚豆. */
  async buysFromFront({ taps, pick, world }) {
    const { id: advance_id, styles } = pick(world.goods.front.goods)
    const { id: detail_id, stock, worth } = world.advancements.find(advance_id, pick(styles).id)
    const form = { advance_id, detail_id, uuids: '', useIntegral: 1, useBalance: pick([0, 1]) }
    if (stock) await taps('blind_box.advance_exchange', form, { total: inYuan(worth) })
  },
  async composes({ sees, taps, pick }) {
    const series = pick(await sees('blind_box.compose_config'))
    if (!series) return
    const { series_id, goods_alias } = series
    const own = await sees('blind_box.my_compose_list', { series_id, goods_alias: goods_alias[0].goods_alias })
    const goods = own.flatMap(({ goods_id, num }: any) => Array(num).fill(goods_id))
    const told = await taps('blind_box.review', { series_id, goods_id: goods.slice(0, 3).join() })
    if (told.data) await taps('blind_box.start_compose', { rules: JSON.stringify(told.rules), user_bug_hot_list: told.data })
  },
}
