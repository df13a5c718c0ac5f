/*
 * Follows bought cards through the list of orders and the page of a single one. bought() fills the
 * world with one coffee and a number of film cards, mounts the list in a phone and adds orders(),
 * which reads the current orders from the world. The tests compare what the screen says with that
 * list, and change the world directly to play a second phone.
 */
import { expect, test, vi } from 'vitest'
import CardCoupon from '@/components/page-component/order/card-coupon.vue'
import { phone as kit } from '@/kit'
import type { World } from '../../../../service/world'
import { emptyPage, place } from '../../../../tests/visit'

const ORDERS = emptyPage('/pages/order/index/index')

/** Somebody has bought so many film cards and a coffee, and looks at their orders. */
async function bought(films: number) {
  const world = ({ accounts: { all }, advancements: { cards }, sales }: World) => {
    const [film, coffee] = cards
    // The coffee is ordered first and the tests find the newest order at index 0, so after
    // bought(12) the films are at 0 to 11 and the coffee is at 12.
    for (const goods of [coffee, ...Array.from({ length: films }, () => film)])
      sales.order(all[0], { seller: 'cards', pieces: [{ goods, style: goods.styles[0], count: 1 }], purses: ['beans'] })
  }
  const phone = await place(CardCoupon, {}, { as: 'collector', layout: true, pages: [ORDERS], world })
  const orders = () => phone.world.sales.of(phone.world.accounts.all[0], 'cards')
  await phone.sees(orders()[0].no)
  return { ...phone, orders }
}

test('a card is read, copied and received on its page', async () => {
  const phone = await bought(1)
  const [film] = phone.orders()
  const [{ code, pass }] = film.lines[0].secrets
  const copy = vi.spyOn(kit.device, 'copy').mockResolvedValue()
  await phone.tap(`订单 ${film.no}`)
  await phone.sees(`卡号：${code}`)
  await phone.sees('卡号密码 一键复制')
  await phone.tap('一键复制')
  await phone.tap('复制密码')
  await phone.sees('复制成功')
  // The first button copies number and password with their labels, the second the bare password.
  expect(copy.mock.calls).toEqual([[`卡号：${code}，密码：${pass}；`], [pass]])
  await phone.tap('确认收货')
  await phone.sees('已完成')
  await phone.arrives(ORDERS.path)
  expect(film.state).toBe('done')
  await phone.back()
  await phone.sees(`${film.no} 已完成`)
})

test('what was received on another phone is not offered to be received again', async () => {
  const phone = await bought(1)
  const [film] = phone.orders()
  await phone.tap(`订单 ${film.no}`)
  await phone.sees('待收货')
  // The servers know of the receipt while the screen still offers the button; tapping it must
  // bring the screen up to date.
  phone.world.parcels.receive(film)
  await phone.tap('确认收货')
  await phone.misses('确认收货')
  await phone.sees('已完成')
})

test('a list of many grows to its end, and what is received there leaves its tab', async () => {
  const phone = await bought(12)
  await phone.scrollDown()
  await phone.sees(phone.orders()[12].no)
  await phone.tap('待收货')
  // The coffee is not waiting to be received, so its absence shows that the tab has taken effect
  // before anything is tapped in it.
  await phone.misses(phone.orders()[12].no)
  await phone.tap('确认收货')
  await phone.sees('确认收货后不支持退换')
  await phone.tap('确定')
  await phone.misses(phone.orders()[0].no)
  await phone.tap('已完成')
  await phone.sees(phone.orders()[0].no)
  await phone.tap('待生效')
  await phone.sees('暂无相关订单')
})
