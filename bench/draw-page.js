import { countLive, leftBehind } from './left-behind.js'

const DRAW_PAGE = '/plugins/blind_box/lottery/lottery'
const QUICK = 10
const ORDINARY = 1
const HUGE = 15

/** A phone whose owner is logged in, has seen the tutorial and ticked the agreement. */
async function collector(newPhone) {
  const phone = await newPhone()
  const { page } = phone
  await phone.open('/pages/web/web')
  await phone.logIn()
  await page.evaluate(() => {
    for (const [key, value] of Object.entries({ newcomer_tips: false, agree: true }))
      localStorage.setItem(`vexo:${key}`, JSON.stringify(value))
  })
  return phone
}

const show = async ({ page, open }, series) => {
  await page.goto('about:blank')
  await open(`${DRAW_PAGE}?series_id=${series}&box_id=1`)
  await page.locator('.preview-card').first().waitFor()
}

const median = (times) => times.sort((one, other) => one - other)[Math.floor(times.length / 2)]

/** From the last tap of a purchase until its prizes lie on the screen. */
async function paidToPrize(newPhone) {
  const phone = await collector(newPhone)
  const { page } = phone
  const times = []
  for (let round = 0; round < 5; round++) {
    await show(phone, QUICK)
    await page.getByRole('button', { name: '岚×1' }).first().click()
    const pay = page.getByRole('button', { name: '立即兑换' })
    await pay.waitFor()
    const time = page.evaluate(
      () =>
        new Promise((done) => {
          let tapped = 0
          addEventListener('pointerup', (event) => (tapped = event.timeStamp), { capture: true, once: true })
          const look = () =>
            requestAnimationFrame(() => (document.querySelector('.prize-card') ? done(performance.now() - tapped) : look()))
          look()
        }),
    )
    await pay.click()
    times.push(await time)
    // Prizes that nobody has taken come up again at the next visit.
    await page.getByRole('button', { name: '收下' }).click()
    await page.locator('.lottery-result-modal').waitFor({ state: 'detached' })
  }
  return median(times)
}

/** From a tap on a series until the first prizes of its box are there. */
async function untilPrizes({ page }, series) {
  const times = []
  for (let round = 0; round < 5; round++) {
    times.push(
      await page.evaluate(async (url) => {
        const start = performance.now()
        document.querySelector('#app').__vue_app__.config.globalProperties.$pages.open(url)
        while (!document.querySelector('.preview-card')) await new Promise(requestAnimationFrame)
        return performance.now() - start
      }, `${DRAW_PAGE}?series_id=${series}&box_id=1`),
    )
    await page.goBack()
    await page.locator('.preview-card').first().waitFor({ state: 'detached' })
  }
  return median(times)
}

/** What the processor does for each frame while somebody scrolls through a box. */
async function workOfScrolling(phone, series) {
  const { page, devtools } = phone
  await show(phone, series)
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const work = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration').value * 1000
  }
  const before = await work()
  const frames = await page.evaluate(async () => {
    const scroller = document.querySelector('.page__scroller')
    let frames = 0
    // Down and up again, so that a short list is as long a way as an endless one.
    for (const step of [...Array(60).fill(30), ...Array(60).fill(-30)]) {
      scroller.scrollTop += step
      await new Promise(requestAnimationFrame)
      frames++
    }
    return frames
  })
  const spent = (await work()) - before
  await devtools.send('Performance.disable')
  return spent / frames
}

async function leavingAgainAndAgain(newPhone) {
  const phone = await newPhone()
  const { page } = phone
  await page.addInitScript(countLive)
  // A back press would close the tutorial, not the page.
  await page.addInitScript(() => localStorage.setItem('vexo:newcomer_tips', 'false'))
  await phone.open('/pages/web/web')
  return leftBehind(phone, 'Draw page left 100 times', 100, async () => {
    await page.evaluate(
      (url) => document.querySelector('#app').__vue_app__.config.globalProperties.$pages.open(url),
      `${DRAW_PAGE}?series_id=${ORDINARY}&box_id=1`,
    )
    await page.locator('.preview-card').first().waitFor()
    await page.goBack()
    await page.locator('.preview-card').first().waitFor({ state: 'detached' })
  })
}

export default async function drawPage(newPhone) {
  const phone = await collector(newPhone)
  await phone.open('/pages/web/web')
  return [
    { name: 'A box of 80 prizes, from the tap to the first', value: await untilPrizes(phone, ORDINARY), unit: 'ms', goal: 200 },
    { name: 'A box of 10,000 prizes', value: await untilPrizes(phone, HUGE), unit: 'ms', goal: 400 },
    { name: 'From 支付 to the prize', value: await paidToPrize(newPhone), unit: 'ms', goal: 500 },
    { name: 'A frame of scrolling through 80 prizes', value: await workOfScrolling(phone, ORDINARY), unit: 'ms', goal: 16 },
    { name: 'The same with 10,000 prizes', value: await workOfScrolling(phone, HUGE), unit: 'ms', goal: 16 },
    ...(await leavingAgainAndAgain(newPhone)),
  ]
}
