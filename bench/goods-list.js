import { FRAME, median, workOfFrames } from '../scripts/frames.js'

const LIST = '/pages/goods/list'
const MANY = 2000
const TRIES = 5

/** A phone on a list whose first page has all its goods. */
async function longList(newPhone) {
  const phone = await newPhone()
  await phone.page.route(/goods_list/, async (route) => {
    const answer = await (await route.fetch()).json()
    const { list } = answer.data
    answer.data = {
      list: Array.from({ length: MANY }, (_, id) => ({ ...list[id % list.length], id })),
      pagination: { page_count: 1 },
    }
    await route.fulfill({ json: answer })
  })
  await phone.open(LIST)
  await phone.page.locator('.goods-tile').first().waitFor()
  return phone
}

/** From the tap on another order until its first rows are there, without the time that the answer took. */
async function anotherOrder(newPhone) {
  const { page, open } = await newPhone()
  await open(LIST)
  const times = []
  for (let round = 0; round < TRIES; round++) {
    const tab = page.getByRole('tab', { name: round % 2 ? '综合' : '销量' })
    const time = page.evaluate(
      () =>
        new Promise((done) => {
          let tapped = 0
          addEventListener('pointerup', (event) => (tapped = event.timeStamp), { capture: true, once: true })
          const old = document.querySelector('.goods-tile')
          const look = () => {
            const first = document.querySelector('.goods-tile')
            if (!tapped || !first || first === old) return requestAnimationFrame(look)
            const asked = performance.getEntriesByType('resource').findLast(({ name }) => name.includes('goods_list'))
            done(performance.now() - tapped - asked.duration)
          }
          look()
        }),
    )
    await tab.tap()
    times.push(await time)
  }
  return median(times)
}

export default async function goodsList(newPhone) {
  const works = await workOfFrames(await longList(newPhone))
  const missed = works.filter((work) => work > FRAME).length
  return [
    { name: 'Frames missed while scrolling through 2,000 goods', value: missed, goal: 0 },
    { name: 'The usual work of one of these frames', value: median(works), unit: 'ms', goal: 16 },
    { name: 'Another order of goods, beside the answer', value: await anotherOrder(newPhone), unit: 'ms', goal: 100 },
  ]
}
