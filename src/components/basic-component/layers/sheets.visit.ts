/*
 * Checks what slides or opens over a page: sheets, dialog frames, the goods sheet, large pictures
 * and the list to choose from. They are opened by a prop or by a call on the placed component, and
 * tell the page by events when they close or something was chosen. Pulls of a finger are made from
 * real touch events, so the tests depend on the positions given to `pull`.
 */
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { taps } from '@/kit/taps'
import { place } from '../../../../tests/visit'
import AppGoodsDetail from '../../page-component/goods/app-goods-detail.vue'
import AppSelect from '../form/app-select.vue'
import AppBottomModalCenter from './app-bottom-modal-center.vue'
import AppBottomModal from './app-bottom-modal.vue'
import BottomSheet from './bottom-sheet.vue'
import DialogFrame from './dialog-frame.vue'
import PreviewImage from './preview-image.vue'

const slot = () => '内容'

/** A finger on an element: where it comes down, the places it moves to, and there it is lifted. */
function pull(target: Element, ...places: [x: number, y: number][]) {
  const finger = (type: string, [clientX, clientY]: [number, number]) => {
    const touches = [new Touch({ identifier: 0, target, clientX, clientY })]
    target.dispatchEvent(new TouchEvent(type, { bubbles: true, cancelable: true, touches, changedTouches: touches }))
  }
  // The first place is where the finger comes down. The last one is both moved to and lifted from,
  // so a pull ends exactly where its last move went.
  finger('touchstart', places[0])
  for (const place of places.slice(1)) finger('touchmove', place)
  finger('touchend', places.at(-1)!)
}

test('a sheet opened by the page’s flag tells it when it closes', async () => {
  const phone = await place(AppBottomModal, { title: '优惠券' }, { slot })
  // `textContent` also has what is hidden, unlike the text a user sees: the content is built
  // before the sheet opens, but not shown.
  await phone.until(() => phone.element.textContent?.includes('内容'))
  expect(phone.text()).not.toContain('内容')
  phone.props.visible = true
  await phone.sees('优惠券 内容')
  await phone.tap('关闭')
  expect(phone.events).toEqual([
    ['update:visible', false],
    ['confirmChoose', false],
  ])
  await phone.misses('内容')
})

test('a sheet goes with the finger that pulls it down by any of its parts, unless that moves what is in it', async () => {
  // Sixty lines are more than the sheet can show, so its body can be scrolled.
  const lines = () => Array.from({ length: 60 }, (_, line) => h('p', `第${line}行`))
  const phone = await place(BottomSheet, { show: true, title: '记录' }, { slot: lines })
  const part = (selector: string) => phone.until(() => phone.element.querySelector(selector))
  const [head, body] = [await part('h2'), await part('.bottom-sheet__body')]
  const line = await part('.bottom-sheet__body p')
  // Reading the answer also empties the events, so the next pull starts from none.
  const isClosed = () => phone.events.splice(0).length > 0

  // These five pulls must leave the sheet open. The first is just 9 px long. The second goes 80 px
  // sideways and only 20 down. The third starts upwards, and the fourth returns to 5 px below its
  // start. The fifth goes down 100 px, but the body is scrolled by 40 and has to move first.
  pull(head, [100, 300], [100, 309])
  pull(line, [100, 300], [180, 320])
  pull(line, [100, 300], [100, 280], [100, 400])
  pull(line, [100, 300], [100, 400], [100, 305])
  body.scrollTop = 40
  pull(line, [100, 300], [100, 400])
  expect(isClosed()).toBe(false)
  // The head doesn't scroll, so a pull there closes the sheet even while the body is still
  // scrolled by 40.
  pull(head, [100, 300], [100, 400])
  expect(isClosed()).toBe(true)
  body.scrollTop = 0
  // With the body back at its top, 30 px on a line are enough.
  pull(line, [100, 300], [100, 330])
  expect(isClosed()).toBe(true)
})

test.each([BottomSheet, DialogFrame])('what was put away takes no more taps, however slowly it is drawn away', async (frame) => {
  const phone = await place(frame, { show: true }, { slot: () => h('button', { style: 'height: 80px' }, '购买') })
  const button = await phone.until(() => phone.element.querySelector<HTMLElement>('.van-popup button'))
  await phone.sees('购买')
  // Asks the browser what a tap on the middle of the button would hit now.
  const under = () => {
    const { left, top, width, height } = button.getBoundingClientRect()
    return button.ownerDocument.elementFromPoint(left + width / 2, top + height / 2)
  }
  // Before closing, the button itself has to be on top, or the later check would hold for the
  // wrong reason.
  await phone.until(() => under() === button)
  const slow = document.head.appendChild(document.createElement('style'))
  // Nine seconds leave the frame on the screen long after it was closed, so there is time to look
  // while it is being drawn away.
  slow.textContent = '.van-popup { animation-duration: 9s !important; transition-duration: 9s !important }'
  phone.props.show = false
  await phone.until(() => !taps.resting && under() !== button)
  // The button is still in the page at its full 80 px, so taps miss it because the frame lets them
  // through and not because it is gone.
  expect(button.isConnected && button.getBoundingClientRect().height).toBe(80)
  // The style hangs in the document's head and would slow down the popups of later tests.
  slow.remove()
})

test('a sheet opened by a call builds its content anew, and without a title it has no row for one', async () => {
  let built = 0
  // `data` runs once per instance, so the number shown counts how often the content was built; 第2次
  // proves a new instance.
  const Content = defineComponent({ data: () => ({ count: ++built }), render: (content: any) => `第${content.count}次` })
  const phone = await place(AppBottomModalCenter, {}, { slot: () => h(Content) })
  for (const time of [1, 2]) {
    phone.placed().open()
    await phone.sees(`第${time}次`)
    expect(phone.element.querySelector('[aria-label=关闭]')).toBeNull()
    await phone.tapBeside()
    await phone.misses('第')
  }
  expect(phone.events).toEqual([['clearModalType'], ['clearModalType']])
})

const prize = { name: '云朵兔', cover_pic: '/img/figure/1.png', costPrice: 59, refresh_probability: '3.25%' }

// A row holds the props, what must be read and what must not. `costPriceDesc` takes the place of
// the price in numbers, but with a `costPrice` of -1 neither is shown. An item of the bag has no
// probability.
test.each([
  ['a prize', { list: prize, needShow: true }, /云朵兔 官方零售价:59元 单个获得概率约为：3.25%/, ''],
  [
    'one on top, with a price in words',
    { list: { ...prize, costPriceDesc: '随机款', refresh_probability: '' }, goodsInfo: '<p>材质PVC</p>' },
    /云朵兔 随机款 单个获得概率约为：附赠 材质PVC/,
    '官方零售价',
  ],
  ['one without a price', { list: { ...prize, costPrice: -1, costPriceDesc: '随机款' }, needShow: true }, '云朵兔', '随机款'],
  ['an item of the bag', { list: prize, needShow: true, isBag: 'bag', currentTab: 'XH' }, '云朵兔', '概率'],
  ['only a picture', { list: prize, goodsImg: '/img/goods/1.png' }, '商品详情', '云朵兔'],
])('the goods sheet describes %s', async (_, props, says, hides) => {
  const phone = await place(AppGoodsDetail, { show: true, ...props })
  await phone.sees(says)
  // Any text contains the empty string, so the check makes sense only with words to look for.
  if (hides) expect(phone.text()).not.toContain(hides)
  await phone.tap('关闭')
  expect(phone.events).toEqual([['hidepreview']])
})

test('pictures open where the page says, each with its own words', async () => {
  const list = [prize, { ...prize, name: '星际猫', refresh_probability: '' }, prize]
  // `currentIndex` counts from 0 and the label from 1, so 1 reads as '2 / 3'.
  const phone = await place(PreviewImage, { list, show: true, currentIndex: 1 })
  await phone.sees(/2 \/ 3.*星际猫 官方零售价：59元 单个获得概率约为：附赠/)
  phone.placed().swiperChange(2)
  await phone.sees('3 / 3')
  phone.props.show = false
  await phone.misses('3 / 3')
  phone.props.show = true
  // Opening again starts at the page's index and not at the third picture, where it was left.
  await phone.sees('2 / 3')
  phone.props.isBag = 'bag'
  // In the bag the words come from `cost_price`, as a reference price, instead of from
  // `costPrice`.
  phone.props.list = list.map((entry) => ({ ...entry, cost_price: '12.00' }))
  await phone.sees('星际猫 参考价：￥12.00')
  // An emptied list takes the counter away, but the viewer stays and can still be closed.
  phone.props.list = []
  await phone.misses('/')
  await phone.tap('关闭大图')
  expect(phone.events).toEqual([['hidepreview']])
})

test('a list starts at the entry the page chose and reports where it stands', async () => {
  const phone = await place(AppSelect, { title: '退款原因', list: ['不想要', '质量问题', '发错货'], index: 2, isShow: true })
  await phone.tap('确定')
  await phone.tap('关闭')
  // Both reports carry index 2, the page's choice, although the wheel was never touched.
  expect(phone.events).toEqual([
    ['confirm', { index: 2, is_modal_confirm: false }],
    ['confirm', { index: 2, is_modal_confirm: true }],
  ])
})

test('a wheel that still turns gives the entry that it shows', async () => {
  const phone = await place(AppSelect, { list: Array.from({ length: 40 }, (_, index) => `第${index}项`), isShow: true })
  const wheel = await phone.until(() => phone.element.querySelector('.van-picker-column'))
  // The finger goes 120 px up, 80 of them in the last move, and lifts while the wheel is in
  // motion.
  pull(wheel, [100, 300], [100, 260], [100, 180])
  await phone.tap('确定')
  const [, { index }] = (await phone.until(() => phone.events[0])) as [string, { index: number }]
  expect(index).toBeGreaterThan(0)
  // Where the wheel stops isn't fixed here. What counts is that the reported index and the entry
  // marked as selected are the same.
  await phone.until(() => wheel.querySelector('.van-picker-column__item--selected')?.textContent === `第${index}项`)
})
