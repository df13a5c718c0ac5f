/** Goods that come in a thousand combinations of options, in each shop that has options. */
const pages = [
  {
    shop: 'the mall',
    address: '/pages/goods/goods?id=5061',
    open: '选择',
    options: '.attr-groups button',
  },
  {
    shop: 'the market',
    address: '/plugins/jingdong/vexo-shopping-goods-detail/vexo-shopping-goods-detail?from_type=list&sku_id=10061',
    options: '.style-strip button',
  },
  {
    shop: 'the partner',
    address: '/plugins/jingdong/goodsDetail/goodsDetail?sku_id=100061000',
    open: '选择',
    options: '.option-sheet [role=radio]',
  },
]

const TRIES = 9

/** From the tap on an option until the screen shows it as chosen, in the middle of several. */
async function untilChosen(newPhone, { address, open, options }, slowdown) {
  const { page, devtools, open: visit } = await newPhone()
  await visit(address)
  if (open) await page.locator('.detail-line', { hasText: open }).first().tap()
  await page.locator(options).first().waitFor()
  await page.waitForTimeout(500)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  const times = []
  for (let round = 1; round <= TRIES; round++) {
    times.push(
      await page.evaluate(
        async ([selector, place]) => {
          const option = document.querySelectorAll(selector)[place]
          const start = performance.now()
          option.click()
          while (option.getAttribute('aria-checked') !== 'true') await new Promise(requestAnimationFrame)
          document.body.getBoundingClientRect()
          return performance.now() - start
        },
        [options, round],
      ),
    )
    await page.waitForTimeout(250)
  }
  await page.context().close()
  return times.sort((one, other) => one - other)[Math.floor(TRIES / 2)]
}

export default async function goodsOptions(newPhone) {
  const figures = []
  for (const page of pages) {
    const name = `A choice among 1,000 combinations of ${page.shop}`
    figures.push(
      { name, value: await untilChosen(newPhone, page, 1), unit: 'ms', goal: 50 },
      { name: `${name}, slow processor`, value: await untilChosen(newPhone, page, 4), unit: 'ms', goal: 100 },
    )
  }
  return figures
}
