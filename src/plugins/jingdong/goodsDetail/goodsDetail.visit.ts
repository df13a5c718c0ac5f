/*
 * Plays the goods page on a simulated phone and checks what a person sees while answers are held,
 * lost or refused. Most tests open a goods, tap through its options and end at the checkout, in
 * the cart or at a message. The world behind the page is read and changed directly, so the screen
 * can be compared with real prices, stock and carts.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/plugins/jingdong/goodsDetail/goodsDetail'
const CHECKOUT = emptyPage('/plugins/jingdong/goodsOrder/goodsOrder')
/** In four colours, the last of which is sold out. */
const KETTLE = 100_013
/** In a thousand combinations, of which every fifth is not made. */
const BADGE = 100_061

/**
 * Goods 100013 opens as sku_id=100013000. The options are spread last, so a test can replace the
 * person or the pages.
 */
const open = (goods: number, options: VisitOptions = {}) =>
  visit(`${PAGE}?sku_id=${goods * 1000}`, { as: 'collector', pages: [CHECKOUT], ...options })

/**
 * The world counts in cents: 45600 is looked for as "￥456.00".
 */
const price = (cents: number) => `￥${(cents / 100).toFixed(2)}`

test('a price stands only beside the choice that it is for', async () => {
  const phone = await open(KETTLE)
  // Prices of their own for the second and third style show which answer a price on the page came
  // from.
  const { styles } = phone.world.goods.partner.byId(KETTLE)!
  styles[1].price = 12_300
  styles[2].price = 45_600
  await phone.tap(/^选择/)
  await phone.sees(price(styles[0].price))
  await phone.sees('送达')

  phone.timeFlies()
  // Only the answer for 墨黑 is held. The one for 雾蓝 overtakes it, so the older answer arrives when
  // a newer choice already stands, and must not replace it.
  const releaseFirst = phone.holds('jd.single_goods_detail', 1)
  await phone.tap('墨黑')
  await phone.sees('已选: 1件/墨黑')
  expect(phone.text()).toContain('￥--')
  expect(phone.text()).not.toContain(price(styles[0].price))
  await phone.tap('雾蓝')
  await phone.sees(price(45_600))
  releaseFirst()
  await phone.tap('增加数量')
  await phone.tap('余额购买')
  await phone.arrives(CHECKOUT.path)
  // Two pieces after one tap on the plus, at the 456.00 of styles[2]. The late answer would have
  // brought 123.00.
  expect(JSON.parse(phone.page().$storage.getStorageSync('buy-data'))).toEqual([
    expect.objectContaining({ sku_id: String(styles[2].id), sku_num: 2, sellPrice: '456.00', isSelected: true }),
  ])
})

test.each([
  ['can not be had', undefined],
  ['nobody answers for', 'lost'],
] as const)('no day is promised for a choice that %s', async (_, how) => {
  const phone = await open(KETTLE)
  await phone.tap(/^选择/)
  // The promise has to be there first, or its absence later would prove nothing.
  await phone.sees('送达')
  if (how) for (const name of ['jd.single_goods_detail', 'jd.check_area_time'] as const) phone.behaves(name, how)
  await phone.tap(how ? '墨黑' : /^限定橙/)
  await phone.until(() => !phone.text().includes('送达'))
  // An answer that comes late could bring the promise back, so it is looked for once more when
  // everything has settled.
  await phone.settles()
  expect(phone.text()).not.toContain('送达')
})

test('a choice that is on its way is not sold out', async () => {
  const phone = await open(KETTLE)
  await phone.tap(/^选择/)
  const arrives = phone.holds('jd.single_goods_detail')
  await phone.tap('墨黑')
  await phone.sees('￥--')
  // After a while the mask lets touches through.
  phone.page().$tips.hideLoading()
  // Nothing is known about the goods yet, so the page has to speak of loading and not of missing
  // stock.
  await phone.tap('余额购买')
  await phone.sees('商品信息加载中')
  arrives()
  await phone.misses('￥--')
  await phone.tap('余额购买')
  await phone.arrives(CHECKOUT.path)
})

test('a choice whose answer was lost is asked for again, by the same option or by what would buy it', async () => {
  const phone = await open(KETTLE)
  await phone.tap(/^选择/)
  // Two answers get lost: the one for the tap on 墨黑 and the one that the purchase asks for. With
  // the page's first load that makes the three requests awaited below.
  phone.behaves('jd.single_goods_detail', 'lost', 2)
  await phone.tap('墨黑')
  await phone.sees('网络开了会儿小差')
  await phone.tap('余额购买')
  await phone.until(() => phone.asked('jd.single_goods_detail').length === 3)
  await phone.sees('￥--')
  expect(phone.text()).not.toContain('该商品暂无库存')
  await phone.tap('墨黑')
  await phone.sees(price(phone.world.goods.partner.byId(KETTLE)!.styles[1].price))
  await phone.tap('余额购买')
  await phone.arrives(CHECKOUT.path)
})

test('the cart takes a goods once for each confirmation', async () => {
  const phone = await open(KETTLE)
  await phone.sees('林小满')
  await phone.tap('加入购物车')
  // The cart takes the goods but its answer is lost. Whatever is sent again for the same
  // confirmation must leave the count at 1.
  phone.behaves('jd.card_car_add', 'lost', 1)
  await phone.tap('确认')
  await phone.sees('已加入购物车')
  await phone.sees('加入购物车 1')
  expect(phone.world.partner.carts.of(phone.world.accounts.all[0].id)).toMatchObject([{ goods: { id: KETTLE }, count: 1 }])
})

test('nobody is asked how many they want for their prizes: those decide', async () => {
  const phone = await open(KETTLE)
  await phone.sees('林小满')
  await phone.tap('去进阶')
  // A non-digit right after "已选: " means that the labels come without a count such as "1件/".
  await phone.sees(/已选: \D/)
  expect(phone.element.querySelector('[aria-label="增加数量"]')).toBeNull()
})

test('a stranger who logs in to buy is back at the goods', async () => {
  const phone = await open(KETTLE, { as: undefined, pages: [] })
  await phone.tap('加入购物车')
  await phone.tap('立即登录')
  await phone.tap('其他号码登录')
  await phone.tap('同意协议')
  await phone.type('请输入手机号', '13800000001')
  await phone.tap('获取验证码')
  await phone.type('请输入验证码', '123456')
  await phone.tap('立即登录/注册')
  await phone.arrives(PAGE)
  await phone.sees('林小满')
  await phone.tap('加入购物车')
  await phone.tap('确认')
  await phone.sees('已加入购物车')
})

test('what is not made or sold out is marked, and can’t be had', async () => {
  const phone = await open(BADGE)
  await phone.tap(/^选择/)
  await phone.until(() => phone.element.querySelector('.option-sheet [role=radio]'))
  await phone.tap(/缺货/)
  await phone.sees('￥--')
  await phone.tap('去进阶')
  await phone.sees('该商品暂无库存')

  const kettles = await open(KETTLE)
  await kettles.tap(/^选择/)
  await kettles.tap(/限定橙 ?缺货/)
  // A sold-out label can still be chosen and is named; it is the purchase that gets refused.
  await kettles.sees('已选: 1件/限定橙')
  await kettles.tap('余额购买')
  await kettles.sees('该商品暂无库存')
})

test.each([
  ['0', '该商品数量必须为正整数~'],
  ['1.5', '该商品数量必须为正整数~'],
  ['2', '该商品起购件数不低于3~'],
])('a count of %s is none', async (typed, complaint) => {
  const phone = await open(KETTLE, { world: ({ goods }) => void (goods.partner.byId(KETTLE)!.least = 3) })
  await phone.tap(/^选择/)
  await phone.sees('已选: 3件')
  // This makes it 4, so the 3 seen afterwards shows that refused input falls back to the least
  // count and not to the one before. 0 and 1.5 fail as numbers, 2 only because it is below 3.
  await phone.tap('增加数量')
  await phone.type('数量', typed)
  await phone.sees(complaint)
  await phone.sees('已选: 3件')
  await phone.tap('减少数量')
  await phone.sees('该商品不能再减少了哟~')
})

test('without an address there is nothing to confirm, but a way to choose one', async () => {
  const phone = await open(KETTLE, { as: 'newcomer' })
  await phone.sees('请先选择收货地址')
  await phone.tap(/^选择/)
  await phone.tap('余额购买')
  await phone.sees('请先选择收货地址!')
  await phone.arrives('/pages/order-submit/address-pick')
  await phone.back()
  await phone.tap('关闭')
  // The page's own button has to lead to the addresses too, not just the one in the sheet.
  await phone.tap('立即购买')
  await phone.arrives('/pages/order-submit/address-pick')
})

test('an area that the goods are not brought to is said, a lost answer is asked for again', async () => {
  const phone = await open(KETTLE, { behaves: { 'blind_box.pack_order': 'unreachable' } })
  await phone.sees('请选择收货地址')
  await phone.tap('去进阶')
  await phone.tap('确认')
  await phone.sees('网络开了会儿小差')
  // Now the address can be loaded, but the partner refuses the area. The same button first repeats
  // the lost request and then tells the refusal.
  phone.recovers('blind_box.pack_order')
  phone.refuses('jd.change_area', '抱歉，该地区暂不支持配送')
  await phone.tap('确认')
  await phone.sees('抱歉，该地区暂不支持配送')
  await phone.tap('确认')
  await phone.sees('该商品暂无库存')
  // The refused purchase hasn't opened another page.
  expect(phone.stack()).toHaveLength(1)
})

test('while 岚豆 buy nothing here, the page says so', async () => {
  const phone = await open(KETTLE, { world: ({ partner }) => void (partner.sells = false) })
  await phone.sees('林小满')
  await phone.tap('立即购买')
  // One switch, two wordings: the page's button speaks of 余额, the one in the sheet of 岚豆.
  await phone.sees('暂不支持余额支付!')
  await phone.tap(/^选择/)
  await phone.tap('余额购买')
  await phone.sees('暂不支持岚豆支付!')
})
