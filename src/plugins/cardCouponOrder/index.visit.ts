/*
 * Drives the checkout of a film card through a simulated phone, from the order dialog to the
 * purses and orders kept in the test's world. Most tests enter by checkout, which fills the purses
 * of the first account, opens the page with the choice already made and waits until the wallets
 * have been shown. They then tap as a person would, and compare what the page says with what was
 * really booked. Purses count hundredths of a yuan while prices are written in yuan, so 25.00 on
 * the page is 2500 in the books.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit, type VisitOptions } from '../../../tests/visit'

const CHECKOUT = '/plugins/cardCouponOrder/index'
const ORDERS = emptyPage('/pages/order/index/index')

/** Somebody with these purses, about to buy a film card for 25 yuan, as its dialog hands it over. */
async function checkout(purses: { beans: number; cash: number }, price = '25.00', behaves: VisitOptions['behaves'] = {}) {
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [ORDERS],
    behaves,
    world: ({ accounts, books }) => books.open(accounts.all[0], purses),
  })
  // Not awaited: the two waits below tell when the page is ready.
  void phone.page().$pages.open(CHECKOUT, {
    advance_id: 50_002,
    detailId: 511,
    selectedCards: { brand_img: '/img/voucher/film.png', brand_name: '芒果影音会员' },
    selectedSpecsItem: { card_name: '月卡', price },
  })
  await phone.sees('规格：月卡')
  // When a test changes how the wallets answer, dashes are expected in place of an amount, and
  // waiting for digits would not end.
  await phone.sees(behaves['question.wallets'] ? '使用岚豆：剩余--' : /使用岚豆：剩余\d+\.\d\d/)
  const [me] = phone.world.accounts.all
  return { ...phone, me, orders: () => phone.world.sales.of(me, 'cards') }
}

test('cards are sold in the shop front, red packets are not', async () => {
  const phone = await visit('/plugins/shop_market/index/index', { as: 'collector' })
  await phone.tap(/卡券/)
  await phone.tap(/^支付宝红包/)
  await phone.sees('选中规格')
  expect(phone.text()).not.toContain('去支付')
  await phone.tap('关闭')
  await phone.tap(/^芒果影音会员/)
  await phone.tap('季卡')
  await phone.tap('去支付')
  await phone.sees('规格：季卡')
  await phone.sees('合计：￥68.00')
})

test('a card is paid from both purses, and lies among the orders with what redeems it', async () => {
  const phone = await checkout({ beans: 2000, cash: 5000 })
  await phone.tap('确认订单')
  await phone.sees('您当前的订单总金额为25.00元，请确认支付')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(phone.asked('market.card_coupon_place')).toMatchObject([
    { price: '25.00', pay_type: 'multiple', coupon_discount_price: 0 },
  ])
  // Beans go first: 2000 of the 2500 come from them, and the remaining 500 from the 5000 in cash.
  expect([phone.me.purse.beans, phone.me.purse.cash]).toEqual([0, 4500])
  expect(phone.orders()[0].lines[0].secrets).toHaveLength(1)
})

test('a coupon that covers everything needs no purse; one that does not needs one', async () => {
  const phone = await checkout({ beans: 2000, cash: 5000 })
  // Both purses are chosen from the start, so these two taps switch them off.
  await phone.tap(/^使用岚豆/)
  await phone.tap(/^使用余额/)
  await phone.tap('确认订单')
  await phone.sees('请选择支付方式')
  await phone.tap(/^使用优惠券/)
  await phone.tapOn('.coupon-picker label')
  await phone.sees(/-￥\d/)
  await phone.tap('确认订单')
  // The coupon takes off only a part, so the rest still needs a purse.
  await phone.sees('请选择支付方式')
  await phone.tap(/^使用余额/)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  const [{ coupon, price }] = phone.orders()[0].payments
  expect(coupon).toBeGreaterThan(0)
  expect(phone.me.purse.cash).toBe(5000 - (2500 - price.off))
})

// The first purses hold 1000 + 1400 = 2400, which is 100 short of 2500. The second could pay, but
// the price handed over is not the one that the card is sold at.
test.each([
  [{ beans: 1000, cash: 1400 }, '25.00', '余额不足'],
  [{ beans: 9000, cash: 0 }, '0.01', '价格已变化'],
])('with %o at %s yuan nothing is bought: %s', async (purses, price, why) => {
  const phone = await checkout(purses, price)
  await phone.tap('确认订单')
  // Only the wrong price gets as far as the dialog; purses that are too small are refused before
  // it.
  if (price === '0.01') await phone.tap('确定')
  await phone.sees(why)
  expect([phone.orders().length, phone.me.purse.beans]).toEqual([0, purses.beans])
})

test('a coupon that was spent on another phone is no longer chosen after the refusal', async () => {
  const phone = await checkout({ beans: 9000, cash: 5000 })
  await phone.tap(/^使用优惠券/)
  await phone.tapOn('.coupon-picker label')
  await phone.sees(/-￥\d/)
  const { coupons } = phone.world
  // Spends every coupon of this person, so the chosen one is among them whichever the picker put
  // first.
  for (const { id } of coupons.of(phone.me.id)) coupons.take(phone.me.id, id, 'elsewhere')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.misses(/-￥\d/)
  expect(phone.orders()).toEqual([])
})

test('a price that has changed is shown, and bought at with the next confirm', async () => {
  const phone = await checkout({ beans: 9000, cash: 0 }, '24.00')
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('价格已变化')
  // The page has replaced the 24.00 it was opened with, so the second confirm asks for 25.00
  // without being opened anew.
  await phone.sees(/商品总价 共 1 件 ￥25.00.*合计：￥25.00/)
  await phone.tap('确认订单')
  await phone.sees('您当前的订单总金额为25.00元，请确认支付')
  await phone.tap('确定')
  await phone.arrives(ORDERS.path)
  expect(phone.me.purse.beans).toBe(9000 - 2500)
})

test('purses that nobody has heard of yet are not empty', async () => {
  const phone = await checkout({ beans: 2000, cash: 5000 }, '25.00', { 'question.wallets': 'unreachable' })
  await phone.tap('确认订单')
  await phone.sees('网络')
  // The next tap has to ask for the wallets again, and goes on to the dialog once they are known.
  phone.recovers('question.wallets')
  await phone.tap('确认订单')
  await phone.sees('您当前的订单总金额为25.00元，请确认支付')
})
