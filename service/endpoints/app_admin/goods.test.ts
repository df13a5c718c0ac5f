/*
 * Plays a merchant who opens, changes and saves goods and categories through the endpoints, while
 * buyers look at, order and pay for the same things. `open` fetches the form and `save` sends it
 * back as JSON, so most changes to existing goods take the whole round trip, and `seen` then shows
 * the result as a buyer gets it. `beforeEach` replaces the shared `shop`, which the helpers read
 * only when called. Many tests also hold on to goods or styles of the world across a save, to see
 * whether they are still the same objects.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'

/**
 * In milliseconds, the unit in which `shop.time.now` moves.
 */
const WEEK = 7 * 24 * 3_600_000
let shop: Shop
const desk = (name: 'goods' | 'goods_edit' | 'goods_switch' | 'goods_destroy', data: object = {}, method?: string) =>
  shop.ask(`app_admin.${name}`, data, { as: shop.other, method })
/**
 * With GET the endpoint answers with the form; `save` calls the same one without a method to store
 * it.
 */
const open = async (id: number) => (await desk('goods_edit', { id }, 'GET')).data.detail
const save = (form: object) => desk('goods_edit', { form: JSON.stringify(form) })
const seen = async (id: number) => (await shop.ask('goods.detail', { id })).data.goods

beforeEach(() => {
  shop = openShop()
})

/**
 * More than two styles, so that one can be removed and a choice still remains, and enough stock to
 * hold some pieces.
 */
const withStyles = () => shop.world.goods.mall.goods.find(({ styles, stock }) => styles.length > 2 && stock > 20)!
/**
 * Value ids start at 1 in each group, so an `attr_id` identifies a value only together with its
 * group.
 */
const attrs = (sizes: number[]) =>
  sizes.map((size, group) => ({
    attr_group_id: group + 1,
    attr_group_name: `组${group + 1}`,
    attr_list: Array.from({ length: size }, (_, at) => ({ attr_id: at + 1, attr_name: `值${at + 1}`, pic_url: '' })),
  }))

test('what was opened and saved again is what it was', async () => {
  for (const goods of shop.world.goods.mall.goods.slice(0, 40)) {
    const before = await seen(goods.id)
    expect(await save(await open(goods.id))).toMatchObject({ code: 0 })
    // A field that the form loses or alters on its way out or back shows here, if buyers can see
    // it.
    expect(await seen(goods.id)).toEqual(before)
  }
})

test('buyers meet a change at once, and pieces sold meanwhile stay sold', async () => {
  const goods = withStyles()
  const [style, gone] = goods.styles
  const detail = await open(goods.id)
  // Held after the form was opened, so the form's `stock_before` is now higher than the real
  // stock.
  shop.world.stock.hold('order', 1, [{ goods, style, count: goods.least }])
  const left = style.stock
  detail.attr = detail.attr.filter(({ id }: any) => id !== gone.id)
  // The merchant raises the number that the form shows. Opened at 20 with one piece held since,
  // the stock is 19; 25 in the form means 5 more, which makes 24.
  Object.assign(detail.attr[0], { price: '12.5', stock: detail.attr[0].stock + 5 })
  expect(await save(detail)).toMatchObject({ code: 0 })
  // The answer was lost, and the merchant changes something else before saving again.
  expect(await save({ ...detail, name: '新名字' })).toMatchObject({ code: 0 })
  const { name, attr } = await seen(goods.id)
  expect(name).toBe('新名字')
  // The 5 pieces are added once, although the form was sent twice with the same `stock_before`.
  // Adding the difference again would give 29 in place of 24.
  expect(attr[0]).toMatchObject({ id: style.id, price: '12.50', stock: left + 5 })
  expect(attr.some(({ id }: any) => id === gone.id)).toBe(false)
  // A cart may still hold the removed style, so the check has to refuse it by itself.
  expect(() => shop.world.stock.check(1, [{ goods, style: gone, count: goods.least }])).toThrow('规格已变更')
})

test('options that are set anew stay what carts and unpaid orders know', async () => {
  const goods = withStyles()
  const [style] = goods.styles
  const detail = await open(goods.id)
  shop.world.stock.hold('order', 1, [{ goods, style, count: goods.least }])
  // Rows as they are after options were set anew: without `id` and `stock_before`, so that only
  // the chosen values can tell which style is meant.
  const attr = detail.attr.map(({ attr_list }: any) => ({ attr_list, price: '9', stock: '4', no: '', weight: '' }))
  expect(await save({ ...detail, attr })).toMatchObject({ code: 0 })
  // The very same object, not an equal one, since holds and carts refer to it.
  expect(goods.styles[0]).toBe(style)
  shop.world.stock.giveBack('order')
  // Without `stock_before` the 4 replaces the stock as it is, and the pieces given back come on
  // top: with a `least` of 2 that makes 6.
  expect(style.stock).toBe(4 + goods.least)
})

test('whoever has chosen an option gets that one or none, whatever it is called since, and so the desk packs it', async () => {
  const { world, me, ask } = shop
  const goods = withStyles()
  const [style] = goods.styles
  const pieces = [{ goods, style, count: goods.least }]
  const address = world.addresses.defaultOf(me.id)
  // Ordered before the option gets another name, so that the last lines can check which name the
  // desk is shown.
  const order = world.sales.order(me, { seller: 'mall', pieces, address, outside: true })
  const { id: chosen } = style
  const line = { id: goods.id, goods_attr_id: chosen, num: goods.least }
  const buy = () => ask('mch.order_preview', { form_data: JSON.stringify({ list: [{ mch_id: 0, goods_list: [line] }] }) })
  expect(await buy()).toMatchObject({ code: 0 })

  const detail = await open(goods.id)
  // Part of `detail` itself, so assigning to `attr_name` changes the form that is saved next.
  const [value] = detail.attr_groups[0].attr_list
  const ordered = value.attr_name
  value.attr_name = '新规格'
  expect(await save(detail)).toMatchObject({ code: 0 })
  expect(await save({ ...detail, name: '新名字' })).toMatchObject({ code: 0 })
  // The style's id is still known, but it now stands for something the buyer didn't choose, so the
  // buyer must choose again.
  expect(await buy()).toMatchObject({ code: 1, msg: '请重新选择规格' })
  // The answer was lost, and another name comes to mind: it goes on with what is left of it.
  style.stock--
  const left = style.stock
  value.attr_name = '更新的规格'
  expect(await save(detail)).toMatchObject({ code: 0 })
  // The form brings the same number for `stock` and `stock_before`, a difference of 0, so the
  // piece that went meanwhile isn't put back.
  expect(style.stock).toBe(left)
  // Two renamings and a repeated save must not leave two styles with one id.
  expect(new Set(goods.styles.map(({ id }) => id)).size).toBe(goods.styles.length)
  // It can still be won.
  expect(world.goods.byStyle(chosen)?.style).toBe(style)
  const [packed] = (await ask('app_admin.order_detail', { id: order.id }, { as: shop.other })).data.order.detail
  // The order keeps the name under which the option was bought, whatever the goods calls it now.
  expect(packed.attr_list[0].attr_name).toContain(ordered)
})

test('who saves an old copy is told', async () => {
  const { id } = withStyles()
  // Both copies are opened before either is saved, so `mine` rests on a state that `theirs`
  // replaces.
  const [mine, theirs] = [await open(id), await open(id)]
  expect(await save({ ...theirs, name: '先保存' })).toMatchObject({ code: 0 })
  expect(await save({ ...mine, name: '后保存' })).toMatchObject({ msg: expect.stringContaining('已被其他人修改') })
  expect((await seen(id)).name).toBe('先保存')
})

test('a goods whose time of sale is over is off the shelf, and sold again without an end once it is put back', async () => {
  // Goods without an end of sale count as Infinity and are passed over.
  const over = shop.world.goods.mall.goods.find(({ sellsTo = Infinity }) => sellsTo <= shop.time.now)!
  const { id, name: keyword } = over
  // How many goods of that name are on the shelf, how many are off it, and whether buyers see the
  // sale as finished.
  const lists = async () => {
    const of = async (status: string) => (await desk('goods', { status, keyword, page: 1 })).data.list.length
    return [await of('1'), await of('0'), (await seen(id)).is_finish_sell]
  }
  expect(await lists()).toEqual([0, 1, 1])
  expect(await desk('goods_switch', { id, status: '1' })).toMatchObject({ msg: '已上架' })
  expect(await lists()).toEqual([1, 0, 0])
  // Far beyond the former end of sale, which would take the goods off the shelf again if it were
  // still kept.
  shop.time.now += 400 * 86_400_000
  expect(await lists()).toEqual([1, 0, 0])
  await desk('goods_switch', { id, status: '0' })
  // Taken off by hand it looks just as it did when its time had run out.
  expect(await lists()).toEqual([0, 1, 1])
})

test('a new goods of 1,000 combinations is sold, taken off sale and deleted', async () => {
  const attr_groups = attrs([10, 10, 10])
  // Each value of the first group with each of the second and third: 10 * 10 * 10 rows, none with
  // an `id`, since the goods is new.
  const attr = attr_groups[0].attr_list.flatMap((a) =>
    attr_groups[1].attr_list.flatMap((b) =>
      attr_groups[2].attr_list.map((c) => ({
        attr_list: [a, b, c].map((value, group) => ({ attr_group_id: group + 1, attr_id: value.attr_id })),
        price: '10',
        stock: '3',
        no: '',
        weight: '',
      })),
    ),
  )
  const form = { name: '千面兔', pic_url: ['/img/figure/g1.png'], cats: [{ value: 2 }], use_attr: 1, attr_groups, attr }
  const whole = { ...form, min_number: 1, shipping: 'express', freight: 1, cards: [{ id: 2, num: 1 }] }
  const count = shop.world.goods.mall.goods.length
  // The third form still has 1,000 rows, but the second combination occurs twice and the first is
  // missing, so counting rows wouldn't reveal it.
  for (const [wrong, msg] of [
    [{ name: ' ' }, '请输入商品名称'],
    [{ cats: [] }, '请选择商品分类'],
    [{ attr: [...attr.slice(1), attr[1]] }, '规格明细重复，请重新设置'],
    [{ attr: [{ ...attr[0], price: '-1' }] }, '请输入正确的售价'],
    [{ attr: [{ ...attr[0], stock: '1.5' }] }, '请输入正确的库存'],
  ] as const)
    expect(await save({ ...whole, ...wrong })).toMatchObject({ msg })
  // A refused form must not leave a half-made goods behind.
  expect(shop.world.goods.mall.goods).toHaveLength(count)

  expect(await save(whole)).toMatchObject({ code: 0 })
  const [{ id }] = (await desk('goods', { status: '1', page: 1 })).data.list
  const { attr: sold, goods_stock } = await seen(id)
  // 1,000 styles with ids of their own and 3 pieces each make a stock of 3,000.
  expect([sold.length, new Set(sold.map((row: any) => row.id)).size, goods_stock]).toEqual([1000, 1000, 3000])
  expect(shop.world.goods.byStyle(sold[999].id)?.goods.id).toBe(id)
  // Its id must not be one to which comments already belong.
  expect(shop.world.comments.ofGoods(id)).toEqual([])

  await desk('goods_switch', { id, status: '0' })
  const offShelf = async () => (await desk('goods', { status: '0', keyword: '千面兔', page: 1 })).data.list
  expect(await offShelf()).toMatchObject([{ id }])
  await desk('goods_destroy', { id })
  expect(await offShelf()).toEqual([])
  expect(await desk('goods_edit', { id }, 'GET')).toMatchObject({ msg: '该商品已删除' })
})

test('coupons that were promised with a goods are there once it stays with its buyer', async () => {
  const { world, me, time } = shop
  const goods = withStyles()
  expect(await save({ ...(await open(goods.id)), cards: [{ id: 2, num: 2 }], min_number: 1 })).toMatchObject({ code: 0 })
  const pieces = [{ goods, style: goods.styles[0], count: 1 }]
  const address = { name: '李乐', mobile: '13800000001', address: '上海市', province_id: 9 }
  const order = world.sales.order(me, { seller: 'mall', pieces, address, outside: true })
  const owned = () => world.coupons.of(me.id).filter(({ kind }) => kind.id === 2).length
  const before = owned()
  // The promise is withdrawn after the order but before its payment, so the coupons that arrive
  // later show that what counted was the promise at the time of ordering.
  await save({ ...(await open(goods.id)), cards: [] })
  world.bank.pay(world.sales.bill(order))
  // Set directly, which skips packing and sending, since only receipt matters here.
  order.state = 'sent'
  world.parcels.receive(order)
  // Receipt completes the order but brings no coupons yet.
  expect([order.state, owned()]).toEqual(['done', before])
  time.now += WEEK
  // Moving the clock alone does nothing; work that has fallen due is done when the agenda catches
  // up.
  world.agenda.catchUp()
  expect(owned()).toBe(before + 2)
})

test("a category's picture leads buyers to the goods that was chosen, old copies are refused, and merchants have their own", async () => {
  const advert = { advert_pic: '/img/a.png', advert_url: '/pages/goods/goods', advert_params: [{ key: 'id', value: '5012' }] }
  const form = JSON.stringify({ name: '手作', level: 1, ...advert })
  const asMerchant = { as: shop.other }
  expect(await shop.ask('app_admin.cat_edit', { form, mch_id: 0 }, asMerchant)).toMatchObject({ code: 0 })
  expect(await shop.ask('mch.mch_cat_edit', { form, mch_id: 11 }, asMerchant)).toMatchObject({ code: 0 })
  const { cat_list } = (await shop.ask('index.config')).data
  // The list must match in length too, so the merchant's category of the same name may not appear
  // beside the mall's. The parameters have become part of the address.
  expect(cat_list.filter(({ name }: any) => name === '手作')).toMatchObject([{ advert_url: '/pages/goods/goods?id=5012' }])
  const { value: id } = (await shop.ask('app_admin.cat', {}, asMerchant)).data.list.at(-1)
  // Both forms are requested before either is saved, and `saved` waits for the one it is given.
  const [mine, theirs] = [0, 1].map(() => shop.ask('app_admin.cat_edit', { id }, { ...asMerchant, method: 'GET' }))
  const saved = async (copy: Promise<any>) =>
    (await shop.ask('app_admin.cat_edit', { form: JSON.stringify((await copy).data.detail) }, asMerchant)).code
  // The order counts: `theirs` is saved first, which makes `mine` the old copy.
  expect([await saved(theirs), await saved(mine)]).toEqual([0, 1])

  const list = async (mch_id: number) => (await shop.ask('mch.mch_cat', { mch_id }, asMerchant)).data?.list
  const own = (await list(11)).find(({ label }: any) => label === '手作')
  expect(await list(12)).not.toContainEqual(own)
  // This id belongs to the mall's category, so it isn't found among those of merchant 11.
  expect(await shop.ask('mch.mch_cat_destroy', { id, mch_id: 11 }, asMerchant)).toMatchObject({ msg: '分类不存在' })
  expect(await shop.ask('mch.mch_cat_destroy', { id: own.value, mch_id: 11 }, asMerchant)).toMatchObject({ code: 0 })
  expect(await list(11)).not.toContainEqual(own)
})

test('a category that moves takes its goods along', async () => {
  const { mall } = shop.world.goods
  // The first top category is skipped; the second gives up a category and the third takes it in.
  const [, from, to] = mall.within(0)
  const [moved] = mall.within(from.id)
  const goods = mall.goods.find(({ categories }) => categories.includes(moved.id))!
  const { detail } = (await shop.ask('app_admin.cat_edit', { id: moved.id }, { as: shop.other, method: 'GET' })).data
  const form = JSON.stringify({ ...detail, parent_id: to.id })
  expect(await shop.ask('app_admin.cat_edit', { form }, { as: shop.other })).toMatchObject({ code: 0 })
  // A goods lists the category above as well as the one within it, so a move has to exchange the
  // upper one and keep the lower.
  expect(goods.categories).toEqual(expect.arrayContaining([to.id, moved.id]))
  expect(goods.categories).not.toContain(from.id)
})
