/*
 * Fills the shop with orders that look as if they came in over the last weeks. livePast turns the
 * tables and some diced orders into one list, sorts it by time and runs each order through draws,
 * books and journal under the clock of its own moment. givePresents works on what then lies in the
 * collector's bag, so it has to come afterwards.
 */
import { DAY, MINUTE } from '../../../src/domain/dates'
import type { Books } from '../books'
import { Dice } from '../dice'
import type { During, Env } from '../env'
import type { Journal } from '../journal'
import type { Account } from '../people/accounts'
import type { Bag, Piece } from './bag'
import type { Boxes } from './boxes'
import { choosePlaces } from './buy'
import { placeOf, type Draws } from './draws'
import { announced, type Series } from './series'
import type { Transfers } from './transfers'

/** What was drawn from numbered boxes before anybody came today: series, box, draws by order. */
const boxHistory: [series: number, box: number, counts: number[]][] = [
  [1, 4, [50, 10, 5, 3, 10, 1, 1]],
  [1, 2, [3, 1, 10, 5, 1, 3]],
  [2, 1, [50, 10, 10, 10]],
  [2, 2, [10, 10, 50, 10]],
  [2, 3, [5, 1, 3, 10, 1]],
  [4, 1, [10, 50, 5, 10, 3, 1]],
  [6, 1, [5, 3, 10, 1, 5]],
  [9, 1, [10, 5, 10, 3, 10, 10, 3, 1]],
  [10, 1, [1, 3, 5, 1]],
  [11, 1, [5, 10, 3, 1, 1, 5]],
  [12, 1, [3, 5, 10, 1, 1, 3]],
  [13, 1, [10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 5, 10, 5, 3, 5, 1]],
  [14, 1, [5, 10, 3, 1, 10]],
  [16, 1, [3, 1, 5]],
  [18, 1, [50, 10, 10, 10]],
  [18, 2, [10, 50, 10, 5, 5]],
  [27, 1, [10, 5, 3]],
  [28, 1, [1, 3]],
]
const ENDLESS_ORDERS = 22
/**
 * Repeats are weights: with an even pick, three orders in seven are for a single draw and one in
 * seven is for ten.
 */
const COUNTS = [1, 1, 1, 3, 3, 5, 10]
/** What the collector has in the bag when the app is opened for the first time. */
const collectorBought: [series: number, box: number, count: number, minutesAgo: number][] = [
  [1, 3, 10, 3 * 24 * 60],
  [3, 1, 10, 26 * 60],
  [5, 1, 3, 20 * 60],
  [7, 1, 3, 19 * 60],
  [28, 2, 5, 90],
]

interface Parts {
  books: Books
  journal: Journal
  series: Series[]
  boxes: Boxes
  draws: Draws
  crowd: Account[]
  collector: Account
}

/** Lets the shop's past happen, by its own rules; always the same one. */
export function livePast(
  { now, random }: Env,
  during: During,
  { books, journal, series, boxes, draws, crowd, collector }: Parts,
): void {
  const today = now()
  // The fixed seed makes the past repeatable. Each call moves the dice on, so one more order, or
  // calls in another order, changes everything diced after it.
  const dice = new Dice('the shop before today')

  const endless = series.filter((entry) => entry.endless && entry.status !== announced)
  const bought = [
    ...boxHistory,
    ...endless.map((entry): (typeof boxHistory)[number] => [
      entry.id,
      1,
      Array.from({ length: ENDLESS_ORDERS }, () => dice.pick(COUNTS)),
    ]),
  ].flatMap(([id, box, counts]) =>
    counts.map((count, index) => {
      // Orders come closer together towards today.
      const age = ((counts.length - index) / counts.length) ** 3 * 20 * DAY
      // With 22 orders the first is 20 days old, the twelfth 0.5 ** 3 * 20 = 2.5 days and the last
      // under three minutes, before the extra minutes are added. The index stays below the length,
      // so no age reaches zero.
      return { id, box, count, person: dice.pick(crowd), at: today - age - dice.between(1, 40) * MINUTE }
    }),
  )
  // These take nothing from the dice here, so the crowd's orders keep their people and times
  // whatever the collector bought.
  for (const [id, box, count, minutesAgo] of collectorBought)
    bought.push({ id, box, count, person: collector, at: today - minutesAgo * MINUTE })

  // Money goes by packs, draws by pieces: three packs of five cost three prices and bring fifteen
  // draws.
  const buy = ({ id, box, count, person }: (typeof bought)[number]) => {
    const from = boxes.boxOf(id, box)
    const { price, pack, playId: play } = from.series
    const places = choosePlaces(from, count, random)
    const paid = count * price
    const draw = draws.draw({ person, box: from, count: count * pack, paid, places, unchecked: true })
    books.move({ person, kind: 'purchase', title: from.series.name, experience: paid, draw: placeOf(draw) })
    journal.note(person, 'purchase', { cents: paid, of: 'draws', play })
  }
  // Oldest first, because boxes and pledges carry their state from one order to the next.
  for (const entry of bought.sort((one, other) => one.at - other.at))
    during({ now: () => entry.at, random: () => dice.next() }, () => buy(entry))
}

/** The collector has given away a few pieces: one arrived, one was taken back, one is on its way. */
export function givePresents(transfers: Transfers, bag: Bag, [collector, ...others]: Account[]): void {
  // Sorts a copy, so the list that the bag hands out keeps its order.
  const dearest = [...bag.lying(collector.id)].sort((one, other) => other.prize.value - one.prize.value)
  const give = (piece: Piece, to: Account) => transfers.send(collector, to, bag.wanted([piece]))
  // The three least valuable pieces go to the first three others. The third transfer gets no name
  // because nothing more happens to it: it stays underway.
  const [arrived, taken] = dearest.slice(-3).map((piece, index) => give(piece, others[index]))
  transfers.accept(arrived)
  transfers.withdraw(collector, taken.id, 'underway')
}
