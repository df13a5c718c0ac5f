/*
 * Takes the market's checkout through whole purchases, from the first price to the list of orders.
 * `checkout` prepares a world with one suitable goods and a small purse, then opens the page with
 * a single line; the tests act on the page and compare it with the orders, purses and bank of the
 * world. Many of them change that world in the middle, as another phone or a new price would, or
 * make answers fail, get lost or come late. They pin down that what was confirmed is what is paid,
 * and that one purchase makes one order.
 */
import { expect, test } from 'vitest'
import { paramsText } from '@/domain/params'
import { linkTo } from '@/kit/query'
import type { World } from '../../../../service/world'
import type { Goods } from '../../../../service/world/goods/goods'
import { emptyPage, visit, type Visit, type VisitOptions } from '../../../../tests/visit'

const CHECKOUT = 'plugins/jingdong/vexo-shopping-order/vexo-shopping-order'
const ORDERS = emptyPage('/plugins/jingdong/vexo-shopping-status/vexo-shopping-status')
/**
 * In cents, like all amounts of the world: 8.00 on the page.
 */
const FREIGHT = 800

/**
 * Picks goods that nothing gets in the way of: no limit, no pre-sale, no place without delivery,
 * and enough stock for the test.
 */
const plain = ({ stock, limit, preSale, price, noDeliveryTo, styles }: Goods) =>
  !limit && !preSale && !noDeliveryTo.length && price < 9000 && stock > 20 && styles[0].stock > 5
const owner = (phone: Pick<Visit, 'world'>) => phone.world.accounts.all[0]
const orders = (phone: Pick<Visit, 'world'>) => phone.world.sales.of(owner(phone))

/** The checkout with one piece of a goods, for somebody with 10 yuan in points and nothing else. */
async function checkout({ world, ...options }: VisitOptions = {}, wanted = plain, cart = false) {
  // Set inside `prepare`, which has to run during `visit`, before the line below is put together.
  let goods!: Goods
  let id = 0
  const prepare = (all: World) => {
    const [me] = all.accounts.all
    goods = all.goods.market.goods.find(wanted)!
    all.books.open(me, { beans: 0, points: 1000 })
    if (cart) {
      all.carts.add(me.id, goods, goods.styles[0].id, 1)
      // Only a line that comes from the cart has an id of its own; otherwise it stays 0.
      id = all.carts.of(me.id)[0].id
    }
    // The test's own changes come last, so they can overrule the purse that was opened above.
    world?.(all)
  }
  // Starts on another page, so the checkout has one beneath it to go back to.
  const phone = await visit('/pages/order-submit/map', { as: 'collector', pages: [ORDERS], ...options, world: prepare })
  const line = { goods_id: goods.id, goods_num: '1', rule_id: goods.styles[0].id, id }
  const at = linkTo(`/${CHECKOUT}`, { params: paramsText({ arr: [line] }) })
  // Opening isn't waited for; each test waits for the text that it needs.
  void phone.page().$pages.open(at)
  // `price` is a number copied at this moment. When a test raises the price of `goods` later,
  // `phone.price` stays as it was, which is why the sums add the 500 or 100 themselves.
  return { ...phone, goods, at, price: goods.styles[0].price }
}
const yuan = (cents: number) => (cents / 100).toFixed(2)
/**
 * The status has gone through the page's address, so it is compared as text: '2' for orders to be
 * paid, '3' for those to be sent.
 */
const tab = (phone: Visit) => phone.page().$pages.stack().at(-1).options.status

test('points take off what they can, Alipay pays the rest, and it is one order', async () => {
  const phone = await checkout()
  await phone.sees(`合计：￥${yuan(phone.price + FREIGHT)}`)
  await phone.tap(/^使用积分/)
  // The 1000 points of the purse are worth 10.00.
  await phone.sees(`积分抵扣 - ￥ 10.00`)
  const { checkout: flow } = phone.page()
  // Two calls without a pause, like a double tap. There must be one question and, as checked at
  // the end, one request to create an order.
  void flow.goToPay()
  void flow.goToPay()
  await phone.sees(`您当前订单总金额为${yuan(phone.price + FREIGHT - 1000)}元`)
  await phone.tap('确定')
  await phone.tap('确认付款')
  await phone.sees('支付成功')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect([tab(phone), phone.asked('vexo_shopping_market.create').length]).toEqual(['3', 1])
  expect(orders(phone)).toMatchObject([{ state: 'paid' }])
  // The bank gets the price and freight less the 1000 that the points cover, and the points are
  // used up.
  expect([phone.world.bank.taken(), owner(phone).purse.points]).toEqual([phone.price + FREIGHT - 1000, 0])
})

test('a purse gives what the page says, or nothing', async () => {
  const phone = await checkout({ world: ({ books, accounts }) => books.open(accounts.all[0], { beans: 50_000 }) })
  await phone.tap(/^使用岚豆/)
  await phone.sees('合计：￥0.00')
  await phone.tap('确认订单')
  // The price rises while the question is still open, so the confirmation is for a sum that no
  // longer holds.
  phone.goods.styles[0].price += 500
  await phone.tap('确定')
  await phone.sees('价格已变化，请重新确认')
  // The refusal must come before anything is taken: no order, and the purse is untouched.
  expect([orders(phone), owner(phone).purse.beans]).toEqual([[], 50_000])
  await phone.tap('确定')
  // After the refusal the page has priced anew, so the beans now cover the price with the 500
  // added.
  await phone.sees(`岚豆抵扣 - ￥ ${yuan(phone.price + 500 + FREIGHT)}`)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(owner(phone).purse.beans).toBe(50_000 - phone.price - 500 - FREIGHT)
})

test('an order whose answer got lost stands as it was confirmed, not as something that is still to be paid', async () => {
  const phone = await checkout({ world: ({ books, accounts }) => books.open(accounts.all[0], { beans: 50_000 }) })
  phone.timeFlies()
  await phone.tap(/^使用岚豆/)
  await phone.sees('合计：￥0.00')
  phone.behaves('vexo_shopping_market.create', 'lost')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('订单结果确认中')
  await phone.tap('确定')
  phone.recovers('vexo_shopping_market.create')
  await phone.sees('合计：￥0.00')
  // The two pricings are the one on opening and the one for the beans. The lost answer must not
  // set off a third, which would show the order as it stands now.
  expect(phone.asked('vexo_shopping_market.trail').length).toBe(2)
  await phone.tap('确认订单')
  // No question has been answered since the second tap: the earlier confirmation still counts, and
  // the order below is the only one.
  await phone.arrives(ORDERS.path)
  expect(orders(phone)).toMatchObject([{ state: 'paid' }])
})

test('a stranger who declines the login is back where they were, and told nothing more', async () => {
  // The explicit undefined replaces 'collector', because the options are spread after it.
  const phone = await checkout({ as: undefined })
  await phone.tap('取消')
  await phone.arrives('/pages/order-submit/map')
  await phone.settles()
  // Without an account there is nothing to price, so the servers must not have been asked at all.
  expect(phone.asked('vexo_shopping_market.trail')).toEqual([])
})

test('a cancelled payment leaves an order, which is paid later in another way', async () => {
  const phone = await checkout()
  await phone.type('请填写备注信息', '放门口')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('取消付款')
  await phone.arrives(ORDERS.path)
  // The cancelled payment has left an order behind, and it is found among those to be paid.
  expect(tab(phone)).toBe('2')
  const [order] = orders(phone)

  void phone.page().$pages.open(`/${CHECKOUT}?type=again&payId=${order.id}`)
  await phone.sees('收件人')
  const remark = phone.element.querySelector('textarea')
  // The remark comes with the order's first figures, so the field is empty for a moment.
  await phone.until(() => remark?.value === '放门口')
  await phone.type('请填写备注信息', '放前台')
  // Using points prices the order again, and that answer brings the old remark; the new one has to
  // survive it, as the last check on the order shows.
  await phone.tap(/^使用积分/)
  await phone.sees(`合计：￥${yuan(phone.price + FREIGHT - 1000)}`)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('确认付款')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  // The list that was open already is told.
  expect(phone.stack().filter((route) => `/${route}` === ORDERS.path)).toHaveLength(1)
  expect(orders(phone)).toMatchObject([{ state: 'paid', remark: '放前台' }])
  // Only the second payment has reached the bank, less the 10.00 in points.
  expect(phone.world.bank.taken()).toBe(phone.price + FREIGHT - 1000)
})

test('who pays an order that was paid on another phone meanwhile hears that, and finds it among those to be sent', async () => {
  const phone = await checkout()
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('确认付款')
  const { books, sales, bank } = phone.world
  const [order] = orders(phone)
  books.open(owner(phone), { beans: 50_000 })
  // Pays the order with beans in the world, as the other phone would, while the payment is still
  // open here.
  sales.change(order, { purses: ['beans'] })
  const results = () => phone.asked('vexo_shopping_market.order_result').length
  const before = results()
  // Waits for two more questions about the result, so the page has had the chance to hear of the
  // other payment before this one is confirmed.
  await phone.until(() => results() > before + 1)
  await phone.tap('确认付款')
  await phone.sees('订单已支付，本次付款已原路退回')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  // The order is paid, and the bank keeps nothing of the second payment.
  expect([tab(phone), order.state, bank.taken()]).toEqual(['3', 'paid', 0])
})

test('who reloads in the middle of a payment is led to the order that is there', async () => {
  const phone = await checkout()
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('确认付款')
  // Opens the same address again while the payment is still undecided, so the page has to find the
  // earlier order by itself.
  await phone.restart(phone.at)
  await phone.sees('您之前提交的订单待付款')
  await phone.tap('查看')
  await phone.arrives(ORDERS.path)
  expect([tab(phone), orders(phone).length]).toEqual(['2', 1])
})

test('who pays after a reload finds the order among those to be sent, not where it was', async () => {
  const phone = await checkout({ world: ({ books, accounts }) => books.open(accounts.all[0], { beans: 50_000 }) })
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('取消付款')
  await phone.arrives(ORDERS.path)
  void phone.page().$pages.open(`/${CHECKOUT}?type=again&payId=${orders(phone)[0].id}`)
  await phone.sees('收件人')
  // After this the list of orders beneath the checkout can't simply be told of the change.
  phone.page().$pages.renew()
  await phone.tap(/^使用岚豆/)
  await phone.sees('合计：￥0.00')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  // The list stood at '2' before, so arriving there isn't enough: the tab has to change as well.
  await phone.until(() => tab(phone) === '3')
  expect(phone.stack().filter((route) => `/${route}` === ORDERS.path)).toHaveLength(1)
})

test('two phones with one cart make one order', async () => {
  // The third argument puts the goods in the cart, so that the order refers to a real line there.
  const phone = await checkout({}, plain, true)
  await phone.sees(/合计：￥\d/)
  const { sales, carts } = phone.world
  const me = owner(phone)
  const lines = carts.of(me.id)
  const pieces = [{ goods: phone.goods, style: phone.goods.styles[0], count: 1 }]
  const place = phone.world.addresses.defaultOf(me.id)
  // The other phone orders the same line directly in the world, while this page still shows it
  // with a valid price.
  sales.order(me, { seller: 'market', pieces, address: place, outside: true, cart: { lines, ids: [lines[0].id] } })
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('这些商品可能已下单')
  expect(orders(phone)).toHaveLength(1)
})

test('only the answer to the last change counts, and nothing is ordered before it', async () => {
  const phone = await checkout()
  await phone.sees(/合计：￥\d/)
  // Holds back the next pricing, the one with points, until `first` is called.
  const first = phone.holds('vexo_shopping_market.trail', 1)
  await phone.tap(/^使用积分/)
  await phone.sees('合计：￥--')
  // Unticks the points again. This second question is answered while the first still waits.
  await phone.tap(/^使用积分/)
  await phone.sees(`合计：￥${yuan(phone.price + FREIGHT)}`)
  // The old answer arrives last and is 10.00 lower. If it counted, the question below would name
  // that sum.
  first()
  await phone.tap('确认订单')
  await phone.sees(`您当前订单总金额为${yuan(phone.price + FREIGHT)}元`)
})

test('while there is no network nobody is asked for an address that they have, and the price comes with the network', async () => {
  // This is the call that the address is looked up with; while it fails, there is no price either.
  const phone = await checkout({ behaves: { 'blind_box.pack_order': 'unreachable' } })
  await phone.sees('加载失败，点击重试')
  await phone.tap('确认订单')
  await phone.sees('系统繁忙，稍后再支付')
  // A failed lookup doesn't mean that there is no address, so nobody may be sent off to choose
  // one.
  expect(phone.route()).toBe(CHECKOUT)
  await phone.tap('确定')
  // Hands every answer on unchanged, which ends the failure; the event below then tells the page
  // that the network is back.
  phone.behaves('blind_box.pack_order', (answer) => answer)
  window.dispatchEvent(new Event('online'))
  await phone.sees(`合计：￥${yuan(phone.price + FREIGHT)}`)
  expect(orders(phone)).toEqual([])
})

test('an address out of reach and a price that has changed are told before anybody pays', async () => {
  const phone = await checkout(
    {
      world: ({ goods }) => (goods.market.goods.find(plain)!.noDeliveryTo = ['上海']),
    },
    (goods) => plain({ ...goods, noDeliveryTo: [] }),
  )
  await phone.sees('该地区暂不支持配送')
  // Confirming leads to the addresses, because it is the address that stands in the way.
  await phone.tap('确定')
  await phone.back()
  // Coming back without another choice leaves the order without a price, and the same refusal
  // isn't told again.
  await phone.sees('合计：￥--')
  await phone.tap('收件人')
  await phone.tap('杭州市')
  await phone.sees(/杭州市.*合计：￥\d/)
  // Raised after the page has priced for the new address, so only the servers know of it when the
  // order is confirmed.
  phone.goods.styles[0].price += 100
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('价格已变化，请重新确认')
  await phone.tap('确定')
  await phone.sees(`合计：￥${yuan(phone.price + 100 + FREIGHT)}`)
  expect(orders(phone)).toEqual([])
})

test('a postage coupon pays the postage once', async () => {
  const phone = await checkout()
  await phone.tap(/^优惠券/)
  await phone.tapOn('.postage-coupons label')
  await phone.sees(`合计：￥${yuan(phone.price)}`)
  const { useCouponId } = phone.page().state
  // Uses up the chosen coupon behind the page's back; the next pricing will be refused because of
  // it.
  phone.world.coupons.own(owner(phone).id, useCouponId).order = 'used elsewhere'
  await phone.tap(/^使用积分/)
  await phone.sees('该优惠券不可用于本次购买')
  // The page drops the coupon and prices again by itself: the freight is back, while the points
  // just ticked still count.
  await phone.sees(`合计：￥${yuan(phone.price + FREIGHT - 1000)}`)
})

test('an order that was left unpaid is paid as it was to be, with its only coupon', async () => {
  const phone = await checkout({
    world({ accounts: { all }, coupons }) {
      // Skips the first coupon and marks the others as used, so exactly one can be chosen.
      const [, ...others] = coupons.of(all[0].id).filter(({ kind }) => kind.name === '包裹免邮券')
      for (const coupon of others) coupon.order = 'used elsewhere'
    },
  })
  await phone.tap(/^使用积分/)
  await phone.tap(/^优惠券/)
  await phone.tapOn('.postage-coupons label')
  const total = `合计：￥${yuan(phone.price - 1000)}`
  await phone.sees(total)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('取消付款')
  await phone.arrives(ORDERS.path)
  void phone.page().$pages.open(`/${CHECKOUT}?type=again&payId=${orders(phone)[0].id}`)
  // The order opens with the points and the coupon that it was made with, without anybody ticking
  // them again.
  await phone.sees(total)
  await phone.tap(/^优惠券/)
  // A tap on the row gives the coupon up, which brings the freight of 8.00 back.
  await phone.sees(`合计：￥${yuan(phone.price + FREIGHT - 1000)}`)
  await phone.tap(/^优惠券/)
  // The coupon belongs to this very order, so it has to be on offer here again although no other
  // is left.
  await phone.tapOn('.postage-coupons label')
  await phone.sees(total)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('确认付款')
  await phone.sees('支付成功')
  expect([phone.world.bank.taken(), owner(phone).purse.points]).toEqual([phone.price - 1000, 0])
})

test('a deposit leads to the orders that are still to be paid', async () => {
  const phone = await checkout({}, ({ preSale }) =>
    Boolean(preSale?.deposit && preSale.from < Date.now() && preSale.to > Date.now()),
  )
  // Only the deposit is asked for now, with no freight on top.
  await phone.sees(`合计：￥${yuan(phone.goods.preSale!.deposit)}`)
  await phone.sees('逾期未付尾款，定金不予退还')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.tap('确认付款')
  await phone.sees('支付成功')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  // The payment went through, yet the order stays unpaid, since the rest is still owed.
  expect([tab(phone), orders(phone)[0].state]).toEqual(['2', 'unpaid'])
})
