import { dayStart } from '../../../src/domain/dates'
import { advanceTypes, MOST_MATERIALS, type AdvanceType } from '../../../src/domain/goods/advancement'
import type { Books } from '../books'
import type { Env } from '../env'
import { asGoods, cardOffers, type CardOffer } from '../goods/card-goods'
import { COLLECTOR_CARDS, type Catalogue } from '../goods/catalogues'
import { fullName, priceAt, saleAt, type Goods, type GoodsStyle } from '../goods/goods'
import type { createStock } from '../goods/stock'
import type { Journal } from '../journal'
import type { Consignment, Parcels } from '../parcels/parcels'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import type { Sales } from '../sales/index'
import type { Order, Receiver } from '../sales/order'
import { beansFor, type Bag, type Piece, type Pile, type Taken } from './bag'
import type { Boxes } from './boxes'
import type { Prize } from './prizes'
import { plays, undrawn, type Series } from './series'

/** One variant of what pieces can be turned into. */
export interface Target {
  kind: AdvanceType
  /** The advancement that it belongs to, and the variant itself. */
  advancement: number
  id: number
  name: string
  picture: string
  /** What the pieces for one must be worth, counted like them: in hundredths of a bean. */
  worth: number
  readonly stock: number
  /** How many somebody can have in a day; -1 for any number. */
  perDay: number
  /** How many the shop lets somebody have at all, beside what they have ordered. */
  leftFor?(person: Account): number
  /** Where it stands in the shop front. */
  categories?: readonly number[]
  /** Whether a piece can be spent on it. */
  accepts(piece: Piece): boolean
  /** Hands them over. What lies in no bag is known from the journal; a partner's goods are an order, which waits to be sent out. */
  give(person: Account, num: number, at: number): Order | void
}

/** What somebody's pieces were turned into. */
export interface Advancement {
  no: string
  at: number
  target: Target
  num: number
  taken: Taken
  /** What they were worth beyond it, in hundredths of a bean, until it has come back. */
  surplus: number
  /** The account that a red packet goes to. */
  account?: { username: string; account: string }
  /** Where the person wants to have goods that wait for them. */
  to?: Receiver
  /** The goods were given back, and so was what they were made of. */
  undone?: boolean
}

/** What somebody has paid for in place of giving pieces. */
export type PaidAdvancement = Pick<Advancement, 'no' | 'target' | 'num' | 'undone'>

const GONE = '该商品不存在或已下架'

/** Of these categories of the shop front somebody can have so many goods in a day. */
const categoryLimits = new Map([[COLLECTOR_CARDS, 5]])

/** Prizes in the bag carry the grade that drawn ones of this worth have. */
export const gradeOf = (cents: number) =>
  cents >= 50_000 ? 'SP' : cents >= 20_000 ? 'A' : cents >= 9000 ? 'B' : cents >= 4000 ? 'C' : 'D'

export const packKinds: Record<number, AdvanceType> = {
  [plays.cardPacks]: advanceTypes.cards,
  [plays.goodsPacks]: advanceTypes.packGoods,
}

interface Parts {
  bag: Bag
  books: Books
  boxes: Boxes
  journal: Journal
  parcels: Parcels
  people: People
  sales: Sales
  stock: ReturnType<typeof createStock>
  /** What the shop front shows, and the partner's goods. */
  front: Catalogue
  partner: Catalogue
  byStyle(id: number): { goods: Goods; style: GoodsStyle } | undefined
}

/** Turns pieces of the bag into something else. The figures that count are these, whatever the app has worked out. */
export function createAdvancements({ now }: Env, parts: Parts) {
  const { bag, books, boxes, journal, parcels, people, sales, stock, front, partner, byStyle } = parts
  const offers = cardOffers()
  /** The cards that are sold, too. */
  const cards = offers.filter(({ kind }) => kind === advanceTypes.coupon).map(asGoods)
  /** Goods of the partner, until they are received or given back. */
  const orders = new Map<Consignment, { person: Account; advancement: Advancement }>()
  /** Given back, and what they were made of lies in the bag again. */
  const turnedBack = new WeakSet<Consignment>()
  let count = 0

  /** Cards are for the series that they came from. */
  const isUsual = ({ series }: Piece) => series.playId !== plays.cardPacks

  function prizeOf(goods: Goods, style: GoodsStyle): Prize {
    const { id, price: value, picture } = style
    return { id, value, tier: gradeOf(value), name: fullName(goods, style), cover: picture || goods.cover, count: 1 }
  }

  function ofGoods(goods: Goods, style: GoodsStyle): Target {
    const sale = saleAt(goods, now())
    return {
      kind: advanceTypes.goods,
      advancement: goods.id,
      id: style.id,
      perDay: goods.limit || -1,
      name: fullName(goods, style),
      picture: style.picture || goods.cover,
      worth: priceAt(goods, style, now()),
      get stock() {
        return Math.min(style.stock, sale?.stock ?? Infinity)
      },
      categories: goods.categories,
      accepts: (piece) => isUsual(piece) && piece.prize.id !== style.id,
      give(person, num, at) {
        style.stock -= num
        if (sale) sale.stock -= num
        goods.sales += num
        bag.put({ person, series: undrawn, won: [{ prize: prizeOf(goods, style), num }], at })
      },
    }
  }

  const ofPartner = (goods: Goods, style: GoodsStyle): Target => ({
    kind: advanceTypes.partner,
    advancement: style.id,
    id: style.id,
    perDay: goods.limit || -1,
    name: fullName(goods, style),
    leftFor: ({ id }) => (goods.limit ? goods.limit - stock.orderedBy(id, goods) : Infinity),
    picture: style.picture || goods.cover,
    worth: style.price,
    get stock() {
      return style.stock
    },
    accepts: isUsual,
    give: (person, num) =>
      sales.order(person, { seller: 'partner', pieces: [{ goods, style, count: num }], given: true, waits: true }),
  })

  const ofOffer = ({ id, kind, brand, picture }: CardOffer, variant: CardOffer['variants'][number]): Target => ({
    kind,
    advancement: id,
    id: variant.id,
    name: `${brand} ${variant.name}`,
    picture,
    worth: variant.worth,
    get stock() {
      return variant.stock
    },
    perDay: kind === advanceTypes.redPacket ? 3 : -1,
    accepts: isUsual,
    give(person, num) {
      const goods = cards.find((card) => card.id === id)
      const style = goods?.styles.find((one) => one.id === variant.id)
      // Cards are sent at once, and can't be given back.
      if (goods && style) sales.order(person, { seller: 'cards', pieces: [{ goods, style, count: num }], given: true })
      else variant.stock -= num
    },
  })

  /** A big prize out of a pack, for the small ones of the same series. */
  const ofPack = (series: Series, prize: Prize): Target => ({
    kind: packKinds[series.playId],
    advancement: prize.id,
    id: prize.id,
    name: prize.name,
    picture: prize.cover,
    worth: prize.value,
    stock: 99,
    perDay: -1,
    accepts: (piece) => piece.series === series && piece.prize.id !== prize.id,
    give: (person, num, at) => bag.put({ person, series, won: [{ prize, num }], at }),
  })

  /** A target by the numbers that the app names; the first variant when it names none. */
  function find(advancement: number, variant = 0): Target {
    const offer = offers.find(({ id }) => id === advancement)
    const card = offer?.variants.find(({ id }) => !variant || id === variant)
    if (offer && card) return ofOffer(offer, card)
    const goods = front.byId(advancement)
    const style = goods?.styles.find(({ id }) => !variant || id === variant)
    if (goods && style && !goods.withdrawn) return ofGoods(goods, style)
    const sku = byStyle(advancement)
    if (sku && partner.byId(sku.goods.id) && !sku.goods.withdrawn) return ofPartner(sku.goods, sku.style)
    const series = boxes.everMade(Math.floor(advancement / 100_000), GONE)
    const prize = packKinds[series.playId] && series.prizes.find(({ id }) => id === advancement)
    return prize ? ofPack(series, prize) : refuse(GONE)
  }

  function countToday(person: Account, counts: (target: Target) => boolean): number {
    const today = { since: dayStart(now()), until: dayStart(now(), 1) }
    return [...journal.read('advancement', today), ...journal.read('paidAdvancement', today)]
      .filter(({ person: other, what }) => !what.undone && counts(what.target) && people.isSame(person, other))
      .reduce((sum, { what }) => sum + what.num, 0)
  }
  const doneToday = (person: Account, { id }: Target) => countToday(person, (target) => target.id === id)

  /** What sets a limit to how many of it somebody can have now, and what they read where that is none. */
  function limitsOf(person: Account, target: Target): [number, string][] {
    const { perDay, categories = [], leftFor } = target
    const ofCategories = categories.map((category) => {
      const limit = categoryLimits.get(category)
      return limit ? limit - countToday(person, (other) => Boolean(other.categories?.includes(category))) : Infinity
    })
    return [
      [target.stock, '该商品暂无库存， 请选择其他商品'],
      // Nobody is told to come tomorrow for nothing.
      [leftFor?.(person) ?? Infinity, '该商品已达限购数量'],
      [perDay < 0 ? Infinity : perDay - doneToday(person, target), '今日进阶次数已用完，请明天再来'],
      [Math.min(...ofCategories, Infinity), '该分类今日已达限购数量，请明天再来'],
    ]
  }
  const mostFor = (person: Account, target: Target): number =>
    Math.max(0, Math.min(...limitsOf(person, target).map(([most]) => most)))

  /** Why somebody can have none of it now. */
  const objectionTo = (person: Account, target: Target): string | undefined =>
    limitsOf(person, target).find(([most]) => most < 1)?.[1]

  function checkLimits(person: Account, target: Target): void {
    const objection = objectionTo(person, target)
    if (objection) refuse(objection)
  }

  /** What is over comes back once. */
  function returnSurplus(person: Account, advancement: Advancement): void {
    const { surplus: beans, no: order } = advancement
    advancement.surplus = 0
    if (beans) books.move({ person, kind: 'advancement', title: '进阶溢出返还', order, beans })
  }

  parcels.onReceived((order) => {
    const found = orders.get(order)
    if (found) returnSurplus(found.person, found.advancement)
  })
  const worthOf = (pieces: readonly Piece[]) => pieces.reduce((sum, { prize }) => sum + beansFor(prize), 0)

  /** The pieces come back; once their surplus has, the rest of what they were worth follows it in beans. */
  sales.onChange((order) => {
    const found = order.state === 'closed' && orders.get(order)
    if (!found) return
    orders.delete(order)
    const { person, advancement } = found
    advancement.undone = true
    const { taken, target, num, surplus, no } = advancement
    const beans = num * target.worth
    if (worthOf(taken.pieces) !== beans + surplus)
      return books.move({ person, kind: 'refund', title: `${target.name} 退款`, order: no, beans })
    bag.giveBack(taken)
    turnedBack.add(order)
  })

  /** Finds chosen pieces in somebody's bag, as far as they may be spent. */
  function choose(person: Account, ids: readonly number[], accepts: Target['accepts']): { pieces: Piece[]; value: number } {
    if (!ids.length) refuse('请选择进阶材料')
    if (ids.length > MOST_MATERIALS) refuse(`一次性最多选择${MOST_MATERIALS}个进阶材料`)
    const pieces = bag.find(person.id, ids)
    if (!pieces.every((piece) => !piece.prize.gift && accepts(piece))) refuse('含有不可进阶的商品，请重新选择')
    return { pieces, value: worthOf(pieces) }
  }

  /** What chosen pieces bring: as many of a target as they pay for, as far as the person can have them. */
  function quote(person: Account, target: Target, ids: readonly number[]) {
    const { kind, worth } = target
    const { pieces, value } = choose(person, ids, target.accepts)
    if (!worth || value < worth) refuse('材料不足,请抽赏')
    checkLimits(person, target)
    const paidFor = Math.floor(value / worth)
    if (kind === advanceTypes.redPacket && paidFor > 1) refuse('支付宝红包每次最多进阶一个，请更换进阶材料')
    const num = Math.min(paidFor, mostFor(person, target))
    return { pieces, num, total: num * worth, surplus: value - num * worth }
  }

  return {
    offers,
    cards,
    find,
    doneToday,
    mostFor,
    objectionTo,
    quote,
    /** What somebody could spend on a target, or on whatever takes the usual prizes. */
    materials: (person: Account, { accepts }: Pick<Target, 'accepts'> = { accepts: isUsual }): Pile[] =>
      bag
        .piles(person.id)
        .filter(([piece]) => !bag.isLocked(piece) && beansFor(piece.prize) > 0 && accepts(piece))
        .map((pile) => pile.filter(({ prize }) => !prize.gift))
        .filter(({ length }) => length),

    /** Spends pieces on a target: as many as they pay for, and what is over comes back in beans. */
    advance(
      person: Account,
      target: Target,
      ids: readonly number[],
      { account, to }: Pick<Advancement, 'account' | 'to'> = {},
    ): Advancement {
      const { pieces, num, surplus } = quote(person, target, ids)
      const no = `JJ${now()}${++count}`
      const order = target.give(person, num, now())
      const taken = bag.take(pieces, 'spent')
      const advancement: Advancement = { no, at: now(), target, num, taken, surplus, account, to }
      // An order can still be given back: until it is received, nothing is over.
      if (order) orders.set(order, { person, advancement })
      else returnSurplus(person, advancement)
      journal.note(person, 'advancement', advancement)
      return advancement
    },

    /** Pays an order with pieces of any kind: what they are worth becomes 岚豆, and those pay it. */
    payFor(order: Order, ids: readonly number[]): void {
      const { person } = order
      const { due } = sales.reprice(order, { outside: true })
      const { pieces, value } = choose(person, ids, isUsual)
      if (value < due) refuse('材料不足,请抽赏')
      bag.take(pieces, 'spent')
      books.move({ person, kind: 'advancement', title: '进阶材料抵扣', order: `JJ${now()}${++count}`, beans: value })
      sales.change(order, { purses: ['beans'] })
    },

    /** One of the shop front's goods for points and 岚豆, as far as the ticked purses go: points first. */
    buy(person: Account, target: Target, purses: readonly ('points' | 'beans')[]): void {
      const { kind, worth, name } = target
      if (kind !== advanceTypes.goods) refuse('该商品只能进阶获得')
      checkLimits(person, target)
      const points = purses.includes('points') ? Math.min(person.purse.points, worth) : 0
      const beans = purses.includes('beans') ? Math.min(person.purse.beans, worth - points) : 0
      if (points + beans < worth) refuse('积分/岚豆不足')
      const no = `DH${now()}${++count}`
      const price = { points: -points, beans: -beans, experience: worth }
      books.move({ person, kind: 'purchase', title: name, order: no, ...price })
      target.give(person, 1, now())
      journal.note(person, 'purchase', { cents: worth, of: 'goods' })
      journal.note(person, 'paidAdvancement', { no, target, num: 1 })
    },

    /** Whether the pieces that somebody gave for an order are theirs again; otherwise they got beans, or have the goods. */
    isTurnedBack: (order: Order): boolean => turnedBack.has(order),
    limitOf: (category: number): number => categoryLimits.get(category) ?? 0,
    /** How many of an advancement people have got so far. */
    given: (advancement: number): number =>
      journal
        .read('advancement')
        .reduce((sum, { what }) => sum + (what.target.advancement === advancement && !what.undone ? what.num : 0), 0),

    /** Where somebody wants to have the goods of these orders, unless they have said different things of them. */
    receiverOf(wanted: readonly Order[]): Receiver | undefined {
      const places = wanted.flatMap((order) => orders.get(order)?.advancement.to ?? [])
      const isSame = ({ name, mobile, address }: Receiver) =>
        name === places[0].name && mobile === places[0].mobile && address === places[0].address
      return places.every(isSame) ? places[0] : undefined
    },

    /** Nobody learns where anything went. */
    forget(person: Account): void {
      for (const { what } of journal.read('advancement', { by: person })) {
        delete what.account
        delete what.to
      }
    },
  }
}

export type Advancements = ReturnType<typeof createAdvancements>
