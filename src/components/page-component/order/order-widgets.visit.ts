/*
 * Shows the pieces an order is made of and tests what they let a person do. The first test
 * compares a picture, the second goes through the states of an order and their buttons, and the
 * third changes addresses in the world behind the phone. The widgets report to their parent by
 * events, which the phone collects in order.
 */
import { expect, test } from 'vitest'
import { h, type Component } from 'vue'
import AppShippingAddress from '@/components/page-component/address/app-shipping-address.vue'
import { api } from '@/core/asking/api'
import { place } from '../../../../tests/visit'
import AppOrderBanner from './app-order-banner.vue'
import AppOrderGoodsInfo from './app-order-goods-info.vue'
import OrderMenu from './order-menu.vue'

/**
 * Wraps several widgets in one component, as a phone takes a single component to place.
 */
const render = (nodes: () => unknown): Component => ({ render: () => h('div', nodes() as []) })

test('an order in words and pictures', async () => {
  const name = '云朵兔 午后茶会系列手办 限定款大号公仔 周年纪念礼盒 典藏版 附赠明信片十二张与帆布袋'
  const line = { goods: { cover_pic: '/img/figure/3.png', name }, num: 12 }
  const phone = await place(
    render(() => [
      h(AppOrderBanner, { title: '待发货', hint: '2026-05-06 12:00:00' }),
      h(AppOrderBanner, { title: '已退货', filterPercent: true }),
      h('div', { style: 'margin: 12px; padding: 12px; background: #fff' }, [
        h(AppOrderGoodsInfo, { goods: line }),
        h(AppOrderGoodsInfo, { goods: line, type: 2 }),
        h(AppOrderGoodsInfo, { goods: {}, isLastOne: false }),
        h(OrderMenu, { item: { id: 1, is_pay: 1 } }),
      ]),
    ]),
  )
  await phone.sees('x12')
  await phone.picture('order')
  // The first two paragraphs hold the same long name, first in the usual type and then with type
  // 2. The former must wrap onto a second line and the latter stay on one; 1.8 instead of 2 leaves
  // room for rounding.
  const [two, one] = [...phone.element.querySelectorAll('.app-order-goods-info p')].map((text) => text.clientHeight)
  expect(two).toBeGreaterThan(one * 1.8)
})

// States come as numbers or strings, as is_pay shows with 1 and '1'. Prizes of which a parcel has
// left can still be sent and readdressed, but no longer cancelled.
test.each([
  ['not paid', { is_pay: 0 }, 1, ['取消订单']],
  ['paid', { is_pay: '1', is_send: 0, cancel_status: 0 }, 1, ['取消订单', '修改地址', '发货']],
  ['prizes that have partly left', { is_pay: 1, sign: 'blind_box', detailExpress: [{}] }, 1, ['修改地址', '发货']],
  ['sent', { is_pay: 1, is_send: 1 }, 1, []],
  ['its buyer wants to cancel it', { is_pay: 1, cancel_status: 2 }, 1, ['同意取消']],
  ['goods come back', { is_pay: 1 }, 2, ['处理售后']],
])('what can be done with an order: %s', async (_, order, status, texts) => {
  const item = { id: 5, ...order }
  const phone = await place(OrderMenu, { item, status, num: '-1' })
  const buttons = [...phone.element.querySelectorAll<HTMLElement>('.order-menu button')]
  expect(buttons.map((button) => button.innerText)).toEqual(texts)
  // A sent order has no button to press, and for prizes that have partly left the first one
  // changes the address, which is not followed here.
  if (!buttons.length || texts[0] === '修改地址') return
  buttons[0].click()
  // Cancelling, or agreeing to it, has to be confirmed first; handling returned goods goes on at
  // once and tells 'to' instead of 'change'.
  if (status === 1) await phone.tap('确定')
  await phone.until(() => phone.events.length)
  expect(phone.events).toEqual([[status === 1 ? 'change' : 'to', item]])
})

test('an address is made the default or deleted, and its list hears of it', async () => {
  const phone = await place(AppShippingAddress, { item: {}, destroy_url: api.user.address_destroy }, { as: 'collector' })
  // The world exists only once the phone does, so the widget is placed with an empty item and gets
  // a real address afterwards.
  const { addresses, accounts } = phone.world
  const userId = accounts.all[0].id
  const [, item] = addresses.of(userId)
  phone.props.item = { ...item }
  await phone.tap('设为默认')
  await phone.until(() => addresses.defaultOf(userId)?.id === item.id)

  await phone.tap('删除')
  await phone.tap('取消')
  // Backing out of the dialog must not reach the servers.
  expect(phone.asked('user.address_destroy')).toHaveLength(0)
  await phone.tap('删除')
  await phone.tap('确定')
  // One event comes from the new default and one from the deletion; the one that was backed out of
  // adds none.
  await phone.until(() => phone.events.length === 2)
  expect(phone.events).toEqual([['handleAddress'], ['handleAddress']])
  expect(addresses.of(userId).map(({ id }) => id)).not.toContain(item.id)
})
