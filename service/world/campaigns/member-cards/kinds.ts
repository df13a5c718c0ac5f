import { HOUR } from '../../../../src/domain/dates'
import type { Account } from '../../people/accounts'
import type { Reward } from '../../rewards'
import { newNumber } from '../../secrets'

/** What a card brings every day. */
export interface Award extends Reward {
  name: string
}

export interface DrawEntry {
  person: Account
  code: string
}

/** Who may buy the card. */
export interface CardDraw {
  /** When the winners are drawn. */
  at: number
  /** -1: everybody who takes part. */
  winners: number
  terms: string[]
  entries: DrawEntry[]
  won?: DrawEntry[]
}

export interface CardKind {
  id: number
  name: string
  picture: string
  /** In cents. */
  price: number
  days: 7 | 30
  /** How many somebody may have of it; 0 for any number. */
  limit: number
  /** How many there are each month, or for each draw, and are left since then; -1 for any number. */
  stock: number
  left: number
  stockedAt: number
  /** The rewards of a day come by themselves. */
  isSent: boolean
  awards: Award[]
  draw?: CardDraw
}

type Seed = Omit<CardKind, 'id' | 'left' | 'stockedAt' | 'draw'> & {
  draw?: Pick<CardDraw, 'winners'> & { inHours: number; joined: number }
}

const drawCode = () => String(newNumber()).slice(-6)
export const newEntry = (person: Account): DrawEntry => ({ person, code: drawCode() })

const terms = [
  '已完成实名认证的用户均可参与',
  '每期每人限参与一次',
  '中奖用户可在开奖后三天内按标价购买一张，未中奖不收取任何费用',
]

const points = (amount: number): Award => ({ name: `${amount}积分`, kind: 'points', amount })
const beans = (amount: number): Award => ({ name: `${amount}岚豆`, kind: 'beans', amount })
const drawCoupon: Award = { name: '会员抽赏券', kind: 'coupon', amount: 1, id: 16 }

const seeds: Seed[] = [
  {
    name: '元气周卡',
    picture: '/img/member-card/energy.png',
    price: 990,
    days: 7,
    limit: 2,
    stock: 300,
    isSent: false,
    awards: [points(50), { name: '一元惊喜券', kind: 'coupon', amount: 1, id: 17 }],
  },
  {
    name: '抽赏周卡',
    picture: '/img/member-card/draw.png',
    price: 1990,
    days: 7,
    limit: 0,
    stock: -1,
    isSent: true,
    awards: [points(80), drawCoupon],
  },
  {
    name: '星选周卡',
    picture: '/img/member-card/star.png',
    price: 590,
    days: 7,
    limit: 1,
    stock: 20,
    isSent: false,
    awards: [points(60), drawCoupon],
    draw: { inHours: 0.2, winners: 20, joined: 17 },
  },
  {
    name: '锦鲤周卡',
    picture: '/img/member-card/koi.png',
    price: 690,
    days: 7,
    limit: 1,
    stock: 5,
    isSent: false,
    awards: [points(150), drawCoupon],
    draw: { inHours: 28, winners: 5, joined: 21 },
  },
  {
    name: '典藏月卡',
    picture: '/img/member-card/treasure.png',
    price: 6800,
    days: 30,
    limit: 1,
    stock: 100,
    isSent: false,
    awards: [points(100), beans(1)],
  },
  {
    name: '幸运月卡',
    picture: '/img/member-card/lucky.png',
    price: 3900,
    days: 30,
    limit: 1,
    stock: 8,
    isSent: false,
    awards: [points(80), beans(1)],
    draw: { inHours: -20, winners: 8, joined: 22 },
  },
]

/** The collector and others have taken part in draws before anybody comes; one is over, and they have won. */
function createDraw({ inHours, winners, joined }: NonNullable<Seed['draw']>, now: number, people: readonly Account[]): CardDraw {
  const isOver = inHours < 0
  const entries = people.slice(isOver ? 0 : 1, joined + 1).map(newEntry)
  return { at: now + inHours * HOUR, winners, terms, entries, won: isOver ? entries.slice(0, winners) : undefined }
}

/** The next draw of a card, on the same terms, with those who take part already. */
export const nextDraw = ({ winners, terms }: CardDraw, at: number, people: readonly Account[]): CardDraw => ({
  at,
  winners,
  terms,
  entries: people.map(newEntry),
})

/** The cards on sale. Some may be bought only by those who win a draw. */
export const createKinds = (now: number, people: readonly Account[]): CardKind[] =>
  seeds.map(({ draw, ...seed }, index) => ({
    ...seed,
    id: index + 1,
    left: seed.stock,
    stockedAt: now,
    draw: draw && createDraw(draw, now, people),
  }))
