/*
 * Follows goods from the cart to the checkout, with counts, ticks and ways of delivery. open()
 * starts a visit whose cart holds two pieces of each wanted item, and the checkout is an empty
 * page, so the tests read what was passed to it from the top of the page stack. Several tests hold
 * back an answer of the servers and release it later, to fix the order in which answers and taps
 * meet.
 */
import { expect, test } from 'vitest'
import { readJson } from '@/kit/query'
import { emptyPage, visit } from '../../../tests/visit'

const CHECKOUT = emptyPage('/pages/order-submit/order-submit')
const PENDANTS = 5002
/** Brought by the shop's own couriers. */
const CABINET = 5007

const open = (...wanted: number[]) =>
  visit('/pages/cart/cart', {
    as: 'collector',
    pages: [CHECKOUT],
    // A stock of 9 leaves room to raise the count from 2 to 3. Without wanted ids the loop adds
    // nothing and the cart stays empty.
    world: ({ goods, carts, accounts }) => {
      for (const id of wanted) {
        const item = goods.mall.byId(id)!
        item.styles[0].stock = 9
        carts.add(accounts.all[0].id, item, item.styles[0].id, 2)
      }
    },
  })

test('goods that travel in different ways are ordered apart from each other', async () => {
  const phone = await open(PENDANTS, CABINET)
  const { name, styles } = phone.world.goods.mall.byId(CABINET)!
  await phone.sees(name)
  // Ticks the goods of the seller together, so that both ways of delivery are in the order and the
  // dialog has to ask which to take first.
  await phone.tap('选择 商城自营')
  await phone.tap('去结算')
  await phone.sees(/快递配送 共2件.* 同城配送 共2件/)
  // Index 1 is the second section, the delivery within the city, so only the cabinet may reach the
  // checkout.
  await phone.tapOn('.delivery-dialog section button', 1)
  await phone.arrives(CHECKOUT.path)
  const { mch_list, preview_url } = phone.page().$pages.stack().at(-1).options
  expect(readJson(mch_list)).toMatchObject([
    { mch_id: 0, goods_list: [{ id: CABINET, num: 2, goods_attr_id: styles[0].id, attr: [{ attr_id: 1 }, { attr_id: 1 }] }] },
  ])
  expect(preview_url).toBe(phone.page().$api.mch.order_preview)
})

test('one way of delivery leads straight to the checkout, an empty cart nowhere', async () => {
  const phone = await open(PENDANTS)
  await phone.sees('商品库存有限，请尽快下单')
  await phone.tap('全选')
  await phone.tap('编辑')
  // The total is hidden while the cart is being edited and 完成 has to be tapped before the checkout
  // can be reached.
  expect(phone.text()).not.toContain('总计')
  await phone.tap('完成')
  await phone.tap('去结算')
  await phone.arrives(CHECKOUT.path)

  const empty = await open()
  await empty.sees('购物车还是空的哦')
  expect([...empty.element.querySelectorAll('button')].find(({ innerText }) => innerText === '去结算')?.disabled).toBe(true)
})

test('a count that is still on its way to the servers is the one that is ordered', async () => {
  const phone = await open(PENDANTS)
  await phone.tap('全选')
  // Held before the tap, so the change is still on its way when the checkout is asked for. The
  // checkout has to wait for it, or it would get the old count of 2 instead of 3.
  const release = phone.holds('vexo_shopping_market.change')
  await phone.tap('增加数量')
  await phone.sees('加载中')
  await phone.tap('去结算')
  release()
  await phone.arrives(CHECKOUT.path)
  expect(readJson(phone.page().$pages.stack().at(-1).options.mch_list)).toMatchObject([{ goods_list: [{ num: 3 }] }])
})

test('a count stays as it was changed while the cart came anew', async () => {
  const phone = await open(PENDANTS)
  await phone.tap('全选')
  await phone.tap('去结算')
  await phone.arrives(CHECKOUT.path)
  // Holds back one answer only: the list asked for on coming back is stuck, while a later one
  // passes.
  const release = phone.holds('vexo_shopping_market.list', 1)
  await phone.back()
  await phone.tap('增加数量')
  await phone.until(() => phone.page().cart.list.rows[0].goods_num === 3)
  // The newest answer is there; the one from before the change comes last.
  await phone.until(() => !phone.page().cart.list.loading)
  // An empty cart as the answer makes a mistake visible: if the late list were applied, the row
  // would vanish.
  phone.behaves('vexo_shopping_market.list', { code: 0, data: { data: [], last_page: 1 } })
  release()
  // Gives the late answer time to be handled; without this the check could pass simply because
  // nothing had arrived yet.
  await phone.settles()
  expect(phone.page().cart.list.rows).toMatchObject([{ goods_num: 3 }])
})

test('what is ticked stays so after a look at the checkout, and when something else is deleted', async () => {
  const phone = await open(PENDANTS, CABINET)
  const [pendants, cabinet] = [PENDANTS, CABINET].map((id) => phone.world.goods.mall.byId(id)!.name)
  const ticked = () => [...phone.element.querySelectorAll('[aria-checked=true]')].map((tick) => tick.getAttribute('aria-label'))
  await phone.tap(`选择 ${pendants}`)
  await phone.tap('去结算')
  await phone.arrives(CHECKOUT.path)
  await phone.back()
  // The second request is the reload on coming back. Waiting for it matters, as the ticks have to
  // outlive the new rows.
  await phone.until(() => phone.asked('vexo_shopping_market.list').length === 2)
  expect(ticked()).toEqual([`选择 ${pendants}`])
  phone.page().remove([phone.page().cart.list.rows.find(({ title }: { title: string }) => title === cabinet)])
  await phone.tap('确定')
  await phone.misses(cabinet)
  // Unlike the check above this one leaves room for further ticks, since the pendants are now all
  // that the cart holds.
  expect(ticked()).toContain(`选择 ${pendants}`)
})

test('a phone whose clock is set back meanwhile still counts', async () => {
  const phone = await open(PENDANTS)
  await phone.tap('全选')
  // Three hours back, in milliseconds. A count that relied on the clock moving forward would take
  // the new change for an old one.
  await phone.setsClock(-3 * 3_600_000)
  await phone.tap('增加数量')
  await phone.until(() => phone.page().cart.list.rows[0].goods_num === 3)
})
