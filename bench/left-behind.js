const MEGABYTE = 2 ** 20
const WARM_UP = 10

/** Keeps count of what a page starts and has to end. */
export function countLive() {
  const timers = new Set()
  const sockets = new Set()
  const { setTimeout, setInterval, clearTimeout, clearInterval, WebSocket } = window
  window.setTimeout = (work, ms, ...rest) => {
    const id = setTimeout(
      (...all) => {
        timers.delete(id)
        work(...all)
      },
      ms,
      ...rest,
    )
    timers.add(id)
    return id
  }
  window.setInterval = (...all) => {
    const id = setInterval(...all)
    timers.add(id)
    return id
  }
  const clear = (original) => (id) => {
    timers.delete(id)
    original(id)
  }
  window.clearTimeout = clear(clearTimeout)
  window.clearInterval = clear(clearInterval)
  window.WebSocket = class extends WebSocket {
    constructor(...all) {
      super(...all)
      sockets.add(this)
      this.addEventListener('close', () => sockets.delete(this))
    }
  }
  window.live = () => ({ timers: timers.size, sockets: sockets.size })
}

/** Does something again and again, and tells what is left of it afterwards. */
export async function leftBehind({ page, devtools }, name, times, act) {
  const state = async () => {
    await page.waitForLoadState('networkidle')
    await page.waitForTimeout(1000)
    for (let round = 0; round < 3; round++) await devtools.send('HeapProfiler.collectGarbage')
    const { jsEventListeners, documents, nodes } = await devtools.send('Memory.getDOMCounters')
    const { usedSize } = await devtools.send('Runtime.getHeapUsage')
    return { ...(await page.evaluate(() => window.live())), jsEventListeners, documents, nodes, usedSize }
  }
  for (let round = 0; round < WARM_UP; round++) await act()
  const before = await state()
  for (let round = 0; round < times; round++) await act()
  const after = await state()
  const more = (key) => Math.max(0, after[key] - before[key])
  return [
    { name: `${name}: timers left`, value: more('timers'), goal: 0 },
    { name: `${name}: sockets left`, value: more('sockets'), goal: 0 },
    { name: `${name}: listeners left`, value: more('jsEventListeners'), goal: 0 },
    { name: `${name}: nodes of closed pages left`, value: more('nodes'), goal: 0 },
    { name: `${name}: heap grown`, value: more('usedSize') / MEGABYTE, unit: 'MB', goal: 5 },
  ]
}

export default async function openingPages(newPhone) {
  const phone = await newPhone()
  const { page } = phone
  await page.addInitScript(countLive)
  await phone.open('/pages/web/web')
  return leftBehind(phone, '200 pages opened and closed', 200, async () => {
    await page.evaluate(() => document.querySelector('#app').__vue_app__.config.globalProperties.$pages.open('/pages/home/index'))
    await page.getByText('为你推荐').waitFor()
    await page.goBack()
    await page.getByText('为你推荐').waitFor({ state: 'detached' })
  })
}
