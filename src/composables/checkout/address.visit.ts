/*
 * Drives a simulated phone through several checkouts and checks which address an order ends up
 * with. The openers pick goods from the simulated world and give the route of a checkout for them.
 * `chosen` takes a visit up to the tap on the order button right after a new address was chosen,
 * and `isSentThere` says yes to the question and reads the order from the world's sales. The last
 * test walks the same path by itself, because its address has to change between the question and
 * the yes.
 */
import { expect, test } from 'vitest'
import { api } from '@/core/asking/api'
import type { EndpointName } from '@/domain/endpoints'
import { shipmentPage } from '@/domain/goods/points-mall'
import { paramsText } from '@/domain/params'
import type { Address } from '@/domain/parcels/address'
import { linkTo } from '@/kit/query'
import type { World } from '../../../service/world'
import type { Goods } from '../../../service/world/goods/goods'
import { emptyPage, visit, type Visit } from '../../../tests/visit'

type Addresses = World['addresses']

/** In ms: who comes back has tapped by then. */
const LATE = 1000

const DEFAULT_ADDRESS = 'blind_box.pack_order'

/**
 * The first style is checked on its own because the openers order exactly that one: a stock of 30
 * in all doesn't help when `styles[0]` has 5 left.
 */
const plain = ({ stock, limit, preSale, price, noDeliveryTo, styles }: Goods) =>
  !limit && !preSale && !noDeliveryTo.length && price < 9000 && stock > 20 && styles[0].stock > 5

const openPoints = ({ goods }: World) => {
  const [{ id, name, points }] = goods.limited.goods
  return shipmentPage({ id, goods_pic: '', goods_name: name, integral: points!, left_stock: 1 })
}
const openMarket = ({ goods }: World) => {
  const { id, styles } = goods.market.goods.find(plain)!
  const line = { goods_id: id, goods_num: '1', rule_id: styles[0].id, id: '0' }
  return linkTo('/plugins/jingdong/vexo-shopping-order/vexo-shopping-order', { params: paramsText({ arr: [line] }) })
}
/** For points: what costs money is confirmed where it is paid. */
const openMall = ({ goods }: World) => {
  const { id, styles } = goods.points.goods.find((one) => plain(one) && !one.price && one.delivery === 'express')!
  const mch_list = [{ mch_id: 0, goods_list: [{ id, attr: [], num: 1, cart_id: 0, goods_attr_id: styles[0].id }] }]
  const { order_preview: preview_url, order_submit: submit_url } = api.integral_mall
  return linkTo('/pages/order-submit/order-submit', { mch_list, preview_url, submit_url })
}
const openPartner = ({ goods }: World) =>
  `/plugins/jingdong/goodsOrder/goodsOrder?sku_id=${goods.partner.goods.find(plain)!.styles[0].id}`
const openSale = ({ goods, now }: World) => {
  // The sale has begun and goes on for more than a minute, so that it can't end while the test is
  // still tapping.
  const onSale = ({ stock, flashSale }: Goods) => stock && flashSale!.from < now() && flashSale!.to! > now() + 60_000
  return `/plugins/flashSale/settlement/settlement?goods_id=${goods.sale.goods.find(onSale)!.id}`
}

/** Taps on 杭州市 and comes back to the checkout. */
async function choose(phone: Visit) {
  await phone.tap('收货地址')
  await phone.sees('手动添加')
  // Checkouts differ in where the choice is made. On the address page it is set in the world
  // itself and the checkout learns of it on the way back; elsewhere the entry is tapped where it
  // is listed.
  if (phone.route() === 'pages/address/address') {
    const { id } = phone.world.addresses.of(phone.world.accounts.all[0].id).find(({ city }) => city === '杭州市')!
    phone.world.addresses.setDefault(phone.world.accounts.all[0].id, id, true)
    await phone.back()
  } else await phone.tap('杭州市')
}

/**
 * Name for the test's title, the request that the tests hold back or let fail, and the opener.
 */
const checkouts: [string, EndpointName, (world: World) => string][] = [
  ['points', DEFAULT_ADDRESS, openPoints],
  ['market', DEFAULT_ADDRESS, openMarket],
  ['partner', DEFAULT_ADDRESS, openPartner],
  ['flash sale', 'panicBuying.order_preview', openSale],
]

/** Somebody in a checkout who has just chosen 杭州市, before the answer that tells the page. */
async function chosen(open: (world: World) => string, before: (phone: Visit) => unknown) {
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [emptyPage('/pages/order/index/index')],
    world: ({ books, accounts }) => books.open(accounts.all[0], { beans: 90_000, points: 90_000 }),
  })
  void phone.page().$pages.open(open(phone.world))
  await phone.sees('徐汇区')
  await phone.sees(/合计：￥?\d/)
  if (phone.text().includes('使用岚豆：当前')) await phone.tap(/^使用岚豆/)
  // Only now, with the first address and a price on display, so that what is held back or fails is
  // asked after the choice and not while the page first loads.
  before(phone)
  await choose(phone)
  await phone.tap('确认订单')
  return phone
}

async function isSentThere(phone: Visit) {
  await phone.tap('确定')
  // The list is wrapped in another one because an empty list is truthy: `find` gives undefined
  // until there is an order, and `until` goes on waiting.
  const [order] = await phone.until(() => [phone.world.sales.of(phone.world.accounts.all[0])].find(({ length }) => length))
  expect(order.address?.address).toContain('杭州市')
}

test.each(checkouts)(
  'goods go to the address that was chosen last, though the page hears of it late: %s',
  async (_, asked, open) => {
    // `holds` is called at once and the timer gets what it returns, so the answer is let go after
    // 1000 ms, when the order button may have been tapped already.
    const phone = await chosen(open, ({ holds }) => setTimeout(holds(asked, 1), LATE))
    await isSentThere(phone)
  },
)

test.each(checkouts)('nothing goes to the address before while the new one is unknown: %s', async (_, asked, open) => {
  const phone = await chosen(open, ({ behaves }) => behaves(asked, 'unreachable'))
  await phone.sees(/网络开了会儿小差|系统繁忙/)
  // Without a button to cancel there is no question on the screen, so nothing can be confirmed for
  // the former address.
  expect(phone.text()).not.toContain('取消')
  phone.recovers(asked)
  // The failure may stand in a dialog that covers the order button; where it doesn't, there is
  // nothing to tap away.
  if (phone.text().includes('确定')) await phone.tap('确定')
  await phone.tap('确认订单')
  await isSentThere(phone)
})

/** What becomes of the address on another phone, and what the page says to that. */
const changes = {
  removed: { told: '该地址已被删除', change: ({ remove }: Addresses, owner: number, { id }: Address) => remove(owner, id) },
  changed: {
    told: '收货地址已变化，请确认后重新提交',
    // The id, name and mobile stay and only the place becomes that of the 杭州市 entry, so the order
    // still names an address that exists but now leads elsewhere.
    change({ of, save }: Addresses, owner: number, { id, name, mobile }: Address) {
      const { ids, detail } = of(owner).find(({ city }) => city === '杭州市')!
      save(owner, id, { name, mobile, ids, detail, type: 0, location: '', latitude: 0, longitude: 0 })
    },
  },
}

const throughTheBook = { mall: openMall, market: openMarket, 'flash sale': openSale }

// Three checkouts times two changes make six cases; the kind and the name come first because they
// fill the title.
test.each(
  Object.entries(throughTheBook).flatMap(([name, open]) =>
    Object.entries(changes).map(([kind, how]) => [kind, name, { open, ...how }] as const),
  ),
)(
  'an address that another phone has %s gets nothing, and the page goes on with how it stands now: %s',
  async (_, __, { open, told, change }) => {
    const phone = await visit('/pages/order-submit/map', {
      as: 'collector',
      pages: ['/pages/order/index/index', '/pages/order-submit/pay-result'].map(emptyPage),
      world: ({ books, accounts }) => books.open(accounts.all[0], { beans: 90_000, points: 90_000 }),
    })
    void phone.page().$pages.open(open(phone.world))
    await phone.sees('徐汇区')
    await phone.sees(/合计：￥?\d/)
    if (phone.text().includes('使用岚豆：当前')) await phone.tap(/^使用岚豆/)
    const { addresses, accounts, sales } = phone.world
    const [me] = accounts.all
    await phone.tap(/^(提交|确认)订单$/)
    // The question is already open with the old address, so the page can't know of this before the
    // yes.
    change(addresses, me.id, addresses.defaultOf(me.id)!)
    await phone.tap('确定')
    await phone.sees(told)
    if (phone.text().includes('确定')) await phone.tap('确定')
    await phone.misses('徐汇区')
    expect(sales.of(me)).toEqual([])
    // After a removal there may be no default left to order to; otherwise the order must go
    // through with the address that is shown now.
    if (!addresses.defaultOf(me.id)) return
    await phone.sees('杭州市')
    await phone.tap(/^(提交|确认)订单$/)
    await isSentThere(phone)
  },
)
