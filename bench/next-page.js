const TRIES = 5

/** From the tap on a link until the next page shows what the service has answered. */
async function untilContent(newPhone, slowdown) {
  const times = []
  for (let round = 0; round < TRIES; round++) {
    const { page, devtools, open } = await newPhone()
    await open('/pages/web/web')
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    const time = page.evaluate(
      () =>
        new Promise((done) => {
          let tapped = 0
          addEventListener('pointerup', (event) => (tapped = event.timeStamp), { capture: true, once: true })
          const look = () => {
            if (document.querySelector('.home-head [role=tab]')) requestAnimationFrame(() => done(performance.now() - tapped))
            else requestAnimationFrame(look)
          }
          look()
        }),
    )
    await page.getByLabel('回到首页').click()
    times.push(await time)
    await page.context().close()
  }
  return times.sort((one, other) => one - other)[Math.floor(TRIES / 2)]
}

export default async function nextPage(newPhone) {
  return [
    { name: "From a tap to the next page's first content", value: await untilContent(newPhone, 1), unit: 'ms', goal: 100 },
    { name: 'The same with a processor four times slower', value: await untilContent(newPhone, 4), unit: 'ms', goal: 400 },
  ]
}
