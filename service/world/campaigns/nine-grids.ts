import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Draw } from '../draws/draws'
import type { Lottery } from '../draws/index'
import type { Endings } from '../endings'
import type { Env } from '../env'
import type { createStock, Pieces } from '../goods/stock'
import { addTo } from '../grouped'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { beans, coupon, points, ringDraws, type Grant, type Reward, type Rewards } from '../rewards'
import { keepPromised } from './promised'

/** What a cell of the ring stands for. One that gives nothing is a blank. */
export interface GridPrize {
  id: number
  name: string
  gives?: Reward
  /** A goods of the mall, which its winner orders: the number of its style. */
  styleId?: number
  /** Of ten thousand draws. Rings tell their chances from this. */
  chance: number
  /** So many a day; of a blank there are always more. */
  stock: number
}

/** A lottery on a ring of eight cells around a button. */
export interface NineGrid {
  id: number
  name: string
  slogan: string
  prizes: GridPrize[]
  /** Everybody has one free draw a day. */
  isDaily?: boolean
  /** Further draws cost so many points; so many of them a day. */
  price: number
  paidDraws: number
  /** So many draws from these series bring a free one. */
  comesWith?: { series: number[]; every: number }
}

/** Something that somebody drew. */
export interface GridDraw {
  id: number
  at: number
  grid: NineGrid
  prize: GridPrize
  /** A goods, which lies aside for its winner. */
  piece?: Pieces
}

export const isBlank = ({ gives, styleId }: GridPrize): boolean => !gives && !styleId

/** Names what lies aside for its winner. */
export const winName = ({ id }: Pick<GridDraw, 'id'>): string => `pond/${id}`

export const CERTAIN = 10_000
/** At one tap. */
const MOST_AT_ONCE = 500

const rings: NineGrid[] = [
  {
    id: 1,
    name: '幸运九宫格',
    slogan: '每天免费转一次',
    isDaily: true,
    price: 50,
    paidDraws: 20,
    prizes: [
      { id: 101, name: '10积分', gives: points(10), chance: 4000, stock: 999 },
      { id: 102, name: '新人见面礼', gives: coupon(2), chance: 150, stock: 100 },
      { id: 103, name: '徽章套装', styleId: 5_024_000, chance: 30, stock: 10 },
      { id: 104, name: '0.88元红包', gives: beans(0.88), chance: 500, stock: 60 },
      { id: 105, name: '谢谢参与', chance: 4269, stock: 0 },
      { id: 106, name: '50积分', gives: points(50), chance: 1000, stock: 300 },
      { id: 107, name: '限定大号公仔', styleId: 5_003_000, chance: 1, stock: 1 },
      { id: 108, name: '8.88元红包', gives: beans(8.88), chance: 50, stock: 5 },
    ],
  },
  {
    id: 2,
    name: '开箱加抽',
    slogan: '抽得越多，送得越多',
    price: 0,
    paidDraws: 0,
    comesWith: { series: [1, 3, 4, 6], every: 5 },
    prizes: [
      { id: 201, name: '20积分', gives: points(20), chance: 3000, stock: 999 },
      { id: 202, name: '抽赏满减券', gives: coupon(1), chance: 1500, stock: 50 },
      { id: 203, name: '软胶钥匙扣', styleId: 5_025_000, chance: 500, stock: 10 },
      { id: 204, name: '1元红包', gives: beans(1), chance: 1500, stock: 50 },
      { id: 205, name: '谢谢参与', chance: 1300, stock: 0 },
      { id: 206, name: '100积分', gives: points(100), chance: 1500, stock: 200 },
      { id: 207, name: '绒面抱枕', styleId: 5_026_000, chance: 100, stock: 2 },
      { id: 208, name: '包裹免邮券', gives: coupon(7), chance: 600, stock: 20 },
    ],
  },
]

interface Parts {
  agenda: Agenda
  books: Books
  draws: Lottery['draws']
  endings: Endings
  people: People
  rewards: Rewards
  stock: ReturnType<typeof createStock>
  byStyle(id: number): Pieces | undefined
}

export function createNineGrids({ now, random }: Env, parts: Parts) {
  const { agenda, books, draws, people, rewards, stock, byStyle } = parts
  const grids = structuredClone(rings)
  for (const { name, prizes } of grids) keepPromised(parts, name, () => prizes.map(({ styleId }) => styleId))
  const ofEach = new Map<Account, GridDraw[]>()
  let lastId = 0
  /** How many of each prize were won today, and how often each account has drawn for points. */
  const wonToday = new Map<GridPrize, number>()
  const paidToday = new Map<string, number>()
  agenda.daily(() => {
    wonToday.clear()
    paidToday.clear()
  })
  /** How often somebody has drawn towards their next free draw. */
  const towards = new WeakMap<Account, Map<NineGrid, number>>()
  const listeners = new Set<(presents: GridDraw[], draw: Draw) => void>()

  /** Goods can be won as long as there are pieces of them. */
  function left(prize: GridPrize): number {
    const ofToday = prize.stock - (wonToday.get(prize) ?? 0)
    return prize.styleId ? Math.min(ofToday, byStyle(prize.styleId)?.style.stock ?? 0) : ofToday
  }

  const freeOfTheDay = ({ id, name }: NineGrid): Grant => ({
    name: `nine-grid ${id}`,
    title: `${name} 每日免费抽奖`,
    daily: true,
    rewards: [ringDraws(id)],
  })
  const hasFreeOfTheDay = (person: Account, grid: NineGrid) =>
    Boolean(grid.isDaily) && !rewards.isClaimed(person, freeOfTheDay(grid))
  const free = (person: Account, grid: NineGrid): number =>
    rewards.drawsOf(person, grid.id) + (hasFreeOfTheDay(person, grid) ? 1 : 0)

  const paidName = ({ id }: NineGrid, account: number) => `${id}/${account}`
  /** With whichever account. */
  const paidLeft = (person: Account, grid: NineGrid): number =>
    people.accountsOf(person).reduce((left, id) => left - (paidToday.get(paidName(grid, id)) ?? 0), grid.paidDraws)

  /** By the chances that are told. What has run out for today leaves a blank. */
  function throwDice({ prizes }: NineGrid): GridPrize {
    let dice = random() * CERTAIN
    const found = prizes.find(({ chance }) => (dice -= chance) < 0)
    return found && left(found) > 0 ? found : (prizes.find(isBlank) as GridPrize)
  }

  function turn(person: Account, grid: NineGrid): GridDraw {
    const prize = throwDice(grid)
    const piece = prize.styleId ? byStyle(prize.styleId) : undefined
    const draw: GridDraw = { id: ++lastId, at: now(), grid, prize, piece }
    if (piece) stock.setAside(winName(draw), person.id, piece)
    addTo(ofEach, person, draw)
    wonToday.set(prize, (wonToday.get(prize) ?? 0) + 1)
    if (prize.gives) rewards.give(person, [prize.gives], `${grid.name} ${prize.name}`, 'ring')
    return draw
  }

  function useFree(person: Account, grid: NineGrid, count: number): void {
    if (hasFreeOfTheDay(person, grid)) rewards.claim(person, freeOfTheDay(grid))
    rewards.useDraws(person, grid.id, count)
  }

  // Whoever wants to turn the ring by hand says so in the settings; for others it turns at once.
  draws.onDraw((draw) => {
    const { person, series, count } = draw
    for (const grid of grids) {
      if (!grid.comesWith?.series.includes(series.id)) continue
      const own = towards.get(person) ?? new Map<NineGrid, number>()
      const all = (own.get(grid) ?? 0) + count
      const { every } = grid.comesWith
      towards.set(person, own.set(grid, all % every))
      const earned = Math.floor(all / every)
      if (!earned) continue
      if (person.preferences.is_auto_pond) {
        rewards.give(person, [ringDraws(grid.id, earned)], grid.name)
        continue
      }
      const presents = Array.from({ length: earned }, () => turn(person, grid))
      for (const listener of listeners) listener(presents, draw)
    }
  })

  return {
    all: grids as readonly NineGrid[],
    grid: (id: number): NineGrid => grids.find((grid) => grid.id === id) ?? refuse('抽奖活动不存在或已结束'),
    /** The one that draws from a series bring chances for. */
    of: (series: number): NineGrid | undefined => grids.find(({ comesWith }) => comesWith?.series.includes(series)),
    /** Hears what came on top of a draw from a series. */
    onPresents: (listener: (presents: GridDraw[], draw: Draw) => void) => void listeners.add(listener),
    left,
    free,
    paidLeft,
    /** In points. */
    priceOf: (person: Account, grid: NineGrid): number => (free(person, grid) ? 0 : grid.price),

    draw(person: Account, grid: NineGrid): GridDraw {
      if (free(person, grid)) {
        useFree(person, grid, 1)
        return turn(person, grid)
      }
      const { name, price } = grid
      if (!price) refuse('抽奖次数不足')
      people.check(person)
      if (paidLeft(person, grid) <= 0) refuse('今日积分抽奖次数已用完，明天再来吧')
      books.move({ person, kind: 'purchase', title: `${name} 抽奖`, order: `JG${lastId + 1}`, points: -price })
      const paid = paidName(grid, person.id)
      paidToday.set(paid, (paidToday.get(paid) ?? 0) + 1)
      return turn(person, grid)
    },

    /** Uses up the free draws, as far as one tap goes. */
    drawAll(person: Account, grid: NineGrid): GridDraw[] {
      const count = Math.min(free(person, grid), MOST_AT_ONCE)
      if (!count) refuse('抽奖次数不足')
      useFree(person, grid, count)
      return Array.from({ length: count }, () => turn(person, grid))
    },

    /** The latest first. */
    drawnBy: (person: Account): GridDraw[] => [...(ofEach.get(person) ?? [])].reverse(),
    /** Only what this person has drawn. */
    own: (person: Account, id: number): GridDraw =>
      ofEach.get(person)?.find((draw) => draw.id === id) ?? refuse('中奖记录不存在'),
  }
}
