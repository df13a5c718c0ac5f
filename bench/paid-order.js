const TRIES = 5
const CHECKOUT = '/plugins/jingdong/goodsOrder/goodsOrder?sku_id='
const CHEAP = 100249000

/** From the answer to the question until the order is paid and the person hears of it. */
async function untilPaid(newPhone, slowdown) {
  const times = []
  for (let round = 0; round < TRIES; round++) {
    const { page, devtools, open, logIn } = await newPhone()
    await open()
    await logIn()
    await page.evaluate((at) => {
      const { $pages } = document.querySelector('#app').__vue_app__.config.globalProperties
      return $pages.open(at)
    }, CHECKOUT + CHEAP)
    await page.getByText(/合计：￥\d/).waitFor()
    await page.waitForLoadState('networkidle')
    await page.getByText('确认订单').tap()
    const yes = page.getByText('确定', { exact: true })
    await yes.waitFor()
    await page.waitForTimeout(500)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    const time = page.evaluate(
      () =>
        new Promise((done) => {
          let tapped = 0
          addEventListener('pointerup', (event) => (tapped = event.timeStamp), { capture: true, once: true })
          const look = () => {
            if (!document.querySelector('#app').textContent.includes('支付成功')) return requestAnimationFrame(look)
            done(performance.now() - tapped)
          }
          look()
        }),
    )
    await yes.tap()
    times.push(await time)
    await page.context().close()
  }
  return times.sort((one, other) => one - other)[Math.floor(TRIES / 2)]
}

export default async function paidOrder(newPhone) {
  const name = 'From the question to the paid order'
  return [
    { name, value: await untilPaid(newPhone, 1), unit: 'ms', goal: 500 },
    { name: `${name}, slow processor`, value: await untilPaid(newPhone, 4), unit: 'ms', goal: 500 },
  ]
}
