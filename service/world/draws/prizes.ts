import { pictureOf } from '../goods/heroes'

/** What a prize that nobody draws is given for. */
export type Gift =
  /** One of the first draws of a box, and one of its first half. */
  | 'first'
  | 'half'
  /** The last draw. */
  | 'last'
  /** Once the box is empty: whoever drew most, and one draw of all. */
  | 'most'
  | 'lucky'

export interface Prize {
  /** The goods. */
  id: number
  /** SP, A, First ... */
  tier: string
  name: string
  cover: string
  /** Retail price, in cents. */
  value: number
  /** Pieces in a fresh box; in an endless series, how many of all its numbers win it. */
  count: number
  gift?: Gift
  /** Whether everybody hears of it, where the merchant has decided that. */
  big?: boolean
  /** What else the merchant's desk keeps of it. Nothing that draws looks at this. */
  desk?: Record<string, string>
  /** In a duel: whether it brings its winner a present from the winners' pool or the losers'. */
  side?: 'win' | 'lose'
}

/** The shop buys at this share of the retail price. */
const PURCHASE = 0.4

/** What a prize costs the shop, in cents. */
export const costOf = ({ value }: Prize): number => Math.round(value * PURCHASE)

/** An endless series has so many numbers; every one of them wins a prize. */
export const NUMBERS = 100_000

/** How many prizes a tier has, and how many pieces (or numbers) there are of each. */
export type Recipe = Record<string, [prizes: number, count: number]>

export const recipes = {
  /** 80 pieces. */
  box: { SP: [1, 2], A: [2, 1], B: [2, 2], C: [3, 4], D: [4, 15] },
  /** 50 pieces. */
  capsules: { A: [2, 1], B: [2, 3], C: [3, 4], D: [3, 10] },
  /** 40 pieces. */
  small: { SP: [1, 1], A: [1, 2], B: [2, 2], C: [3, 3], D: [4, 6] },
  /** 10,000 different pieces. */
  huge: { SP: [20, 1], A: [80, 1], B: [400, 1], C: [1500, 1], D: [8000, 1] },
  endless: { SP: [2, 250], A: [3, 600], B: [4, 2000], C: [4, 6000], D: [5, 13_140] },
  /** Like the endless one, with a big prize that grows. */
  ladder: { Max: [1, 100], SP: [2, 200], A: [3, 600], B: [4, 2000], C: [4, 6000], D: [5, 13_140] },
  cards: { UR: [2, 300], SSR: [4, 900], SR: [6, 3000], R: [10, 7780] },
  goods: { UR: [2, 400], SSR: [4, 1300], SR: [4, 4500], R: [4, 19_000] },
  /** What a duel adds: the presents of the winners and of the losers. */
  winners: { A: [1, 10_000], B: [2, 20_000], C: [1, 50_000] },
  losers: { C: [1, 30_000], D: [2, 35_000] },
} satisfies Record<string, Recipe>

/** What a prize is called, and what its picture shows. */
type Make = readonly [name: string, kind: string]

const made = (kind: string, ...names: string[]): Make[] => names.map((name) => [name, kind])

const figures: Record<string, Make[]> = {
  Max: made('goods/statue', '成长大赏'),
  SP: [
    ['48cm典藏雕像', 'goods/statue'],
    ['限量签名大娃', 'goods/signed'],
  ],
  A: [
    ['30cm搪胶公仔', 'figure'],
    ['可动收藏人偶', 'goods/case'],
    ['夜光限定款', 'goods/glow'],
  ],
  B: [
    ['场景手办', 'goods/garden'],
    ['绒毛挂件公仔', 'goods/charm'],
    ['Q版摆件', 'goods/bust'],
    ['礼服特别版', 'figure'],
  ],
  UR: made('card', '鎏金签绘卡', '全息珍藏卡'),
  SSR: made('card', '流光闪卡', '烫金闪卡', '镭射异画卡', '透明闪卡'),
  SR: made('card', '星河银卡', '折光银卡', '浮雕银卡', '炫彩银卡', '拉丝银卡', '冰裂银卡'),
  Happy: made('figure', '庆功迷你公仔'),
  R: made('card', '日常卡', '旅行卡', '美食卡', '运动卡', '音乐卡', '校园卡', '节日卡', '睡衣卡', '雨天卡', '晴天卡'),
}

/** The same tiers in a pack of goods instead of cards. */
const goodsPack: Record<string, Make[]> = {
  UR: [
    ['鎏金等高立牌', 'goods/standee'],
    ['琉璃灯摆件', 'goods/lamp'],
  ],
  SSR: [
    ['流沙立牌', 'goods/standee'],
    ['镭射徽章套装', 'goods/badges'],
    ['毛绒挂件', 'goods/charm'],
    ['陶瓷小夜灯', 'goods/lamp'],
  ],
  SR: [
    ['亚克力立牌', 'goods/standee'],
    ['镭射票', 'goods/ticket'],
    ['滴胶钥匙扣', 'goods/keyring'],
    ['金属书签', 'goods/bookmark'],
  ],
  R: [
    ['马口铁徽章', 'goods/badge'],
    ['明信片', 'goods/postcard'],
    ['贴纸包', 'goods/stickers'],
    ['迷你海报', 'goods/poster'],
  ],
}

/** Cards are graded like figures. */
const cardGrades: Record<string, string> = { UR: 'SP', SSR: 'A', SR: 'B', R: 'C' }

const wares: Make[] = [
  ['亚克力展示座', 'goods/case'],
  ['角色钥匙扣', 'goods/keyring'],
  ['软绵抱枕', 'goods/cushion'],
  ['帆布手提袋', 'goods/bag'],
  ['陶瓷马克杯', 'goods/mug'],
  ['手机支架', 'goods/stand'],
  ['收藏海报', 'goods/poster'],
  ['木质拼图', 'goods/puzzle'],
]

/** What the prizes of a series are worth against each other. */
const worth: Record<string, number> = {
  Max: 20,
  SP: 22,
  A: 7,
  B: 3,
  C: 1.4,
  D: 0.6,
  Happy: 0.15,
  UR: 25,
  SSR: 6,
  SR: 1.2,
  R: 0.3,
}

const gifts: Record<Gift, [tier: string, make: Make, worth: number]> = {
  first: ['First', ['开箱纪念款公仔', 'figure'], 3],
  half: ['Flast', ['半程纪念款公仔', 'figure'], 4],
  last: ['Last', ['特别色公仔', 'figure/special'], 10],
  most: ['Max', ['箱王专属雕像', 'goods/statue'], 15],
  lucky: ['Happy', ['幸运儿大礼包', 'goods/present'], 6],
}

const growth: [make: Make, times: number][] = [
  [['Lv1 桌面雕像', 'goods/statue'], 1],
  [['Lv2 典藏雕像', 'goods/statue'], 2],
  [['Lv3 半身胸像', 'goods/bust'], 3],
  [['Lv4 等身公仔', 'figure'], 4],
  [['Lv5 鎏金等身雕像', 'figure/gold'], 5],
]
/** The tier of the prize that grows, and how many times what it began with it is in the end. */
const GROWING = 'Max'
const [, GROWN] = growth[growth.length - 1]

/** What the last prize is called where a box is played in rounds. */
const LAST_OF_ROUND = 'LastLast'

/** What a draw from a full box is worth on average, its part in all gifts included. A prize that grows counts as it is in the end. */
export function averageWorth(recipe: Recipe, given: readonly Gift[] = []): number {
  let pieces = 0
  let total = given.reduce((sum, gift) => sum + gifts[gift][2], 0)
  for (const [rarity, [kinds, count]] of Object.entries(recipe)) {
    pieces += kinds * count
    total += kinds * count * worth[rarity] * (rarity === GROWING ? GROWN : 1)
  }
  return total / pieces
}

/** As people know them: 1289, 29.90 and 3.20 yuan. */
function priceTag(cents: number): number {
  if (cents < 1000) return Math.max(1, Math.round(cents / 10)) * 10
  return cents < 10_000 ? Math.round(cents / 100) * 100 - 10 : Math.round(cents / 1000) * 1000 - 100
}

interface Style {
  /** The number of the first goods. */
  first: number
  /** Stands at the end of their names, where a narrow card may cut it off. */
  hero: string
  /** What a worth of 1 comes to, in cents. */
  unit: number
  given?: Gift[]
  cards?: boolean
  rounds?: boolean
  /** Trifles that come with something else. */
  small?: boolean
}

/** Works out the prizes of a series. */
export function makePrizes(
  recipe: Recipe,
  { first, hero, unit, given = [], cards = false, rounds = false, small = false }: Style,
): Prize[] {
  const prizes: Prize[] = []
  const add = ([name, kind]: Make, prize: Pick<Prize, 'tier' | 'count' | 'gift'>, times: number, edition = '') => {
    const id = first + prizes.length
    const cover = pictureOf(kind === 'card' ? `card/${prize.tier}` : kind, hero, id)
    prizes.push({ id, value: priceTag(unit * times), name: `${name}${edition} ${hero}`, cover, ...prize })
  }
  for (const [rarity, [kinds, count]] of Object.entries(recipe)) {
    const tier = (cards && cardGrades[rarity]) || rarity
    for (let index = 0; index < kinds; index++) {
      const makes = small ? undefined : ((cards ? undefined : goodsPack[rarity]) ?? figures[rarity])
      const turn = tier === 'C' && !small ? 2 + (index % 4) : [1, 6, 7, 0, 3][(small ? prizes.length : index) % 5]
      add(makes ? makes[index % makes.length] : wares[turn], { tier, count }, worth[rarity], kinds > 10 ? ` No.${index + 1}` : '')
    }
  }
  for (const gift of given) {
    const [usual, make, times] = gifts[gift]
    add(make, { tier: rounds && gift === 'last' ? LAST_OF_ROUND : usual, count: 1, gift }, times)
  }
  return prizes
}

/** The levels through which a big prize grows; its chance stays the same. */
export const makeLevels = (prize: Prize, hero: string, first: number): Prize[] =>
  growth.map(([[name, kind], times], level) => ({
    ...prize,
    id: first + level,
    name: `${name} ${hero}`,
    cover: pictureOf(kind, hero, first + level),
    value: prize.value * times,
  }))
