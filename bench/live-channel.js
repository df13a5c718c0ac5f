import WebSocket from 'ws'

const LARGEST = 15
const DRAWS = 5
/** As many as one address may have, with the one that listens. */
const ASLEEP = 99
const COLLECTOR = { mobile: '13800000001', username: '13800000001', password: 'vexo123' }

const median = (values) => values.sort((one, other) => one - other)[Math.floor(values.length / 2)]

/** Somebody who looks at the largest box. */
async function look(url) {
  const socket = new WebSocket(`${url.replace('http', 'ws')}live`)
  await new Promise((done) => socket.once('open', done))
  socket.send(JSON.stringify({ service: 'lottery', series_id: LARGEST, box_id: 1 }))
  return socket
}

/** Draws a few times while others look on, some of whom don't listen any more. */
async function drawBefore(url, asleep) {
  const ask = async (route, data, token = '') => {
    const headers = { 'Content-Type': 'application/json', 'X-Access-Token': token }
    const answer = await fetch(`${url}web/index.php?r=${route}`, { method: 'POST', headers, body: JSON.stringify(data) })
    return answer.json()
  }
  const { access_token } = (await ask('app_api/username_login', COLLECTOR)).data
  const viewers = await Promise.all(Array.from({ length: asleep }, () => look(url)))
  for (const viewer of viewers) viewer.pause()
  const listener = await look(url)
  let heard = 0
  listener.on('message', (data) => (heard += data.length))

  const waits = []
  for (let draw = 0; draw < DRAWS; draw++) {
    const wish = { type: 2, series_id: LARGEST, box_id: 1, num: 1, use_pulse: 1 }
    const { order_no } = (await ask('order/create_order', wish, access_token)).data
    const paid = ask('order/pay', { order_no, pay_type: 'market' }, access_token)
    const start = performance.now()
    await fetch(`${url}api/new_integral/version`)
    waits.push(performance.now() - start)
    const { code, msg } = await paid
    if (code !== 0) throw new Error(msg)
  }
  for (const viewer of [...viewers, listener]) viewer.terminate()
  return { heard: heard / DRAWS / 1000, waited: median(waits) }
}

export default async function liveChannel(_, { url }) {
  const { heard } = await drawBefore(url, 0)
  const { waited } = await drawBefore(url, ASLEEP)
  return [
    { name: 'What a viewer hears of a draw from 10,000 prizes', value: heard, unit: 'kB', goal: 5 },
    { name: 'Others wait for it while 99 slow phones look on', value: waited, unit: 'ms', goal: 20 },
  ]
}
