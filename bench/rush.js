import { connect } from 'node:net'

const AT_ONCE = 5
const TRIES = 3
/** So long somebody leaves answers unread, in milliseconds. */
const UNREAD = 500
const COLLECTOR = { mobile: '13800000001', username: '13800000001', password: 'vexo123' }

const many = (count, make) => Array.from({ length: count }, (_, place) => make(place))
const order = (lines) =>
  JSON.stringify({ list: [{ mch_id: 0, goods_list: many(lines, (place) => ({ id: 5001 + (place % 40), num: 1 })) }] })
const skus = many(2000, (place) => ({ sku_id: 100510003 + place, sku_num: 1 }))

/** What makes the most work, as somebody sends it who means no good: a route and what goes with it, or so many bytes. */
const worst = [
  ['blind_box/boxes&series_id=15'],
  ['mch/order_preview', { form_data: order(2000) }],
  ['mch/order_preview', { form_data: order(6000) }],
  ['jd/car_edit', { sku_info: JSON.stringify(skus), changed: skus.map(({ sku_id }) => sku_id).join() }],
  ['task/daily_get_task_all', { daily_task_id_list: many(27_000, (place) => place) }],
  ['user/address', Object.fromEntries(many(9000, (place) => [`x[${place}][y]`, 1]))],
  ['user/address', { [`x${'[x]'.repeat(3000)}`]: 1 }],
  ['upload/file', 10_000_000],
]

/** Runs in a page. */
async function rush({ route, sent, token, count }) {
  const form = new FormData()
  if (typeof sent === 'number') form.append('file', new Blob([new Uint8Array(sent)]), 'a.png')
  const body = typeof sent === 'number' ? form : sent && JSON.stringify(sent)
  const headers = { 'X-Access-Token': token, ...(typeof body === 'string' && { 'Content-Type': 'application/json' }) }
  const send = () => fetch(`/web/index.php?_mall_id=1&r=${route}`, { method: body ? 'POST' : 'GET', headers, body })
  await Promise.all(Array.from({ length: count }, () => send().then((answer) => answer.arrayBuffer())))
}

/** Runs in another one: how long somebody waits at most who opens a box again and again meanwhile. */
async function openBoxes() {
  window.isOver = false
  let longest = 0
  while (!window.isOver) {
    const start = performance.now()
    await (await fetch('/web/index.php?_mall_id=1&r=blind_box/boxes&series_id=1&box_id=1')).json()
    longest = Math.max(longest, performance.now() - start)
  }
  return longest
}

const question = (path, ...headers) => [`GET ${path} HTTP/1.1`, 'Host: x', ...headers, '', ''].join('\r\n')

/** Asks on so many connections, and reads nothing. */
async function askDeaf({ url, lines, words }) {
  const { port, hostname } = new URL(url)
  const all = many(lines, () =>
    connect(port, hostname, function () {
      this.write(words)
    })
      .pause()
      .on('error', () => {}),
  )
  await new Promise((done) => setTimeout(done, UNREAD))
  for (const line of all) line.destroy()
}

/** Sends a picture of this many bytes, and gives its address. */
async function sendPicture(url, token, size) {
  const bytes = new Uint8Array(size)
  bytes.set(Buffer.from('89504e470d0a1a0a0000000d4948445200000010000000100802000000', 'hex'))
  const body = new FormData()
  body.append('file', new Blob([bytes]), 'a.png')
  const sent = await fetch(`${url}web/index.php?r=upload/file`, { method: 'POST', headers: { 'X-Access-Token': token }, body })
  return new URL((await sent.json()).data.url, url).pathname
}

export default async function worstRequests(newPhone, { url }) {
  const [{ page: guest }, ...strangers] = await Promise.all(many(3, newPhone))
  for (const { page } of [{ page: guest }, ...strangers]) await page.goto(`${url}img/empty/box.png`)
  const headers = { 'Content-Type': 'application/json' }
  const login = { method: 'POST', headers, body: JSON.stringify(COLLECTOR) }
  const { data } = await (await fetch(`${url}web/index.php?r=app_api/username_login`, login)).json()

  /** How long the guest waits at most while all of this goes on, each at its best. */
  async function longestWait(attacks) {
    const waits = []
    for (const attack of attacks) {
      let best = Infinity
      for (let round = 0; round < TRIES; round++) {
        const waited = guest.evaluate(openBoxes)
        await attack()
        await guest.evaluate(() => (window.isOver = true))
        best = Math.min(best, await waited)
      }
      waits.push(best)
    }
    return Math.max(...waits)
  }

  const requests = worst.map(([route, sent]) => () => {
    const request = { route, sent, token: data.access_token, count: AT_ONCE }
    return Promise.all(strangers.map(({ page }) => page.evaluate(rush, request)))
  })
  const rushed = await longestWait(requests)

  const script = /assets\/[^"]+\.js/.exec(await (await fetch(url)).text())[0]
  const picture = await sendPicture(url, data.access_token, 10_000_000)
  const unread = [
    [20, question('/').repeat(2000)],
    [1, question(`/${script}`, 'Accept-Encoding: gzip').repeat(3000)],
    [40, question(picture)],
  ]
  const before = process.memoryUsage().rss
  let most = before
  const watch = setInterval(() => (most = Math.max(most, process.memoryUsage().rss)), 20)
  const held = await longestWait(
    unread.map(
      ([lines, words]) =>
        () =>
          askDeaf({ url, lines, words }),
    ),
  )
  clearInterval(watch)
  return [
    { name: 'A box opens while ten of the worst requests come at once', value: rushed, unit: 'ms', goal: 200 },
    { name: 'A box opens while others ask and never read', value: held, unit: 'ms', goal: 200 },
    { name: 'What they take of the memory', value: (most - before) / 1e6, unit: 'MB', goal: 100 },
  ]
}
