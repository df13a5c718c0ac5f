/*
 * Runs a shop service in this process on simulated time and returns four figures, each with a
 * goal. Each day goes the same way: 180 deeds picked at random between 19:01 and 22:00, then one
 * request just after midnight. The loop moves time.now by hand and the service reads it as its
 * clock, while ask() times the answers with the real performance.now(). Memory is compared between
 * the end of the warm-up and the end of the last day.
 */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { runnerImport } from 'vite'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const KILOBYTE = 1024

const EVENINGS = 60
/** From seven to ten, with a request a minute. */
const EVENING = { begins: 19 * HOUR, requests: 180 }
/** Until then everything is done for the first time. */
const WARM_UP = 3

// The flag has to be set before the context below is made: gc is a global only in contexts created
// afterwards.
setFlagsFromString('--expose-gc')
const collectGarbage = runInNewContext('gc')
function heapUsed() {
  collectGarbage()
  return process.memoryUsage().heapUsed
}

/** The servers with a clock of their own, and somebody who asks them. */
async function openShop() {
  const { module } = await runnerImport('/service/index.ts')
  const { dayStart } = (await runnerImport('/src/domain/dates.ts')).module
  const { seededDice } = (await runnerImport('/service/test-shop.ts')).module
  const time = { now: dayStart(Date.now()) + EVENING.begins }
  const random = seededDice()
  const service = module.createService({ clock: () => time.now, random, busy: true })
  const [collector, , owner] = service.world.accounts.all

  /** Gives the answer, and how long it took in ms. */
  async function ask(route, data, { as = collector, method = 'GET' } = {}) {
    const query = method === 'GET' ? `&${new URLSearchParams(data)}` : ''
    const headers = { 'Content-Type': 'application/json', 'X-Access-Token': as.token }
    // A Request with method GET throws if it has a body, so GET carries its data in the address
    // and only POST in the body.
    const body = method === 'POST' ? JSON.stringify(data) : undefined
    const request = new Request(`http://shop/web/index.php?r=${route}${query}`, { method, headers, body })
    const asked = performance.now()
    const answer = await (await service.fetch(request)).json()
    return { answer, took: performance.now() - asked }
  }
  // With seven deeds and a random() of 0.5, pick() takes floor(3.5), the deed at index 3. The
  // service was handed the same random, so one call more on either side shifts what the other gets
  // next.
  return { ...service, time, dayStart, ask, owner, pick: (list) => list[Math.floor(random() * list.length)] }
}

/** What the collector does of an evening; each gives how long its answers took. */
const deeds = [
  async ({ ask, pick, world }) => {
    const form = { type: 2, series_id: pick([1, 3, 6, 21]), box_id: 1, num: 1, use_pulse: 2, pay_type: 'app_alipay' }
    const made = await ask('order/create_order', form, { method: 'POST' })
    const { order_no } = made.answer.data ?? {}
    // Without an order number the two further requests are left out, and the one answer still
    // counts.
    if (!order_no) return [made]
    const paid = await ask('order/pay', { order_no, pay_type: 'app_alipay' }, { method: 'POST' })
    world.bank.pay(paid.answer.data.order_str)
    return [made, paid, await ask('order/get_result', { order_no }, { method: 'POST' })]
  },
  async ({ ask, pick, world }) => {
    const { id, styles } = pick(world.goods.market.goods)
    const [address] = world.addresses.of(world.accounts.all[0].id)
    const goods = [{ goods_id: id, rule_id: styles[0].id, num: 1, cart_id: 0 }]
    const form = { goods, address_id: address.id, use_balance: 0, use_integral: 0 }
    const made = await ask('vexo_shopping_market/create', form, { method: 'POST' })
    world.bank.pay(made.answer.data?.pay_html)
    return [made]
  },
  async ({ ask }) => [await ask('question/bagCategoryList', { type: 'XH', skip: 0 })],
  async ({ ask }) => [await ask('task/daily_task_detail', { task_id: 1, page: 1 })],
  async ({ ask }) => [await ask('new_integral/my_message', { type: 1, page: 1 })],
  async ({ ask }) => [await ask('question/homeSeries', { box_type_id: 1, page: 1 })],
  async ({ ask, pick }) => [await ask('blind_box/get_reward_wx', { series_id: pick([3, 21]), box_id: 1, page: 1 })],
]

/** What the desk shows of all times. */
const figures = ['all_num', 'users', 'promotion', 'order_message', 'table']

const slowest = (answers) => Math.max(...answers.map(({ took }) => took))

/** What weeks of a busy shop do to its answers and its memory. The phone has no part in it. */
export default async function sixtyEvenings() {
  const shop = await openShop()
  const { ask, time, dayStart, pick, world, owner } = shop
  const evenings = []
  const mornings = []
  const count = () => world.lottery.draws.all().length
  let before = { heap: 0, draws: 0 }
  for (let day = 0; day < WARM_UP + EVENINGS; day++) {
    if (day === WARM_UP) {
      // Emptied before heapUsed() runs, so that the answers of the warm-up can be collected and
      // don't count in the starting heap.
      evenings.length = mornings.length = 0
      before = { heap: heapUsed(), draws: count() }
    }
    time.now = dayStart(time.now) + EVENING.begins
    for (let request = 0; request < EVENING.requests; request++) {
      time.now += MINUTE
      evenings.push(...(await pick(deeds)(shop)))
    }
    // From 22:00 this goes to 00:00:01 of the next day, and the next round sets 19:00 of that same
    // day, so none is skipped.
    time.now = dayStart(time.now) + DAY + SECOND
    mornings.push(await ask('question/homeSeries', { box_type_id: 1, page: 1 }))
  }
  // Bytes for each draw since the warm-up: 4,096,000 more bytes over 1,000 more draws give 4096,
  // reported as 4 kB.
  const grown = (heapUsed() - before.heap) / (count() - before.draws)
  const desk = []
  // The five figures are asked for twice, and slice() below drops the first five answers, so only
  // the repeated requests are judged.
  for (const name of [...figures, ...figures])
    desk.push(await ask(`app_admin/${name}`, { page: 1 }, { as: owner, method: /num|table/.test(name) ? 'POST' : 'GET' }))
  return [
    { name: `The slowest answer of ${EVENINGS} evenings`, value: slowest(evenings), unit: 'ms', goal: 100 },
    { name: 'The slowest first answer after midnight', value: slowest(mornings), unit: 'ms', goal: 100 },
    { name: 'Then the slowest figures of the desk', value: slowest(desk.slice(figures.length)), unit: 'ms', goal: 100 },
    { name: 'Memory for a draw, its payment and its prizes', value: grown / KILOBYTE, unit: 'kB', goal: 4 },
  ]
}
