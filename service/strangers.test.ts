/*
 * Sends the service what strangers, impatient buyers and broken phones may send, and checks that
 * it refuses, stays small and goes on answering others. Requests go through `ask` or straight to
 * `service.fetch`, without a network; just the live channel is also tested on a real port. A new
 * shop before each test gives it accounts, attempts and a clock of its own, and that clock moves
 * when a test sets `time.now`.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { codes } from '../src/domain/api-response'
import { DAY, HOUR } from '../src/domain/dates'
import type { EndpointName } from '../src/domain/endpoints'
import { drawWish } from '../tests/draw-wish'
import { createAttempts } from './attempts'
import { openLiveChannel } from './http'
import { openShop, photograph, type Shop } from './test-shop'

/**
 * Opened once while the tests are still being collected, because a table of `test.each` below
 * reads `me.nickname` before `beforeEach` has run.
 */
let { service, world, time, me, other, ask }: Shop = openShop()
beforeEach(() => {
  ;({ service, world, time, me, other, ask } = openShop())
})
afterEach(() => void vi.restoreAllMocks())

// Both requests are GETs, with the token of an account. A GET can come from a mere link, so what
// changes something has to answer 405 even to its owner.
test('an address alone saves nothing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const headers = { 'X-Access-Token': me.token }
  const opened = new Request('http://shop/web/index.php?r=order/open_box&series_id=1&box_id=26&num=1', { headers })
  expect((await service.fetch(opened))?.status).toBe(405)
  const deleted = new Request('http://shop/web/index.php?r=user/address_destroy&id=1', { headers })
  expect((await service.fetch(deleted))?.status).toBe(405)
})

test('an attempt is good for what it was made for', async () => {
  const form = { type: 2, series_id: 1, box_id: 1, use_pulse: 2, play_id: 1, user_coupon_id: 0, pay_type: 'app_alipay' }
  const order = (num: number) => ask('order.create_order', { ...form, num }, { attempt: 'once' })
  const first = await order(1)
  expect(first.code).toBe(0)
  // The same attempt with 10 instead of 1 gets neither a second order nor the outcome of the
  // first. Nor does this refusal replace what was kept: the first content still gets its first
  // answer.
  expect(await order(10)).toMatchObject({ code: 1, msg: '内容已变化，请重新提交' })
  expect(await order(1)).toEqual(first)
})

test('whoever asks what became of an order hears how it stands by then', async () => {
  world.books.open(me, { points: 0 })
  const pay = async (attempt: string) => {
    const { data } = await ask('order.create_order', drawWish(1))
    return ask('order.pay', { order_no: data.order_no, pay_type: 'app_alipay' }, { attempt })
  }
  // Sends no content, so the attempt alone has to lead to the order. `order` stands beside `data`
  // in the answer and is read anew, unlike the kept outcome.
  const stateOf = async (attempt: string) => (await ask('order.pay', {}, { attempt, headers: { 'X-Recall': '1' } })).order.state
  // Asking to pay merely yields the `order_str` for the bank, so both orders are still unpaid
  // after it.
  const [paid] = [await pay('paid'), await pay('left')]
  expect([await stateOf('paid'), await stateOf('left')]).toEqual(['unpaid', 'unpaid'])
  world.bank.pay(paid.data.order_str)
  time.now += HOUR
  expect([await stateOf('paid'), await stateOf('left')]).toEqual(['paid', 'closed'])
})

test('an attempt is never called undone when its outcome was forgotten', async () => {
  // `age` says how many milliseconds ago the phone sent the attempt. By it the service can tell an
  // attempt that never arrived from one whose outcome it may have dropped.
  const recall = (attempt: string, age = 0) =>
    ask('user.address', {}, { attempt, headers: { 'X-Recall': '1', 'X-Attempt-Age': String(age) } })
  const address = { name: '林小满', mobile: '13800000001', province_id: 1, detail: '文三路478号' }
  const { code, msg } = await ask('user.address', address, { attempt: 'first' })
  expect(await recall('first')).toMatchObject({ code, msg })
  expect((await recall('never sent')).code).toBe(codes.undone)

  // After a day the first outcome is gone. Being asked with an age of a day, the service has to
  // admit that it may have forgotten; sending the content again gets the same answer, as doing it
  // twice would be worse.
  time.now += DAY
  await ask('user.address', address, { attempt: 'second' })
  expect((await recall('first', DAY)).code).toBe(codes.forgotten)
  expect((await ask('user.address', address, { attempt: 'first', headers: { 'X-Attempt-Age': String(DAY) } })).code).toBe(
    codes.forgotten,
  )
  // Outcomes also go when there are too many: 200 later ones, a second apart, push out the second
  // after just 200 seconds. An unknown attempt one second old is younger than what was dropped, so
  // it can be called undone.
  for (let sent = 0; sent < 200; sent++) {
    time.now += 1000
    await ask('user.address', address, { attempt: `more ${sent}` })
  }
  expect((await recall('second', 200_000)).code).toBe(codes.forgotten)
  expect((await recall('just now', 1000)).code).toBe(codes.undone)
  // A token that no longer counts is answered before anything is said about the attempt.
  expect((await ask('user.address', {}, { as: { ...me, token: 'old' }, attempt: 'x', headers: { 'X-Recall': '1' } })).code).toBe(
    codes.loggedOut,
  )
})

test('a crowd of accounts does not fill the memory with outcomes, and none of them is called undone', () => {
  const attempts = createAttempts(world)
  const answer = 'x'.repeat(400_000)
  // 300 answers of 400,000 characters make 120,000,000, more than the bound below, so some have to
  // go. The copies share their id, so owners must be told apart as objects: otherwise everyone
  // would find the last outcome and the sum would break the bound.
  const crowd = Array.from({ length: 300 }, () => ({ ...other }))
  for (const owner of [me, ...crowd]) {
    time.now += 1000
    attempts.keep(owner, 'once', { asked: '', answer })
  }
  const known = crowd.filter((owner) => attempts.find(owner, 'once'))
  expect(known.length * answer.length).toBeLessThan(100_000_000)
  expect(known).toContain(crowd.at(-1))
  expect(attempts.find(me, 'once')).toBeUndefined()
  // 301 outcomes were kept a second apart, so 300 seconds ago is just when that of `me` was kept,
  // the oldest and by now dropped. An attempt from this moment can't have been forgotten.
  expect([attempts.mayBeForgotten(me, time.now - 300_000), attempts.mayBeForgotten(me, time.now)]).toEqual([true, false])
})

test('whoever comes in or has just left hears the outcome as often as they ask', async () => {
  // Noted before anything changes, since both later requests must be repeated with exactly the
  // same content.
  const { mobile, password, token } = me
  const logIn = () => ask('app_api.username_login', { mobile, password }, { as: { token: '' }, attempt: 'login' })
  const first = await logIn()
  expect(first.code).toBe(0)
  // Checked anew, the old password would now fail; an equal answer shows that the kept one was
  // given.
  me.password = 'changed meanwhile'
  expect(await logIn()).toEqual(first)

  await ask('app_api.send_code', { mobile })
  const leave = () => ask('set_up.log_off', { mobile, code: '123456' }, { as: { token }, attempt: 'leave' })
  const left = await leave()
  expect(left.msg).toBe('注销成功')
  // The account has left by now, yet the token it left with still leads to the outcome of leaving.
  expect(await leave()).toEqual(left)
  // The kept login is no longer handed out once its account is gone, or it would go on giving an
  // access token for it.
  expect(await logIn()).toMatchObject({ code: 1, data: null })
})

describe('of what is sent, no more is read than somebody may send', () => {
  const MEGABYTE = 1024 * 1024
  // `who` is a nickname, or empty for a stranger, and `most` is how many megabytes may be read.
  // With 0 the refusal has to come from who is asking, before the body is touched; 13 leaves a
  // little room above the 10M of the message.
  test.each<[string, EndpointName, string, string, number]>([
    ["a stranger's for the desk", 'app_admin.index', '', '请先登录', 0],
    ["a buyer's for the desk", 'app_admin.index', '新来的小南', '您没有管理权限', 0],
    ["a stranger's picture", 'upload.file', '', '请先登录', 0],
    ['an order without end', 'order.trail', me.nickname, '提交的内容过大', 1],
    ['a picture without end', 'upload.file', me.nickname, '图片不能超过10M', 13],
  ])('%s', async (_, name, who, msg, most) => {
    const token = world.accounts.all.find(({ nickname }) => nickname === who)?.token ?? ''
    let read = 0
    // It never ends, so a service that wanted all of it would never answer. With a `highWaterMark`
    // of 0 nothing is pulled in advance, and `read` counts just what the service asked for.
    const body = new ReadableStream(
      {
        pull: (stream) => {
          read++
          stream.enqueue(new Uint8Array(MEGABYTE))
        },
      },
      { highWaterMark: 0 },
    )
    const headers = { 'X-Access-Token': token, 'X-Attempt': 'once', 'Content-Type': 'multipart/form-data; boundary=x' }
    // Node demands `duplex: 'half'` for a body that is a stream.
    const init = { method: 'POST', headers, body, duplex: 'half' } as RequestInit
    const answer = await service.fetch(new Request(`http://shop/web/index.php?r=${name.replace('.', '/')}`, init))
    expect(await answer?.json()).toMatchObject({ msg })
    expect(read).toBeLessThanOrEqual(most)
  })
})

test("what others may learn about a person doesn't log in as them", async () => {
  const { user_info } = (await ask('user.config', {}, { as: other })).data
  const learnt = [user_info.unionid, `union-${other.id}`, String(other.id), other.nickname, '']
  // A login may well succeed with such a code, as some other account; what must not come back is
  // the token of `other`.
  for (const code of learnt)
    for (const answer of [await ask('app_api.wx_app_login', { code }), await ask('passport.login', { code })])
      expect(answer.data?.access_token).not.toBe(other.token)
})

// Each of these is small to send and huge if taken literally: an array with a place 4294967290 has
// over four billion places to walk, and a chart from year 1 to 9999 has about 3.65 million days.
// They are still answered with code 0, but briefly.
test.each<[string, EndpointName, object]>([
  ['a list whose four billionth place comes first', 'question.wallets', { 'x[4294967290]': 1, 'x[1][4294967290]': 1, 'x[2]': 1 }],
  ['a chart without dates', 'app_admin.table', {}],
  ['a chart of all times', 'app_admin.table', { date_start: '0001-01-01', date_end: '9999-12-31' }],
])('one request does not take everything: %s', async (_, name, data) => {
  const answer = await ask(name, data, { as: other, attempt: 'once' })
  expect(answer.code).toBe(0)
  expect(JSON.stringify(answer).length).toBeLessThan(100_000)
})

test('an order without end is refused, before all others wait for it', async () => {
  // The places run through just 40 goods, 5001 to 5040, 150 times each. Putting equal ones
  // together doesn't bring the order below the 2000.
  const goods_list = Array.from({ length: 6000 }, (_, place) => ({ id: 5001 + (place % 40), num: 1 }))
  const form_data = JSON.stringify({ list: [{ mch_id: 0, goods_list }] })
  expect((await ask('mch.order_preview', { form_data })).msg).toBe('一次最多提交2000项，请分次提交')
})

test('nobody opens so many draws at once that all others wait', async () => {
  world.books.open(me, { cash: 1_000_000_000 })
  // Two orders of 10,000 make 20,000 draws, so the refusal below is about how many are opened at
  // once and not about how many there are.
  for (let bought = 0; bought < 2; bought++) {
    const { data } = await ask('order.create_order', { type: 1, series_id: 3, num: 10_000, use_pulse: 2 })
    await ask('order.pay', { order_no: data.order_no, pay_type: 'market' })
  }
  expect((await ask('order.open_box', { series_id: 3, box_id: 1, num: 20_000 })).msg).toBe('单次最多开启10000个')
})

test('nobody finds a password by trying, and its owner still gets in', async () => {
  const { mobile, password } = me
  const logIn = (tried: string) => ask('app_api.username_login', { mobile, password: tried })
  for (let tried = 0; tried < 10; tried++) expect((await logIn(`vexo${tried}`)).msg).toBe('手机号或密码错误')
  // After ten wrong tries even the right password is refused; otherwise the answer would still
  // tell which try was right. The code sent to the phone is a way of its own and stays open.
  expect((await logIn(password)).code).toBe(1)
  await ask('app_api.send_code', { mobile })
  expect((await ask('app_api.code_login', { mobile, code: '123456' })).code).toBe(0)
  time.now += 60_000
  await ask('app_api.send_code', { mobile })
  expect((await ask('app_api.change_pwd', { mobile, code: '123456', password: 'another' })).code).toBe(0)
  // A new password set by code gets in, though just a minute has passed since the wrong tries.
  expect((await logIn('another')).code).toBe(0)
})

test('nobody fills the desk of the merchant with endless texts', async () => {
  // Looks for goods that can be bought as a single piece without further conditions, so that
  // nothing but the remark can decide the answer.
  const { id, styles } = world.goods.market.goods.find(
    ({ stock, limit, least, preSale }) => stock && !limit && least === 1 && !preSale,
  )!
  const { id: rule_id } = styles.find(({ stock }) => stock > 2)!
  const order = { goods: [{ goods_id: id, rule_id, num: 1 }], address_id: world.addresses.defaultOf(me.id)!.id }
  expect((await ask('vexo_shopping_market.create', { ...order, remark: '长'.repeat(1_000_000) })).code).toBe(1)
  // The million characters were refused as a whole; 10,000 are taken, and the sale keeps 200 of
  // them. Just one sale is found below, so the refused one left nothing behind.
  expect((await ask('vexo_shopping_market.create', { ...order, remark: '长'.repeat(10_000) })).code).toBe(204)
  expect(world.sales.of(me).map(({ remark }) => remark.length)).toEqual([200])
})

test('answers stay in no cache, and whoever asks for what there is not fills no log', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const get = (route: string) => service.fetch(new Request(`http://shop/web/index.php?r=${route}`))!
  const answers = [await get('user/user_info')]
  // Logged in full, these 300 addresses of over 10,000 characters would make three million; the
  // log has to stay below 20,000.
  for (let time = 0; time < 300; time++) answers.push(await get(`none/${time}${'x'.repeat(10_000)}`))
  expect(new Set(answers.map(({ headers }) => headers.get('Cache-Control')))).toEqual(new Set(['no-store']))
  expect(log.mock.calls.join().length).toBeLessThan(20_000)
})

test('no receiver turns the number beside their name', async () => {
  const form = { name: '林小满', mobile: '13800000001', province_id: 2, city_id: 3, district_id: 4, detail: '1号' }
  const save = async (name: string) => (await ask('user.address', { ...form, name })).code
  // U+202E makes the text after it run from right to left, so a number shown beside such a name
  // would appear reversed. The two forms differ in nothing else.
  expect([await save('林小满'), await save('林小满\u{202e}')]).toEqual([0, 1])
})

describe('uploads', () => {
  const page = '<html><script>parent.token</script>'
  const gif = '47494638396164006400800000ffc8000000002c00000000803e803e0002024401003b'
  /** Whoever takes its second marker for one with a length finds a frame of 16 × 16, all others one of 16,000 × 16,000. */
  const hiding = new Uint8Array(70_000)
  hiding.set([0xff, 0xd8, 0xff, 0xd0, 0xff, 0xe0, 0, 2, 0xff, 0xc0, 0, 11, 8, 62, 128, 62, 128, 1, 1, 17, 0])
  // Whoever reads a length at place 4 finds 0xffe0 there and goes on at 4 + 65,504 = 65,508. The
  // smaller frame waits exactly there, which is why the array needs its 70,000 bytes.
  hiding.set([0xff, 0xc0, 0, 11, 8, 0, 16, 0, 16, 1, 1, 17, 0], 4 + 0xffe0)
  const send = async (content: BlobPart[], type = 'image/png') => {
    const body = new FormData()
    body.append('file', new Blob(content, { type }), 'a.png')
    // No `Content-Type` here: the request sets it itself from the form, with the boundary that the
    // reader needs.
    const headers = { 'X-Access-Token': me.token }
    const sent = new Request('http://shop/web/index.php?r=upload/file', { method: 'POST', headers, body })
    return (await service.fetch(sent))?.json()
  }

  // The `type` is merely what the sender claims. A refusal must also store nothing, which the size
  // of `uploads` shows since the shop is new for each row.
  test.each([
    ['a page that says it is a picture', page, 'image/png,text/html'],
    ['a drawing that can run scripts', `<svg xmlns="http://www.w3.org/2000/svg"><script/></svg>`, 'image/svg+xml'],
    ['nothing', '', 'image/png'],
    ['a picture that would fill a phone', photograph(16_000, 16_000), 'image/png'],
    ['one that hides its size behind a smaller one', hiding, 'image/jpeg'],
    ['a small GIF with a frame that would fill a phone', Uint8Array.from(Buffer.from(gif, 'hex')), 'image/gif'],
  ])('%s is refused', async (_, content, type) => {
    expect(await send([content], type)).toMatchObject({ code: 1 })
    expect(world.uploads.size).toBe(0)
  })

  test('a picture is a picture, whatever is hidden in it and whatever it says', async () => {
    // Begins as a PNG, goes on as a page and claims to be HTML. It is accepted for how it begins
    // and shown as `image/png`; `nosniff` keeps a browser from judging the content itself, and
    // `sandbox` holds if it is opened as a page.
    const { data } = await send([photograph(300, 300), page], 'text/html')
    const shown = await service.fetch(new Request(`http://shop${data.url}`))
    expect(Object.fromEntries(shown!.headers)).toMatchObject({
      'content-type': 'image/png',
      'x-content-type-options': 'nosniff',
      'content-security-policy': expect.stringContaining('sandbox'),
    })
  })

  test('nobody shows everybody else a larger portrait than they need', async () => {
    // The upload takes both sizes; it is wearing the larger one that is refused.
    const wear = async (side: number) =>
      (await ask('set_up.avatar', { avatar: (await send([photograph(side, side)])).data.url })).code
    expect([await wear(640), await wear(4000)]).toEqual([0, 1])
  })
})

describe('the live channel', () => {
  let server: Server
  const connect = (origin?: string) =>
    new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}/live`, { headers: origin ? { origin } : {} })
  // Has to be called before the event comes, since an event that has passed isn't repeated and the
  // promise would wait forever.
  const heard = (socket: WebSocket, event: string) => new Promise<unknown>((done) => socket.once(event, done))

  beforeEach(async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    server = createServer()
    openLiveChannel(server, async () => service)
    // Port 0 lets the system choose a free one, which `connect` reads from the server.
    await new Promise<void>((done) => server.listen(0, done))
  })
  // Closing ends no open WebSocket, so the tests terminate theirs themselves.
  afterEach(() => void server.close())

  test('no message ends the service for others', async () => {
    const [good, bad] = [connect(), connect()]
    await Promise.all([heard(good, 'open'), heard(bad, 'open')])
    // Text that isn't JSON, JSON that is no message, and a message with fields of the wrong kind.
    // None of them may throw where it would end the process that also serves `good`.
    for (const text of ['{"broken', 'null', '[]', '{"service":"lottery","series_id":"x","box_id":{}}']) bad.send(text)
    bad.send('x'.repeat(1_000_000))
    await heard(bad, 'close')
    good.send('ping')
    expect(String(await heard(good, 'message'))).toBe('pong')
    good.terminate()
  })

  test('whoever joins without end is told to few, and no phone holds the channel alone', async () => {
    const { live } = world
    const told = { crowd: 0, joiner: 0 }
    for (let viewer = 0; viewer < 300; viewer++)
      live.connect(() => told.crowd++).receive('{"service":"lottery","series_id":1,"box_id":1}')
    // The viewers were told of each other while joining; just what the joiner causes shall count.
    told.crowd = 0
    time.now += 1000
    const joiner = live.connect((text) => {
      told.joiner++
      expect(text.length).toBeLessThan(2000)
    })
    for (let join = 0; join < 1000; join++) joiner.receive('{"service":"lottery","series_id":1,"box_id":1}')
    // `crowd` is the sum over all viewers: telling 300 of them about 1000 joins would make 300,000
    // messages, and 300 are sent. The joiner hears 10 answers, not 1000.
    expect(told).toEqual({ crowd: 300, joiner: 10 })

    const all = Array.from({ length: 101 }, () => connect())
    // `close` hands over its code first, and 1013 means to try again later. One of 101 connections
    // from the same place has to get it.
    expect(await Promise.race(all.map((socket) => heard(socket, 'close')))).toBe(1013)
    for (const socket of all) socket.terminate()
  })

  test('pages of other sites are not let in', async () => {
    const stranger = connect('https://stranger.example')
    // The `ws` client reports a refused handshake as an error that names the HTTP status.
    expect(String(await heard(stranger, 'error'))).toContain('403')
  })
})
