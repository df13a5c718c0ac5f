const TRIES = 5
/** How long a finger stays on the glass when it taps, in ms. */
const REST = 80

/** People's fingers rest for a moment; playwright's don't. */
async function tapLikePeople(devtools, target) {
  await target.evaluate((element) => element.scrollIntoView({ block: 'center' }))
  const { x, y, width, height } = await target.boundingBox()
  const finger = { x: x + width / 2, y: y + height / 2 }
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [finger] })
  await new Promise((resolve) => setTimeout(resolve, REST))
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

/** From the moment when the finger leaves a series of the entry page until the series' own page shows its first words. */
async function untilContent(newPhone, slowdown, rests = false) {
  const times = []
  for (let round = 0; round < TRIES; round++) {
    const { page, devtools, open } = await newPhone()
    await open()
    // A person looks around before they choose.
    await devtools.send('Input.synthesizeScrollGesture', { x: 180, y: 500, yDistance: -200, gestureSourceType: 'touch' })
    await page.waitForTimeout(1000)
    await page.waitForLoadState('networkidle')
    const series = page.getByText('云朵兔 云端下午茶').first()
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    const time = page.evaluate(
      () =>
        new Promise((done) => {
          let tapped = 0
          addEventListener('pointerup', (event) => (tapped = event.timeStamp), { capture: true, once: true })
          const look = () => {
            const next = document.querySelector('.page ~ .page .page__content > :not(.page__notice)')
            if (!next?.textContent.trim()) return requestAnimationFrame(look)
            // The frame that shows it is laid out; pictures, which come later, would delay any task after it.
            next.getBoundingClientRect()
            done(performance.now() - tapped)
          }
          look()
        }),
    )
    await (rests ? tapLikePeople(devtools, series) : series.tap())
    times.push(await time)
    await page.context().close()
  }
  return times.sort((one, other) => one - other)[Math.floor(TRIES / 2)]
}

export default async function nextPage(newPhone) {
  return [
    { name: "From a tap to the next page's first content", value: await untilContent(newPhone, 1), unit: 'ms', goal: 50 },
    { name: 'The same with a processor four times slower', value: await untilContent(newPhone, 4), unit: 'ms', goal: 150 },
    {
      name: 'After a tap that rests for 80 ms, as those of people do',
      value: await untilContent(newPhone, 1, true),
      unit: 'ms',
      goal: 50,
    },
    { name: 'The same with a processor four times slower', value: await untilContent(newPhone, 4, true), unit: 'ms', goal: 150 },
  ]
}
