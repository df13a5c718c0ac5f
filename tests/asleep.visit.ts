/*
 * Each test brings a page into a state that time will spoil, lets the phone sleep through that
 * time and reads what the screen says on waking. The table rows share one test body, and the later
 * tests cover what needs more than a page and a text, such as answers held back or a payment half
 * made. The visit supplies both the phone and the world it talks to, so a test can buy as somebody
 * else while the page is open.
 */
import { expect, test } from 'vitest'
import { HOUR, MINUTE } from '@/domain/dates'
import { standings, type QueuePlace } from '@/domain/draws/queue'
import { visit, type Visit } from './visit'

const DRAW = '/plugins/blind_box/lottery/lottery'

/** What somebody was about to do when their phone fell asleep, and what they see as soon as it is awake again. */
const rows: [what: string, page: string, begin: (phone: Visit) => Promise<unknown>, hours: number, then: string | RegExp][] = [
  [
    'a draw',
    `${DRAW}?series_id=1&box_id=1`,
    async (phone) => {
      await phone.tap('岚×1')
      await phone.sees('￥59.00')
    },
    1,
    '￥59.00',
  ],
  [
    'their turn at a box',
    `${DRAW}?series_id=9&box_id=1`,
    async (phone) => {
      await phone.tap('加入排队')
      await phone.sees('到你啦')
    },
    1,
    '倒计时已结束，刷新页面',
  ],
  [
    'a round of cards',
    `${DRAW}?series_id=13`,
    async (phone) => {
      await phone.sees('第3轮最后一张')
      // The purchase is only planned here and runs a minute into the hour of sleep. box.remain is
      // read at that moment, so it takes whatever is left, the third round ends and the page has
      // to wake up in the fourth.
      const { agenda, lottery, now } = phone.world
      const box = lottery.boxes.boxOf(13, 1)
      agenda.at(now() + MINUTE, () => lottery.buy(lottery.crowd[0], box, box.remain))
    },
    1,
    '第4轮最后一张',
  ],
  ['a sale', '/plugins/flashSale/index/index', (phone) => phone.sees(/距结束 (5 : 00|4 : 59) : \d\d/), 2, /距结束 2 : 59 : \d\d/],
  ['the sales of a day', '/plugins/flashSale/index/index', (phone) => phone.sees(/距结束/), 14, /距结束 1[12] : \d\d/],
  ['the rooms of an hour', '/plugins/roll-room/index/index', (phone) => phone.sees('20:00 进行中'), 1, '21:00 进行中'],
  [
    'a room',
    '/plugins/roll-room/index/index',
    async (phone) => {
      await phone.tap(/整点快闪/)
      await phone.sees('立即参与')
    },
    1,
    '查看名单',
  ],
  [
    'what was announced',
    '/plugins/blind_box/new-product/new-product-forecast',
    (phone) => phone.sees(/-21 10:00 补 \d+ 箱/),
    24,
    // The list is empty by then.
    '定时预告 暂无更多数据～',
  ],
  ['a day to check in', '/plugins/check_in/index/index', (phone) => phone.sees('已连续签到10天'), 24, '已连续签到0天'],
]

// The state has to be on the screen before the sleep starts, which is why begin is awaited first.
// The countdown rows show the sum: a sale with 5 : 00 or 4 : 59 left must read 2 : 59 after two
// hours.
test.each(rows)('a phone that falls asleep over %s wakes up to what is true by then', async (_, page, begin, hours, then) => {
  const phone = await visit(page, {
    as: 'collector',
    storage: { agree: true },
    world: ({ accounts, books }) => books.open(accounts.all[0], { points: 0 }),
  })
  await begin(phone)
  await phone.sleeps(hours * HOUR)
  await phone.sees(then)
})

test('whoever pays an order that has run out while the phone slept hears that the money is back', async () => {
  const phone = await visit(`${DRAW}?series_id=1&box_id=1`, {
    as: 'collector',
    storage: { agree: true },
    world: ({ accounts, books }) => books.open(accounts.all[0], { points: 0 }),
  })
  await phone.tap('岚×1')
  await phone.sees('￥59.00')
  // The payment is taken as far as its last confirmation before the sleep, so that the tap on 确认付款
  // comes an hour later, when the order has already expired.
  await phone.tap('立即支付')
  await phone.tap('支付')
  await phone.sees('确认付款')
  await phone.sleeps(HOUR)
  await phone.tap('确认付款')
  await phone.sees('订单已超时，已付的￥59.00已原路退回')
  expect(phone.world.lottery.orders.of(phone.world.accounts.all[0]).filter(({ state }) => state === 'done')).toEqual([])
})

test('an answer that was on its way when the phone fell asleep is no news when it wakes up', async () => {
  const phone = await visit(`${DRAW}?series_id=9&box_id=1`, { as: 'collector', storage: { agree: true } })
  let wakeUp = () => {}
  // A promise runs its function at once, so wakeUp is the real resolver before anything can call
  // it.
  const awake = new Promise<void>((resolve) => (wakeUp = resolve))
  const given: unknown[] = []
  phone.behaves('blind_box.queue_status', async (answer) => {
    // The status is noted before the answer is held back, so the test can tell what is under way
    // although the page has not received it.
    given.push((answer as Partial<QueuePlace>).queue_status)
    await awake
    return answer
  })
  await phone.tap('加入排队')
  await phone.sees('到你啦')
  // At least one answer that says it is their turn must be waiting by now; otherwise there would
  // be nothing outdated to deliver after the sleep.
  await phone.until(() => given.includes(standings.turn))
  await phone.sleeps(HOUR)
  wakeUp()
  await phone.sees('倒计时已结束，刷新页面')
})

test('a phone that wakes up on a draw page hears at once what others have drawn meanwhile', async () => {
  const phone = await visit(`${DRAW}?series_id=1&box_id=1`, { as: 'collector', storage: { agree: true } })
  const { lottery } = phone.world
  const box = lottery.boxes.boxOf(1, 1)
  await phone.sees(`剩余${box.remain}/`)
  lottery.buy(lottery.crowd[0], box, 1)
  // The expected number is read from the box after the purchase, so each check asks for a lower
  // count than the one before.
  await phone.sees(`剩余${box.remain}/`)
  await phone.sleeps(MINUTE)
  lottery.buy(lottery.crowd[0], box, 1)
  await phone.sees(`剩余${box.remain}/`)
})

test('what was under way when the phone fell asleep is asked for anew when it wakes up: no answer may ever come', async () => {
  let isFirst = true
  const phone = await visit('/pages/store/detail?id=1', {
    behaves: {
      'store.detail'(answer) {
        if (!isFirst) return answer
        isFirst = false
        // The first request gets a promise that never settles, and later ones pass through. The
        // page can therefore only fill if it asks a second time.
        return new Promise(() => {})
      },
    },
  })
  // Sleeping before the first request has gone out would leave the hanging answer for after the
  // waking.
  await phone.until(() => !isFirst)
  await phone.sleeps(HOUR)
  await phone.sees('店铺介绍')
})

test('a sale goes on when somebody sets the phone’s clock anew', async () => {
  const phone = await visit('/plugins/flashSale/index/index', { as: 'collector' })
  await phone.sees(/距结束/)
  await phone.settles()
  // Six hours are more than the sale has left, so a countdown that trusted the phone's clock would
  // not show about five hours any more.
  await phone.setsClock(6 * HOUR)
  const shown = phone.text()
  // Waiting for the text to change makes sure that the checks below read a screen drawn after the
  // clock was set, not the one from before.
  await phone.until(() => phone.text() !== shown)
  await phone.sees(/距结束 (5 : 00|4 : 59) : \d\d/)
  expect(phone.text()).not.toContain('已结束')
})
