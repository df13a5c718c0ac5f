/*
 * Visits the dialog that confirms an advancement and shows the freight for its goods. `initData`
 * brings the goods, the address comes from the account or from the store, and a change of address
 * asks for the freight anew. The button may be used just when an address and a freight for it are
 * known, so the tests hold answers back to look at the moments between.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import JdDialog from './detail.vue'

const goods = { sku_id: 7, sku_name: '蓝牙音箱', sell_price: '199.00', advandedImg: '/img/goods/7.png', numValue: 2 }

test('an advancement is confirmed with the freight to the address on display', async () => {
  const phone = await place(JdDialog, {}, { as: 'collector' })
  phone.placed().initData(goods)
  await phone.sees(/送至 上海市徐汇区.*运费 ￥8.00/)

  // While the answer is held, the 8.00 of the former address must not stand beside the new one,
  // nor may it be confirmed.
  const release = phone.holds('jd.freight')
  const elsewhere = { name: '小南', mobile: '13800000002', address: '北京市东城区景山前街4号' }
  phone.page().$store.commit('cart/address', elsewhere)
  await phone.sees(/北京市东城区.*运费 --/)
  expect(phone.element.querySelector<HTMLButtonElement>('.app-button')?.disabled).toBe(true)
  release()
  await phone.sees('￥8.00')

  phone.page().$store.commit('cart/address', { ...elsewhere, address: '西藏自治区拉萨市城关区北京东路1号' })
  await phone.sees('暂不支持配送')
  expect(phone.element.querySelector<HTMLButtonElement>('.app-button')?.disabled).toBe(true)

  // Going back to an address that can be served has to lift the refusal again.
  phone.page().$store.commit('cart/address', elsewhere)
  await phone.sees('￥8.00')
  await phone.tap('确认进阶')
  expect(phone.events).toEqual([['goAdvanced', expect.objectContaining({ ...elsewhere, provinceId: expect.any(Number) })]])
})

test('without an address there is nothing to confirm, and nothing keeps loading', async () => {
  const phone = await place(JdDialog, {}, { as: 'newcomer' })
  phone.placed().initData(goods)
  await phone.misses('加载中')
  await phone.sees('请选择收货地址')
  // A request for freight makes no sense without an address, so none may have been sent.
  expect(phone.asked('jd.freight')).toEqual([])
  expect(phone.element.querySelector<HTMLButtonElement>('.app-button')?.disabled).toBe(true)
})

test('the address that was chosen stays, though the usual one comes late, and stands there as it was changed', async () => {
  const phone = await place(JdDialog, {}, { as: 'collector' })
  // The answer with the usual address is kept back until another one has been chosen. When it
  // comes at last, it must not replace that choice.
  const release = phone.holds('user.address', 1)
  phone.placed().initData(goods)
  await phone.tap('送至')
  await phone.tap('杭州市')
  await phone.sees(/送至 浙江省杭州市.*运费 ￥8.00/)
  release()
  await phone.settles()
  expect(phone.text()).toContain('杭州市')

  await phone.tap('送至')
  await phone.sees('手动添加')
  const { accounts, addresses } = phone.world
  // The name is changed in the world and not in the dialog, so the new one can appear just when
  // the address is read again on the way back.
  addresses.of(accounts.all[0].id).find(({ city }) => city === '杭州市')!.name = '小南'
  await phone.back()
  await phone.sees('收货人 小南')
})
