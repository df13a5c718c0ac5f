const TRIES = 5

/** From the tap on a series of the entry page until its own page shows its first words. */
async function untilContent(newPhone, slowdown) {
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
    await series.tap()
    times.push(await time)
    await page.context().close()
  }
  return times.sort((one, other) => one - other)[Math.floor(TRIES / 2)]
}

export default async function nextPage(newPhone) {
  return [
    { name: "From a tap to the next page's first content", value: await untilContent(newPhone, 1), unit: 'ms', goal: 50 },
    { name: 'The same with a processor four times slower', value: await untilContent(newPhone, 4), unit: 'ms', goal: 150 },
  ]
}
