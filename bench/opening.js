const TRIES = 5
/** A phone on the move: 9 Mbit/s, and 60 ms until anything comes. */
const NETWORK = { offline: false, latency: 60, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }
const SLOWDOWN = 4
/** Nothing new comes up any more. */
const AT_REST = 1000

/** Notes when the page shows its first words and ever larger things, and how far any of them shifts. */
function watchPaints() {
  window.seen = { words: 0, largest: 0, shift: 0 }
  const observe = (type, note) =>
    new PerformanceObserver((list) => list.getEntries().forEach(note)).observe({ type, buffered: true })
  observe('paint', ({ name, startTime }) => name === 'first-contentful-paint' && (window.seen.words = startTime))
  // An advert that comes up over the page is no part of it.
  const isOver = (element) => element?.closest('.dialog-frame')
  observe('largest-contentful-paint', ({ startTime, element }) => isOver(element) || (window.seen.largest = startTime))
  observe('layout-shift', ({ value }) => (window.seen.shift += value))
}

/** A first visit with a slow processor: the best of several, since whatever else the machine does only adds to it. */
async function firstVisit(newPhone, address) {
  const best = { words: Infinity, largest: Infinity, shift: 0 }
  for (let round = 0; round < TRIES; round++) {
    const { page, devtools, open } = await newPhone()
    await devtools.send('Network.enable')
    await devtools.send('Network.emulateNetworkConditions', NETWORK)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
    await page.addInitScript(watchPaints)
    await open(address)
    await page.waitForTimeout(AT_REST)
    const { words, largest, shift } = await page.evaluate(() => window.seen)
    best.words = Math.min(best.words, words)
    best.largest = Math.min(best.largest, largest)
    best.shift = Math.max(best.shift, shift)
    await page.context().close()
  }
  return best
}

export default async function opening(newPhone) {
  const entry = await firstVisit(newPhone, '')
  const boxes = await firstVisit(newPhone, '/pages/index/index')
  const page = 'Entry page, slow processor and network'
  return [
    { name: `${page}: first words`, value: entry.words, unit: 'ms', goal: 400 },
    { name: `${page}: largest picture`, value: entry.largest, unit: 'ms', goal: 1400 },
    { name: `${page}: shift`, value: entry.shift * 1000, unit: '‰', goal: 0 },
    { name: 'Box-draw home, the same: largest picture', value: boxes.largest, unit: 'ms', goal: 1800 },
    { name: 'Box-draw home, the same: shift', value: boxes.shift * 1000, unit: '‰', goal: 0 },
  ]
}
