/*
 * Opens the result page for orders that were placed in the world beforehand, and for one whose
 * answer is given by hand. The gift must belong to the first order, and the button must fit the
 * kind of order.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit } from '../../../tests/visit'

const PAGE = '/pages/order-submit/pay-result'
const COUPONS = emptyPage('/pages/coupon/index/index')

test('the first order in the mall comes with a gift, and later ones without', async () => {
  const orders: { id: number }[] = []
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [COUPONS],
    world({ accounts: { all }, addresses, books, goods, sales }) {
      const [me] = all
      books.open(me, { cash: 1_000_000, points: 0 })
      const wanted = goods.mall.goods.find(({ stock, least, delivery }) => stock && least === 1 && delivery === 'express')!
      const pieces = [{ goods: wanted, style: wanted.styles.find(({ stock }) => stock)!, count: 1 }]
      const wish = { seller: 'mall', pieces, address: addresses.defaultOf(me.id), purses: ['cash'] } as const
      // Arguments are worked out from left to right, so orders[0] is the first order and has the
      // gift.
      orders.push(sales.order(me, { ...wish }), sales.order(me, { ...wish }))
    },
  })
  const [me] = phone.world.accounts.all
  // The purse was opened with 0 points and two orders were placed, so exactly 100 means that the
  // gift came once.
  expect(me.purse.points).toBe(100)
  // The later order is opened first: the gift hangs on the order, not on the first visit to the
  // page.
  void phone.page().$pages.open(PAGE, { id: orders[1].id })
  await phone.sees(/订单提交成功 ￥\d+\.\d\d 返回首页 查看订单/)
  await phone.sees('您或许会喜欢')
  expect(phone.text()).not.toContain('恭喜你获得')
  await phone.back()
  void phone.page().$pages.open(PAGE, { id: orders[0].id })
  await phone.sees(/恭喜你获得 100积分 即时到账 立即使用 ￥3 永久有效的老朋友券 无门槛使用/)
  // The last entry of the list is the coupon, whose button leads to the coupons.
  await phone.tapOn('.pay-result li:last-child button')
  await phone.arrives(COUPONS.path)
})

test('an order of a community leads to itself, not home', async () => {
  const result = { total_pay_price: '9.90', user_coupon_list: [], card_list: [] }
  const phone = await visit(`${PAGE}?id=5`, {
    as: 'collector',
    behaves: { 'new_order.detail': { data: { detail: { sign: 'community' }, result } } },
  })
  await phone.sees('￥9.90 查看详情')
  expect(phone.text()).not.toContain('返回首页')
})
