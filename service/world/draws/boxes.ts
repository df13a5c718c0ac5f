import { refuse } from '../../refusal'
import { NUMBERS, type Prize } from './prizes'
import { plays, type Series } from './series'

/** A box of a series, with what is left in it. An endless series has one, which never empties. */
export interface Box {
  series: Series
  id: number
  /** Counts up when a box is filled again. */
  round: number
  /** Pieces left of each prize, in the order of the series' prizes. */
  left: number[]
  /** All that can still be drawn, and all that could be when the box was full. */
  remain: number
  size: number
  /** Draws so far. */
  drawn: number
  /** The tier that was found at each place; empty while nobody has looked. */
  places: string[]
}

/** How many draws an endless box offers at once. */
const ENDLESS = 9999

export const isDrawn = (prize: Prize) => !prize.gift

/** The chance of the next draw to win this prize, from 0 to 1. */
export function chanceOf({ series, left, remain }: Box, index: number): number {
  if (series.endless) return series.prizes[index].count / NUMBERS
  return remain && isDrawn(series.prizes[index]) ? left[index] / remain : 0
}

/** The entry that a throw from 0 to 1 hits, where each has as much room as its weight. */
export function hit<T>(entries: readonly T[], weight: (entry: T, index: number) => number, total: number, dice: number): number {
  let number = Math.min(Math.floor(dice * total), total - 1)
  return entries.findIndex((entry, index) => (number -= weight(entry, index)) < 0)
}

export function createBoxes(all: Series[], catchUp: () => void) {
  const boxes = new Map<string, Box>()
  const firstOpen = new Map<Series, number>()

  const sizeOf = ({ prizes, endless }: Series) =>
    endless ? ENDLESS : prizes.filter(isDrawn).reduce((sum, prize) => sum + prize.count, 0)

  function fill(box: Box): void {
    const { prizes, endless } = box.series
    const size = sizeOf(box.series)
    box.left = prizes.map((prize) => prize.count)
    box.remain = size
    box.size = size
    box.drawn = 0
    box.places = Array<string>(endless ? 0 : size).fill('')
  }

  function seriesOf(id: number): Series {
    catchUp()
    return all.find((series) => series.id === id) ?? refuse('该系列不存在或已下架')
  }

  function boxOf(seriesId: number, id: number): Box {
    const series = seriesOf(seriesId)
    if (!Number.isInteger(id) || id < 1 || id > series.boxes) refuse('该箱不存在')
    const key = `${seriesId}/${id}`
    let box = boxes.get(key)
    if (!box) {
      box = { series, id, round: 1, left: [], remain: 0, size: 0, drawn: 0, places: [] }
      fill(box)
      boxes.set(key, box)
    }
    return box
  }

  /** The first box that isn't empty; the last one when all are. */
  function openBox(series: Series): Box {
    let id = firstOpen.get(series) ?? 1
    while (id < series.boxes && !boxOf(series.id, id).remain) id++
    firstOpen.set(series, id)
    return boxOf(series.id, id)
  }

  /** The number of a prize begins with that of its series. */
  const seriesOfPrize = (id: number): Series => seriesOf(Math.floor(id / 100_000))

  function prize(id: number): Prize {
    const { prizes, winners, losers, pledges, levels, partyPrize } = seriesOfPrize(id)
    const others = [...winners, ...losers, ...levels, partyPrize, ...pledges.map((pledge) => pledge.prize)]
    return [...prizes, ...others].find((one) => one.id === id) ?? refuse('该赏品不存在')
  }

  return {
    prize,
    seriesOfPrize,
    seriesOf,
    boxOf,
    openBox,
    /** Boxes that still hold something. */
    open: (series: Series) =>
      series.status === 3 ? 0 : series.boxes - [...boxes.values()].filter((box) => box.series === series && !box.remain).length,

    /** What all boxes of a series can still give. Those that nobody has looked into are full; some are filled again for ever. */
    remaining(series: Series): number {
      if (series.endless || series.playId === plays.flipCards) return Infinity
      const known = [...boxes.values()].filter((box) => box.series === series)
      return known.reduce((sum, { remain }) => sum + remain, (series.boxes - known.length) * sizeOf(series))
    },

    /** The numbers that win each prize now, from the first to the last; none where nothing is left. */
    ranges({ series, left }: Box): number[][] {
      let last = 0
      return series.prizes.map((prize, index) => {
        const width = isDrawn(prize) ? (series.endless ? prize.count : left[index]) : 0
        last += width
        return width ? [last - width + 1, last] : []
      })
    },

    /** Takes one prize out of a box. It is gone for everybody else. */
    take(box: Box, dice: number, place?: number): Prize {
      const { series, left } = box
      const { prizes } = series
      const index = series.endless
        ? hit(prizes, ({ count }) => count, NUMBERS, dice)
        : hit(prizes, (prize, at) => (isDrawn(prize) ? left[at] : 0), box.remain, dice)
      const prize = prizes[index]
      box.drawn++
      if (series.endless) return prize
      left[index]--
      box.remain--
      const free = place ? place - 1 : box.places.indexOf('')
      box.places[free] = prize.tier
      return prize
    },

    /** Takes out a prize that is given away, if it is still there. */
    takeGift(box: Box, gift: Prize['gift']): Prize | undefined {
      const index = box.series.prizes.findIndex((prize) => prize.gift === gift)
      if (index < 0 || !box.left[index]) return undefined
      box.left[index]--
      return box.series.prizes[index]
    },

    refill(box: Box): void {
      fill(box)
      box.round++
    },

    /** Leaves only these pieces of each tier in a box: `{ A: 1 }`. */
    leave(box: Box, tiers: Record<string, number>): void {
      const wanted = { ...tiers }
      box.left = box.series.prizes.map((prize) => {
        const pieces = prize.gift ? prize.count : Math.min(prize.count, wanted[prize.tier] ?? 0)
        if (!prize.gift) wanted[prize.tier] = (wanted[prize.tier] ?? 0) - pieces
        return pieces
      })
      box.remain = box.left.reduce((sum, pieces, at) => sum + (isDrawn(box.series.prizes[at]) ? pieces : 0), 0)
      box.drawn = box.size - box.remain
      box.places = box.places.map((_, at) => (at < box.drawn ? 'D' : ''))
    },
  }
}

export type Boxes = ReturnType<typeof createBoxes>
