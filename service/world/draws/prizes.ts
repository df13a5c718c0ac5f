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

const figures: Record<string, string[]> = {
  Max: ['成长大赏'],
  SP: ['48cm典藏雕像', '限量签名大娃'],
  A: ['30cm搪胶公仔', '可动收藏人偶', '夜光限定款'],
  B: ['场景手办', '绒毛挂件公仔', 'Q版摆件', '礼服特别版'],
  UR: ['鎏金签绘卡', '全息珍藏卡'],
  SSR: ['流光闪卡', '烫金闪卡', '镭射异画卡', '透明闪卡'],
  SR: ['星河银卡', '折光银卡', '浮雕银卡', '炫彩银卡', '拉丝银卡', '冰裂银卡'],
  Happy: ['庆功迷你公仔'],
  R: ['日常卡', '旅行卡', '美食卡', '运动卡', '音乐卡', '校园卡', '节日卡', '睡衣卡', '雨天卡', '晴天卡'],
}

/** The same tiers in a pack of goods instead of cards. */
const goodsPack: Record<string, string[]> = {
  UR: ['鎏金等高立牌', '琉璃灯摆件'],
  SSR: ['流沙立牌', '镭射徽章套装', '毛绒挂件', '陶瓷小夜灯'],
  SR: ['亚克力立牌', '镭射票', '滴胶钥匙扣', '金属书签'],
  R: ['马口铁徽章', '明信片', '贴纸包', '迷你海报'],
}

/** Cards are graded like figures. */
const cardGrades: Record<string, string> = { UR: 'SP', SSR: 'A', SR: 'B', R: 'C' }

/** In the order in which the pictures of goods take turns. */
const wares = ['亚克力展示座', '角色钥匙扣', '软绵抱枕', '帆布手提袋', '陶瓷马克杯', '手机支架', '收藏海报', '木质拼图']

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

const gifts: Record<Gift, [tier: string, ware: string, worth: number]> = {
  first: ['First', '开箱纪念款公仔', 3],
  half: ['Flast', '半程纪念款公仔', 4],
  last: ['Last', '特别色公仔', 10],
  most: ['Max', '箱王专属雕像', 15],
  lucky: ['Happy', '幸运儿大礼包', 6],
}

const growth: [name: string, times: number][] = [
  ['Lv1 桌面雕像', 1],
  ['Lv2 典藏雕像', 2],
  ['Lv3 半身胸像', 3],
  ['Lv4 等身公仔', 4],
  ['Lv5 鎏金等身雕像', 5],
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
  const add = (prize: Pick<Prize, 'tier' | 'name' | 'cover' | 'count' | 'gift'>, times: number) => {
    prizes.push({ id: first + prizes.length, value: priceTag(unit * times), ...prize })
  }
  for (const [rarity, [kinds, count]] of Object.entries(recipe)) {
    const tier = (cards && cardGrades[rarity]) || rarity
    for (let index = 0; index < kinds; index++) {
      const id = first + prizes.length
      const names = small ? undefined : ((cards ? undefined : goodsPack[rarity]) ?? figures[rarity])
      const turn = tier === 'C' && !small ? 2 + (index % 4) : [1, 6, 7, 0, 3][(small ? prizes.length : index) % 5]
      const ware = names ? names[index % names.length] : wares[turn]
      const edition = kinds > 10 ? ` No.${index + 1}` : ''
      const cover = names ? `${cards ? `card/${tier}-` : 'figure/'}${id}` : `goods/${id * wares.length + turn}`
      add({ tier, name: `${ware}${edition} ${hero}`, cover: `/img/${cover}.png`, count }, worth[rarity])
    }
  }
  for (const gift of given) {
    const [usual, ware, times] = gifts[gift]
    const tier = rounds && gift === 'last' ? LAST_OF_ROUND : usual
    add({ tier, name: `${ware} ${hero}`, cover: `/img/figure/${first + prizes.length}.png`, count: 1, gift }, times)
  }
  return prizes
}

/** The levels through which a big prize grows; its chance stays the same. */
export const makeLevels = (prize: Prize, hero: string, first: number): Prize[] =>
  growth.map(([name, times], level) => ({
    ...prize,
    id: first + level,
    name: `${name} ${hero}`,
    cover: `/img/figure/${first + level}.png`,
    value: prize.value * times,
  }))
