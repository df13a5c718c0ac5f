import { DAY, dayStart, HOUR } from '../../../src/domain/dates'
import { isCardPack, plays, saleStates } from '../../../src/domain/series'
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
  /** Every prize says which numbers win it, and every draw how its number came about. */
  provable: boolean
  /** Whether boxes are chosen by the person where places are drawn. */
  choosable: boolean
  /** When an announced series opens, and when a series leaves the shelf; 0 for never. */
  opensAt: number
  closesAt: number
  /** It can only be drawn at these times; on every day when none is named (0 is Sunday). */
  hours?: { days: number[]; times: [start: string, end: string][] }
  /** It leaves after some days, and comes back; until the merchant decides otherwise. */
  isGuest?: boolean
  /** New boxes every day. */
  dailyBoxes: number
  /** When its prizes can be shipped. */
  releasedAt: number
  /** The kinds of series within its tab that it belongs to. */
  shelves: string[]
  pictures: { cover: string; detail: string; corner: string }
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

type Seed = Partial<Omit<Series, 'prizes'>> & {
  name: string
  playId: number
  price: number
  recipe?: Recipe
  given?: Gift[]
  /** How many draws make which tier certain. */
  certain?: [after: number, tier: string, pieces: number][]
}

export const shelves = ['潮玩手办', '毛绒公仔', '收藏精选']

const all: Gift[] = ['first', 'half', 'last', 'most', 'lucky']

/** Eight in the evening, some days from now. */
const evening = (now: number, days: number) => dayStart(now, days) + 20 * HOUR

const seeds = (now: number): Seed[] => [
  {
    name: '云朵兔 云端下午茶',
    playId: plays.classic,
    price: 5900,
    boxes: 36,
    dailyBoxes: 2,
    given: ['first', 'last'],
    remark: '现货 48小时内发货',
  },
  {
    name: '星际猫局 失重假日',
    playId: plays.classic,
    price: 6900,
    boxes: 230,
    dailyBoxes: 5,
    given: all,
    lock: true,
    remark: '抽得多可锁箱',
  },
  {
    name: '铁皮先锋 终局之战',
    playId: plays.infinite,
    price: 3900,
    certain: [
      [20, 'B', 30],
      [60, 'A', 10],
    ],
    collections: [
      { tiers: ['D'], reward: 1 },
      { tiers: ['C', 'D'], reward: 'B' },
    ],
    remark: '连击必中',
  },
  {
    name: '深海奇谈 珊瑚秘宝',
    playId: plays.classic,
    price: 4900,
    oldPrice: 6900,
    boxes: 12,
    given: ['last'],
    remark: '限时直降',
  },
  {
    name: '月球邮差 第一封信',
    playId: plays.cardPacks,
    price: 2900,
    pack: 5,
    recipe: recipes.cards,
    collections: [
      { tiers: ['C'], reward: 'B' },
      { tiers: ['B'], reward: 'A' },
    ],
    remark: '集齐卡面换大卡',
  },
  {
    name: '森林信使 四季来信',
    playId: plays.classic,
    price: 5500,
    boxes: 24,
    given: ['last', 'lucky'],
    luck: true,
    bonus: { sure: false, of: { 1: 5, 3: 10, 5: 20, 10: 40 }, most: 0 },
    remark: '幸运数字双倍赏',
    notice: '<p><b>幸运数字上线啦</b></p><p>每箱抽满10发后揭晓幸运数字，此后每抽摇出一位数字，与它相同即可双倍带走！</p>',
  },
  { name: '糯米团子 元气早餐', playId: plays.goodsPacks, price: 1900, pack: 3, recipe: recipes.goods, remark: '一包三件' },
  {
    name: '山海小怪 百兽图',
    playId: plays.infinite,
    price: 4500,
    ladder: true,
    party: true,
    duel: true,
    luck: true,
    throne: true,
    remark: '四种玩法同时开',
    notice: '<p><b>百兽图四重狂欢</b></p><p>升级大赏、红蓝对决、幸运数字、魔王占领同时开启，祝您欧气满满！</p>',
  },
  {
    name: '海盐企鹅 冰川派对',
    playId: plays.queue,
    price: 6500,
    boxes: 18,
    given: ['last', 'most'],
    queue: true,
    remark: '尾段排队 人人有机会',
  },
  {
    name: '像素小队 倍速冒险',
    playId: plays.multiplied,
    price: 3500,
    boxes: 30,
    times: [2, 3, 5, 10],
    certain: [[15, 'C', 8]],
    remark: '最高10倍开箱',
  },
  {
    name: '泡芙狐 扭蛋假期',
    playId: plays.capsules,
    price: 2500,
    boxes: 40,
    recipe: recipes.capsules,
    given: ['last'],
    remark: '转一转 好运来',
    music: true,
  },
  {
    name: '纸片剧场 洞洞乐园',
    playId: plays.places,
    price: 4500,
    boxes: 20,
    given: ['last'],
    choosable: true,
    remark: '自己挑位置',
  },
  {
    name: '花园小鹿 翻牌花会',
    playId: plays.flipCards,
    price: 3900,
    boxes: 1,
    recipe: recipes.small,
    given: ['last'],
    provable: true,
    remark: '翻开最后一张 另有LastLast赏',
    music: true,
  },
  {
    name: '齿轮城堡 红蓝对决',
    playId: plays.classic,
    price: 5900,
    boxes: 16,
    duel: true,
    collections: [
      { tiers: ['D'], reward: 1 },
      { tiers: ['A', 'B', 'C'], pool: 'winners', reward: 'A' },
      { tiers: ['C', 'D'], pool: 'losers', reward: 'B' },
    ],
    remark: '每抽必有加赠',
  },
  {
    name: '山海小怪 万物博物馆',
    playId: plays.classic,
    price: 9900,
    boxes: 2,
    recipe: recipes.huge,
    buyAll: false,
    shelves: [shelves[2]],
    remark: '一箱一万件，件件不同',
  },
  {
    name: '甜梦熊 晚安计划',
    playId: plays.classic,
    price: 7900,
    boxes: 20,
    given: ['last'],
    releasedAt: now + 30 * DAY,
    shelves: [shelves[1]],
    remark: '软绵绵 好入眠',
  },
  {
    name: '复古电台 午夜频道',
    playId: plays.classic,
    price: 6900,
    boxes: 20,
    given: ['first', 'last'],
    status: announced,
    opensAt: evening(now, 2),
    isNew: true,
    remark: '午夜限定',
  },
  {
    name: '雨天青蛙 荷塘音乐会',
    playId: plays.classic,
    price: 5900,
    boxes: 2,
    given: ['last'],
    status: soldOut,
    isGuest: true,
    remark: '限量两箱',
  },
  { name: '晴天娃娃 步步高升', playId: plays.infinite, price: 4900, ladder: true, party: true, remark: '大赏会升级' },
  { name: '零点侦探 双面谜案', playId: plays.infinite, price: 3500, duel: true, remark: '每抽必有加赠' },
  { name: '风筝少年 幸运星期', playId: plays.infinite, price: 2900, luck: true, provable: true, remark: '今日幸运数字双倍赏' },
  { name: '奶油幽灵 魔王古堡', playId: plays.infinite, price: 5900, throne: true, remark: '占领古堡赚积分' },
  { name: '薄荷恐龙 倍速狂奔', playId: plays.multiplied, price: 2500, endless: true, timesUpTo: 20, remark: '任意倍数' },
  {
    name: '夏日金鱼 烟火大会',
    playId: plays.infinite,
    price: 3900,
    status: announced,
    opensAt: evening(now, 5),
    isNew: true,
    remark: '夏日限定',
  },
  {
    name: '星际猫局 银河卡牌',
    playId: plays.cardPacks,
    price: 3900,
    pack: 6,
    recipe: recipes.cards,
    isNew: true,
    remark: '一包六张',
  },
  { name: '云朵兔 甜品小卖部', playId: plays.goodsPacks, price: 2500, pack: 3, recipe: recipes.goods, remark: '甜品主题谷子' },
  {
    name: '海盐企鹅 告别巡演',
    playId: plays.classic,
    price: 4900,
    boxes: 8,
    given: ['last'],
    closesAt: now + DAY + 2 * HOUR,
    isGuest: true,
    remark: '限时加演',
  },
  {
    name: '糯米团子 毛茸茸集市',
    playId: plays.classic,
    price: 4500,
    boxes: 26,
    given: ['last'],
    shelves: [shelves[1]],
    isNew: true,
    collections: [
      { tiers: ['D'], reward: 1 },
      { tiers: ['C', 'D'], reward: 'B' },
      { tiers: ['A', 'B', 'C', 'D'], reward: 'SP' },
    ],
    remark: '新品上架',
  },
  {
    name: '甜梦熊 午休电台',
    playId: plays.classic,
    price: 3900,
    boxes: 10,
    given: ['last'],
    hours: {
      days: [],
      times: [
        ['12:00', '14:00'],
        ['20:00', '23:00'],
      ],
    },
    remark: '每天定时开抽',
  },
  {
    name: '复古电台 周末电波',
    playId: plays.classic,
    price: 4900,
    boxes: 10,
    given: ['last'],
    hours: { days: [6, 0], times: [['10:00', '23:00']] },
    remark: '周末开抽',
  },
]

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

/** What comes back of a price on average, at the count where that is most. */
const averageBonus = (bonus: Bonus): number =>
  Math.max(...Object.keys(bonus.of).map((count) => bonusFor(bonus, Number(count)) / Number(count) / (bonus.sure ? 1 : 100)))

function makeSeries(seed: Seed, id: number): Series {
  const { recipe, given = [], certain = [], ...rest } = seed
  const endless = seed.endless ?? isEndless(seed.playId)
  const hero = seed.name.split(' ')[0]
  const cards = seed.playId === plays.cardPacks
  const rounds = seed.playId === plays.flipCards
  const priceOfOne = seed.price / (seed.pack ?? 1)
  const own = recipe ?? (endless ? (seed.ladder ? recipes.ladder : recipes.endless) : recipes.box)
  const share =
    (RETURN - (seed.duel ? PRESENT : 0) - (seed.bonus ? averageBonus(seed.bonus) : 0)) /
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
    provable: cards || seed.playId === plays.goodsPacks,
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
    pictures: { cover: `/img/series/${id}.png`, detail: `/img/series/${id}.png`, corner: '' },
    rules: '',
    ...rest,
    endless,
    get prizes() {
      return present ?? prizes()
    },
    set prizes(changed) {
      present = changed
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

/** So many card packs are bought with "all". */
export const ALL_PACKS = 100

/** Whether people choose where they draw. */
export const hasPlaces = ({ playId }: Series) => playId === plays.places || playId === plays.flipCards

/** A multiplied series shows guaranteed prizes as an empty car that fills up, all others one by one. */
export const hasEmptyCar = ({ playId }: Series) => playId === plays.multiplied

/** Whether somebody gets to see a series. */
export const isFor = ({ only }: Series, person?: Account): boolean => !only || (person !== undefined && only.includes(person.id))

/** Whether a draw of this series can count several times. */
export const isMultiplied = ({ times, timesUpTo }: Series) => times.length > 0 || timesUpTo > 1

export const createSeries = (now: number): Series[] => seeds(now).map((seed, index) => makeSeries(seed, index + 1))

/** Where goods stand in a reward bag that came into it without a draw. Nobody draws from this series. */
export const undrawn = makeSeries({ name: '进阶好物', playId: plays.classic, price: 0, recipe: {} }, 900)
