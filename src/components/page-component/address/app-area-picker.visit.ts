/*
 * Checks the picker for province, city and district: how given ids become a text, what the wheels
 * choose, and how the regions are fetched and kept. The picker reports by the events `ids` and
 * `customevent`, once at the start and again after a choice. Regions come from storage or from the
 * request `default.district`; the bank variant reads a list with field names of its own.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import AppAreaPicker from './app-area-picker.vue'

const dongcheng = {
  province: { id: 2, name: '北京市' },
  city: { id: 3, name: '北京市' },
  district: { id: 4, name: '东城区' },
}

// A choice needs all its parts: with an unknown district the known province and city are not shown
// either, and the event carries null. Ids given as texts find the regions with number ids.
test.each([
  ['no ids', [], '请选择', null],
  ['zeros', [0, 0, 0], '请选择', null],
  ['an unknown district', [2, 3, 999_999], '请选择', null],
  ['ids as texts', ['2', '3', '4'], '北京市，北京市，东城区', dongcheng],
])('%s', async (_, ids, text, choice) => {
  const phone = await place(AppAreaPicker, { ids })
  await phone.sees(text)
  expect(phone.events).toEqual([
    ['ids', ids],
    ['customevent', choice],
  ])
})

test('the wheels begin at the first district; another province begins with its own first ones', async () => {
  const phone = await place(AppAreaPicker)
  await phone.sees('请选择')
  await phone.tap('请选择')
  await phone.tap('确认')
  await phone.sees('北京市，北京市，东城区')
  expect(phone.events.at(-1)).toEqual(['customevent', dongcheng])

  await phone.tap('东城区')
  await phone.tap('浙江省')
  // Cancelling keeps the text as it was, but the wheels stay at 浙江省, so confirming at the next
  // opening chooses its first city and district.
  await phone.tap('取消')
  await phone.sees('北京市，北京市，东城区')
  await phone.tap('东城区')
  await phone.tap('确认')
  await phone.sees('浙江省，杭州市，上城区')

  // The same ids in a new list are no change.
  const told = phone.events.length
  phone.props.ids = []
  await phone.sees('浙江省')
  expect(phone.events).toHaveLength(told)
})

test('the regions are asked for once and kept, but not while there are none', async () => {
  const phone = await place(AppAreaPicker)
  await phone.sees('请选择')
  const kept = phone.page().$storage.getStorageSync('_DISTRICT')
  expect(kept).toHaveLength(34)

  // The second picker is given the regions that the first one stored, and must not send a request
  // for them.
  const later = await place(AppAreaPicker, {}, { storage: { _DISTRICT: kept } })
  await later.sees('请选择')
  expect(later.asked('default.district')).toHaveLength(0)
})

test('without regions there is nothing to choose until a later try succeeds', async () => {
  const behaves = { 'default.district': { data: { list: [] } } }
  // An empty list in storage doesn't count as kept regions, so the picker asks, and here gets
  // none.
  const phone = await place(AppAreaPicker, {}, { storage: { _DISTRICT: [] }, behaves })
  // The ids come while there are no regions to find them in. They are not lost: their names appear
  // once a later tap has loaded the list.
  phone.props.ids = [2, 3, 4]
  await phone.tapOn('.app-area-picker button')
  await phone.sees('地区加载失败')
  phone.recovers('default.district')
  await phone.tapOn('.app-area-picker button')
  await phone.sees('选择地区')
  await phone.sees('北京市，北京市，东城区')
})

test('a bank knows provinces and cities, by names of its own', async () => {
  const CityList = [{ province_id: '0011', name: '北京市', list: [{ city_id: '1100', city_name: '北京市' }] }]
  const phone = await place(AppAreaPicker, { type: 'bank' }, { storage: { CityList } })
  await phone.tap('请选择')
  await phone.tap('确认')
  // Two events come at the start, as in the tests above; the third is the confirmed choice.
  await phone.until(() => phone.events.length === 3)
  expect(phone.events.at(-1)).toEqual([
    'customevent',
    { province: { id: '0011', name: '北京市' }, city: { id: '1100', name: '北京市' } },
  ])
})
