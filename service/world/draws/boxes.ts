import { chancesOf, numbersOf } from '../../../src/domain/draws/chances'
import { isTier } from '../../../src/domain/draws/tier'
import type { Endings } from '../endings'
import type { Env } from '../env'
import { refuse } from '../refusal'
import type { Calendar, Refill } from './calendar'
import { GROWING, isGrowing } from './ladder'
import type { Prize } from './prizes'
import { drawCost, isMultiplied, onSale, plays, soldOut, type Series } from './series'

/** A box of a series, with what is left in it. An endless series has one, which never empties. */
export interface Box {
  series: Series
  /** Its number within the series, and the one that no other box ever has. */
  id: number
  no: number
  /** Counts up when a box is filled again, and when another one gets its number. */
  round: number
  /** What it was filled with; its series may have another pool by now. */
  prizes: Prize[]
  /** Pieces left of each prize, in their order. */
  left: number[]
  /** All that can still be drawn, and all that could be when the box was full. */
  remain: number
  size: number
  /** Draws so far. */
  drawn: number
  /** The tier that was found at each place; empty while nobody has looked. */
  places: string[]
  /** Another number each time that something else lies in it than what draws have left, and a later one is larger. */
  filling: number
  /** The last of them with which people got something else for their money; since then a prize may have grown. */
  laid: number
  /** Of which prizes pieces were taken since then, by their place in the list, the latest last. */
  taken: number[]
}

/** A box that nobody has looked into yet is only known by what it will be filled with: the pool of its series, unless that has changed. */
type Place = Pick<Box, 'id' | 'no' | 'round'> & { prizes?: Prize[]; box?: Box }

const GONE = '该系列不存在或已下架'

/** More boxes than this can't stand in a series, those that are empty aside. */
const MOST_BOXES = 10_000

/** How many draws an endless box offers at once. */
const ENDLESS = 9999
/** Whether a box was made to never run out, whatever its series is by now. */
export const isEndlessBox = ({ size, places }: Box): boolean => size === ENDLESS && !places.length
/** Where a box has fewer places than pieces were taken out of it. */
const TAKEN_OUT = '空'

export const isDrawn = (prize: Prize) => !prize.gift

/** Whether people draw the same from two pools. */
export function isAlike(one: readonly Prize[], other: readonly Prize[]): boolean {
  const drawn = (prizes: readonly Prize[]) =>
    prizes.map(({ id, tier, value, count, gift, side }) => [id, tier, value, count, gift, side].join('/')).sort()
  return one === other || drawn(one).join() === drawn(other).join()
}

/** Whether a prize of a pool lies in the boxes: where nothing runs out nothing is given at the end, and only there the big prize grows. */
export const isLaid = (series: Pick<Series, 'endless' | 'levels'>, prize: Prize): boolean =>
  !isTier(prize.tier, GROWING) && (series.endless ? isDrawn(prize) : !isGrowing(series, prize))

type Contents = Pick<Box, 'left' | 'remain' | 'size' | 'drawn' | 'places' | 'filling' | 'laid' | 'taken'>
const nothing = (): Contents => ({ left: [], remain: 0, size: 0, drawn: 0, places: [], filling: 0, laid: 0, taken: [] })

const placeOfGift = ({ prizes, left }: Box, gift: Prize['gift']): number =>
  prizes.findIndex((prize, at) => prize.gift === gift && left[at] > 0)

/** What can be drawn of so many pieces by others than whoever takes the last one. */
export const withoutLast = (pieces: number): number => Math.max(0, pieces - 1)

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** How many numbers win each prize now. Where nothing runs out they never change. */
const widths = ({ series, prizes, left }: Box): number[] =>
  prizes.map((prize, index) => (isDrawn(prize) ? (series.endless ? prize.count : left[index]) : 0))

/** The chance of the next draw to win each prize, from 0 to 1. */
export const chancesIn = (box: Box): number[] => chancesOf(widths(box))

/**
 * Whether draws can count several times now. Not while what is left of a box is worth more than it costs: there people would draw
 * tenfold, and once everywhere else.
 */
export function mayMultiply(box: Box): boolean {
  const { series, prizes } = box
  const average = chancesIn(box).reduce((sum, chance, at) => sum + chance * prizes[at].value, 0)
  return isMultiplied(series) && (series.endless || average <= drawCost(series))
}

/** The entry that a throw from 0 to 1 hits, where each has as much room as its weight. */
export function hit<T>(entries: readonly T[], weight: (entry: T, index: number) => number, total: number, dice: number): number {
  let number = Math.min(Math.floor(dice * total), total - 1)
  return entries.findIndex((entry, index) => (number -= weight(entry, index)) < 0)
}

export function createBoxes({ now }: Env, all: Series[], calendar: Calendar, endings: Endings) {
  /** Whoever has won something keeps it, whether its series is still there or not. */
  const everything = [...all]
  const shelves = new Map<Series, Map<number, Place>>()
  const firstOpen = new Map<Series, number>()
  /** The latest round of each number whose box has gone: what was drawn there has nothing to do with the next one. */
  const past = new Map<Series, Map<number, number>>()
  const listeners = new Set<(box: Box) => void>()
  const tell = (box: Box) => listeners.forEach((listener) => listener(box))
  let lastNo = 10_000
  let lastFilling = 0

  const sizeOf = ({ endless }: Pick<Series, 'endless'>, prizes: readonly Prize[]): number =>
    endless ? ENDLESS : sum(prizes.filter(isDrawn).map((prize) => prize.count))

  /** Whoever has seen the box before has to see it anew. */
  function begin(box: Box): void {
    // Later ones are larger, also after a new start of the servers.
    box.filling = lastFilling = Math.max(lastFilling + 1, now())
    box.taken = []
  }

  /** Whoever was about to draw from it has to decide anew. */
  function layAnew(box: Box): void {
    begin(box)
    box.laid = box.filling
  }

  function fill(box: Box): void {
    const size = sizeOf(box.series, box.prizes)
    layAnew(box)
    box.left = box.prizes.map((prize) => prize.count)
    box.remain = size
    box.size = size
    box.drawn = 0
    box.places = Array<string>(box.series.endless ? 0 : size).fill('')
  }

  /** Throws boxes away. Whoever still looks at one has to look anew, once the next ones stand there. */
  function discard(series: Series, gone: readonly Place[]): () => void {
    const rounds = past.get(series) ?? new Map<number, number>()
    past.set(series, rounds)
    for (const { id, round, box } of gone) {
      rounds.set(id, box?.round ?? round)
      shelfOf(series).delete(id)
    }
    firstOpen.delete(series)
    return () => empty(gone)
  }
  function empty(gone: readonly Place[]): void {
    for (const { box } of gone) {
      if (!box) continue
      layAnew(box)
      box.remain = 0
      tell(box)
    }
  }

  const place = (series: Series, id: number): Place => ({ id, no: ++lastNo, round: (past.get(series)?.get(id) ?? 0) + 1 })

  function shelfOf(series: Series): Map<number, Place> {
    let shelf = shelves.get(series)
    if (!shelf) {
      shelf = new Map()
      for (let id = 1; id <= series.boxes; id++) shelf.set(id, place(series, id))
      shelves.set(series, shelf)
    }
    return shelf
  }

  const seriesOf = (id: number): Series => all.find((series) => series.id === id) ?? refuse(GONE)

  /**
   * A series for those who may own something of it: the merchant may have taken it down since. `gone` is what people read who ask
   * for something else than a series.
   */
  const everMade = (id: number, gone = GONE): Series => everything.find((series) => series.id === id) ?? refuse(gone)

  function open(series: Series, place: Place): Box {
    if (!place.box) {
      const { id, no, round, prizes = series.prizes } = place
      place.box = { series, id, no, round, prizes, ...nothing() }
      fill(place.box)
    }
    return place.box
  }

  function at(series: Series, id: number): Box | undefined {
    const place = shelfOf(series).get(id)
    return place && open(series, place)
  }

  function boxOf(seriesId: number, id: number): Box {
    return at(seriesOf(seriesId), id) ?? refuse('该箱不存在')
  }

  /** The first box that isn't empty; the last one when all are. A series without any has an empty one to show. */
  function openBox(series: Series): Box {
    const first = firstOpen.get(series) ?? 0
    let last: Place | undefined
    for (const place of shelfOf(series).values()) {
      last = place
      if (place.id >= first && open(series, place).remain) break
    }
    firstOpen.set(series, last?.id ?? 0)
    if (last) return open(series, last)
    return { series, id: 1, no: 0, round: 0, prizes: series.prizes, ...nothing(), left: series.prizes.map(() => 0) }
  }

  /** What new boxes of a series hold decides what is played with it. */
  function lay(series: Series, pool: Prize[]): void {
    const laid = pool.filter((prize) => isLaid(series, prize))
    const isWhole = laid.length === pool.length
    series.bound = isWhole ? undefined : pool
    series.prizes = isWhole ? pool : laid
    series.duel = laid.some(({ side }) => side)
    series.ladder = laid.some((prize) => isGrowing(series, prize))
  }

  /** Whether the next boxes will hold something else. */
  const hasNews = ({ pool, bound, prizes }: Series): boolean => pool !== undefined && !isAlike(pool, bound ?? prizes)

  /** Boxes that are made from now on hold what the merchant has put into the pool; those that are there keep what they have. */
  function takePool(series: Series): void {
    if (!series.pool) return
    if (hasNews(series)) endings.ask('draws', { series })()
    for (const place of shelfOf(series).values()) place.prizes ??= series.prizes
    lay(series, series.pool)
    delete series.pool
  }

  const known = (series: Series) => [...shelfOf(series).values()]
  /** How many boxes still hold something. */
  const standing = (series: Series) => known(series).filter(({ box }) => !box || box.remain).length

  /** Boxes are made at once, at a time or anew, and always so many at most. */
  function checkCount(count: number, present = 0): void {
    if (present + count > MOST_BOXES) refuse(`总箱数不能超过${MOST_BOXES}`)
  }

  /** More of them put a series that was called sold out back on sale, unless the merchant says at the same time when it is sold. */
  function add(series: Series, count: number, reopens = true): void {
    checkCount(count, standing(series))
    takePool(series)
    if (reopens && series.status === soldOut) {
      series.status = onSale
      calendar.expect(series)
    }
    const shelf = shelfOf(series)
    const last = [...shelf.keys()].at(-1) ?? 0
    for (let id = last + 1; id <= last + count; id++) shelf.set(id, place(series, id))
    series.boxes = shelf.size
    series.planned += count
    // Whoever stands before an empty one has waited for this.
    for (const { box } of known(series)) {
      if (!box || box.remain) continue
      begin(box)
      tell(box)
    }
  }
  calendar.onRefill(add)

  /** What each box of a series can still give. Those that nobody has looked into are full; some are filled again for ever. */
  function pieces(series: Series, without: readonly Box[] = []): number[] {
    const places = all.includes(series) ? known(series).filter(({ no }) => !without.some((box) => box.no === no)) : []
    if (series.endless || series.playId === plays.flipCards) return places.map(() => Infinity)
    const full = new Map(
      [...new Set(places.map(({ prizes }) => prizes))].map((prizes) => [prizes, sizeOf(series, prizes ?? series.prizes)]),
    )
    return places.map(({ box, prizes }) => box?.remain ?? (full.get(prizes) as number))
  }

  /** The number of a prize begins with that of the series it was made for. */
  const seriesOfPrize = (id: number): Series => everMade(Math.floor(id / 100_000), '该赏品不存在')

  return {
    /** Hears of every box that has to be looked at anew: other prizes lie in it, it was thrown away, or it is empty and there are others now. */
    onChange: (listener: (box: Box) => void) => void listeners.add(listener),
    prize: (id: number): Prize => seriesOfPrize(id).goods.find((one) => one.id === id) ?? refuse('该赏品不存在'),
    /** Every prize that there is, whatever it lies in. */
    goods: (): Prize[] => everything.flatMap(({ goods }) => goods),
    seriesOfPrize,
    seriesOf,
    everMade,
    /** The box of a series with this number, if it still stands there. */
    at,
    boxOf,
    openBox,
    /** Whether a box still stands on the shelf of its series. */
    has: ({ series, id, no }: Box): boolean => all.includes(series) && shelfOf(series).get(id)?.no === no,
    /** A box by its number, if anybody has looked into it yet; anything can be asked for. */
    seen: (seriesId: number, id: number): Box | undefined =>
      shelves.get(all.find((series) => series.id === seriesId) as Series)?.get(id)?.box,
    /** Whether a prize is among those of the boxes that stand there, drawn or not. */
    hold: (series: Series, { id }: Prize): boolean =>
      known(series).some(({ box, prizes = series.prizes }) => (box?.prizes ?? prizes).some((prize) => prize.id === id)),
    /** The numbers of all boxes of a series. */
    numbers: (series: Series): number[] => [...shelfOf(series).keys()],
    /** A box by the number that is its own among all series, if anybody has looked into it yet. */
    find: (no: number): Box | undefined => {
      for (const series of all) for (const place of known(series)) if (place.no === no) return open(series, place)
      return undefined
    },
    /** Boxes that still hold something. */
    open: (series: Series) => (series.status === soldOut ? 0 : standing(series)),

    remaining: (series: Series): number => sum(pieces(series)),
    /** The same without the last piece of each box, which is for whoever stands before it. */
    spare: (series: Series, without: readonly Box[] = []): number => sum(pieces(series, without).map(withoutLast)),

    /** What so many new boxes with an end would hold, without the last piece of each. */
    capacity: ({ pool, bound, prizes, levels }: Series, count: number): number =>
      count *
      withoutLast(
        sizeOf(
          { endless: false },
          (pool ?? bound ?? prizes).filter((prize) => isLaid({ endless: false, levels }, prize)),
        ),
      ),
    hasNews,
    checkCount,
    add,
    /** Makes them later, or every day. */
    order(refill: Refill): void {
      checkCount(refill.boxes, standing(refill.series))
      calendar.order(refill)
    },
    /** Throws all boxes of a series away and makes new ones. */
    renew(series: Series, count: number, reopens = true): void {
      const tellAll = discard(series, known(series))
      series.pool ??= series.bound ?? series.prizes
      add(series, count, reopens)
      series.planned = count
      tellAll()
    },
    /** Without any box a series is sold out. */
    remove(series: Series, boxes: readonly Box[]): void {
      const tellAll = discard(
        series,
        boxes.map((box) => ({ ...box, box })),
      )
      series.boxes = shelfOf(series).size
      series.planned = Math.max(0, series.planned - boxes.length)
      if (!series.boxes && series.status === onSale) series.status = soldOut
      tellAll()
    },
    /** Takes a series off the shelves, boxes and all. */
    drop(series: Series): void {
      all.splice(all.indexOf(series), 1)
      empty(known(series))
    },

    /** The merchant has changed a series: whoever looks at one of its boxes sees it, and with other terms decides anew. */
    review(series: Series, hasOtherTerms: boolean): void {
      for (const { box } of known(series)) {
        if (!box) continue
        if (hasOtherTerms) layAnew(box)
        else begin(box)
        tell(box)
      }
    },

    /** Changes what lies in a box: so many pieces of each prize are left from now on. */
    restock(box: Box, prizes: Prize[], left: number[], drawn: number[]): void {
      const { series } = box
      const before = box.prizes.map((prize, index) => ({ ...prize, count: box.left[index] }))
      box.prizes = prizes.map((prize, index) => ({ ...prize, count: left[index] + (series.endless ? 0 : drawn[index]) }))
      firstOpen.delete(series)
      if (isAlike(before, prizes)) begin(box)
      else layAnew(box)
      if (series.endless) {
        lay(series, [...box.prizes, ...(series.bound ?? []).filter((prize) => !isLaid(series, prize))])
        box.prizes = series.prizes
        box.left = box.prizes.map(({ count }) => count)
        return tell(box)
      }
      box.left = left
      box.remain = sum(left.filter((_, index) => isDrawn(prizes[index])))
      box.size = box.remain + box.drawn
      let free = box.places.filter((tier) => !tier).length
      for (; free < box.remain; free++) box.places.push('')
      // Places have numbers that people go by: only those at the end can go.
      for (; free > box.remain && !box.places.at(-1); free--) box.places.pop()
      for (; free > box.remain; free--) box.places[box.places.lastIndexOf('')] = TAKEN_OUT
      tell(box)
    },

    /** Puts another prize in the place of one. */
    exchange(box: Box, place: number, prize: Prize): void {
      if (box.prizes[place] === prize) return
      box.prizes[place] = prize
      begin(box)
    },

    /** The numbers that win each prize now, from the first to the last; none where nothing is left. */
    ranges: (box: Box): number[][] => numbersOf(widths(box)),

    /** Takes one prize out of a box. It is gone for everybody else. */
    take(box: Box, dice: number, place?: number): Prize {
      const { series, prizes, left } = box
      const numbers = series.endless ? widths(box) : left
      const weight = (prize: Prize, at: number) => (isDrawn(prize) ? numbers[at] : 0)
      const index = hit(prizes, weight, series.endless ? sum(numbers) : box.remain, dice)
      const prize = prizes[index]
      box.drawn++
      if (series.endless) return prize
      left[index]--
      box.taken.push(index)
      box.remain--
      const free = place ? place - 1 : box.places.indexOf('')
      box.places[free] = prize.tier
      return prize
    },

    hasGift: (box: Box, gift: Prize['gift']): boolean => placeOfGift(box, gift) >= 0,
    /** Takes out a prize that is given away, if it is still there. */
    takeGift(box: Box, gift: Prize['gift']): Prize | undefined {
      const index = placeOfGift(box, gift)
      if (index < 0) return undefined
      box.left[index]--
      box.taken.push(index)
      return box.prizes[index]
    },

    refill(box: Box): void {
      fill(box)
      box.round++
    },

    /** Leaves only these pieces of each tier in a box: `{ A: 1 }`. */
    leave(box: Box, tiers: Record<string, number>): void {
      const wanted = { ...tiers }
      begin(box)
      box.left = box.prizes.map((prize) => {
        const pieces = prize.gift ? prize.count : Math.min(prize.count, wanted[prize.tier] ?? 0)
        if (!prize.gift) wanted[prize.tier] = (wanted[prize.tier] ?? 0) - pieces
        return pieces
      })
      box.remain = sum(box.left.filter((_, at) => isDrawn(box.prizes[at])))
      box.drawn = box.size - box.remain
      box.places = box.places.map((_, at) => (at < box.drawn ? 'D' : ''))
    },
  }
}

export type Boxes = ReturnType<typeof createBoxes>
