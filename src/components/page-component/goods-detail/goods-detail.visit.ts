/*
 * Visits the parts of a goods page one by one: comments, customer service, flash sale,
 * description, coupons, options, sharing and packages. A part is placed with its props, sometimes
 * in a world whose mall settings were changed first, and is then judged by its words, the events
 * it emits or the page it leads to. Where a test changes `phone.props` or the store afterwards,
 * the part has to follow without being placed again.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { defaultTheme } from '@/domain/settings'
import type { World } from '../../../../service/world'
import { place, visit } from '../../../../tests/visit'
import AppComments from './app-comments.vue'
import AppComposition from './app-composition.vue'
import BdComments from './bd-comments.vue'
import BdCoupon from './bd-coupon.vue'
import BdDetail from './bd-detail.vue'
import BdFlashSale from './bd-flash-sale.vue'
import BdInfo from './bd-info.vue'
import BdService from './bd-service.vue'
import BdXbc from './bd-xbc.vue'

afterEach(() => void vi.restoreAllMocks())

/**
 * Made for the `world` option of `place`; it changes the mall settings of that world in place and
 * leaves the other fields as they are.
 */
const settings = (fields: object) => (world: World) => void Object.assign(world.settings.mallSetting, fields)
/**
 * Waits until the mall settings have a name, which tells that they have arrived. A test for
 * something missing needs this, as it could otherwise pass before the setting had any effect.
 */
const settled = (phone: { until: (look: () => unknown) => Promise<unknown>; page: () => Record<string, any> }) =>
  phone.until(() => phone.page().$store.state.mallConfig.mallSetting.name)

describe('comments', () => {
  const GOODS = 5001

  test('the newest lead to all of them, which can be chosen by their tone', async () => {
    const phone = await place(BdComments, { goodsId: GOODS })
    await phone.tap('查看更多')
    await phone.arrives('/pages/comments/comments')
    await phone.sees('商家：')
    await phone.tap(/有图/)
    // The page has already asked for the comments without a choice, so it is the latest request
    // that counts.
    await phone.until(() => phone.asked('order.appraise').at(-1)?.status === '4')
    // `every` is true of an empty list, hence the check of the length. The look is repeated until
    // comments without pictures have gone.
    await phone.until(() => {
      const shown = phone.element.querySelectorAll('.app-comments .comment-list li')
      return shown.length > 0 && [...shown].every((comment) => comment.querySelector('.comment-list__pictures'))
    })
  })

  test('are silent where the mall has none', async () => {
    const phone = await place(BdComments, { goodsId: GOODS }, { world: settings({ is_comment: '0' }) })
    await settled(phone)
    await phone.misses('评价')
  })

  test('a goods that nobody talked about says so', async () => {
    const phone = await place(AppComments, { goodsId: 5005 })
    await phone.sees('暂无评价')
    await phone.sees('有图(0)')
  })

  test('each stands there once, also when others come in above while somebody reads', async () => {
    const phone = await place(AppComments, { goodsId: GOODS })
    await phone.sees('商家：')
    // A real answer serves as the pattern for the two pages that are made up below.
    const { data } = await phone.page().$request({ url: phone.page().$api.order.appraise, data: { goods_id: GOODS } })
    const [last] = data.list.slice(-1)
    const older = { ...last, id: 1, content: '第一次买' }
    const answer = (list: object[]) => ({ data: { ...data, list, pagination: { page_count: 2 } } })
    phone.behaves('order.appraise', answer(data.list), 1)
    await phone.tap(/好评/)
    await phone.settles()
    // The second page begins with the last comment of the first, as happens when a new one pushes
    // the others down by a place. Of its two comments just `older` is new, so the list may grow by
    // one and not by two.
    phone.behaves('order.appraise', answer([last, older]), 1)
    await phone.scrollDown()
    await phone.sees('第一次买')
    expect(phone.element.querySelectorAll('.app-comments .comment-list li')).toHaveLength(data.list.length + 1)
  })
})

describe('the way to customer service', () => {
  test.each([
    [1, 'pages/customer/index'],
    [2, 'pages/web/web'],
    [3, '呼叫 400-800-2026'],
  ])('setting %i', async (show_contact_type, outcome) => {
    const phone = await place(BdService, { name: '云朵兔' }, { world: settings({ show_contact_type }) })
    // Nothing is really opened, so the visit stays with the button and the address can be read
    // from the call.
    const open = vi.spyOn(phone.page().$pages, 'open').mockResolvedValue(true)
    await phone.until(() => Number(phone.page().$store.state.mallConfig.mallSetting.show_contact_type) === show_contact_type)
    await phone.tap('客服')
    // The first two settings show in the address that was opened, the third in words on the
    // screen.
    await phone.until(() => open.mock.calls.some(([url]) => String(url).includes(outcome)) || phone.text().includes(outcome))
  })

  test('a shop without a number calls nobody, one without a way has no button', async () => {
    const phone = await place(BdService, {}, { world: settings({ show_contact_type: '3', contact_tel: '' }) })
    await phone.tap('客服')
    expect(phone.text()).not.toContain('呼叫')
    // The setting changes while the part is on display, and the button has to go without a new
    // placement.
    phone.page().$store.state.mallConfig.mallSetting.show_contact_type = 0
    await phone.misses('客服')
  })
})

// `time_status` 1 reads as the start and 2 as the end, `discount_type` 2 as an amount and 1 as a
// rate. The status comes once as text and once as a number, and both have to be understood.
test.each([
  [{ time_status: '1', discount_type: 2, min_discount: 10 }, '减10元 明天开始 去加购'],
  [{ time_status: 2, discount_type: 1, min_discount: 8.5 }, '8.5折 后天结束 去抢购'],
])('a flash sale reads %o', async (fields, words) => {
  const flashSale = { start_at: '明天', end_at: '后天', cover: '', ...fields }
  const phone = await place(BdFlashSale, { flashSale, theme: defaultTheme })
  await phone.sees(words)
  const strip = phone.element.querySelector('.bd-flash-sale') as HTMLElement
  expect(strip.style.background).toBe('rgba(255, 69, 68, 0.2)')
})

test('a description is cleaned, and none shows nothing', async () => {
  const phone = await place(BdDetail, { detail: '<p onclick="alert(1)">手工涂装</p><script>document.title="x"</script>' })
  await phone.sees('手工涂装')
  expect(phone.element.querySelector('.bd-detail [onclick], .bd-detail script')).toBeNull()
  phone.props.detail = null
  await phone.misses('商品详情')
  phone.forgives(/Invalid prop/)
})

test('a coupon is received once, and the page hears which', async () => {
  // This first visit is there for its `$request`, which fetches the coupons of the goods as a
  // newcomer sees them; the first one not yet received is then placed alone.
  const opened = await visit('/pages/comments/comments', { as: 'newcomer' })
  const { data } = await opened.page().$request({ url: opened.page().$api.goods.detail, data: { id: 5001 } })
  const coupons = data.goods.goods_coupon_center
  const open = coupons.findIndex((coupon: { is_receive: number }) => !coupon.is_receive)
  const phone = await place(BdCoupon, { coupons: [coupons[open]] }, { as: 'newcomer' })
  await phone.tap('优惠')
  await phone.tap(/^领取$/)
  await phone.sees('领取成功')
  // The list holds a single coupon, so the place in the event is 0, wherever the coupon stood in
  // the answer.
  expect(phone.events).toEqual([['change', 0]])
  // The prop still holds the coupon as it was before, so the button can be tapped again. The
  // refusal must bring `outdated` and not a second `change`.
  await phone.tap(/^领取$/)
  await phone.sees('已领取过该优惠券')
  expect(phone.events).toEqual([['change', 0], ['outdated']])
})

test('options are chosen only while the shop is open', async () => {
  const attrGroups = [{ attr_group_id: 1, attr_group_name: '季节', attr_list: [] }]
  const phone = await place(BdXbc, { coAttr: 1, attrGroups, goodsStock: 0 })
  await phone.tap('请选择 季节')
  expect(phone.events).toEqual([['openAttr', 0]])
  phone.props.attrList = [{ attr_name: '春樱' }]
  await phone.sees('已选 春樱')
  // `goodsStock` was 0 from the start, so it is `coAttr` that takes the chosen options away and
  // shows the goods as sold out.
  phone.props.coAttr = 0
  await phone.misses('春樱')
  await phone.sees('已售罄')
})

test('a goods with next to no record still has a page', async () => {
  const phone = await place(BdInfo, {
    name: '云朵兔',
    goods: {},
    price: '0.00',
    posterConfig: 'a',
    posterGenerate: 'b',
    hasPosterNav: true,
  })
  await phone.sees('￥0.00')
  await phone.tap('分享')
  await phone.tap('发送给好友')
  // Sharing with a friend is left to the parent as an event, while the poster below is a page that
  // the part goes to by itself.
  expect(phone.events).toEqual([['share']])
  await phone.tap('分享')
  await phone.tap('生成商品海报')
  await phone.arrives('/pages/poster/goods')
})

test('a package shows the pictures of its goods and opens itself', async () => {
  const item = {
    id: 3,
    name: '全家福',
    price: 299,
    goods_list: Array.from({ length: 7 }, () => ({ cover_pic: '/img/figure/1.png' })),
  }
  const phone = await place(AppComposition, { item })
  // Of seven pictures five are shown.
  expect(phone.element.querySelectorAll('.app-composition img')).toHaveLength(5)
  await phone.tap('￥299')
  await phone.tap('查看 全家福')
  // Exact equality matters here: the tap on the link inside the package gives `look` and must not
  // give a second `click` as well.
  expect(phone.events).toEqual([
    ['click', item],
    ['look', item],
  ])
})
