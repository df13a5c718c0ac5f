/*
 * Turns a random choice of goods into an order as a page would send it. `buysAt` picks a place and
 * runs its checkout, which gathers what the order needs and gives back the endpoint, the request
 * data and the amounts shown; these go through `life.taps`, whose answer goes on to `life.pays`. A
 * checkout that gives back undefined ends the purchase before its order is sent. Sums are worked
 * out in cents and sent in yuan, so `toCents` and `inYuan` stand wherever the two meet.
 */
import type { EndpointName } from '../../src/domain/endpoints'
import type { MarketCartLine } from '../../src/domain/goods/market-goods'
import { inYuan, toCents } from '../../src/domain/money/money'
import { addressTypes } from '../../src/domain/parcels/address'
import type { Life } from './life'

/** What somebody orders on a page, and the price that it names. */
interface Page {
  name: EndpointName
  data: object
  total?: string
  parts?: Record<string, string>
}

/**
 * Takes the first address on the person's list. Whoever shops needs at least one, since the
 * callers read its fields without asking.
 */
export const homeOf = ({ world, person }: Life) => world.addresses.of(person.id)[0]
export const consigneeOf = (life: Life) => {
  const { name, mobile, address } = homeOf(life)
  return { consignee_name: name, consignee_mobile: mobile, consignee_address: address }
}
/**
 * Encodes the JSON text of the list, not its bare numbers: [1,2] becomes "WzEsMl0=".
 */
export const base64 = (ids: readonly number[]) => btoa(JSON.stringify(ids))

/** The same through the cart, with what lay there before. */
async function outOfCart({ does, sees }: Life, wanted: object[]) {
  // One after another, so that every line lies in the cart before the list is read below.
  for (const goods of wanted) await does('vexo_shopping_market.add', goods)
  const { data: lines } = await sees('vexo_shopping_market.list')
  // Lines with trouble stay behind in the cart. The others change their names for the order: `id`
  // becomes `cart_id`, and `goods_num` becomes `num`.
  return (lines as MarketCartLine[])
    .filter(({ trouble }) => !trouble)
    .map(({ id: cart_id, goods_id, rule_id, goods_num: num }) => ({ cart_id, goods_id, rule_id, num }))
}

/** One that fits what is bought, and what is left to pay with it. */
async function couponFor({ sees, pick }: Life, goods: object, price: string) {
  const { coupon_list_can_use: fitting } = await sees('jd.user_coupon_jd', { ...goods, payTotal: price })
  // The undefined entry lets somebody go without a coupon though some would fit; both fields then
  // fall back to 0, which leaves the price as it was.
  const { id: coupon_id = 0, sub_price: coupon_discount_price = 0 } = pick([undefined, ...fitting]) ?? {}
  // 2000 cents less a coupon of 550 leave 1450. A coupon that is worth more than the price brings
  // it down to 0, not below.
  return { coupon_id, coupon_discount_price, total: inYuan(Math.max(0, toCents(price) - toCents(coupon_discount_price))) }
}

/** Half of them want what has come last, which is also what the owner works on. */
const choose = <T>({ pick, oneIn }: Life, goods: readonly T[]) => pick(oneIn(2) ? goods.slice(-8) : goods)

/** Everywhere that goods are sold; nothing where a page says that they can't be had. */
const checkouts = {
  async mall(life) {
    const goods = choose(life, life.world.goods[life.pick(['mall', 'mall', 'points'] as const)].goods)
    const goods_list = [{ id: goods.id, goods_attr_id: life.pick(goods.styles).id, num: life.pick([1, 1, 2]) }]
    // The coupons are asked for with a located address, while the order itself goes to the first
    // one, so a person needs an address of that type, too.
    const [located] = life.world.addresses.of(life.person.id, { type: addressTypes.located })
    const merchant = { mch_id: 0, goods_list, store_id: life.pick([1, 2]), address_id: located.id }
    const coupons = await life.sees('order.usable_coupon_list', { form_data: JSON.stringify(merchant) })
    // Without an answer or a fitting coupon the id is 0. The same merchant's part is sent again,
    // now with the coupon in it.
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
    // Goods in presale are always among these, limited ones only when a draw of one in four lets
    // them in.
    const special = goods.filter(({ preSale, limit }) => preSale || (limit && life.oneIn(4)))
    // All three baskets are filled before one is picked. The last holds two choices, which may
    // fall on the same goods.
    const chosen = life.pick([[choose(life, special)], [choose(life, goods)], [choose(life, goods), choose(life, goods)]])
    // Nobody asks for fewer than the goods allow: with a `least` of 3 the number is 3 or 4.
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
    // Only a purchase that uses neither points nor balance depends on `canPay`. The preview has
    // been read by then in any case.
    if (!data.use_integral && !data.use_balance && !(await life.canPay())) return undefined
    return shown && { name: 'vexo_shopping_market.create', data, parts: marketParts(shown) }
  },
  async partner(life) {
    const { id, styles, least } = choose(life, life.world.goods.partner.goods)
    const sku_info = JSON.stringify([{ sku_id: styles[0].id, sku_num: least }])
    const consignee = consigneeOf(life)
    const shown = await life.sees('jd.change_area', { sku_info, addressDetailStr: consignee.consignee_address })
    // Stops where the area gets no answer, or where the first style has fewer pieces than the
    // smallest number that can be bought.
    if (!shown || styles[0].stock < least) return undefined
    // Goods are priced in cents, freight comes in yuan: two pieces at 1500 and a freight of 8 yuan
    // make 3800 cents.
    const price = inYuan(styles[0].price * least + toCents(shown.totalFreight))
    // `total` is what the page shows after the coupon and stays out of the request, whose `price`
    // is the one before it.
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
    // No preview here: the price comes straight from the style, and only the coupons are asked
    // for.
    const { id: advance_id, styles } = life.pick(life.world.advancements.cards)
    const { id: detail_id, price: cents } = life.pick(styles)
    const price = inYuan(cents)
    const { total, ...coupon } = await couponFor(life, { advance_id }, price)
    return { name: 'market.card_coupon_place', data: { advance_id, detail_id, price, pay_type: 'multiple', ...coupon }, total }
  },
  /** The partner's own pages, which leave the payment to the app. */
  async partnerSite({ sees, canPay, visits, pick, world }) {
    const page = await visits('partner/order', { goods: pick(world.goods.mall.goods).id })
    // The number is read out of the page's own script text. Without a match the empty list leaves
    // it undefined, and the purchase ends.
    const [, order_no] = /order_no: "(\w+)"/.exec(page) ?? []
    if (!order_no) return undefined
    const terms = { order_no, pay_type: 2, use_integral: pick([1, 2]), use_balance: pick([1, 2]) }
    const shown = await sees('newHome.tmallTrail', terms)
    if (shown.need_pay && !(await canPay())) return undefined
    const { use_balance: cash, use_integral: points, order_amount: total } = shown
    // False when nobody cares to pay with prizes, undefined when theirs don't suffice; either way
    // the order goes on with `terms`. `advance_total` comes last, so it replaces one in the
    // answer.
    const prizes =
      pick([true, false]) && enoughOf({ ...(await sees('jd.avdance_stuff_v2', { price: total })), advance_total: total })
    // Prizes go as one text with commas, such as "12,15", and with another `pay_type` than in
    // `terms`.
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

export const places = Object.keys(checkouts) as (keyof typeof checkouts)[]

/** Buys something in one of these. */
export const buysAt =
  (...some: typeof places) =>
  async (life: Life): Promise<void> => {
    // Picks anew at each call, so one habit made for several places can lead to a different one
    // every time.
    const page = await checkouts[life.pick(some)](life)
    // The page goes along as a third argument, so that its `total` and `parts` travel beside the
    // request and not in it.
    if (page) await life.pays(await life.taps(page.name, page.data, page))
  }

/**
 * Renames the amounts of a market preview. Points are counted in cents of their discount: 1.25
 * yuan off are "125".
 */
export const marketParts = (trail: Record<string, string>) => ({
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
export function enoughOf({ all_bags, advance_total, max_num = 1 }: Materials) {
  // One entry for each single prize: a bag with three uuids gives three, each worth the full
  // `cost_price`.
  const pieces = all_bags.flatMap(({ uuids, cost_price }) => uuids.map((id) => ({ id, worth: toCents(cost_price) })))
  const price = toCents(advance_total)
  let value = 0
  // Nothing is sorted here: the dearest come first only if `all_bags` lists them last. The filter
  // adds up as it goes and stops taking once the price is reached. For 1000, prizes of 300, 500
  // and 800 give 800 and 500, and 300 is left.
  const chosen = pieces.reverse().filter(({ worth }) => value < price && (value += worth))
  if (!max_num || value < price) return undefined
  // What lies above the price can bring more than one: a single prize worth 2500 against 1000
  // gives 2, if `max_num` allows it.
  return { ids: chosen.map(({ id }) => id), num: Math.min(max_num, Math.floor(value / price)) }
}
