import { openLargeShop } from '../scripts/large-shop.js'

const TRIES = 5
const MANY = 200
/** How much slower a cheap phone is. */
const SLOW = 6

/** What people with thousands of things ask for, and what the desk asks about all of them. */
const questions = {
  'The bag': ['question/bagCategoryList', { type: 'not_deliver' }],
  'A series of which somebody has 3,000 prizes': ['blind_box/get_detail', ({ huge }) => ({ series_id: huge.id })],
  'Finding 100 of them to be shipped': ['blind_box/get_delivery_detail', packOrder, { method: 'POST' }],
  'The synthesizer': ['blind_box/compose_config', {}, { method: 'POST' }],
  'The materials of an advancement': ['jd/avdance_stuff_v2', { price: '100' }, { method: 'POST' }],
  'Thousands of orders': ['new_order/list', { page: 1 }],
  'Thousands of messages': ['new_integral/message_index', { msg_type: 1, page: 1 }],
  'The coupons for a draw': ['blind_box/user_coupon', { series_id: 1, payTotal: '100', page: 1 }, { method: 'POST' }],
  'All orders at the desk': ['app_admin/order_list', { page: 1 }, { isDesk: true }],
  'An order that is looked for there': ['app_admin/order_list', { page: 1, keyword: '没有' }, { isDesk: true }],
  'All people at the desk': ['app_admin/users', { page: 1 }, { isDesk: true }],
}
/** In ms. What lists thousands of things, or looks through all, may take longer than a page. */
const goals = {
  'A series of which somebody has 3,000 prizes': 40,
  'The materials of an advancement': 40,
  'An order that is looked for there': 100,
  'All people at the desk': 20,
}
const PAGE_GOAL = 10

function packOrder({ world, collector, huge }) {
  const piles = world.lottery.bag.piles(collector.id, huge.id).slice(0, 100)
  return { pack_order: piles.map(([{ number }]) => ({ series_id: huge.id, goods_id: number, num: 1 })) }
}

async function ask(shop, [route, data, { method = 'GET', isDesk = false } = {}]) {
  const sent = typeof data === 'function' ? data(shop) : data
  const query = method === 'GET' ? `&${new URLSearchParams(sent)}` : ''
  const headers = { 'Content-Type': 'application/json', 'X-Access-Token': (isDesk ? shop.owner : shop.collector).token }
  const body = method === 'POST' ? JSON.stringify(sent) : undefined
  const request = new Request(`http://shop/web/index.php?r=${route}${query}`, { method, headers, body })
  const asked = performance.now()
  const answer = await (await shop.fetch(request)).json()
  if (answer.code !== 0) throw new Error(`${route}: ${answer.msg}`)
  return performance.now() - asked
}

async function fastest(shop, question) {
  const times = []
  for (let round = 0; round < TRIES; round++) times.push(await ask(shop, question))
  return Math.min(...times)
}

const cartLine = (_, index) => ({
  id: index + 1,
  goods_id: index + 1,
  images: '/img/goods/1.png',
  title: `第${index + 1}种商品`,
  rule: '标准版',
  price: '19.90',
  goods_num: 1,
  min_number: 1,
})

/** From a tap on a line of a full cart until the screen shows it, on a slow phone. */
async function tickInCart(newPhone) {
  const { page, devtools, open, logIn } = await newPhone()
  await open()
  await logIn()
  await page.route(/vexo_shopping_market\/list/, (route) =>
    route.fulfill({ json: { code: 0, msg: '', data: { data: Array.from({ length: MANY }, cartLine), last_page: 1 } } }),
  )
  await open('/pages/cart/cart')
  const lines = page.getByRole('checkbox')
  await lines.nth(1).waitFor()
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOW })
  const times = []
  for (let round = 0; round < TRIES; round++) {
    const time = page.evaluate(
      () =>
        new Promise((done) => {
          const shown = ({ timeStamp }) => requestAnimationFrame(() => setTimeout(() => done(performance.now() - timeStamp)))
          addEventListener('click', shown, { once: true })
        }),
    )
    await lines.nth(1).tap()
    times.push(await time)
  }
  return Math.min(...times)
}

/** What somebody asks for costs by what they see, not by what there is. */
export default async function largeShop(newPhone) {
  const shop = await openLargeShop()
  const answers = []
  for (const [name, question] of Object.entries(questions))
    answers.push({ name, value: await fastest(shop, question), unit: 'ms', goal: goals[name] ?? PAGE_GOAL })
  return [
    ...answers,
    { name: `A tick in a cart of ${MANY} lines on a slow phone`, value: await tickInCart(newPhone), unit: 'ms', goal: 200 },
  ]
}
