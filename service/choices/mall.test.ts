/*
 * Follows the merchant's settings for opening hours, categories and ways to pay to what buyers
 * get. Each check opens a shop, saves a form as the owner and asks as a buyer: five previews for
 * the hours, the list of categories, or the ways offered for an open bill. Tables map the labels
 * of the forms to these checks, and the last test compares them with the forms. Nothing is bought
 * for the opening hours, so the same questions can be asked again later in the day.
 */
import { expect, test } from 'vitest'
import { HOUR } from '../../src/domain/dates'
import type { EndpointName } from '../../src/domain/endpoints'
import { openingFields } from '../../src/pages/app_admin/open-time/opening-fields'
import { payKinds } from '../../src/pages/app_admin/setting/pay/pay-rows'
import { categoryFields, levelField } from '../../src/pages/goods-edit/cat-edit/category-fields'
import { routes } from '../../src/routes'
import { expectAll } from '../../tests/choices'
import { openShop } from '../test-shop'

type Form = Record<string, any>

function openMall() {
  const shop = openShop()
  const { ask, other: owner, time, world } = shop
  const desk = (key: string, data: object = {}, method?: string) =>
    ask(`app_admin.${key}` as EndpointName, data, { as: owner, method })
  // In the mall it must have a flash sale as well, because the same goods is asked for in three
  // checkouts. The other shelves don't need one.
  const plain = (shelf: 'mall' | 'market' | 'points') =>
    world.goods[shelf].goods.find(
      ({ least, limit, delivery, withdrawn, negotiable, sellsTo, preSale, stock, flashSale }) =>
        least === 1 &&
        !limit &&
        delivery === 'express' &&
        !withdrawn &&
        !negotiable &&
        !sellsTo &&
        !preSale &&
        stock &&
        (flashSale || shelf !== 'mall'),
    )!

  return {
    ...shop,
    desk,
    async set(key: string, changes: Form, id?: number): Promise<string> {
      // Reads the present form and lays the changes over it, so that what isn't named stays.
      // Settings that exist once are read without an id.
      const { detail } = (await desk(key, { id }, 'GET')).data
      return (await desk(key, { form: JSON.stringify({ ...detail, ...changes }) })).msg
    },
    /** What somebody reads who buys in the mall, for points, in its flash sale, and in the market what is the mall's and what isn't. */
    async buy(): Promise<string[]> {
      const [own, forPoints, market] = [plain('mall'), plain('points'), plain('market')]
      const inMall = ({ id, styles }: typeof own) =>
        ask('mch.order_preview', {
          form_data: JSON.stringify({ list: [{ mch_id: 0, goods_list: [{ id, goods_attr_id: styles[0].id, num: 1 }] }] }),
        })
      const inMarket = ({ id, styles }: typeof own) =>
        ask('vexo_shopping_market.trail', { goods: [{ goods_id: id, rule_id: styles[0].id, num: 1 }] })
      // The order matters to the check of the hours: four answers concern what the mall sells, the
      // last one goods of the market's own. An empty message means that the preview succeeded.
      const answers = [
        await inMall(own),
        await inMall(forPoints),
        await ask('panicBuying.order_preview', { goods_id: own.id }),
        await inMarket(own),
        await inMarket(market),
      ]
      return answers.map(({ msg }) => msg)
    },
    // Only the clock moves, and nothing due is run. Opening again must show from the time alone.
    pass: (ms: number) => void (time.now += ms),
  }
}

const CLOSED = '商家已打烊'

/** Four hours from noon on, as whoever buys something of the mall: in its checkout, for points, in a flash sale or in the market. */
const opens =
  (changes: Form, ...later: string[]) =>
  async () => {
    const { buy, pass, set } = openMall()
    expect(await set('open_time_edit', { type: 1, ...changes })).toBe('保存成功')
    for (const words of later) {
      // The market's own goods stay on sale while the mall is closed, hence the empty fifth
      // answer. The mall's goods are refused in the market too.
      expect(await buy()).toEqual([...Array(4).fill(words), ''])
      pass(4 * HOUR)
    }
  }
/**
 * The second look falls on 16:00 itself, so the mall has to be open from that very moment and not
 * just after it.
 */
const reopening = { is_open: '2', is_auto_open: '1', auto_open_time: '2026-10-01 16:00:00' }

/**
 * Each row gives the words at noon and at 16:00. Hours from 10:00 to 14:00 are open at first, then
 * closed until tomorrow; hours from 14:00 to 18:00 are closed at first and open at the second
 * look.
 */
const opening: Record<string, () => Promise<void>> = {
  营业中: opens({ is_open: '2' }, CLOSED, CLOSED),
  定时恢复营业: opens(reopening, `${CLOSED}，今日16:00恢复营业`, ''),
  恢复时间: opens(reopening, `${CLOSED}，今日16:00恢复营业`, ''),
  '营业时间: 全天': opens({ type: 1 }, '', ''),
  '营业时间: 自定义': opens({ type: 2, time_quantum: [['10:00:00', '14:00:00']] }, '', `${CLOSED}，明日10:00恢复营业`),
  时间段: opens({ type: 2, time_quantum: [['14:00:00', '18:00:00']] }, `${CLOSED}，今日14:00恢复营业`, ''),
}

/** The categories that buyers see, and what they see of them. */
async function categoriesOf({ ask }: ReturnType<typeof openMall>): Promise<Form[]> {
  return (await ask('index.config')).data.cat_list
}

/** A category as it is shown, with what its merchant has chosen. */
const shows =
  (changes: Form, expected: Form = changes) =>
  async () => {
    const mall = openMall()
    const [{ id }] = await categoriesOf(mall)
    expect(await mall.set('cat_edit', changes, id)).toBe('保存成功')
    // Found by its id, as a change could also move it to another place in the list.
    expect((await categoriesOf(mall)).find((one) => one.id === id)).toMatchObject(expected)
  }
const hides = (changes: Form) => async () => {
  const mall = openMall()
  const [{ id }, ...others] = await categoriesOf(mall)
  await mall.set('cat_edit', changes, id)
  // The rest must be the same, in the same order: hiding one category may not touch its
  // neighbours.
  expect(await categoriesOf(mall)).toEqual(others)
}

/** A new one at its place below others. */
const adds = (level: number) => async () => {
  const mall = openMall()
  // Prefers a category that has others below it, so that a third level finds a second one to go
  // under. With none, the first has to do.
  const above = (all: Form[]) => all.find(({ child }) => child.length) ?? all[0]
  const parentOf = (all: Form[]) => (level === 2 ? above(all) : above(above(all).child))
  const parent_id = level > 1 ? parentOf(await categoriesOf(mall)).id : ''
  const form = JSON.stringify({ level, name: '手作', sort: 1, status: '1', is_show: 1, parent_id })
  expect((await mall.desk('cat_edit', { form }, 'POST')).msg).toBe('保存成功')
  // The list is read again and the parent picked by the same rule. It is still the same one: a
  // category that was first with children stays so, and one that was empty now has the new child.
  const all = await categoriesOf(mall)
  expect(level > 1 ? parentOf(all).child : all).toContainEqual(expect.objectContaining({ name: '手作' }))
}

/**
 * The two fields for a parent show only in what lies below it, so they share the checks of the
 * second and third level.
 */
const category: Record<string, () => Promise<void>> = {
  '分类级别: 一级': adds(1),
  '分类级别: 二级': adds(2),
  '分类级别: 三级': adds(3),
  一级分类: adds(2),
  二级分类: adds(3),
  分类名称: shows({ name: '雨天' }),
  排序: async () => {
    const mall = openMall()
    const last = (await categoriesOf(mall)).at(-1)!
    // A full-width digit is refused. The plain 1 then carries the last category to the front.
    expect(await mall.set('cat_edit', { sort: '１' }, last.id)).toBe('请输入正确的排序')
    await mall.set('cat_edit', { sort: '1' }, last.id)
    expect((await categoriesOf(mall))[0].id).toBe(last.id)
  },
  分类图标: shows({ pic_url: '/img/a.png' }),
  分类大图: shows({ big_pic_url: '/img/b.png' }),
  分类广告图: shows({ advert_pic: '/img/c.png' }),
  广告链接: async () => {
    const mall = openMall()
    // The links come in groups, which are joined so that each kind is tried in turn on the first
    // category.
    const links = Object.values<Form[]>((await mall.desk('pick_link')).data.list).flat()
    const led: Record<string, string> = {}
    for (const { name, value, params = [] } of links) {
      // Each parameter gets the same id, which must be a goods of the shop: the detail page below
      // ends in id=5001.
      const advert_params = params.map((param: Form) => ({ ...param, value: 5001 }))
      const [{ id }] = await categoriesOf(mall)
      await mall.set('cat_edit', { advert_pic: '/img/c.png', advert_url: value, advert_params }, id)
      led[name] = (await categoriesOf(mall))[0].advert_url
      // The link itself has to be a page of the app. The parameters are kept apart from it and
      // joined to the address only for buyers.
      expect(routes.some(({ path }) => path === value)).toBe(true)
    }
    const [{ id }] = await categoriesOf(mall)
    // The page exists but the goods doesn't, so the form must be refused for its parameter.
    const nowhere = { advert_url: '/pages/goods/goods', advert_params: [{ key: 'id', value: '9999999' }] }
    expect(await mall.set('cat_edit', nowhere, id)).toContain('商品不存在')
    expect(led).toEqual({
      首页: '/pages/home/index',
      商品列表: '/pages/goods/list',
      商品详情: '/pages/goods/goods?id=5001',
      我的订单: '/pages/order/index/index',
      优惠券中心: '/pages/coupon/list/list',
      限时抢购: '/plugins/flashSale/index/index',
      积分商城: '/plugins/integral_mall/index/index',
    })
  },
  是否启用: hides({ status: '0' }),
  是否显示: hides({ is_show: 0 }),
}

/** Buyers are offered a way to pay once an account is bound to it. */
const offers = (setting: string, way: string) => async () => {
  const { ask, desk, me, world } = openMall()
  // An open bill of 12.50 to ask the ways for. It isn't paid here, so there is nothing to do
  // afterwards.
  world.bank.bill({ number: 'N1', subject: '礼盒', cents: 1250, person: me, onPaid: () => {} })
  const offered = async () =>
    (await ask('new_recharge.get_payments', { id: 'N1' })).data.list.some(({ key }: Form) => key === way)
  const bind = async (target_pay_id: number[]) => {
    const { option } = (await desk('pay_type_setting_edit', {}, 'GET')).data
    // Replaces one list of accounts and keeps the other options, so that the answer depends on
    // this binding alone.
    await desk('pay_type_setting_edit', { ...option, app: { ...option.app, [setting]: [{ target_pay_id }] } }, 'POST')
    return offered()
  }
  // The awaits run one after the other: without an account the way is missing, and with one it
  // appears. Starting from none shows that the binding made the difference.
  expect([await bind([]), await bind([1])]).toEqual([false, true])
}

const ways: Record<string, () => Promise<void>> = {
  App支付宝支付: offers('app_ali_pay_ids', 'app_alipay'),
  App快捷支付: offers('app_quick_pay_ids', 'quick_pay'),
  App微信支付: offers('app_wx_pay_ids', 'app_wechat'),
}

test.each(Object.entries({ ...opening, ...category, ...ways }))('%s', (_, meet) => meet())

test('every choice of the forms is here', () => {
  expectAll(opening, openingFields(0))
  // The others are for the shop's mini programs.
  expect(Object.keys(ways)).toEqual(Object.values(payKinds.app).map(({ name }) => name))
  // The choice of level stands apart from the other category fields, so both are joined before
  // they are compared with the table.
  expectAll(category, [levelField(() => {}), ...categoryFields({ hasAdvert: true, chosen: () => '', open: () => {} })])
})
