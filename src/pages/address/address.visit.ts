/*
 * These visits walk through the address book, its edit form and the two order pages that borrow
 * from it. Taps and typing go in on a simulated phone; what comes out is checked twice, as text on
 * the screen and as records in the phone's world. Each test opens a visit of its own, as a person
 * whose stored addresses it relies on. Where another phone has to interfere, the test writes to
 * the world directly between two taps.
 */
import { expect, test } from 'vitest'
import { phone as device } from '@/kit'
import { visit } from '../../../tests/visit'

/**
 * The ids under which the world keeps the addresses of the visitors 'newcomer' and 'collector'.
 * The first test relies on the newcomer starting without any.
 */
const NEWCOMER = 10_002
const COLLECTOR = 10_001

test('a first address: pasted, completed, saved and found in the book', async () => {
  const phone = await visit('/pages/address/address', { as: 'newcomer' })
  await phone.sees('暂无有效地址信息')
  await phone.tap('手动添加')
  await phone.sees('请选择')
  await phone.tap('保存地址')
  await phone.sees('请填写收货人')

  // This paste names a district without its province and city, which is not enough. The next one
  // names all three, and its spaced number 138 0000 0002 ends up as 13800000002.
  await phone.type('复制收货信息', '南山区科技园1号 小南 13800000002')
  await phone.tap('自动识别')
  await phone.sees('没有认出所在地区，请手动选择')
  await phone.type('复制收货信息', '广东省深圳市南山区科技园1号 小南 138 0000 0002')
  await phone.tap('自动识别')
  await phone.sees('广东省，深圳市，南山区')
  await phone.tap('保存地址')
  await phone.arrives('/pages/address/address')
  await phone.sees('小南 13800000002 默认 广东省深圳市南山区科技园1号')
  // Saving was tapped twice, but the first tap stopped at the missing name, so one record is
  // right.
  expect(phone.world.addresses.of(NEWCOMER)).toHaveLength(1)
})

test('an address is changed where it stands', async () => {
  const phone = await visit('/pages/address/address', { as: 'collector' })
  // Kept from before the change, so that the checks at the end look at the same record.
  const { id } = phone.world.addresses.defaultOf(COLLECTOR)!
  await phone.tap('编辑')
  await phone.sees('上海市，上海市，徐汇区')
  await phone.type('街道、楼牌号', '漕溪北路1号')
  await phone.tap('徐汇区')
  await phone.tap('黄浦区')
  await phone.tap('确认')
  // One save meets a lost answer. The new street must still show, and the unchanged count of three
  // proves that no copy was added.
  phone.behaves('user.address', 'lost', 1)
  await phone.tap('保存地址')
  await phone.sees('上海市黄浦区漕溪北路1号')
  expect(phone.world.addresses.get(COLLECTOR, id)).toMatchObject({ district: '黄浦区', is_default: 1 })
  expect(phone.world.addresses.of(COLLECTOR)).toHaveLength(3)
})

// In the first row the other phone keeps the city and changes the number; in the second it also
// moves the address to 杭州市.
test.each([
  ['number', '上海市'],
  ['number and its town', '杭州市'],
])('what another phone has changed of an address, its %s, is told; a typed street stays in its town', async (_, city) => {
  const phone = await visit('/pages/address/address', { as: 'collector' })
  const { addresses } = phone.world
  const { id, name } = addresses.defaultOf(COLLECTOR)!
  // Region and street are borrowed from an address the collector already has in that city, so ids
  // and text belong together.
  const { ids, detail } = addresses.of(COLLECTOR).find((address) => address.city === city)!
  await phone.tap('编辑')
  await phone.sees('上海市，上海市，徐汇区')
  await phone.type('街道、楼牌号', '漕溪北路1号')
  const place = { type: 0, location: '', latitude: 0, longitude: 0 }
  // Saved while the edit form is open, so what the form had loaded is now out of date and its own
  // save must be refused once.
  addresses.save(COLLECTOR, id, { name, ids, detail, ...place, mobile: '13900000009' })
  await phone.tap('保存地址')
  await phone.sees('收货地址已变化，请确认后重新提交')
  // The second save has to wait until the form shows the other phone's number, or it could send
  // the old one.
  await phone.until(() => phone.element.querySelector<HTMLInputElement>('[type=tel]')?.value === '13900000009')
  await phone.tap('保存地址')
  // The number comes from the other phone, the street from this one. 漕溪北路1号 stays in 徐汇区 in both
  // rows, also where the other phone had moved the address to 杭州市.
  await phone.sees('13900000009 默认 上海市徐汇区漕溪北路1号')
})

test('a pasted address takes the place of the whole old one', async () => {
  const phone = await visit('/pages/address/address', { as: 'collector' })
  await phone.tap('编辑')
  await phone.sees('上海市，上海市，徐汇区')
  // The text holds a landline number and no region. If the old mobile number or 徐汇区 survived the
  // paste, one of the two complaints below would not appear.
  await phone.type('复制收货信息', '王五 0571-88886666 西湖边1号')
  await phone.tap('自动识别')
  await phone.sees('没有认出所在地区，请手动选择')
  await phone.tap('保存地址')
  await phone.sees('请填写正确的联系电话')
  await phone.type('手机号码', '13800001111')
  await phone.tap('保存地址')
  await phone.sees('请选择所在地区')
})

test('a number that is pasted as contacts write it takes the place of the old one', async () => {
  const phone = await visit('/pages/address/address', { as: 'collector' })
  await phone.tap('编辑')
  await phone.sees('上海市，上海市，徐汇区')
  // The country code and the spaces go: +86 139 0000 0002 is saved as 13900000002.
  await phone.type('手机号码', '+86 139 0000 0002')
  await phone.tap('保存地址')
  await phone.sees('林小满 13900000002')
})

test('the book holds every address, and each can be deleted', async () => {
  const phone = await visit('/pages/address/address', { as: 'collector' })
  await phone.sees(/静安区.*以下地址不在配送范围内.*苏州博物馆/)
  // Counts both types of address and reads the world anew at each call.
  const all = () => [0, 1].flatMap((type) => phone.world.addresses.of(COLLECTOR, { type }))
  // Each round must remove exactly one address, and the loop ends when none is left.
  for (let left = all().length; left; left = all().length) {
    await phone.tap(/^删除/)
    await phone.tap('确定')
    await phone.until(() => all().length === left - 1)
    // It stands there until the list has been asked for anew.
    await phone.settles()
  }
  await phone.sees('暂无有效地址信息')
})

test('an address for the couriers is found on the map', async () => {
  // With type=1 the form has neither the paste box nor the region wheel; the place comes from the
  // map.
  const phone = await visit('/pages/address/address-edit?id=0&type=1', { as: 'newcomer' })
  await phone.sees('点击此处进行定位')
  expect(phone.text()).not.toMatch(/自动识别|所在地区/)
  await phone.tap('点击此处进行定位')
  await phone.tap('世纪公园')
  await phone.sees('上海市浦东新区锦绣路1001号 世纪公园')
  await phone.type('门牌号', '3号门')
  await phone.type('收货人', '小南')
  await phone.type('手机号码', '13800000002')
  await phone.tap('保存地址')
  await phone.until(() => phone.world.addresses.of(NEWCOMER, { type: 1 }).length)
})

test('a purchase below gets the tapped address as the default one', async () => {
  const phone = await visit('/pages/order-submit/map', { as: 'collector' })
  // Not awaited, because the test itself has to tap in the page that this opens.
  void phone.page().$pages.open('/pages/address/address', { goods_id: 5001 })
  await phone.tap('杭州市')
  await phone.arrives('/pages/order-submit/map')
  expect(phone.world.addresses.defaultOf(COLLECTOR)?.city).toBe('杭州市')
})

test('stores come the nearest first and go into the order of their merchant', async () => {
  const phone = await visit('/pages/order-submit/map')
  // Set before the store page opens, since the order and the distances depend on it.
  device.device.position = async () => ({ latitude: 31.3, longitude: 121.51 })
  const { $pages, $store } = phone.page()
  // Two merchants, the second without a store. With mchIndex 1 the pick must fill that one and
  // leave store 1 of the first alone.
  $store.commit('orderSubmit/mutSetFormData', { list: [{ store_id: 1 }, {}] })
  void $pages.open('/pages/order-submit/store-pick', { mchIndex: 1 })
  await phone.sees(/^.*手动定位 vexo购 五角场.*距离: /)
  await phone.type('请输入门店名称', '火星')
  await phone.tap('搜索')
  await phone.sees('抱歉，没有相关门店')
  expect(phone.text()).not.toContain('手动定位')
  await phone.type('请输入门店名称', '静安')
  await phone.tap('搜索')
  await phone.tap('vexo购 静安店')
  await phone.arrives('/pages/order-submit/map')
  expect($store.state.orderSubmit.formData.list).toEqual([{ store_id: 1 }, { store_id: 2 }])
})
