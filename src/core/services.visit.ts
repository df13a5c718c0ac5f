/*
 * Checks tab bar addresses, sharing, link cleaning, album saving, storage, reminders and the
 * socket client by what a page or a person would notice. Tests that need an app first `visit` a
 * page and then act on it through the returned phone, or call the services directly. The socket
 * tests draw no page: `onLine` puts `Line` in place of the real connection and makes time stand
 * still, so each test opens, breaks and ages its connections by hand. `Line.all` is shared between
 * them and starts empty before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { phone as device } from '@/kit'
import { visit } from '../../tests/visit'
import { SocketClient } from './in-stock'
import { platDiff } from './plat-diff'
import { shareAppMessage } from './share'
import { ownId } from './share-page'
import { storage } from './storage'
import { goodsRemind } from './subscribe'
import { utils } from './utils'

const QUIET = '/pages/web/pay'

// Tracking keys such as `user_id` and `scene` drop out, and `page_id` counts only above zero. An
// empty `type` stays when another value is filled, as beside `page_id: '3'`, but alone it leaves
// the bare address.
test.each<[Record<string, string>, string]>([
  [{}, '/a/b'],
  [{ type: 'XH' }, '/a/b?type=XH'],
  [{ user_id: '15' }, '/a/b'],
  [{ page_id: '0', type: '1' }, '/a/b?type=1'],
  [{ page_id: '3', scene: 'share', type: '' }, '/a/b?page_id=3&type='],
  [{ type: '' }, '/a/b'],
])('the tab bar knows a page opened with %j as %s', (options, address) => {
  expect(platDiff.tabBarUrl({ route: 'a/b', options })).toBe(address)
})

test('a page finds its own tab bar address, however many pages stand above it', async () => {
  await visit('/pages/disabled/disabled?x=1')
  await device.pages.open(QUIET)
  // Two pages are open: depth 1 is the lower one, while 9 exceeds the stack and falls back to the
  // top.
  expect([platDiff.tabBarUrl(null, 1), platDiff.tabBarUrl(null, 9), platDiff.route()]).toEqual([
    '/pages/disabled/disabled?x=1',
    QUIET,
    QUIET,
  ])
  // Empty options are still an object, so the question mark stays with nothing behind it.
  expect(platDiff.routeWithOption()).toBe(`${QUIET}?`)
})

test('a shared page names who shares it', async () => {
  const phone = await visit(QUIET, { as: 'collector' })
  // Logged in, but the person's record has not been fetched yet, so the link names 0.
  expect(shareAppMessage().path).toBe('/pages/index/index?user_id=0')
  // The first answer about the person gets lost, and `ownId` must still come up with the number.
  phone.behaves('user.user_info', 'lost', 1)
  expect(await ownId()).toBe(10_001)
  expect(shareAppMessage({ title: 'x', params: { tab: 2 } }).path).toBe('/pages/index/index?user_id=10001&tab=2')
  const pond = { title: 'x', path: '/plugins/pond/index/index', params: { activity_id: 3 } }
  // Any path but the draw home is left as it is: the same record comes back, with path and sharer
  // written into its `params`.
  expect(shareAppMessage(pond)).toBe(pond)
  expect(pond.params).toEqual({ activity_id: 3, path: pond.path, user_id: 10_001 })
})

test.each([
  ['https://a.b/c?appid=1&x=2&gdt_vid=3', 'https://a.b/c?x=2'],
  ['/c?appid=1', '/c'],
  ['/c', '/c'],
])('%s loses its tracking', (url, left) => expect(utils.deleteUrlParam(url, ['appid', 'gdt_vid'], true)).toBe(left))

test('pictures are saved to the album together, or not at all', async () => {
  const phone = await visit(QUIET)
  const download = vi.spyOn(device.files, 'download').mockImplementation(async (url) => `local:${url}`)
  const saved = vi.spyOn(device.files, 'saveToAlbum').mockResolvedValue()
  let arrive = (_local: string) => {}
  // Holds the first download open, so that the loading message can be seen before the picture
  // arrives.
  download.mockReturnValueOnce(new Promise((done) => (arrive = done)))
  const saving = utils.batchSave('/one.png')
  await phone.sees('图片保存中')
  arrive('local:/one.png')
  expect(await saving).toBe('success')
  expect(saved).toHaveBeenCalledWith(['local:/one.png'], 'image')
  // One of two downloads fails: the whole call rejects, and the loading message must not stay
  // behind.
  download.mockImplementation(async (url) => (url === '/b.mp4' ? Promise.reject(new Error('gone')) : url))
  await expect(utils.batchSave(['/a.mp4', '/b.mp4'], 'video')).rejects.toBe('fail')
  await phone.sees('下载失败')
  expect(phone.text()).not.toContain('保存中')
})

test('storage keeps any value, and empty text stands for none', async () => {
  await visit(QUIET)
  // 0 and false must come back as themselves, not as the empty text that means nothing is kept.
  for (const value of [{ a: [1, null] }, 0, false, '文字']) {
    storage.setStorageSync('key', value)
    expect(storage.getStorageSync('key')).toEqual(value)
  }
  const heard = vi.fn()
  await storage.setStorage({ key: 'key', data: 5, success: heard })
  await storage.getStorage({ key: 'key', success: heard })
  await storage.removeStorage({ key: 'key' })
  await storage.getStorage({ key: 'key', fail: heard })
  expect(heard.mock.calls).toEqual([[], [{ data: 5 }], [expect.anything()]])
  expect(storage.getStorageSync('key')).toBe('')
})

test('where the browser keeps nothing, values last as long as the app', async () => {
  await visit(QUIET)
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.setStorageSync('key', 'kept')
  expect(storage.getStorageSync('key')).toBe('kept')
  storage.clearStorage()
  expect(storage.getStorageSync('key')).toBe('')
})

test.each(['允许', '拒绝'])('a sale is announced, whether messages are welcome or not: %s', async (choice) => {
  const phone = await visit(QUIET, { as: 'collector', behaves: { 'goods.remind': {} } })
  // Not awaited, because it goes on only after the tap on the question.
  void goodsRemind(['template'], 7)
  await phone.tap(choice)
  await phone.sees('订阅成功，开售前5分钟提醒您')
  expect(phone.asked('goods.remind')).toMatchObject([{ goods_id: '7' }])
})

/** A socket whose server does what the test says. */
class Line {
  /**
   * In the order of connecting, so `Line.all[1]` is the second connection of a test.
   */
  static all: Line[] = []
  /**
   * Numbered as in WebSocket: 0 connecting, 1 open, 3 closed.
   */
  readyState = 0
  sent: string[] = []
  onopen?: () => void
  onmessage?: (event: unknown) => void
  onerror?: (event: unknown) => void
  constructor() {
    Line.all.push(this)
  }
  send = (text: string) => void this.sent.push(text)
  close = () => void (this.readyState = 3)
  opens() {
    this.readyState = 1
    this.onopen?.()
  }
}

const handlers = () => ({ success: vi.fn(), error: vi.fn() })
const connect = (options: object = {}) =>
  new SocketClient({ url: '/live', content: 'join', Heartbeat_content: 'ping', ...handlers(), ...options })

beforeEach(() => {
  Line.all = []
})
afterEach(() => void vi.useRealTimers())

function onLine() {
  vi.useFakeTimers()
  vi.spyOn(device.net, 'connect').mockImplementation(() => new Line() as unknown as WebSocket)
}

test('a connection joins at every open, and beats only when it is told to', () => {
  onLine()
  const client = connect()
  client.Open_heartbeat()
  const [line] = Line.all
  client.close()
  const beating = connect({ Heartbeat_s: 1000 })
  Line.all[1].opens()
  vi.advanceTimersByTime(3500)
  // The first line never opened, so nothing was sent on it despite `Open_heartbeat`. The second
  // joined, then beat at 1000, 2000 and 3000 ms of the 3500.
  expect([line.sent, Line.all[1].sent]).toEqual([[], ['join', 'ping', 'ping', 'ping']])
  Line.all[1].onmessage?.({ data: 'news' })
  expect(beating.success).toHaveBeenCalledWith({ data: 'news' })
  beating.close()
  vi.advanceTimersByTime(5000)
  // Still the join and three beats: closing ends the heartbeat.
  expect(Line.all[1].sent).toHaveLength(4)
})

test('a lost connection comes back by itself, and nobody hears the old one', () => {
  onLine()
  const client = connect({ reconnect_s: 3000 })
  Line.all[0].onerror?.('down')
  // The second line is there before any time has passed, so the first retry comes at once; two
  // more lines follow within the next 6000 ms.
  Line.all[1].onerror?.('still down')
  vi.advanceTimersByTime(6000)
  expect(Line.all).toHaveLength(4)
  expect(client.error).toHaveBeenCalledTimes(2)
  Line.all[3].opens()
  Line.all[0].onmessage?.({ data: 'late' })
  vi.advanceTimersByTime(9000)
  // Once a line has opened, the retries stop, and it joins anew by itself.
  expect([Line.all.length, Line.all[3].sent]).toEqual([4, ['join']])
  expect(client.success).not.toHaveBeenCalled()

  Line.all[3].onerror?.('down again')
  client.close()
  vi.advanceTimersByTime(9000)
  // The error brought a fifth line at once; after `close` no further one may follow.
  expect(Line.all).toHaveLength(5)
})
