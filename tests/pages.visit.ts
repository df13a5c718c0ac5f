/*
 * Tests the page stack of the kit with small pages made on the spot. Such a page writes its hooks
 * into a shared log, so a test can compare the order of events as well as the stack. Further tests
 * cover addresses and queries, back presses, loading masks, faults, late or lost code, reaching
 * the end, pulling down and sharing. Most act through the device's own functions and look at the
 * result through the visit.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, onScopeDispose } from 'vue'
import { sharePage } from '@/core/share-page'
import { phone as device } from '@/kit'
import { onPage } from '@/kit/page-hooks'
import type { Route } from '@/kit/pages'
import { readJson } from '@/kit/query'
import { visit } from './visit'

/**
 * Pages write to whatever array this variable holds at the time, so a test may put a new one here
 * to forget what led up to its case.
 */
let log: string[] = []
beforeEach(() => void (log = []))

/** A page that writes down what happens to it. */
function route(name: string, { hooks = {}, ...more }: Partial<Route> & { hooks?: object } = {}): Route {
  const note = (what: string) => log.push(`${name} ${what}`)
  const screen = defineComponent({
    name,
    // Hooks registered in setup are noted as "part", apart from the page's own options, since both
    // have to be called, and in a fixed order.
    setup() {
      onPage('show', () => note('part show'))
      onPage('unload', () => note('part unload'))
      // Tells when the component is really taken down, which can be later than its unload: on
      // going back, the page below is shown in between.
      onScopeDispose(() => note('gone'))
    },
    data: () => ({ query: {} as Record<string, string>, handed: undefined as unknown, text: name }),
    onLoad(query, handed) {
      note('load')
      // Query and handed value are kept as fields, so that tests can read them from the page on
      // top.
      Object.assign(this, { query, handed })
    },
    onShow: () => void note('show'),
    onHide: () => void note('hide'),
    onUnload: () => void note('unload'),
    render() {
      // Taller than the viewport of the phone, so that there is something to scroll.
      return h('div', { style: { height: '2000px' } }, this.text)
    },
    ...hooks,
  })
  // What a test passes comes last and wins. That is how "unbuilt" gets a load of undefined in
  // spite of the default.
  return { path: `/test/${name}`, meta: {}, window: {}, load: async () => screen, ...more }
}

const pages = [
  route('one'),
  route('two'),
  route('three'),
  route('folder/four'),
  route('stubborn', { hooks: { onBackPress: () => true } }),
  route('unbuilt', { load: undefined }),
]
const open = (...names: string[]) => visit(`/test/${names[0]}`, { pages })

// Each row gives the name, what is done, the stack afterwards and the lines logged, in order.
test.each<[string, (pages: typeof device.pages) => void, string[], string[]]>([
  ['open', ({ open }) => open('/test/two'), ['one', 'two'], ['one hide', 'two load', 'two show', 'two part show']],
  [
    'redirect',
    ({ redirect }) => redirect('/test/two'),
    ['two'],
    ['one unload', 'one part unload', 'one gone', 'two load', 'two show', 'two part show'],
  ],
  [
    'relaunch',
    async ({ open, relaunch }) => {
      await open('/test/two')
      // Opening the second page has logged lines too; what counts begins after it.
      log = []
      await relaunch('/test/three')
    },
    ['three'],
    [
      'two unload',
      'two part unload',
      'one unload',
      'one part unload',
      'one gone',
      'two gone',
      'three load',
      'three show',
      'three part show',
    ],
  ],
  [
    'back',
    async ({ open, back }) => {
      await open('/test/two')
      log = []
      back()
    },
    ['one'],
    ['two unload', 'two part unload', 'one show', 'one part show', 'two gone'],
  ],
  [
    'welcome back, but for a page with something open over it',
    async ({ welcomeBack }) => {
      // The first call hides and shows the page. The second comes while a dialog is open and must
      // add nothing, so three lines remain.
      welcomeBack()
      // The answer is not awaited, for nobody gives one here.
      void device.feedback.showModal({ title: '确定吗' })
      welcomeBack()
    },
    ['one'],
    ['one hide', 'one show', 'one part show'],
  ],
])('%s', async (_, act, stack, happened) => {
  const phone = await open('one')
  log = []
  await act(device.pages)
  // Some lines come late, such as "gone". Waiting for the number of lines first lets the
  // comparison judge their order and not their speed.
  await phone.until(() => log.length >= happened.length)
  expect(log).toEqual(happened)
  expect(phone.stack()).toEqual(stack.map((name) => `test/${name}`))
})

test('the same page stands several times, each with its own fields, query and scroll position', async () => {
  const phone = await open('one')
  await device.pages.open('/test/two', { id: 1 })
  // Changes one instance of the page. The second one must still show the text that it started
  // with.
  Object.assign(phone.page(), { text: 'first of two' })
  await phone.scrollDown()
  const [, first] = device.pages.stack()
  // Read before another page covers this one, to be compared after the way back.
  const scrolled = first.scroller?.scrollTop
  await device.pages.open('/test/two', { id: 2 })
  // A number given to open arrives as text, as everything in a query does.
  expect(phone.page().query).toEqual({ id: '2' })
  await phone.sees('two')
  await phone.misses('first of two')
  await phone.back()
  await phone.sees('first of two')
  expect(phone.page().query).toEqual({ id: '1' })
  expect(scrolled).toBeGreaterThan(0)
  expect(first.scroller?.scrollTop).toBe(scrolled)
})

test('a second tap on the same link opens one page; another link or a later tap opens another', async () => {
  const phone = await open('one')
  // Both calls mean the same address, one with the id in the text and one as an object. The second
  // comes while the first is under way, so one page is added.
  await Promise.all([device.pages.open('/test/two?id=1'), device.pages.open('/test/two', { id: 1 })])
  expect(phone.stack()).toHaveLength(2)
  // Two different addresses at the same moment are no double tap: two pages more make four.
  await Promise.all([device.pages.open('/test/two?id=2'), device.pages.open('/test/three')])
  expect(phone.stack()).toHaveLength(4)
})

test.each([
  ['/test/five', '页面不存在'],
  ['https://outside.example/', '页面不存在'],
  ['/test/unbuilt?x=1', '该页面暂未开放'],
])('%s has no page: it says so and the stack stays', async (address, message) => {
  const phone = await open('one')
  log = []
  for (const how of ['open', 'redirect', 'relaunch'] as const) {
    // Who calls learns of the failure from the false, the person from the message.
    expect(await device.pages[how](address)).toBe(false)
    await phone.sees(message)
  }
  expect(phone.stack()).toEqual(['test/one'])
  expect(log).toEqual([])
})

test('an address may be meant from the folder of the page on top', async () => {
  const phone = await open('one')
  await device.pages.open('./folder/four?x=1')
  // Seen from test/folder/four, "../two" is test/two. The "../2" behind the question mark is a
  // value and must stay as it is.
  await device.pages.open('../two?x=../2')
  expect(phone.stack()).toEqual(['test/one', 'test/folder/four', 'test/two'])
  expect(phone.page().query).toEqual({ x: '../2' })
})

test('what an opener puts into a query arrives as it was', async () => {
  // Characters that mean something in an address, a percent sign that begins no valid code, an
  // emoji, an empty value and a key with "&" in it.
  const texts = { plain: 'a=1&b=2#c', percent: '100% %41 %E5', sign: '+ ?/', face: '😀 盲盒', nothing: '', 'ke&y': '1' }
  const record = { list: [{ name: 'A&B#1', face: '🎁' }] }
  const phone = await open('one')
  const callback = () => {}
  // Text values join what the address already has, the record travels as JSON, and the callback is
  // handed over beside the query, as a function can't be written into it.
  await device.pages.open('/test/two?first=1', { ...texts, record, left: undefined }, callback)
  const { record: sent, ...others } = phone.page().query
  expect(others).toEqual({ first: '1', ...texts })
  expect(readJson(sent)).toEqual(record)
  expect(phone.page().handed).toBe(callback)

  // A hand-written query may be malformed: the broken percent code stays as text, a key without
  // "=" gets an empty value, and "y=1=2" is split at its first "=".
  await device.pages.open('/test/two?broken=%E5%&x&=&y=1=2&json={')
  expect(phone.page().query).toEqual({ broken: '%E5%', x: '', '': '', y: '1=2', json: '{' })
  // JSON that can't be read gives undefined and does not throw.
  expect(readJson(phone.page().query.json)).toBeUndefined()
})

test('a back press closes the dialog in front first, and a page may refuse it', async () => {
  const phone = await open('one')
  await device.pages.open('/test/stubborn')
  // Kept without awaiting, since the answer comes with the back press below.
  const answer = device.feedback.showModal({ title: '确定吗' })
  await phone.sees('确定吗')
  await phone.back()
  expect(await answer).toMatchObject({ left: true })
  // Now no dialog is in front, so the press reaches the page, whose onBackPress returns true and
  // keeps it open.
  await phone.back()
  expect(phone.stack()).toHaveLength(2)
  // Called by code, back does not ask the page, and it goes.
  device.pages.back()
  expect(phone.stack()).toEqual(['test/one'])
})

test('while an answer takes very long the person can go elsewhere', async () => {
  const phone = await open('one', 'two')
  await device.pages.open('/test/two')
  // Replaced once the pages are open, so that a minute of waiting passes at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  device.feedback.showLoading({ title: '加载中', mask: true })
  const isMasked = () => phone.element.querySelector('.layer--masked') !== null
  await vi.advanceTimersByTimeAsync(5000)
  expect(isMasked()).toBe(true)
  await vi.advanceTimersByTimeAsync(5000)
  // The mask holds after 5 seconds and is gone after 10, so the page below can be used again.
  expect(isMasked()).toBe(false)
  device.feedback.showLoading({ title: '加载中' })
  await vi.advanceTimersByTimeAsync(60_000)
  // Without a mask the message hinders nobody and may stay longer: it is there after 60 seconds
  // and gone after 65.
  await phone.sees('加载中')
  await vi.advanceTimersByTimeAsync(5000)
  await phone.misses('加载中')
  await phone.tap('返回')
  expect(phone.stack()).toEqual(['test/one'])
})

test('a fault that no page foresaw is told to the person', async () => {
  const fault = () => {
    throw new TypeError('no such field')
  }
  const screen = defineComponent({ render: () => h('button', { onClick: fault }, '出错') })
  const phone = await visit('/test/faulty', { pages: [route('faulty', { load: async () => screen })] })
  // The fault is intended here; the test is about what the person is told.
  phone.forgives(/no such field|Unhandled error/)
  await phone.tap('出错')
  await phone.sees('网络开了会儿小差')
})

test('a page that can not be drawn from what it has got can be opened again', async () => {
  // While this is null, reading the name throws in render. Filling it before the retry lets the
  // same component be drawn.
  let answer: { name: string } | null = null
  const screen = defineComponent({ render: () => h('p', answer!.name) })
  const phone = await visit('/test/undrawn', { pages: [route('undrawn', { load: async () => screen })] })
  phone.forgives(/reading 'name'|Unhandled error/)
  await phone.sees('加载失败')
  answer = { name: '这次有了' }
  await phone.tap('重试')
  await phone.sees('这次有了')
})

test('a page whose code is slow or lost can be left or asked for again', async () => {
  let arrive = () => {}
  const lose = () => Promise.reject(new Error('offline'))
  // The first two loads fail. The third stays pending until arrive is called, and then gives the
  // usual logging page.
  const tries = [lose, lose, () => new Promise((done) => (arrive = () => void route('slow').load?.().then(done)))]
  const slow = route('slow', { load: () => (tries.shift() ?? tries[0])() as never })
  const phone = await visit('/test/one', { pages: [...pages, slow] })
  phone.forgives(/offline/)
  await device.pages.open('/test/slow')
  await phone.sees('页面没有打开')
  await phone.tap('重试')
  await phone.back()
  // Emptied before the code arrives, so that any line of the slow page would stand out below.
  log = []
  arrive()
  await device.pages.open('/test/two')
  expect(phone.stack()).toEqual(['test/one', 'test/two'])
  // Whoever has left must not be overtaken by a page whose code comes late: it may neither load
  // nor show.
  expect(log.filter((line) => line.startsWith('slow'))).toEqual([])
})

test('a link whose route got lost opens its page once the routes have come', async () => {
  let tries = 0
  // What waits for it asks anew each time.
  const codeComes = {
    // A real promise settles once for good. Here each await calls then again: the first two calls
    // fail, and from the third on the code is there.
    then: (come: () => void, fail: (why: Error) => void) => (++tries > 2 ? come() : fail(new Error('offline'))),
  }
  const phone = await visit('/test/two', { pages, codeComes: codeComes as Promise<void> })
  phone.forgives(/offline/)
  await phone.sees('页面没有打开')
  // The address keeps its place in the stack although its page isn't there, so the retry knows
  // where to lead.
  expect(phone.stack()).toEqual(['test/two'])
  await phone.tap('重试')
  await phone.arrives('/test/two')
})

test('a page hears that its end is near once for each move, a short one when it is pulled up', async () => {
  // Shared by both pages, so the count runs on from the tall one to the short one.
  let reached = 0
  const growing = (height: number, distance?: number) => {
    const hooks = { onReachBottom: () => void reached++, render: () => h('div', { style: { height: `${height}px` } }) }
    return route(`tall${height}`, { hooks, window: { onReachBottomDistance: distance } })
  }
  const phone = await visit('/test/tall2000', { pages: [growing(2000, 80), growing(200)] })
  const scroll = async (top: number) => {
    const scroller = device.pages.stack().at(-1)?.scroller
    // Listens before scrolling, as the event might otherwise be over before anybody waits for it.
    const scrolled = new Promise((done) => scroller?.addEventListener('scroll', done, { once: true }))
    device.pages.scrollTo(top)
    await scrolled
    return reached
  }
  // A finger coming down begins a new move, after which the page may be told again.
  const moveOn = () => device.pages.stack().at(-1)?.scroller?.dispatchEvent(new Event('pointerdown'))
  // The greatest scroll position: the height of the content less the part that is visible.
  const end = (phone.page().$el as HTMLElement).scrollHeight - (device.pages.stack()[0].scroller?.clientHeight ?? 0)
  expect(await scroll(end - 100)).toBe(0)
  // The distance is 80. With 100 px left nothing is heard, with 70 left it is heard once, and with
  // 10 left the same move adds nothing.
  expect(await scroll(end - 70)).toBe(1)
  expect(await scroll(end - 10)).toBe(1)
  moveOn()
  expect(await scroll(end)).toBe(2)
  await device.pages.open('/test/tall200')
  // A page of 200 px is shorter than the screen, yet being pulled by 10 px counts as reaching its
  // end: 3, and 4 after a new move.
  expect(await scroll(10)).toBe(3)
  await scroll(0)
  moveOn()
  expect(await scroll(10)).toBe(4)
})

test.each([
  [true, 1],
  [false, 0],
])('pulling a page down refreshes it only where its route allows it: %s', async (enablePullDownRefresh, times) => {
  let refreshed = 0
  const hooks = { onPullDownRefresh: () => void refreshed++ }
  const phone = await visit('/test/pulled', { pages: [route('pulled', { hooks, window: { enablePullDownRefresh } })] })
  await phone.sees('pulled')
  const target = phone.page().$el as HTMLElement
  const touch = (type: string, clientY: number) => {
    const touches = [new Touch({ identifier: 1, target, clientX: 100, clientY })]
    // The events bubble, so they are also heard by whatever listens further out than the page.
    target.dispatchEvent(new TouchEvent(type, { touches, bubbles: true, cancelable: true }))
  }
  touch('touchstart', 200)
  // The finger goes down by 220 px in three steps, from 200 to 420.
  for (const y of [220, 300, 420]) touch('touchmove', y)
  touch('touchend', 420)
  // Where no refresh is allowed, the expected 0 holds from the start. The pause gives an unwanted
  // refresh time to show.
  await new Promise((done) => setTimeout(done, 50))
  await phone.until(() => refreshed === times)
  expect(refreshed).toBe(times)
})

test('sharing a page asks the page what it shares', async () => {
  const hooks = { onShareAppMessage: () => ({ title: '我正在观箱，快来围观~' }) }
  const phone = await visit('/test/shared', { pages: [route('shared', { hooks })] })
  // Not awaited yet: the sheet has to be answered first.
  const shared = sharePage()
  await phone.sees('我正在观箱')
  await phone.tap('发送')
  await shared
})

test('who taps before the code of the pages is there sees the wait, and gets the page that they tapped last', async () => {
  let arrive = () => {}
  // The executor of a promise runs at once, so arrive is already the real function when it is
  // called below.
  const phone = await visit('', { pages, codeComes: new Promise((done) => (arrive = done)) })
  const first = device.pages.open('/test/one')
  // Tapped while the first still waits for the routes. The later wish wins, and the first call is
  // told so by its false.
  void device.pages.open('/test/two')
  await phone.until(() => phone.element.querySelector('.layer--loading [role=status]'))
  arrive()
  await phone.arrives('/test/two')
  expect(await first).toBe(false)
  // The first entry is compared with itself: what counts is that there are two, and that test/one
  // is not among them.
  expect(phone.stack()).toEqual([phone.stack()[0], 'test/two'])
  expect(phone.element.querySelector('.layer--loading')).toBeNull()
})

test('the code of a page leaves for the phone when the finger comes down, once', async () => {
  const load = vi.fn(async () => defineComponent({ render: () => h('p', 'here') }))
  const phone = await visit('/test/one', { pages: [...pages, route('heavy', { load })] })
  for (const _ of ['on', 'and again']) {
    device.pages.prepare('/test/heavy?id=1')
    // The code has arrived by then, so the second round tests that finished code isn't fetched
    // again, beyond merging two requests under way.
    await phone.settles()
  }
  expect(load).toHaveBeenCalledTimes(1)
  await device.pages.open('/test/heavy?id=1')
  await phone.sees('here')
  // Opening uses what prepare has fetched.
  expect(load).toHaveBeenCalledTimes(1)
})
