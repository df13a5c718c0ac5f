const PRIZES = 100
const REVEAL = 3000
const FRAMES = 'disabled-by-default-devtools.timeline.frame'

/** How many frames of a hundred the screen misses while the prizes of a large draw turn over. */
async function missedFrames(newPhone, slowdown) {
  const { page, devtools, open } = await newPhone()
  await page.addInitScript(() => localStorage.setItem('vexo:newcomer_tips', 'false'))
  await open('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1')
  await page.locator('.preview-card').first().waitFor()
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })

  const events = []
  devtools.on('Tracing.dataCollected', ({ value }) => events.push(...value))
  const traceConfig = { excludedCategories: ['*'], includedCategories: [FRAMES] }
  await devtools.send('Tracing.start', { transferMode: 'ReportEvents', traceConfig })
  await page.evaluate((count) => {
    const { $pages } = document.querySelector('#app').__vue_app__.config.globalProperties
    const { box, result } = $pages.stack().at(-1).vm.draw
    const prizes = box.state.currentBoxesData.bind_kinds
    result.resultList = Array.from({ length: count }, (_, index) => ({
      ...prizes[index % prizes.length],
      num: 1,
      boxShadow: '0 0 2vw #c256ff',
    }))
    result.lottreyResultVisible = true
  }, PRIZES)
  await page.waitForTimeout(REVEAL)
  const complete = new Promise((done) => devtools.once('Tracing.tracingComplete', done))
  await devtools.send('Tracing.end')
  await complete
  await page.context().close()

  const count = (name) => events.filter((event) => event.name === name && !event.args.hasPartialUpdate).length
  const missed = count('DroppedFrame')
  return (100 * missed) / (count('DrawFrame') + missed)
}

export default async function drawResult(newPhone) {
  const name = `Frames missed while ${PRIZES} prizes turn over`
  return [
    { name, value: await missedFrames(newPhone, 1), unit: '%', goal: 5 },
    { name: `${name}, slow processor`, value: await missedFrames(newPhone, 4), unit: '%', goal: 10 },
  ]
}
