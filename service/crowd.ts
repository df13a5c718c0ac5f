import { SECOND } from '../src/domain/dates'
import { Refusal } from './refusal'
import type { Box } from './world/draws/boxes'
import type { World } from './world/index'

/** How likely somebody does something at a watched box in any second. */
const LIVELY = 0.06
/** Nobody reads along in a box with thousands of entries, so fewer people come there. */
const ENTRIES = 200
/** The last pieces are left to the person who looks at them, most of the time. */
const FEW = 3
const COUNTS = [1, 1, 1, 3, 5]
const LONGEST_QUEUE = 3

/** Somebody comes by, and queues or draws where the rules allow it. */
function visit({ lottery, random }: World, box: Box): void {
  const person = lottery.visitors[Math.floor(random() * lottery.visitors.length)]
  const wanted = COUNTS[Math.floor(random() * COUNTS.length)]
  const count = wanted > box.remain ? 1 : wanted
  if (lottery.turns.isQueued(box)) {
    const [turn, ...waiting] = lottery.turns.queueOf(box)
    if (turn && lottery.visitors.includes(turn.person)) {
      lottery.buy(turn.person, box, count)
      lottery.turns.leave(turn.person)
    } else if (waiting.length < LONGEST_QUEUE) lottery.turns.join(box, person)
  } else lottery.buy(person, box, count)
}

/** Other people draw now and then in the boxes that somebody looks at. While nobody looks, nothing runs. */
export function letPeopleIn(world: World): void {
  const { live, lottery, random } = world
  let timer: ReturnType<typeof setInterval> | undefined

  function passSecond(): void {
    const watched = live.watched()
    if (!watched.length) {
      clearInterval(timer)
      timer = undefined
    }
    for (const { seriesId, boxId } of watched) {
      try {
        const box = lottery.boxes.boxOf(seriesId, boxId)
        lottery.turns.queueOf(box)
        const quiet = Math.min(1, ENTRIES / box.prizes.length) * (box.remain <= FEW ? 0.2 : 1)
        if (box.remain && random() < LIVELY * quiet) visit(world, box)
      } catch (refusal) {
        // The rules hold for everybody: this one goes away empty-handed.
        if (!(refusal instanceof Refusal)) throw refusal
      }
    }
  }

  live.onJoin(() => (timer ??= setInterval(passSecond, SECOND)))
}
