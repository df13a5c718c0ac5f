/*
 * Sends address requests to a test shop as one of two accounts, then compares the answers and the
 * address book kept in the service's world. Both tests share one shop, so what the first one saves
 * is still there in the second.
 */
import { describe, expect, test } from 'vitest'
import { openShop } from '../../test-shop'

describe('the address book', () => {
  const { service, ask: askShop } = openShop()
  // The newcomer has to start without addresses, the collector with at least one.
  const [collector, newcomer] = service.world.accounts.all
  const ask = (key: 'address' | 'address_default' | 'address_destroy', data: object, as = newcomer) =>
    askShop(`user.${key}`, data, { as })
  // of() puts the default first, so [1, 0] tells that there is one default, not which address it
  // is; defaultOf() answers that.
  const defaults = (id: number) => service.world.addresses.of(id).map(({ is_default }) => is_default)
  const good = {
    name: '小南',
    mobile: '13800000002',
    province_id: 2,
    city_id: 3,
    district_id: 4,
    detail: '王府井大街1号',
    type: 0,
  }

  test('only a complete address is kept, and there is one default at most', async () => {
    // Each row spoils one field of a good form. Had any of them been kept, the next address saved
    // wouldn't be the first and wouldn't become the default.
    for (const [wrong, msg] of [
      [{ name: ' ' }, '请填写收货人'],
      [{ mobile: '12800000002' }, '请填写正确的联系电话'],
      [{ district_id: 9999 }, '请选择所在地区'],
      [{ detail: '' }, '请填写详细地址'],
      [{ type: 1 }, '请先定位地址'],
    ] as const) {
      expect(await ask('address', { ...good, ...wrong })).toMatchObject({ code: 1, msg })
    }
    const { data: first } = await ask('address', good)
    expect(first).toMatchObject({ address: '北京市东城区王府井大街1号', is_default: 1 })
    const { data: second } = await ask('address', { ...good, detail: '王府井大街2号' })
    expect(defaults(newcomer.id)).toEqual([1, 0])
    await ask('address_default', { id: second.id, type: 0, is_default: 1 })
    expect(service.world.addresses.defaultOf(newcomer.id)?.id).toBe(second.id)
    expect(defaults(newcomer.id)).toEqual([1, 0])
    await ask('address_default', { id: second.id, type: 0, is_default: 0 })
    expect(defaults(newcomer.id)).toEqual([0, 0])
  })

  test("nobody reads, changes or deletes another person's address", async () => {
    // The newcomer asks with the collector's id and gets the same answer as for a deleted address.
    const [{ id }] = service.world.addresses.of(collector.id)
    for (const [key, data] of [
      ['address', { ...good, id }],
      ['address_default', { id, is_default: 1 }],
      ['address_destroy', { id }],
    ] as const) {
      expect(await ask(key, data)).toMatchObject({ code: 1, msg: '该地址已被删除' })
    }
    expect(service.world.addresses.get(collector.id, id).name).not.toBe(good.name)
  })
})
