import { FRAME, median, workOfFrames } from '../scripts/frames.js'

const CENTRE = '/pages/order/index/index'
const MANY = 500

/** Somebody who has ordered a lot, on their orders, all of which have come. */
async function longList(newPhone) {
  const phone = await newPhone()
  const { page, open, logIn } = phone
  await open()
  await logIn()
  await page.route(/new_order\/list/, async (route) => {
    const answer = await (await route.fetch()).json()
    const isFirst = new URL(route.request().url()).searchParams.get('page') === '1'
    answer.data = isFirst ? Array.from({ length: MANY }, (_, id) => ({ ...answer.data[id % answer.data.length], id })) : []
    await route.fulfill({ json: answer })
  })
  await open(CENTRE)
  await page.locator('.order-card').first().waitFor()
  return phone
}

export default async function orderList(newPhone) {
  const works = await workOfFrames(await longList(newPhone))
  return [
    { name: 'Frames missed while scrolling through 500 orders', value: works.filter((work) => work > FRAME).length, goal: 0 },
    { name: 'The usual work of one of these frames', value: median(works), unit: 'ms', goal: 16 },
  ]
}
