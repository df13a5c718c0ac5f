/*
 * Checks, for each choice in the mall's settings, what a buyer notices of it. Settings are named
 * by their titles in the form, translated into keys and written into the world before a page is
 * visited. A look then reads something from that page, and the result is compared for each value
 * of the setting. The table maps titles to such checks, from which the tests are made, and the
 * last test compares the table with the form.
 */
import { expect, test, vi } from 'vitest'
import { writeField } from '@/composables/desk/fields'
import { shareMall } from '@/core/share'
import { HOUR } from '@/domain/dates'
import { phone as device } from '@/kit'
import type { World } from '../../../../service/world'
import { changeMallSetting } from '../../../../service/world/owner/mall-setting'
import { expectAll } from '../../../../tests/choices'
import { visit, type Visit, type VisitOptions } from '../../../../tests/visit'
import { settingGroups } from './setting-fields'

type Look = (phone: Visit) => unknown

const fields = settingGroups.flatMap((group) => group.fields)
/**
 * A title that the form doesn't have makes this throw, so a renamed field shows up as a failing
 * test.
 */
const keyOf = (title: string) => fields.find((field) => field.title === title)!.key

const GOODS = 5005
const goods = `/pages/goods/goods?id=${GOODS}`
const list = '/pages/goods/list'
const categories = '/pages/cats/cats'
const home = '/pages/home/index'
const drawHome = '/pages/index/index'
const markets = '/plugins/shop_market/index/index'

/**
 * The home page gets an empty, unopened advert as its answer, so none lies over what is looked for
 * or tapped.
 */
const noAdvert = { 'question.homeGetTc': { data: { opened: 0, list: [] } } }

/** Comes to a shop with these settings, and looks. */
async function find(page: string, settings: Record<string, unknown>, look: Look, { world, ...more }: VisitOptions = {}) {
  // The form holds only the settings under test; everything else stays as the world has it.
  const form = {}
  for (const [title, value] of Object.entries(settings)) writeField(form, keyOf(title), value)
  const phone = await visit(page, {
    as: 'collector',
    world(shop) {
      // The settings go in first, so a test's own changes to the world come after them and have
      // the last word.
      changeMallSetting(shop.settings, form)
      world?.(shop)
    },
    behaves: noAdvert,
    ...more,
  })
  await phone.settles()
  return look(phone)
}

/** What is only just coming is looked for so many times. */
const LOOKS = 20
/**
 * Repeats a look until it finds something, settling in between: once at first, then up to twenty
 * times more. The last result is returned even if it is empty, so the caller's expectation fails
 * and not this loop.
 */
const soon =
  (look: Look): Look =>
  async (phone) => {
    let found = await look(phone)
    for (let turn = 0; !found && turn < LOOKS; turn++) {
      await phone.settles()
      found = await look(phone)
    }
    return found
  }

const says =
  (words: string): Look =>
  (phone) =>
    phone.text().includes(words)
const has =
  (selector: string): Look =>
  ({ element }) =>
    element.querySelector(selector) !== null
/** Whether a tap leads to another page. */
const opens =
  (entry: string): Look =>
  async (phone) => {
    // Routes are compared, so an entry that is shown but leads nowhere counts as closed.
    const before = phone.route()
    await phone.tap(entry)
    await phone.settles()
    return phone.route() !== before
  }

/** What is there while its switch is on, and no longer. */
const shown = (title: string, page: string, look: Look, more?: VisitOptions) => ({
  // With the switch on, the look is repeated, since the thing may come late. With it off, a single
  // look after the page has settled has to find nothing. Both compare with true and false exactly,
  // so a look given here must return a boolean.
  [title]: async () => {
    expect(await find(page, { [title]: 1 }, soon(look), more)).toBe(true)
    expect(await find(page, { [title]: 0 }, look, more)).toBe(false)
  },
})

/**
 * Empties the stock of all styles of the first goods, as a single style left would keep them on
 * sale.
 */
const isSoldOut = ({ goods: { mall } }: World) => mall.goods[0].styles.forEach((style) => (style.stock = 0))
/**
 * Reads the address of the sold-out picture; without a picture the look gives undefined and is
 * repeated by nobody, so the expectation fails.
 */
const stampOf = (settings: Record<string, unknown>, stamp: string) => async (): Promise<void> => {
  const look: Look = ({ element }) => element.querySelector('[alt=已售罄]')?.getAttribute('src')
  expect(await find(list, settings, look, { world: isSoldOut })).toContain(stamp)
}

/** What the shop shares of itself. */
const shares = (settings: Record<string, unknown>, expected: object) => async (): Promise<void> => {
  // The device's sharing is replaced for the length of the check, so what would be shared is only
  // recorded.
  const share = vi.spyOn(device.sharing, 'share').mockResolvedValue()
  await find(home, settings, shareMall)
  expect(share).toHaveBeenLastCalledWith(expect.objectContaining(expected))
  share.mockRestore()
}

/**
 * Numbers that were dialled. Each look takes its own out again, so none is left for the next test.
 */
const calls: string[] = []
const helps = (way: number, outcome: string) => async (): Promise<void> => {
  const call = vi.spyOn(device.device, 'call').mockImplementation((number) => void calls.push(number))
  const settings = { 客服方式: way, 客服电话: '021-5555' }
  const look: Look = async (phone) => {
    await phone.tap('客服')
    await phone.settles()
    // A dialled number wins; if there was none, the way of help is told by the page that the tap
    // led to.
    return calls.pop() ?? phone.route()
  }
  expect(await find(goods, settings, look)).toBe(outcome)
  call.mockRestore()
}

/**
 * The buttons for a series are on a page of their own, so the first series of the bag is opened
 * before they are looked for.
 */
const insideBag: Look = async (phone) => {
  await phone.tapOn('.bag__series button')
  await phone.arrives('/plugins/blind_box/bag/bag-sub')
  await phone.settles()
}
/**
 * The whole label has to match, so a longer one that merely contains the words doesn't count.
 */
const inBag =
  (words: string): Look =>
  async (phone) => {
    await insideBag(phone)
    return [...phone.element.querySelectorAll('.bag-sub__foot .app-button')].some(
      ({ textContent }) => textContent?.trim() === words,
    )
  }

/** What a buyer meets of each choice. */
const table: Record<string, () => Promise<void>> = {
  商城名称: async () =>
    expect(await find('/pages/coupon/give/give?coupon_id=3', { 商城名称: '小镇玩具店' }, says('小镇玩具店'))).toBe(true),
  客服电话: helps(3, '021-5555'),
  '客服方式: 在线客服': helps(1, 'pages/customer/index'),
  '客服方式: 网页客服': helps(2, 'pages/web/web'),
  '客服方式: 电话': helps(3, '021-5555'),
  分享标题: shares({ 分享标题: '来玩呀' }, { title: '来玩呀' }),
  分享图片: shares({ 分享图片: '/img/a.png' }, { imageUrl: '/img/a.png' }),

  // Whoever isn't asked is led to the login itself.
  提示登录: async () => {
    // Answers two things at once, whether the prompt is there and which page is open, because
    // without the prompt the visitor is taken elsewhere.
    const look: Look = async (phone) => {
      await phone.tap('收藏')
      // Either outcome ends the wait, so the same look serves both values of the setting.
      await soon(({ text, route }) => text().includes('立即登录') || route() !== 'pages/goods/goods')(phone)
      return [phone.text().includes('立即登录'), phone.route()]
    }
    // The undefined account replaces the usual collector, because a visit's own options are spread
    // last.
    expect(await find(goods, { 提示登录: 1 }, look, { as: undefined })).toEqual([true, 'pages/goods/goods'])
    expect(await find(goods, { 提示登录: 0 }, look, { as: undefined })).toEqual([false, 'pages/user-center/one-login/index'])
  },
  ...shown('提示绑定手机号', home, says('请您输入手机号码'), {
    as: 'newcomer',
    // The prompt is for accounts without a number, so the one of the second account is removed.
    world: ({ accounts }) => void (accounts.all[1].mobile = ''),
  }),
  ...shown('S-VIP价对会员显示', list, says('S-VIP'), {
    // The first account gets a card here; the entry after this one looks without that change.
    world: ({ accounts }) => void (accounts.all[0].holdsCard = true),
  }),
  ...shown('S-VIP价对其他用户显示', list, says('S-VIP')),

  ...shown('商品名称', categories, says('午后茶会系列手办')),
  ...shown('销量', categories, says('已售')),
  ...shown('划线价', list, has('.goods-tile del')),
  ...shown('列表加购按钮', categories, has('.goods-tile__cart')),
  ...shown('悬浮购物车', list, has('[aria-label*=购物车]')),
  ...shown('商品视频', list, has('video')),
  ...shown('商品评价', goods, says('评价')),
  ...shown('开售提醒', goods, says('提醒我'), {
    // The reminder belongs to goods that aren't on sale yet, so their sale starts an hour from the
    // world's present time.
    world: (world) => void (world.goods.mall.byId(GOODS)!.sellsFrom = world.now() + HOUR),
  }),
  ...shown('搜索页热销商品', '/pages/search/search', says('热销排行')),
  ...shown('返回顶部', list, async (phone) => {
    // The button is looked for only after scrolling, since at the top there is nowhere to go back
    // to.
    await phone.scrollDown()
    await phone.settles()
    return has('[aria-label*=顶部]')(phone)
  }),
  ...shown('已售罄标记', list, has('[alt=已售罄]'), { world: isSoldOut }),
  使用默认售罄图: stampOf({ 使用默认售罄图: 1, 售罄图: '/img/a.png' }, '/img/stamp/'),
  售罄图: stampOf({ 使用默认售罄图: 0, 售罄图: '/img/a.png' }, '/img/a.png'),

  ...shown('快捷导航', goods, has('.app-quick-navigation')),
  ...shown('新品预告', drawHome, has('[aria-label=新品预告]')),
  ...shown('发售日历', home, opens('发售日历')),
  ...shown('福利时刻', home, has('.market-home__rolls')),
  ...shown('拆谷机', drawHome, opens('拆谷机')),
  ...shown('拆卡机', drawHome, opens('拆卡机')),
  ...shown('潮物市场', markets, opens('市场')),
  ...shown('京东市场', markets, opens('京东')),
  ...shown('天猫进阶', markets, opens('天猫')),
  ...shown('进阶券购买', `${markets}?classifyId=8001`, async (phone) => {
    await phone.tapOn('.goods-tile__open', 1)
    // Waits for a word that the page shows with either value, and only then asks for the full
    // label.
    await phone.sees('去')
    return says('去支付')(phone)
  }),
  '京东、限时抢购、卡券订单使用优惠券': async () => {
    const look: Look = async (phone) => {
      // Picks partner goods that may be bought singly and have more than twenty in stock, so the
      // order for one piece is possible.
      const [style] = phone.world.goods.partner.goods.find(({ stock, least }) => stock > 20 && least === 1)!.styles
      // The style's price is divided by 100 for the order line, so 1250 becomes 12.5.
      const line = { sku_id: style.id, sku_num: 1, image: '', sellPrice: style.price / 100, sku_name: '' }
      // The order page finds its goods in storage, so they are put there before it is opened.
      phone.page().$storage.setStorageSync('buy-data', JSON.stringify([line]))
      void phone.page().$pages.open('/plugins/jingdong/goodsOrder/goodsOrder')
      // A total with a digit means that the price has arrived; the coupon line is judged only
      // after that.
      await phone.sees(/合计：￥\d/)
      await phone.settles()
      return says('使用优惠券')(phone)
    }
    expect(await find('/pages/order-submit/map', { '京东、限时抢购、卡券订单使用优惠券': 1 }, look)).toBe(true)
    expect(await find('/pages/order-submit/map', { '京东、限时抢购、卡券订单使用优惠券': 0 }, look)).toBe(false)
  },
  赏袋发货: async () => {
    const look: Look = async (phone) => {
      await phone.tap('去发货')
      // Gives undefined until one of the two messages appears, which keeps the wait going.
      const answer = await phone.until(() => /未选择赏品|发货暂停中/.exec(phone.text())?.[0])
      // Checks the second place too: the button inside the series has to vanish along with the
      // sending from the bag.
      return [answer, await inBag('发货')(phone)]
    }
    expect(await find('/plugins/blind_box/bag/bag?type=XH', { 赏袋发货: 1 }, look)).toEqual(['未选择赏品', true])
    expect(await find('/plugins/blind_box/bag/bag?type=XH', { 赏袋发货: 0 }, look)).toEqual(['发货暂停中', false])
  },
  ...shown('赏袋进阶', '/plugins/blind_box/bag/bag?type=XH', inBag('进阶')),
}

test.each(Object.entries(table))('%s', (_, meet) => meet())

// A new field in the form needs an entry above; where options are checked one by one, the key is
// the title, a colon and the option.
test('every choice of the form is here', () => expectAll(table, fields))
