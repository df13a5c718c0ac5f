import { isCardPack, plays, saleStates } from '../../../src/domain/draws/series'
import { pictureOf } from '../goods/heroes'
import type { Account } from '../people/accounts'
import type { Collection } from './collections'
import { averageWorth, makeLevels, makePrizes, recipes, type Gift, type Prize, type Recipe } from './prizes'

export { plays }

export const { onSale, soldOut, announced } = saleStates

/** A prize that is certain after so many draws without a big one. */
export interface Pledge {
  after: number
  prize: Prize
  /** Pieces that are given before a cycle ends. */
  pieces: number
}

export interface Series {
  id: number
  name: string
  hero: string
  playId: number
  /** For one draw, in cents; before a reduction it cost `oldPrice`. */
  price: number
  oldPrice: number
  status: number
  /** Draws never run out: every number wins with an unchanging chance. */
  endless: boolean
  /** How many there are, and how many the merchant plans. */
  boxes: number
  planned: number
  /** What its latest boxes were filled with, and what the next ones will hold once the merchant has changed it. */
  prizes: Prize[]
  pool?: Prize[]
  /** The whole pool that its boxes were made from, where they don't hold all of it. */
  bound?: Prize[]
  /** Names the pool that was saved last, until boxes are made from it. */
  poolNo?: number
  /** What it began with, whatever the merchant has put in its place. */
  readonly first: { readonly prizes: Prize[]; winners: Prize[]; losers: Prize[] }
  /** All that was ever made for it. */
  goods: Prize[]
  /** The presents of a duel. */
  winners: Prize[]
  losers: Prize[]
  pledges: Pledge[]
  /** What can be gathered in it. */
  collections: Collection[]
  /** The counts that can be drawn at once. */
  counts: number[]
  /** Whether everything that is left can be bought at once. */
  buyAll: boolean
  /** Cards or goods in a pack; 1 where a draw is one prize. */
  pack: number
  /** The multipliers that a draw can have: those of a list, or every number up to a highest one. */
  times: number[]
  timesUpTo: number
  /** Near its end a box is drawn in turn. */
  queue: boolean
  /** The most draws of a turn; 0 for any. Whoever drew `headStart` is let into the queue first. */
  turnDraws: number
  headStart: number
  /** Whoever has drawn much may lock a box. */
  lock: boolean
  duel: boolean
  /** What its boxes cost is paid in points: one for a yuan of the price. */
  inPoints: boolean
  /** The experience that somebody needs, and the most they may have; 0 for any. */
  experience: [least: number, most: number]
  /** Nobody but these people, by their numbers, gets to see it. */
  only?: number[]
  /** Draws whose number ends in the lucky number win double. */
  luck: boolean
  bonus?: Bonus
  /** The merchant gives it out by hand instead. */
  bonusByHand?: boolean
  /** The big prize grows through these levels, as long as it lies in the pool, and whoever makes it grow gets a present. */
  ladder: boolean
  levels: Prize[]
  party: boolean
  partyPrize: Prize
  /** Big winners of an endless series occupy it and earn points. */
  throne: boolean
  /** Whether boxes are chosen by the person where places are drawn. */
  choosable: boolean
  /** When an announced series opens, and when a series leaves the shelf; 0 for never. */
  opensAt: number
  closesAt: number
  /** It can only be drawn at these times; on every day when none is named (0 is Sunday). */
  hours?: { days: number[]; times: [start: string, end: string][] }
  /** The series leaves after some days, and comes back; until the merchant decides otherwise. */
  isGuest?: boolean
  /** New boxes every day. */
  dailyBoxes: number
  /** When its prizes can be shipped. */
  releasedAt: number
  /** The kinds of series within its tab that it belongs to. */
  shelves: string[]
  pictures: { cover: string; detail: string; corner: string }
  /** How it was called and shown before, until then; the latest last. */
  former?: (Look & { until: number })[]
  /** The rules in the merchant's words, where they have some. */
  rules: string
  /** What the merchant has set and turned off; it is there again when it is turned on. */
  resting?: Record<string, unknown>
  remark: string
  isNew: boolean
  notice: string
  /** A tune plays while somebody looks at it. */
  music: boolean
}

/** How people know a series. */
type Look = Pick<Series, 'name' | 'pictures'>

/** What may come back of a price, by the number of draws bought at once. */
export interface Bonus {
  /** So many draws come back every time; otherwise it is the chance, in per cent, that one does. */
  sure: boolean
  of: Partial<Record<number, number>>
  /** So many of a hundred that come to it by chance get nothing after all. */
  thanks?: number
  /** How often somebody can have it; 0 for always. */
  most: number
}

/** What a bonus promises for so many draws at once: how many come back, or the chance, in per cent, that one does. */
export const bonusFor = ({ sure, of, thanks = 0 }: Bonus, count: number): number =>
  ((of[count] ?? 0) * (sure ? 100 : 100 - thanks)) / 100

/** What makes a series its own; the rest follows. */
export type Seed = Partial<Omit<Series, 'prizes'>> & {
  name: string
  playId: number
  price: number
  recipe?: Recipe
  given?: Gift[]
  /** How many draws make which tier certain. */
  certain?: [after: number, tier: string, pieces: number][]
}

export const shelves = ['潮玩手办', '毛绒公仔', '收藏精选']

const endlessPlays: number[] = [plays.infinite, plays.cardPacks, plays.goodsPacks]

/** Boxes in which fifty draws are too many. */
const smallRecipes: Recipe[] = [recipes.capsules, recipes.small]

/** Goods numbers of a series start here; the largest one has 10,000 of them. */
const firstGoods = (id: number) => id * 100_000

/** Where there is luck, each draw throws one of so many numbers. With the lucky one it brings so many times as much. */
export const LUCKY_NUMBERS = 10
export const LUCKY_TIMES = 2

/** So much of their price do draws bring back on average, with all that comes on top: nobody gets more than they pay for but by luck. */
const RETURN = 0.8
/** The part of it that a duel's presents have. */
const PRESENT = 0.15

/** What part of the price of so many draws a bonus brings back, on average. */
export const averageBonus = (bonus: Bonus, count: number): number => bonusFor(bonus, count) / count / (bonus.sure ? 1 : 100)
const largestBonus = (bonus: Bonus): number =>
  Math.max(...Object.keys(bonus.of).map((count) => averageBonus(bonus, Number(count))))

export function makeSeries(seed: Seed, id: number): Series {
  const { recipe, given = [], certain = [], ...rest } = seed
  const endless = seed.endless ?? isEndless(seed.playId)
  const hero = seed.name.split(' ')[0]
  const cards = seed.playId === plays.cardPacks
  const rounds = seed.playId === plays.flipCards
  const priceOfOne = seed.price / (seed.pack ?? 1)
  const own = recipe ?? (endless ? (seed.ladder ? recipes.ladder : recipes.endless) : recipes.box)
  const share =
    (RETURN - (seed.duel ? PRESENT : 0) - (seed.bonus ? largestBonus(seed.bonus) : 0)) /
    (seed.luck ? 1 + (LUCKY_TIMES - 1) / LUCKY_NUMBERS : 1)
  const unit = (priceOfOne * share) / averageWorth(own, given)
  const make = (from: Recipe, first: number, style: Partial<Parameters<typeof makePrizes>[1]> = {}) =>
    makePrizes(from, { first: firstGoods(id) + first, hero, unit, cards, rounds, ...style })
  const presents = (from: Recipe, first: number) =>
    make(from, first, { unit: (priceOfOne * PRESENT) / averageWorth(from), small: true })
  // The largest box holds 10,000 of them: they are made once somebody looks.
  let made: Prize[] | undefined
  let present: Prize[] | undefined
  const prizes = (): Prize[] => {
    if (made) return made
    made = make(own, 1, { given })
    if (seed.duel) made.forEach((prize, index) => (prize.side = index % 2 ? 'lose' : 'win'))
    return made
  }
  const extra = make({ A: [1, 1], B: [1, 1], C: [1, 1] }, 50_001)
  const [partyPrize] = make({ Happy: [1, 1] }, 55_001)
  const winners = presents(recipes.winners, 60_001)
  const losers = presents(recipes.losers, 70_001)
  const picture = pictureOf('series', hero, id)
  const levels = seed.ladder ? makeLevels(prizes()[0], hero, firstGoods(id) + 80_001) : []
  if (levels.length) prizes()[0] = levels[0]
  return {
    id,
    hero,
    oldPrice: 0,
    status: onSale,
    boxes: 1,
    planned: seed.boxes ?? 1,
    winners,
    losers,
    counts: recipe && smallRecipes.includes(recipe) ? [1, 3, 5, 10] : [1, 3, 5, 10, 50],
    buyAll: !endless,
    pack: 1,
    times: [],
    timesUpTo: 1,
    queue: false,
    turnDraws: 0,
    headStart: 50,
    lock: false,
    duel: false,
    luck: false,
    ladder: false,
    levels,
    party: false,
    partyPrize,
    throne: false,
    choosable: false,
    opensAt: 0,
    closesAt: 0,
    dailyBoxes: 0,
    releasedAt: 0,
    collections: [],
    shelves: [shelves[0]],
    remark: '',
    isNew: false,
    notice: '',
    music: false,
    inPoints: false,
    experience: [0, 0],
    pictures: { cover: picture, detail: picture, corner: '' },
    rules: '',
    ...rest,
    endless,
    get prizes() {
      return present ?? prizes()
    },
    set prizes(changed) {
      present = changed
    },
    first: {
      get prizes() {
        return prizes()
      },
      winners,
      losers,
    },
    get goods() {
      return [...prizes(), ...extra, partyPrize, ...winners, ...losers, ...levels]
    },
    pledges: certain.map(([after, tier, pieces]) => ({
      after,
      pieces,
      prize: extra.find((prize) => prize.tier === tier) as Prize,
    })),
  }
}

/** What a draw costs, in cents; a point counts as one, and the price names as many as it has yuan. */
export const drawCost = ({ price, inPoints }: Pick<Series, 'price' | 'inPoints'>): number =>
  inPoints ? Math.ceil(price / 100) : price

/** A series as it was called and shown then: what people have of it keeps its name. */
export const asOf = (series: Series, at: number): Look => series.former?.find(({ until }) => at < until) ?? series

/** Whether a series has left the shelf. */
export const hasLeft = ({ closesAt }: Pick<Series, 'closesAt'>, now: number): boolean => closesAt > 0 && now >= closesAt

/** The state of a series as people read it: what can be drawn before it can be shipped is on pre-sale. */
export const stateAt = ({ status, releasedAt }: Series, now: number): number =>
  status === onSale && releasedAt > now ? saleStates.preSale : status

/** Whether the draws of a play type never run out. */
export const isEndless = (playId: number): boolean => endlessPlays.includes(playId)

/** Makes a series one of another play type, with what belongs to that. */
export function changePlay(series: Series, playId: number): void {
  const endless = isEndless(playId)
  Object.assign(series, { playId, endless, buyAll: !endless, pack: 1, timesUpTo: 1 })
  series.queue = playId === plays.queue
  series.choosable = playId === plays.places
  series.times = playId === plays.multiplied ? [2, 3, 5, 10] : []
}

/** Only the page of endless draws has room for somebody who sits on it. */
export const hasThrone = ({ throne, endless }: Series): boolean => throne && endless

/** The play type by which the app finds the page of a series: endless ones have theirs, whatever else they can do. */
export const pagePlay = ({ endless, playId }: Pick<Series, 'endless' | 'playId'>): number =>
  endless && !isCardPack(playId) ? plays.infinite : playId

/** Every prize says which numbers win it, and every draw how its number came about: the pages of these plays promise that. */
export const isProvable = ({ endless, playId }: Pick<Series, 'endless' | 'playId'>): boolean =>
  endless || playId === plays.flipCards

/** So many card packs are bought with "all". */
export const ALL_PACKS = 100

/** Whether people choose where they draw. */
export const hasPlaces = ({ playId }: Series) => playId === plays.places || playId === plays.flipCards

/** A multiplied series shows guaranteed prizes as an empty car that fills up, all others one by one. */
export const hasEmptyCar = ({ playId }: Series) => playId === plays.multiplied

export const NOT_FOR_ALL = '该系列仅对指定用户开放'
/** Whether somebody gets to see a series. */
export const isFor = ({ only }: Series, person?: Account): boolean => !only || (person !== undefined && only.includes(person.id))

/** Why somebody hasn't the experience that a series is for; empty for those who have. */
export function whyNotOf({ experience: [least, most] }: Series, { purse }: Account): string {
  const own = purse.experience / 100
  if (own < least) return `经验值达到${least}才能购买该系列`
  return most && own > most ? `该系列仅限经验值${most}以内的用户购买` : ''
}

/** Whether a draw of this series can count several times. */
export const isMultiplied = ({ times, timesUpTo }: Series) => times.length > 0 || timesUpTo > 1

/** Where goods stand in a reward bag that came into it without a draw. Nobody draws from this series. */
export const undrawn = makeSeries({ name: '进阶好物', playId: plays.classic, price: 0, recipe: {} }, 900)
