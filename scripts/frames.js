export const FRAME = 1000 / 60
const FRAMES = 300
const FLICKS_FOR_A_SCREEN = 8

/** @param {number[]} figures */
export const median = (figures) => figures.sort((one, other) => one - other)[Math.floor(figures.length / 2)]

/**
 * The processor's work for each frame, in ms, while somebody scrolls through the page on top; what else the machine does doesn't count.
 * @param {{ page: import('playwright').Page, devtools: import('playwright').CDPSession }} phone
 */
export async function workOfFrames({ page, devtools }) {
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const spent = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000
  }
  const works = []
  let before = await spent()
  for (let frame = 0; frame < FRAMES; frame++) {
    await page.evaluate(async (flicks) => {
      const scroller = [...document.querySelectorAll('.page__scroller')].at(-1)
      if (scroller) scroller.scrollTop += scroller.clientHeight / flicks
      await new Promise(requestAnimationFrame)
    }, FLICKS_FOR_A_SCREEN)
    const after = await spent()
    works.push(after - before)
    before = after
  }
  return works
}
