/*
 * Opens the address picker over another page, taps an address and checks where the choice ends up:
 * as the default address, in the store of an order form, or in an event of the address bar. The
 * query that the picker is opened with decides between the first two. Most tests go through
 * pick(), which returns once the list is on display; the last two put the bar itself on a stage.
 */
import { expect, test } from 'vitest'
import AppAddressBar from '@/components/page-component/address/app-address-bar.vue'
import { place, visit, type VisitOptions } from '../../../tests/visit'

const PICKER = '/pages/order-submit/address-pick'
const COLLECTOR = 10_001

/** The picker over another page, as checkouts open it. */
async function pick(query: Record<string, unknown>, options: VisitOptions = {}) {
  const phone = await visit('/pages/order-submit/map', { as: 'collector', ...options })
  await phone.sees('vexo购')
  // The opening is not awaited here; arriving at the picker and seeing its button is what tells
  // that it is ready.
  void phone.page().$pages.open(PICKER, query)
  await phone.arrives(PICKER)
  await phone.sees('手动添加')
  return phone
}

const returned = 'pages/order-submit/map'

test('a checkout that reads the default address finds the chosen one there', async () => {
  const phone = await pick({ sign: 'jd' })
  phone.refuses('user.address_default', '该地址暂时不能使用')
  await phone.tap('杭州市')
  await phone.sees('该地址暂时不能使用')
  // A refused choice leaves the picker open. Routes carry no leading slash, so slice(1) takes it
  // off the path.
  expect(phone.route()).toBe(PICKER.slice(1))
  phone.recovers('user.address_default')
  await phone.tap('杭州市')
  await phone.arrives(returned)
  expect(phone.world.addresses.defaultOf(COLLECTOR)?.city).toBe('杭州市')
  expect(phone.page().$store.state.cart.address.city).toBe('杭州市')
})

test('the only address that this phone knows is chosen by a tap, whichever another phone has added since', async () => {
  const phone = await pick(
    { sign: 'jd' },
    {
      world({ addresses }) {
        // The first address is skipped and the others go, which leaves the picker a single one to
        // show.
        const [, ...others] = addresses.of(COLLECTOR)
        for (const { id } of others) addresses.remove(COLLECTOR, id)
      },
    },
  )
  const { addresses } = phone.world
  const [{ id, ...shown }] = addresses.of(COLLECTOR)
  // Saved after the picker has loaded and then made the default, so the servers know an address
  // that the screen does not. The tap on the old one must still make it the default again.
  const other = addresses.save(COLLECTOR, 0, { ...shown, detail: '别处', ids: shown.ids ?? [], latitude: 0, longitude: 0 })
  addresses.setDefault(COLLECTOR, other.id, true)
  await phone.tap('徐汇区')
  await phone.arrives(returned)
  expect(addresses.defaultOf(COLLECTOR)?.id).toBe(id)
})

// Each row holds the query, the district to tap and where the id must turn up. With hasCity 'true'
// that is the first merchant of the list, otherwise the form as a whole; '1' does not count as
// 'true'.
test.each([
  [{ sign: 'gift' }, '徐汇区', (state: any) => state.gift.address_id],
  [{}, '徐汇区', (state: any) => state.orderSubmit.formData.address_id],
  [{ hasCity: 'true' }, '静安区', (state: any) => state.orderSubmit.formData.list[0].address_id],
  [{ hasCity: '1' }, '徐汇区', (state: any) => state.orderSubmit.formData.address_id],
])('an order form gets the address: %o', async (query, district, read) => {
  const phone = await pick(query)
  const { $store } = phone.page()
  // The store_id of 3 has to survive the choice: an address is merged into the merchant's entry
  // and must not replace it.
  $store.commit('orderSubmit/mutSetFormData', { list: [{ store_id: 3 }, {}] })
  await phone.tap(district)
  await phone.arrives(returned)
  const chosen = phone.world.addresses.get(COLLECTOR, read($store.state))
  expect(chosen.address).toContain(district)
  expect($store.state.orderSubmit.formData.list[0].store_id).toBe(3)
})

test('the search takes its text literally and leaves places beyond reach alone', async () => {
  const phone = await pick({ hasCity: 'true' })
  await phone.sees('以下地址不在配送范围内，请编辑地址进行定位')
  // Read as a pattern, '.*' would match every address; taken literally it matches none, while the
  // place out of reach stays on display.
  await phone.type('请输入收货人或联系电话搜索', '.*')
  await phone.sees('暂无有效地址信息')
  await phone.sees('苏州博物馆')
  // Part of a number, typed with a space in it, finds its address.
  await phone.type('请输入收货人或联系电话搜索', '138 0000')
  await phone.sees('静安区')
})

test('who ships prizes is told the chosen address', async () => {
  const phone = await place(AppAddressBar, {}, { as: 'collector' })
  await phone.tap('请选择收货地址')
  await phone.tap('杭州市')
  await phone.arrives('/stage')
  // The first event is taken apart into its name and its first argument, the id, which is looked
  // up in the world to see which city was meant.
  const [[name, id]] = phone.events
  expect([name, phone.world.addresses.get(COLLECTOR, Number(id)).city]).toEqual(['picked', '杭州市'])
})

test('an order beyond the reach of the couriers chooses no address', async () => {
  // The city handed to the bar carries an error, so the tap shows its text and no picker opens
  // over the stage.
  const phone = await place(AppAddressBar, { city: { errorCode: 1, error: '超出配送范围' } })
  await phone.tap('请选择收货地址')
  await phone.sees('超出配送范围')
  expect(phone.route()).toBe('stage')
})
