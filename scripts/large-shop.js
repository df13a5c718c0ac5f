import { runnerImport } from 'vite'

const DAY = 24 * 60 * 60 * 1000
const DAYS = 60
const RICH = 10_000_000_000
const ENDLESS = 1_000_000_000

/** Thousands of people order for sixty days; every sixth order is the collector's. */
function order({ world, time, random }, { people, orders }) {
  const { accounts, addresses, agenda, books, goods, sales, stock } = world
  const [collector] = accounts.all
  const address = addresses.defaultOf(collector.id)
  const pick = (list) => list[Math.floor(random() * list.length)]
  const others = Array.from({ length: people }, (_, index) =>
    accounts.register({ nickname: `买家${index}`, mobile: String(13_900_000_000 + index) }),
  )
  for (const person of [collector, ...others]) books.open(person, { cash: RICH })
  const shelf = goods.market.goods.filter(({ withdrawn, negotiable }) => !withdrawn && !negotiable)
  for (const one of shelf) {
    one.limit = 0
    for (const style of one.styles) style.stock = ENDLESS
  }
  const pieceOf = (one) => ({ goods: one, style: one.styles[0], count: one.least })
  for (let turn = 0; turn < orders; turn++) {
    time.now += (DAYS * DAY) / orders
    agenda.catchUp()
    const person = turn % 6 ? pick(others) : collector
    let piece = pieceOf(pick(shelf))
    while (stock.objectionTo(person.id, piece)) piece = pieceOf(pick(shelf))
    sales.order(person, { seller: turn % 4 ? 'mall' : 'market', pieces: [piece], address, purses: ['cash'] })
  }
}

/** Of every series the collector has some prizes hundreds of times, and of the largest one thousands of different ones. */
function fillBag({ world, time, huge }, size) {
  const { accounts, lottery } = world
  const put = (series, prizes, num) =>
    lottery.bag.put({ person: accounts.all[0], series, won: prizes.map((prize) => ({ prize, num })), at: time.now })
  put(huge, huge.prizes.slice(0, 3000 * size), 1)
  for (const series of lottery.series) if (series !== huge) put(series, series.prizes.slice(0, 14), 50 * size)
}

/** The servers of a shop that has a lot of everything, and of its collector, who has, too. `size` multiplies all of it. */
export async function openLargeShop(size = 1) {
  const { module } = await runnerImport('/service/index.ts')
  const { seededDice } = (await runnerImport('/service/test-shop.ts')).module
  const random = seededDice()
  const time = { now: Date.now() - DAYS * DAY }
  const service = module.createService({ clock: () => time.now, random })
  const { world } = service
  const [collector, , owner] = world.accounts.all
  const huge = world.lottery.series.find(({ prizes }) => prizes.length > 3000)
  const shop = { ...service, time, random, collector, owner, huge }
  order(shop, { people: 5000 * size, orders: 20_000 * size })
  fillBag(shop, size)
  for (let turn = 0; turn < 1000 * size; turn++) world.coupons.give(collector.id, 1 + (turn % 11))
  for (let turn = 0; turn < 5000 * size; turn++)
    world.messages.send(collector, { board: 1 + (turn % 2), text: `第${turn}条消息`, lead: 5, link: '/pages/index/index' })
  return shop
}
