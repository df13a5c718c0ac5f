/*
 * Places the category layouts and the banner swiper with fixed props and compares the events they
 * emit, in order and with payload. The layouts share one fixture, so differences between the
 * expected events are differences between the layouts. The tests cover choosing a category,
 * reaching the end of the goods, an empty category and the links of banners.
 */
import { describe, expect, test } from 'vitest'
import type { GoodsItem } from '@/domain/goods/goods'
import { place } from '../../../../tests/visit'
import BannerSwiper from './banner-swiper.vue'
import StyleEight from './style-eight.vue'
import StyleEleven from './style-eleven.vue'
import StyleNine from './style-nine.vue'
import StyleTen from './style-ten.vue'

const toys = { name: '潮玩手办', active: true, child: [{ name: '盲盒' }, { name: '大娃' }] }
const cards = { name: '收藏卡牌' }
const list = [toys, cards]
const goods = Array.from({ length: 12 }, (_, id): GoodsItem => ({ id, name: `第${id + 1}件`, price_content: '￥9.90' }))
/**
 * Twelve goods are meant to overflow the 400px column, which the scroll tests need. Indexes 0 and
 * 1 select 潮玩手办 and, below it, 大娃.
 */
const columns = { list, activeIndex: 0, activeIndexTwo: 1, setHeight: '400px', goods_list: goods }

describe('a tap on a category', () => {
  // The events are compared as a whole list, so an extra, missing or reordered one fails. The
  // payload of the request differs too: layout ten adds an index that layout nine leaves out.
  test.each([
    ['nine', StyleNine, [['requestGoods', { item: cards }], ['active', cards], ['page']]],
    ['ten', StyleTen, [['requestGoods', { item: cards, index: 1 }], ['active', cards], ['page']]],
    [
      'eleven',
      StyleEleven,
      [
        ['requestCatList', { item: cards, index: 0 }],
        ['active', cards],
      ],
    ],
    ['eight', StyleEight, [['active', cards]]],
  ])('layout %s tells the page in its order', async (_, layout, events) => {
    const phone = await place(layout, columns)
    await phone.tap('收藏卡牌')
    expect(phone.events).toEqual(events)
  })
})

describe('the end of the goods', () => {
  // `lower` carries the category whose goods are to be continued. Layout ten names the chosen
  // child, here `toys.child[1]`, and falls back to the first level for `cards`, which has no
  // children. Layout eleven names the first level even though `toys` has children.
  test.each([
    ['the second level', StyleTen, columns, toys.child[1]],
    ['the first level where there is no second', StyleTen, { ...columns, activeIndex: 1 }, cards],
    ['the first level', StyleEleven, columns, toys],
  ])('asks once for more of %s', async (_, layout, props, category) => {
    const phone = await place(layout, props)
    const column = phone.element.querySelector('.category-columns__goods') as HTMLElement
    // The browser sends its own scroll event later, so one is dispatched by hand to make the
    // handler run before the assertion.
    const scroll = (top: number) => {
      column.scrollTo(0, top)
      column.dispatchEvent(new Event('scroll'))
    }
    scroll(column.scrollHeight)
    // Still near the end and with no new goods in between, so this second scroll must not ask
    // again.
    scroll(column.scrollHeight - 10)
    expect(phone.events).toEqual([['lower', category]])
  })
})

test('goods that leave nothing to scroll ask for more when they come, and again when somebody pulls them up', async () => {
  // A single goods does not fill the column, so no scrolling could ever reach its end; the first
  // `lower` has to come by itself.
  const phone = await place(StyleEleven, { ...columns, goods_list: goods.slice(0, 1) })
  await phone.until(() => phone.events.length === 1)
  const column = phone.element.querySelector('.category-columns__goods') as HTMLElement
  // A pull begins with a finger going down. After it, reaching the end counts as a new request
  // although the goods have not changed.
  column.dispatchEvent(new PointerEvent('pointerdown'))
  column.scrollTo(0, column.scrollHeight)
  await phone.until(() => phone.events.length === 2)
})

test('a second-level category is chosen from the folded-out panel too', async () => {
  const child = Array.from({ length: 9 }, (_, index) => ({ name: `小类${index + 1}` }))
  const phone = await place(StyleEleven, { ...columns, list: [{ ...toys, child }] })
  await phone.tap('全部二级分类')
  await phone.tap('小类9')
  // Nine children make the last one index 8, and the panel must report the position in the full
  // list.
  expect(phone.events).toEqual([['setNav', { item: child[8], index: 8 }]])
  await phone.misses('收起')
})

test('an empty category says so once all its goods are known', async () => {
  const phone = await place(StyleEight, { list, goods_list: [], is_over_goods: false })
  await phone.sees('收藏卡牌')
  // An empty list may simply not have loaded yet, so the text has to wait for `is_over_goods`.
  expect(phone.text()).not.toContain('该分类下无相关内容哦~')
  phone.props.is_over_goods = true
  await phone.sees('该分类下无相关内容哦~')
})

test('banners open what they link to, goods their page', async () => {
  const slide = { cover_pic: '/img/banner/1.png', open_type: 'jump', page_url: '/pages/home/index', id: 5001, name: '新品' }
  const phone = await place(BannerSwiper, { swiperList: [slide], listType: 'banner' })
  const open = async () => {
    await phone.tap('新品')
    return phone.stack().length
  }
  // The link is followed without stacking a page, so the stack still holds one.
  expect(await open()).toBe(1)
  phone.props.swiperList = [{ ...slide, open_type: 'app', page_url: 'gh_partner' }]
  await phone.until(() => phone.element.querySelector('.banner-swiper'))
  // The length is of no interest here: the tap is expected to show the id of the other app.
  await open()
  await phone.sees('gh_partner')
  phone.props.swiperList = ''
  await phone.until(() => !phone.element.querySelector('.banner-swiper'))
})
