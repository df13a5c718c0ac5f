import { DAY, momentOf, monthStart, SECOND, timeOf } from '../../../src/domain/dates'
import { plays, seriesAddress } from '../../../src/domain/draws/series'
import { couponScopes, couponTypes } from '../../../src/domain/sales/coupon'
import type { Env } from '../env'
import { CARD_SHELF } from '../goods/card-goods'
import type { Goods } from '../goods/goods'
import { addTo } from '../grouped'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { newSecret } from '../secrets'

/** What never expires is told with this date. */
const FOREVER = timeOf(2100, 1) - SECOND

/** What a coupon can be limited to. */
export type Ware = `series/${number}` | `goods/${number}` | `category/${number}` | 'postage' | 'gift card' | 'face to face'

/** Everything that a goods counts as. */
export const waresOf = ({ id, categories, secretKind }: Pick<Goods, 'id' | 'categories' | 'secretKind'>): Ware[] => [
  `goods/${id}`,
  ...(secretKind ? ['gift card' as const] : []),
  ...categories.map((category): Ware => `category/${category}`),
]

/** A part of a purchase: what it costs before any discount, and what it is. */
export interface Line {
  cents: number
  is?: Ware[]
}

export interface CouponKind {
  id: number
  name: string
  type: (typeof couponTypes)[keyof typeof couponTypes]
  /** Amount off, in cents. */
  off: number
  /** What a discount leaves to pay, in hundredths. */
  rate: number
  /** The most that a discount takes off, in cents; 0 without a limit. */
  cap: number
  /** In cents. */
  threshold: number
  scope: (typeof couponScopes)[keyof typeof couponScopes]
  /** What it is limited to; empty for everything but postage. */
  only: { ware: Ware; name: string }[]
  /** Days from receipt; -1 never expires. */
  days: number
  /** Valid in a fixed time instead, whenever it was received. */
  period?: { begin: number; end: number }
  /** How many can still be received this month; -1 any number. */
  left: number
  /** Each person has it once; others once a month. */
  isOnce?: boolean
  /** Given out for a series that is not on sale yet, from this moment on. */
  release?: { series: number; from: number }
  /** Until its series opens it is had there alone, and nowhere while the merchant doesn't give it out. */
  isReserved?: boolean
  page: string
  rule: string
}

export interface HeldCoupon {
  id: number
  kind: CouponKind
  owner: number
  receivedAt: number
  start: number
  end: number
  /** The order that it pays for. */
  order: string
  /** Lets a friend have it. */
  shareCode: string
}

export interface Gift {
  id: number
  /** With which it was taken. */
  code: string
  coupon: HeldCoupon
  from: number
  to: number
}

type Seed = Partial<CouponKind> & Pick<CouponKind, 'name'>

const DRAW_HOME = '/pages/index/index'
const RULE = '每笔订单限用一张，不可兑换现金，不可与其他优惠券同时使用。订单取消后优惠券会退回到您的账户。'

/** Everywhere else they are named by their place here: new ones stand at the end. */
const kinds = (now: number): Seed[] => [
  { name: '抽赏满减券', off: 2000, threshold: 9900 },
  { name: '新人见面礼', off: 500, days: 30, isOnce: true },
  { name: '抽赏折扣券', type: couponTypes.discount, rate: 85, cap: 3000 },
  {
    name: '云朵兔专享券',
    off: 1000,
    threshold: 5000,
    scope: couponScopes.goods,
    only: [{ ware: 'series/1', name: '云朵兔 云端下午茶' }],
    page: seriesAddress({ id: 1, playId: plays.classic }),
  },
  {
    name: '毛绒玩偶与收藏卡牌品类券',
    off: 3000,
    threshold: 19900,
    scope: couponScopes.categories,
    only: [
      { ware: 'category/3', name: '毛绒玩偶' },
      { ware: 'category/4', name: '收藏卡牌' },
    ],
  },
  { name: '端盒大额券', off: 20_000, threshold: 99_900 },
  {
    name: '包裹免邮券',
    type: couponTypes.postage,
    days: 30,
    only: [{ ware: 'postage', name: '运费' }],
    page: '/plugins/blind_box/bag/bag?type=XH',
    rule: '发货时抵扣一个包裹的运费，不可兑换现金。订单取消后优惠券会退回到您的账户。',
  },
  {
    name: '礼品卡立减券',
    off: 1000,
    threshold: 10_000,
    scope: couponScopes.giftCards,
    only: [{ ware: 'gift card', name: '礼品卡' }],
    page: `/plugins/shop_market/index/index?classifyId=${CARD_SHELF}`,
  },
  {
    name: '线下快闪店当面付立减',
    off: 500,
    threshold: 3000,
    scope: couponScopes.faceToFace,
    only: [{ ware: 'face to face', name: '当面付' }],
    page: '/pages/store/store',
    rule: '在门店当面付款时向店员出示，每次限用一张，不可兑换现金。',
  },
  { name: '周年庆限量五折券', type: couponTypes.discount, rate: 50, cap: 5000, threshold: 5900, left: 3 },
  { name: '永久有效的老朋友券', off: 300, days: -1 },
  { name: '开学季狂欢券', off: 1500, threshold: 8000, period: { begin: now - 3 * DAY, end: now + 18 * DAY } },
  {
    name: '复古电台首发券',
    off: 1500,
    threshold: 6900,
    scope: couponScopes.goods,
    only: [{ ware: 'series/17', name: '复古电台 午夜频道' }],
    page: seriesAddress({ id: 17, playId: plays.classic }),
    days: 15,
    left: 200,
    release: { series: 17, from: now - DAY },
    isReserved: true,
  },
  {
    name: '夏日金鱼首发券',
    off: 1000,
    scope: couponScopes.goods,
    only: [{ ware: 'series/24', name: '夏日金鱼 烟火大会' }],
    page: seriesAddress({ id: 24, playId: plays.infinite }),
    days: 15,
    release: { series: 24, from: now + DAY },
    isReserved: true,
  },
  { name: '好友分享折扣券', type: couponTypes.discountToGive, rate: 88, cap: 2000, days: 15 },
  // Comes with member cards alone.
  { name: '会员抽赏券', off: 200, threshold: 3900, left: 0 },
  // For everybody who comes at the right time.
  { name: '一元惊喜券', off: 100, left: 0 },
]

const COLLECTOR = 10_001
const NEWCOMER = 10_002
/** What the collector holds: the kind, how many days ago it was received, the order it went into. */
const wallet: [kind: number, daysAgo: number, order?: string][] = [
  [2, 1],
  [1, 2],
  [3, 3],
  [4, 1],
  [5, 4],
  [6, 5],
  [7, 2],
  [7, 9],
  [8, 3],
  [9, 2],
  [11, 80],
  [2, 6],
  [2, 8],
  [3, 1],
  [1, 4],
  [1, 5],
  [2, 12],
  [11, 40],
  [4, 2],
  [1, 12],
  [3, 20],
  [1, 6, 'B0001'],
  [2, 40, 'B0002'],
]

export function createCoupons({ now }: Env, people: People) {
  const kindList = kinds(now()).map((seed, index): CouponKind => ({
    id: index + 1,
    type: couponTypes.amount,
    off: 0,
    rate: 100,
    cap: 0,
    threshold: 0,
    scope: couponScopes.everything,
    only: [],
    days: 7,
    left: -1,
    page: seed.scope === couponScopes.categories ? `/pages/goods/list?coupon_id=${index + 1}` : DRAW_HOME,
    rule: RULE,
    ...seed,
  }))
  const stocks = new Map(kindList.map((kind) => [kind, kind.left]))
  const wallets = new Map<number, HeldCoupon[]>()
  const of = (owner: number): readonly HeldCoupon[] => wallets.get(owner) ?? []
  const all = () => [...wallets.values()].flat()
  /** What orders were paid with. */
  const spent = new Map<string, HeldCoupon>()
  let lastId = 70_000
  let isSold = (_ware: Ware, _until: number, _to?: number) => true
  const gone = new Set<Ware>()
  const listeners = new Set<(coupon: HeldCoupon) => void>()
  const gifts: Gift[] = []

  const kind = (id: number) => kindList.find((entry) => entry.id === id) ?? refuse('优惠券不存在')
  /** By kind: the accounts that took what is offered to everybody. What friends, luck or points bring is something else. */
  const received = new Map<number, Set<number>>()
  const hasReceived = (id: number, kindId: number): boolean => people.had({ id }, received.get(kindId))
  const noteReceived = (id: number, kindId: number) => void received.set(kindId, (received.get(kindId) ?? new Set()).add(id))
  const own = (owner: number, id: number) =>
    of(owner).find((coupon) => coupon.id === id) ??
    refuse(gifts.some(({ coupon, from }) => coupon.id === id && from === owner) ? '该优惠券已转赠给好友' : '优惠券不存在')

  /** What was promised pays for anything once the shop has nothing of what it was limited to. */
  function asGiven(promised: CouponKind): CouponKind {
    const { only, rule } = promised
    if (!only.length || only.some(({ ware }) => !gone.has(ware))) return promised
    const widened = `原适用范围已下架，现全场可用。${rule}`
    return { ...promised, scope: couponScopes.everything, only: [], page: DRAW_HOME, rule: widened }
  }

  /** Puts a coupon into a wallet: a reward, a purchase, a gift of the house. */
  function give(owner: number, kindId: number, at = now()): HeldCoupon {
    const given = asGiven(kind(kindId))
    const { begin: start, end } = given.period ?? { begin: at, end: given.days < 0 ? FOREVER : at + given.days * DAY }
    const coupon = { id: ++lastId, kind: given, owner, receivedAt: at, start, end, order: '', shareCode: '' }
    addTo(wallets, owner, coupon)
    for (const tell of listeners) tell(coupon)
    return coupon
  }

  /** When one ends that somebody gets then. */
  const endOf = ({ days, period }: CouponKind, from: number) => period?.end ?? (days < 0 ? FOREVER : from + days * DAY)

  /**
   * Whether somebody who gets one now, or later, can still use it: what has ended by then, or isn't for this account, is neither offered
   * nor given.
   */
  function isGood(kindId: number, from = now(), owner?: number): boolean {
    const { only } = kind(kindId)
    const until = endOf(kind(kindId), from)
    return from < until && (!only.length || only.some(({ ware }) => !gone.has(ware) && isSold(ware, until, owner)))
  }
  /** What waits for its series is had once, whatever month it is. */
  const isMonthly = ({ isOnce, isReserved }: CouponKind): boolean => !isOnce && !isReserved
  /** Whether somebody who has had theirs can have another one when the next month begins. */
  const comesAgain = (wanted: CouponKind, owner: number): boolean =>
    isMonthly(wanted) && isGood(wanted.id, monthStart(momentOf(now()), 1), owner)
  /** Whether coupons of this kind are there for whoever asks. */
  const isOffered = ({ id, left, isReserved }: CouponKind, owner?: number) =>
    left !== 0 && !isReserved && isGood(id, now(), owner)

  const isUsable = (coupon: HeldCoupon) => !coupon.order && now() >= coupon.start && now() < coupon.end

  const remove = (coupon: HeldCoupon): void =>
    void wallets.set(
      coupon.owner,
      of(coupon.owner).filter((other) => other !== coupon),
    )

  /** What a coupon takes off a purchase, in cents; 0 when it can't be used for it. The order that holds it can use it anew. */
  function off(coupon: HeldCoupon, lines: Line[], holder?: string): number {
    const { type, threshold, only, rate, cap, off: amount } = coupon.kind
    const covers = ({ is = [] }: Line) => (only.length ? only.some(({ ware }) => is.includes(ware)) : !is.includes('postage'))
    const cents = lines.filter(covers).reduce((sum, line) => sum + line.cents, 0)
    if (cents < threshold || !(isUsable(coupon) || (holder && coupon.order === holder))) return 0
    if (type === couponTypes.postage) return cents
    if (type === couponTypes.amount) return Math.min(amount, cents)
    const saved = Math.floor((cents * (100 - rate)) / 100)
    return cap ? Math.min(saved, cap) : saved
  }

  for (const [kindId, daysAgo, order = ''] of wallet) {
    give(COLLECTOR, kindId, now() - daysAgo * DAY).order = order
    noteReceived(COLLECTOR, kindId)
  }
  give(NEWCOMER, 2)
  noteReceived(NEWCOMER, 2)

  return {
    kinds: kindList,
    kind,
    /** What whoever waits for a series can have. */
    ofRelease: (series: number): CouponKind | undefined => kindList.find(({ release }) => release?.series === series),
    /** The series doesn't wait any more, or not with this coupon. Once it has opened, that is one like all others. */
    release(series: number, hasOpened = false): void {
      for (const known of kindList) {
        if (known.release?.series !== series) continue
        delete known.release
        if (hasOpened) delete known.isReserved
      }
    },
    /** A series opens so much later: what people have received for it lasts as long after that as before. */
    prolong(series: number, by: number): void {
      const isFor = ({ kind: { release, only }, receivedAt }: HeldCoupon) =>
        (release?.series === series && receivedAt >= release.from) || only.some(({ ware }) => ware === `series/${series}`)
      for (const coupon of all())
        if (isFor(coupon) && coupon.end > now() && coupon.kind.days >= 0 && !coupon.kind.period) coupon.end += by
    },
    /** The shop has this no more. Coupons that were good for nothing else pay for anything now, and there are no new ones. */
    lose(ware: Ware): void {
      gone.add(ware)
      for (const coupon of all()) coupon.kind = asGiven(coupon.kind)
    },
    /** With a new month everybody can receive once more what is offered, and there is as much of it as in the beginning. */
    beginMonth(): void {
      for (const [kind, stock] of stocks) {
        if (!isMonthly(kind)) continue
        received.delete(kind.id)
        kind.left = stock
      }
    },
    own,
    gifts,
    give,
    /** Hears of every coupon that somebody gets, and of those that people have already. */
    onGiven(listener: (coupon: HeldCoupon) => void): void {
      all().forEach(listener)
      listeners.add(listener)
    },
    isUsable,
    off,
    of,
    hasReceived,
    endOf,
    isGood,
    isMonthly,
    comesAgain,
    isOffered,
    /** Who sells what coupons are limited to says whether it can be bought before some time. */
    askOf: (answer: typeof isSold): void => void (isSold = answer),

    /** A person takes an offered kind, once a month; whoever is new finds theirs in the wallet. */
    receive(owner: number, kindId: number): HeldCoupon {
      const wanted = kind(kindId)
      if (wanted.isReserved && !(wanted.release && now() >= wanted.release.from)) refuse('还未到开抢时间')
      people.check({ id: owner })
      if (hasReceived(owner, kindId)) refuse(`您已领取过该优惠券${comesAgain(wanted, owner) ? '，下月1日可再领' : ''}`)
      if (!wanted.left) refuse('来晚了，优惠券已领完')
      if (!isGood(kindId, now(), owner)) refuse('该优惠券已过期')
      if (wanted.left > 0) wanted.left--
      noteReceived(owner, kindId)
      return give(owner, kindId)
    },

    /**
     * What the chosen coupon takes off a purchase, in cents. Number 0 is no coupon;
     * one that can't be used for this purchase refuses the request.
     */
    price(owner: number, id: number, lines: Line[], holder?: string): number {
      if (!id) return 0
      return off(own(owner, id), lines, holder) || refuse('该优惠券不可用于本次购买，请重新选择')
    },

    /** Spends a coupon on an order; call it once nothing can refuse the order any more. */
    take(owner: number, id: number, order: string): void {
      if (!id) return
      const coupon = own(owner, id)
      coupon.order = order
      spent.set(order, coupon)
    },

    /** The order came to nothing: its coupon is free again. */
    giveBack(order: string): void {
      const coupon = spent.get(order)
      if (coupon?.order === order) coupon.order = ''
      spent.delete(order)
    },

    /** What it came with has gone back. */
    takeBack(coupon: HeldCoupon): void {
      remove(coupon)
    },

    /** A code with which one friend can take the coupon over. */
    share(owner: number, id: number): string {
      const coupon = own(owner, id)
      if (!isUsable(coupon)) refuse('该优惠券已使用或已过期，不能转赠')
      coupon.shareCode ||= newSecret()
      return coupon.shareCode
    },

    forget: ({ id }: Account): void => void wallets.delete(id),

    /** A friend takes it over; whoever has it by this code already may not have heard of it. */
    accept(to: number, code: string): HeldCoupon {
      const had = gifts.find((gift) => gift.code === code && gift.to === to)
      if (had?.coupon.owner === to) return had.coupon
      const coupon = all().find(({ shareCode }) => code && shareCode === code) ?? refuse('来晚了，该优惠券已被领取')
      if (coupon.owner === to) refuse('不能领取自己送出的优惠券')
      if (!isUsable(coupon)) refuse('该优惠券已使用或已过期')
      gifts.push({ id: gifts.length + 1, code, coupon, from: coupon.owner, to })
      remove(coupon)
      coupon.owner = to
      addTo(wallets, to, coupon)
      coupon.shareCode = ''
      return coupon
    },
  }
}
