import { DAY, MINUTE, SECOND, dayStart } from '../../src/domain/dates'
import type { Box } from '../world/draws/boxes'
import { drawCost, onSale, type Series } from '../world/draws/series'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { Refusal } from '../world/refusal'

/** How likely somebody comes in any second to a series that is looked at. */
const LIVELY = 0.07
/** How often somebody draws anywhere, more or less. */
const PAUSE = 15 * SECOND
/** However long nobody has asked for anything, no more than this has happened meanwhile. */
const MOST = 100

/** People look into a few boxes before they choose one, and often into the one where others are. */
const LOOKS = 3
const CURIOUS = 0.2
/** Nobody reads along in a box with thousands of entries, so fewer people come there. */
const ENTRIES = 200
/** The last pieces are left to the person who looks at them, most of the time. */
const FEW = 3
const MODEST = 0.2
/** Nobody snatches away what somebody else is just paying for. */
const MANNERS = MINUTE
const COUNTS = [1, 1, 1, 3, 5]
const LONGEST_QUEUE = 3
/** What people spend on a day at most, in cents, by their place in the crowd: few go on for ever. */
const ENOUGH = [15_000, Infinity, 40_000, 90_000]
/** So long people wait with having their prizes sent. */
const LIES_FOR = 7 * DAY

const pick = <T>(list: readonly T[], { random }: World): T => list[Math.floor(random() * list.length)]

/** The box that is furthest of those somebody looks into: its last prizes are near. Hardly anybody begins a new one. */
function choose(world: World, series: Series, busy?: Box): Box | undefined {
  const { boxes } = world.lottery
  const numbers = boxes.numbers(series)
  const seen = Array.from({ length: LOOKS }, () => boxes.boxOf(series.id, pick(numbers, world)))
  if (busy && world.random() < CURIOUS) seen.push(busy)
  const left = ({ remain, size }: Box) => remain / size
  return seen.filter(({ remain }) => remain).sort((one, other) => left(one) - left(other))[0]
}

/** Whoever has spent enough today leaves this to somebody tireless. */
function chooseBuyer(world: World, cents: number): Account {
  const { journal, lottery, now } = world
  const most = (person: Account) => ENOUGH[lottery.crowd.indexOf(person) % ENOUGH.length]
  const spent = (by: Account) =>
    journal.read('purchase', { by, since: dayStart(now()) }).reduce((sum, { what }) => sum + what.cents, cents)
  const tireless = lottery.crowd.filter((person) => most(person) === Infinity)
  const person = pick(lottery.crowd, world)
  return tireless.includes(person) || spent(person) <= most(person) ? person : pick(tireless, world)
}

/** Somebody comes by, and queues or draws where the rules allow it. */
function visit(world: World, box: Box): void {
  const { lottery, now, random } = world
  if (!box.series.endless && lottery.orders.isWanted(box, now() - MANNERS)) return
  const calm = Math.min(1, ENTRIES / box.prizes.length) * (box.remain <= FEW ? MODEST : 1)
  if (random() >= calm) return
  const wanted = pick(COUNTS, world)
  const count = wanted > box.remain ? 1 : wanted
  const person = chooseBuyer(world, drawCost(box.series) * count)
  if (lottery.turns.isQueued(box)) {
    const [turn, ...waiting] = lottery.turns.queueOf(box)
    if (turn && lottery.crowd.includes(turn.person)) {
      lottery.buy(turn.person, box, count)
      lottery.turns.leave(turn.person)
    } else if (waiting.length < LONGEST_QUEUE) lottery.turns.join(box, person)
  } else lottery.buy(person, box, count)
}

/** The rules hold for everybody: some go away empty-handed. */
function tryTo(act: () => void): void {
  try {
    act()
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal
  }
}

/** Here and there somebody draws. What happened since the last request is caught up with at the next one; `clock` shows when that is. */
function drawEverywhere(world: World, clock: () => number): void {
  const { agenda, lottery, now } = world
  const drop = () => {
    const series = pick(
      lottery.series.filter(({ status }) => status === onSale),
      world,
    )
    const box = series && choose(world, series)
    if (box) visit(world, box)
  }
  function pass(since: number, visits = Math.min(MOST, Math.ceil((clock() - since) / PAUSE))): void {
    const present = clock()
    for (let count = 0; count < visits; count++) agenda.at(since + world.random() * (present - since), () => tryTo(drop))
    agenda.at(present + PAUSE, () => pass(now()))
  }
  // The doors have just opened.
  pass(clock() - MINUTE, MOST)
}

/** What the others have won doesn't lie in their bags for ever. */
function sendHome({ agenda, lottery: { bag, crowd }, now }: World): void {
  agenda.daily(() => {
    for (const { id } of crowd) {
      const old = bag.lying(id).filter(({ at }) => at < now() - LIES_FOR)
      if (old.length) bag.take(old, 'shipped')
    }
  })
}

/** Other people draw in the shop, and more of them in the series that somebody looks at. */
export function letCrowdDraw(world: World, clock: () => number): void {
  const { live, lottery, random } = world

  function passSecond(): void {
    for (const { seriesId, boxId } of live.watched())
      tryTo(() => {
        const box = lottery.boxes.boxOf(seriesId, boxId)
        if (random() >= LIVELY) return
        // Who stands in a queue stays there.
        const chosen = lottery.turns.isQueued(box) ? box : choose(world, box.series, box)
        if (chosen) visit(world, chosen)
      })
  }

  sendHome(world)
  drawEverywhere(world, clock)
  live.whileWatched(passSecond)
}
