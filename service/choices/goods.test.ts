/*
 * Follows each choice of the merchant's goods form to where a buyer meets it. The table maps the
 * label of a field, or of a field and its option, to a check that opens a shop of its own, saves
 * the form as the owner and then reads pages or orders as the buyer. Each label becomes a test,
 * and the last test holds the table against the fields of the real form, so a new choice needs a
 * row here.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../../src/domain/endpoints'
import { goodsFields } from '../../src/pages/app_admin/add-goods/goods-fields'
import { expectAll } from '../../tests/choices'
import { openShop } from '../test-shop'
import { districts } from '../world/parcels/districts'

type Form = Record<string, any>

/** The merchant changes a goods of the mall, and somebody else buys it. */
function openShelf() {
  const shop = openShop()
  const { ask, world, me, other: owner } = shop
  // Asks as the owner, whereas a plain ask is the buyer's. The method is passed on only where
  // reading and saving share a key.
  const desk = (key: string, data: object = {}, method?: string) =>
    ask(`app_admin.${key}` as EndpointName, data, { as: owner, method })
  // One style and no conditions, so that what a check changes is the one thing that can stop an
  // order. It has a flash sale because some checks ask for that too.
  const goods = world.goods.mall.goods.find(
    ({ styles, least, limit, flashSale, delivery, withdrawn, negotiable, sellsTo, noDeliveryTo }) =>
      styles.length === 1 &&
      least === 1 &&
      !limit &&
      flashSale &&
      delivery === 'express' &&
      !withdrawn &&
      !negotiable &&
      !sellsTo &&
      !noDeliveryTo.length,
  )!
  const { id } = goods
  const at = (province: string) => {
    const form = { name: '李乐', mobile: '13800000001', detail: '1号', type: 0, location: '', latitude: 0, longitude: 0 }
    // Takes the first city and the first district of the province, as an address needs an id of
    // each of the three levels.
    const chosen = districts.find(({ name }) => name.startsWith(province))!
    const ids = [chosen, chosen.list![0], chosen.list![0].list![0]].map(({ id }) => id)
    return world.addresses.save(me.id, 0, { ...form, ids }).id
  }

  return {
    ...shop,
    goods,
    desk,
    /** Gives what the merchant reads. */
    async set(changes: Form): Promise<string> {
      // The form is saved as a whole, so the present detail is read first and the changes are laid
      // over it. Sending the changes alone would leave out the other fields.
      const { detail } = (await desk('goods_edit', { id }, 'GET')).data
      return (await desk('goods_edit', { form: JSON.stringify({ ...detail, ...changes }) })).msg
    },
    page: async (): Promise<Form> => (await ask('goods.detail', { id })).data.goods,
    async list(data: Form): Promise<number[]> {
      return (await ask('default.goods_list', data)).data.list.map((one: Form) => one.id)
    },
    /** What somebody reads who orders it. */
    async order(num = 1, { to = '上海', ...more }: Form = {}): Promise<string> {
      const goods_list = [{ id, goods_attr_id: goods.styles[0].id, num }]
      // What is in more lands beside the goods in the list, not beside the outer address. An
      // address_id given there leaves the one made for the province in its place.
      const form_data = JSON.stringify({ address_id: at(to), list: [{ mch_id: 0, goods_list, ...more }] })
      const preview = await ask('mch.order_preview', { form_data })
      // A refusal may come from the preview or from the order, and the check gets the words of
      // whichever came first. The order carries the total just shown, so the price agrees.
      if (preview.code) return preview.msg
      return (await ask('mch.order_submit', { form_data }, { total: preview.data.total_price })).msg
    },
  }
}

const shown =
  (changes: Form, expected: Form = changes) =>
  async () => {
    // A match of objects looks at the named fields alone, so a row lists just what the choice
    // should change. Without a second argument, the page must give back the very values that were
    // saved.
    const { page, set } = openShelf()
    expect(await set(changes)).toBe('保存成功')
    expect(await page()).toMatchObject(expected)
  }

/** As its buyer, with an address of each kind, and as whoever comes for its flash sale. */
const brought =
  (shipping: string, words: string, ...outcomes: string[]) =>
  async () => {
    const { ask, me, goods, order, page, set, world } = openShelf()
    await set({ shipping })
    expect((await page()).express).toBe(words)
    // Relies on the order of the buyer's addresses: the first of this type is out of reach of the
    // city's couriers and the second within it.
    const [far, near] = world.addresses.of(me.id, { type: 1 }).map(({ id }) => id)
    const sale = await ask('panicBuying.order_preview', { goods_id: goods.id })
    const offered = (await ask('panicBuying.list', { page: 1 })).data.list.some((one: Form) => one.goods_id === goods.id)
    // The near address, the far one, then a store without an address. Each row gives its three
    // outcomes in this order.
    expect([await order(1, { address_id: near }), await order(1, { address_id: far }), await order(1, { store_id: 1 })]).toEqual(
      outcomes,
    )
    // What can't come by parcel is in no flash sale, either.
    expect([sale.code === 0, offered, Boolean((await page()).plugin_extra.flash_sale)]).toEqual(
      Array(3).fill(shipping === 'express'),
    )
  }

async function expectStyles(): Promise<void> {
  const { page, set, order } = openShelf()
  const group = {
    attr_group_id: 1,
    attr_group_name: '颜色',
    attr_list: [{ attr_id: 1, attr_name: '红', pic_url: '/img/red.png' }],
  }
  // The row points to its group and attribute by their ids. It has no picture itself: the page
  // shows the one of the attribute.
  const row = { attr_list: [{ attr_group_id: 1, attr_id: 1 }], price: '9.90', stock: '3', no: 'R1', weight: '5' }
  await set({ use_attr: 1, attr_groups: [group], attr: [row] })
  expect((await page()).attr).toMatchObject([{ price: '9.90', stock: 3, no: 'R1', pic_url: '/img/red.png' }])
  // Too many comes first: the refusal must take nothing from the stock of 3, or the second order
  // couldn't have them all.
  expect([await order(4), await order(3)]).toEqual(['库存不足', '提交成功'])
  // Without styles the groups are gone from the page, and the price is the form's own again.
  await set({ use_attr: 0, price: '8' })
  expect(await page()).toMatchObject({ attr_groups: [], price: '8.00' })
}

async function expectLimit(): Promise<void> {
  const { page, order, set } = openShelf()
  await set({ limit_buy_status: 1, limit_buy_value: '2', unit: '盒' })
  expect((await page()).limit_buy).toMatchObject({ status: 1, value: 2 })
  // The limit counts earlier orders: 3 at once are too many, 2 are fine, and then even one more is
  // refused. Lifting the limit lets the same buyer go on.
  expect([await order(3), await order(2), await order()]).toEqual(['每人限购2盒', '提交成功', '每人限购2盒'])
  await set({ limit_buy_status: 0 })
  expect(await order()).toBe('提交成功')
}

const kept = (freight: number, words: string, outcome: string) => async () => {
  const { order, page, set } = openShelf()
  await set({ freight })
  // Two provinces for each freight choice: the far one may be refused, while Shanghai must go
  // through in either case.
  expect([(await page()).express, await order(1, { to: '新疆' }), await order()]).toEqual([words, outcome, '提交成功'])
}

/** What a buyer meets of each choice. */
const table: Record<string, () => Promise<void>> = {
  商品图片: shown(
    { pic_url: ['/img/a.png', '/img/b.png'] },
    { cover_pic: '/img/a.png', pic_url: [{}, { pic_url: '/img/b.png' }] },
  ),
  商品名称: shown({ name: '雨天的小兔' }),
  副标题: shown({ subtitle: '只在雨天' }),
  商品分类: async () => {
    const { list, goods, set, world } = openShelf()
    // A category the goods isn't in yet, or finding it there later would prove nothing. Saving
    // replaces the old categories rather than adding to them.
    const other = world.goods.mall.within(0).find(({ id }) => !goods.categories.includes(id))!
    await set({ cats: [{ value: other.id }] })
    expect(await list({ cat_id: other.id, keyword: goods.name, page: 1 })).toContain(goods.id)
    expect(goods.categories).toEqual([other.id])
  },
  商品图文描述: shown({ detail: '<p>雨天</p>' }),
  单位: shown({ unit: '盒', min_number: '2' }, { unit: '盒', sales: expect.anything() }),
  原价: async () => {
    await shown({ original_price: '99.00' })()
    // A lower original price than the price is refused: 11.90 against 12. This needs a fresh shop,
    // as the first half changed its own.
    expect(await openShelf().set({ price: '12', original_price: '11.90' })).toBe('原价不能低于售价')
  },
  多规格: expectStyles,
  商品规格: expectStyles,
  售价: shown({ price: '12.50' }),
  库存: async () => {
    const { page, order, set } = openShelf()
    // Full-width digits, a comma between thousands and an empty field are refused, not read as
    // some number.
    for (const stock of ['１０', '1,000', '']) expect(await set({ stock }), stock).toBe('请输入正确的库存')
    await set({ stock: '2' })
    expect([(await page()).goods_num, await order(3), await order(2)]).toEqual([2, '库存不足', '提交成功'])
  },
  货号: shown({ no: 'TU-1' }, { attr: [{ no: 'TU-1' }] }),
  重量: shown({ weight: '250' }, { attr: [{ weight: 250 }] }),
  起购数量: async () => {
    const { ask, goods, order, page, set } = openShelf()
    // More than the stock could never be bought, so it can't be the least. The refused form leaves
    // the goods as it was for the next step.
    expect(await set({ min_number: '999999' })).toBe('起购数量不能大于库存')
    await set({ min_number: '2', unit: '盒' })
    expect([(await page()).min_number, await order(), await order(2)]).toEqual([2, '该商品2盒起购', '提交成功'])
    // Of a flash sale everybody has one.
    expect(await ask('panicBuying.order_preview', { goods_id: goods.id })).toMatchObject({ code: 0 })
  },
  限购: expectLimit,
  每人限购: expectLimit,
  '配送方式: 快递送货上门': brought('express', '快递送货上门，运费8元，满99元包邮', '提交成功', '提交成功', '提交成功'),
  '配送方式: 同城配送，当天送达': brought(
    'city',
    '同城配送，当天送达，运费8元，满99元包邮',
    '提交成功',
    '部分商品不在配送范围内，请更换收货地址',
    '请选择收货地址',
  ),
  '配送方式: 到店自提': brought('offline', '到店自提', '请选择自提门店', '请选择自提门店', '提交成功'),
  '配送范围: 全国配送': kept(1, '快递送货上门，运费8元，满99元包邮', '提交成功'),
  '配送范围: 新疆、西藏、青海不配送': kept(
    2,
    '快递送货上门，运费8元，满99元包邮（新疆、西藏、青海不配送）',
    '部分商品不在配送范围内，请更换收货地址',
  ),
  默认服务: shown({ is_default_services: 1 }, { services: [{}, {}, {}] }),
  商品服务: shown({ is_default_services: 0, services: [2] }, { services: [{ name: '7天无理由' }] }),
  卡券: shown({ cards: [{ id: 2, num: 3 }] }, { goods_marketing_award: { coupon: [{ name: '新人见面礼', num: 3 }] } }),
}

test.each(Object.entries(table))('%s', (_, meet) => meet())

test('every choice of the form is here', async () => {
  const { desk } = openShelf()
  // The form wants value and label where the shop gives id and name. Reading the shop's own lists
  // brings a new way of delivery into the comparison.
  const options = async (key: string) => (await desk(key)).data.list.map(({ id: value, name: label }: Form) => ({ value, label }))
  const choices = { services: [], postage: await options('goods_freight'), delivery: await options('goods_shipping') }
  const open = () => {}
  // The fields come in groups, which are joined into one list. The handlers do nothing, because
  // the fields are only compared here.
  expectAll(table, Object.values(goodsFields(choices, { cats: open, attr: open, detail: open, cards: open })).flat())
})
