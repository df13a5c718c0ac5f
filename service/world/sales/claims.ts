import { DAY, MINUTE, dayStart, localMinute } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Env } from '../env'
import { styleName } from '../goods/goods'
import type { createStock } from '../goods/stock'
import { sum } from '../grouped'
import type { Parcels, Sending } from '../parcels/parcels'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import type { Sales } from './index'
import { hasLeft, isSettled, paidOf, type Line, type Order, type Receiver, type Refund } from './order'
import { worthOf } from './shares'

/** The money alone, the money for the goods, or the same goods anew. */
export type ClaimKind = 'refund' | 'return' | 'exchange'

/**
 * asked: somebody has to decide; agreed: the goods have to come back; returning: they are on their way to the shop;
 * done: the money went back, or the goods left anew; refused by the shop; withdrawn by its buyer; lapsed: nothing came back in time.
 */
export type ClaimState = 'asked' | 'agreed' | 'returning' | 'done' | 'refused' | 'withdrawn' | 'lapsed'

/** What becomes of a claim without its buyer, who has to hear of it. Money that goes back is told with its order. */
export type ClaimNews = 'agreed' | 'refused' | 'lapsed' | 'toFetch'

/** What somebody says who isn't happy with what they bought. */
export interface ClaimForm {
  kind: ClaimKind
  reason: string
  /** Where they say that the goods are. */
  goodsState?: string
  remark?: string
  mobile?: string
  pictures?: string[]
  /** Less than was paid, in cents. */
  most?: number
  /** A courier fetches the goods there, and brings the others to the same place. */
  pickUp?: { at: number; text: string; address: Receiver }
}

export interface Claim extends ClaimForm {
  id: number
  no: string
  person: Account
  order: Order
  lines: readonly Line[]
  at: number
  /** What it could bring when it was made, in cents. */
  price: number
  state: ClaimState
  /** What became of it so far. */
  steps: { at: number; text: string }[]
  /** The shop's words to its buyer. */
  answer: string
  /** Until when its buyer has to send the goods back. */
  dueAt?: number
  /** How its buyer has sent the goods back. */
  way?: ReturnWay
  /** No rule decides it any more: somebody of the shop has to look. */
  needsPeople?: boolean
  refund?: Refund
}

export interface ReturnWay {
  carrier: string
  no: string
  mobile: string
}

/** Whatever nobody has decided by then is decided by the rule. */
const REVIEW = 2 * MINUTE
/** So long the goods travel back. */
const WAY_BACK = 3 * MINUTE
/** So many days the shop waits for them to be sent. */
const DAYS_TO_SEND = 7
const FIRST_ID = 600_001
/**
 * So often somebody's word is enough in a month, and for so much in cents: everybody can send a picture, or type a number. In all it
 * is good for no more than what they have bought before and kept.
 */
const BELIEVED = { times: 3, worth: 30_000 }
const MONTH = 30 * DAY

/** What was won and not sent waits for its winner again. */
export const WINS_WAIT = '订单取消后奖品会退回，可重新领取'

/** What was asked for, in words. */
export const kindNames: Record<ClaimKind, string> = { refund: '仅退款', return: '退货退款', exchange: '换货' }

interface Parts {
  agenda: Agenda
  parcels: Parcels
  people: People
  sales: Sales
  stock: ReturnType<typeof createStock>
}

/** When goods of an order came to their buyer, or will; those sent anew count by their last way. */
function arrivalOf({ parcels, doneAt = Infinity }: Order, line: Line): number {
  const parcel = parcels.findLast(({ lines }) => lines.includes(line))
  const there = parcel ? parcel.stops[parcel.stops.length - 1].at : Infinity
  return parcel && parcel.sentAt > doneAt ? there : Math.min(there, doneAt)
}

/** "审核通过，请在2026-10-08 23:59前寄回商品" */
export const agreement = ({ dueAt = 0, pickUp }: Pick<Claim, 'dueAt' | 'pickUp'>): string =>
  `审核通过，${pickUp ? `快递员将于${pickUp.text}上门取件` : `请在${localMinute(dueAt - MINUTE)}前寄回商品`}`

/** Whether the goods of a line have come to their buyer. */
export const hasArrived = (order: Order, line: Line, now: number): boolean => arrivalOf(order, line) <= now

/** Whether it isn't decided yet, or its goods are still on their way back. */
export const isOpen = ({ state }: Claim): boolean => state === 'asked' || state === 'agreed' || state === 'returning'

/** Whether all of it has come, so that it can be sent back. */
export const isThere = ({ order, lines }: Pick<Claim, 'order' | 'lines'>, now: number): boolean =>
  lines.every((line) => hasArrived(order, line, now))

/** What hasn't left is paid back whole, whatever was asked for. */
export const isPaidWhole = ({ order, lines }: Pick<Claim, 'order' | 'lines'>): boolean =>
  lines.some((line) => !hasLeft(order, line))

/** What people want back for what they have bought, until they have it or the shop says no. Nothing is claimed twice. */
export function createClaims({ now }: Env, { agenda, parcels, people, sales, stock }: Parts) {
  let all: Claim[] = []
  /** Who was believed, and when: by number, since it outlives them. */
  const believed: { person: Pick<Account, 'id'>; at: number; worth: number }[] = []
  const listeners = new Set<(claim: Claim, news: ClaimNews) => void>()
  let lastId = FIRST_ID - 1

  function step(claim: Claim, state: ClaimState, text: string): void {
    claim.state = state
    claim.steps.push({ at: now(), text })
  }

  function expect(claim: Claim, ...states: ClaimState[]): void {
    if (!states.includes(claim.state)) refuse('售后状态已变化，请刷新后重试')
  }

  function report(claim: Claim, news: ClaimNews): void {
    for (const tell of listeners) tell(claim, news)
  }

  function end(claim: Claim, state: 'refused' | 'withdrawn' | 'lapsed', text: string): void {
    for (const line of claim.lines) line.claimed = false
    step(claim, state, text)
  }

  const isPaidBack = ({ lines }: Claim) => lines.every(({ refund }) => refund)

  /** What the shop has paid back meanwhile is not paid again. */
  function payBack(claim: Claim, text = '已退款，请查收'): void {
    const { kind, order, lines, most } = claim
    if (order.win && isPaidWhole(claim)) text = WINS_WAIT
    const open = lines.filter(({ refund }) => !refund)
    claim.refund = open.length ? sales.refund(order, open, { most, areBack: kind !== 'refund' }) : lines[0].refund
    step(claim, 'done', text)
  }

  /** No money would come for what was won: its winner waits until there is another one. */
  const isWaiting = ({ kind, order, lines }: Claim) => kind === 'exchange' && order.win !== undefined && !stock.isThere(lines)

  /** What isn't made any more never comes again: whoever has won it gets another style of the same goods. */
  function changeStyles({ kind, order, lines }: Claim): void {
    if (kind !== 'exchange' || order.win === undefined) return
    for (const line of lines) {
      const { goods, style, count } = line
      const other = goods.styles.includes(style) ? undefined : goods.styles.find(({ stock: left }) => left >= count)
      if (other) Object.assign(line, { style: other, options: styleName(goods, other), picture: other.picture || goods.cover })
    }
  }

  /** The goods are at the shop again; `sending` says how new ones leave. */
  function takeBack(claim: Claim, sending?: Sending): void {
    expect(claim, 'returning')
    const { kind, order, lines, pickUp } = claim
    changeStyles(claim)
    if (isWaiting(claim)) refuse('该奖品暂无货可换，请补货后再确认')
    if (kind !== 'exchange') return payBack(claim, '商家已收到退货，退款成功')
    if (lines.some(({ refund }) => refund) || !stock.replace(lines)) return payBack(claim, '该商品已无货可换，已为您退款')
    for (const line of lines) line.claimed = false
    const address = pickUp?.address ?? order.address
    const parcel = address && parcels.sendAgain(order, [...lines], address, sending)
    if (parcel) return step(claim, 'done', `换新商品已寄出，${parcel.carrier.name} ${parcel.no}`)
    order.toFetch = [...(order.toFetch ?? []), ...lines]
    step(claim, 'done', '换新商品已备好，请到店领取')
    report(claim, 'toFetch')
  }

  function travelBack(claim: Claim, text: string): void {
    step(claim, 'returning', text)
    agenda.at(now() + WAY_BACK, () => comeBack(claim))
  }

  function comeBack(claim: Claim): void {
    if (claim.state !== 'returning') return
    changeStyles(claim)
    if (isWaiting(claim)) agenda.at(now() + DAY, () => comeBack(claim))
    else if (claim.pickUp || isBelieved(claim)) takeBack(claim)
    else leaveToPeople(claim, '商家收到退货后将人工确认')
  }

  /** The shop's people decide: the claim waits as long as that takes. */
  function leaveToPeople(claim: Claim, text: string): void {
    claim.needsPeople = true
    step(claim, claim.state, text)
  }

  /** What it brings, in cents: other goods count by their price in the shop, whatever was paid for them. */
  const worthOfClaim = ({ kind, price, lines }: Claim): number =>
    kind === 'exchange'
      ? Math.max(
          price,
          lines.reduce((sum, { style, count }) => sum + (style.price + style.points) * count, 0),
        )
      : price

  /** What somebody had bought before this order, has received and wants to keep, in cents. */
  function keptBefore({ person, madeAt }: Order): number {
    const earlier = sales.all.filter(
      (order) => order.state === 'done' && order.madeAt < madeAt && paidOf(order).length && people.isSame(order.person, person),
    )
    return sum(earlier, (order) => {
      const kept = order.lines.filter(({ refund, claimed }) => !refund && !claimed)
      return kept.length ? worthOf(sales.owed(order, kept).amounts) : 0
    })
  }

  /** Of accounts without a number there is no end. */
  function isBelieved(claim: Claim): boolean {
    const { order, person } = claim
    const own = believed.filter((one) => people.isSame(one.person, person))
    const lately = own.filter(({ at }) => at > now() - MONTH)
    const worth = worthOfClaim(claim)
    if (!people.isKnown(person) || lately.length >= BELIEVED.times) return false
    if (sum(lately, worthIn) + worth > BELIEVED.worth || sum(own, worthIn) + worth > keptBefore(order)) return false
    believed.push({ person: { id: person.id }, at: now(), worth })
    return true
  }

  /** The shop says yes, perhaps to less than was asked for. */
  function agree(claim: Claim, { answer = '', most = claim.most } = {}): void {
    expect(claim, 'asked')
    Object.assign(claim, { answer, most: isPaidWhole(claim) ? undefined : most })
    const { kind, order, lines, pickUp } = claim
    if (kind === 'refund' || isPaidBack(claim)) return payBack(claim)
    if (pickUp) agenda.at(Math.max(now(), pickUp.at), () => claim.state === 'agreed' && travelBack(claim, '快递员已取件'))
    else {
      const arrivals = lines.map((line) => arrivalOf(order, line)).filter(Number.isFinite)
      claim.dueAt = dayStart(Math.max(now(), ...arrivals), DAYS_TO_SEND + 1)
      agenda.at(claim.dueAt, () => lapse(claim))
    }
    step(claim, 'agreed', agreement(claim))
    report(claim, 'agreed')
  }

  function lapse(claim: Claim): void {
    if (claim.state !== 'agreed') return
    end(claim, 'lapsed', '未在期限内寄回商品，申请已关闭')
    report(claim, 'lapsed')
  }

  function decline(claim: Claim, answer: string): void {
    expect(claim, 'asked', 'returning')
    if (!answer) refuse('请填写拒绝理由')
    claim.answer = answer
    end(claim, 'refused', `商家已拒绝：${answer}`)
    report(claim, 'refused')
  }

  /** Money alone for what has left needs a picture of what is wrong with it, made when it was there. Until then it is on its way. */
  function decide(claim: Claim): void {
    if (claim.state !== 'asked') return
    const { kind, pictures = [], order, lines, at } = claim
    const sent = lines.filter((line) => hasLeft(order, line))
    if (kind !== 'refund' || !sent.length || isPaidBack(claim)) return agree(claim)
    const arrival = Math.max(...sent.map((line) => arrivalOf(order, line)))
    if (arrival > now()) agenda.at(arrival, () => decide(claim))
    else if (arrival > at || !pictures.length) decline(claim, '商品已签收，请上传凭证后重新申请')
    else if (isBelieved(claim)) agree(claim)
    else leaveToPeople(claim, '商家将人工审核您的申请')
  }

  return {
    /** Of everybody, for the merchant. */
    all: (): readonly Claim[] => all,
    /** Hears of what becomes of claims without their buyers. */
    onNews: (listener: (claim: Claim, news: ClaimNews) => void) => void listeners.add(listener),
    /** The latest first. */
    of: (person: Account): Claim[] => all.filter((claim) => claim.person === person).reverse(),
    /** The claims about an order, or about one of its lines. */
    about: (order: Order, line?: Line): Claim[] =>
      all.filter((claim) => claim.order === order && (!line || claim.lines.includes(line))).reverse(),
    own: (person: Account, wanted: number): Claim =>
      all.find(({ id, person: owner }) => id === wanted && owner === person) ?? refuse('售后申请不存在'),

    ask(order: Order, lines: readonly Line[], form: ClaimForm): Claim {
      if (order.state === 'unpaid' || order.state === 'closed') refuse('该订单当前不能申请售后')
      if (isSettled(order, now())) refuse('已超过售后期限')
      if (!lines.length || lines.some((line) => line.refund || line.claimed)) refuse('该商品已申请售后，请勿重复提交')
      if (!form.reason) refuse('请选择申请原因')
      if (form.kind !== 'refund' && !lines.every((line) => hasLeft(order, line))) refuse('商品尚未发出，请申请仅退款')
      leaveRoom('claimsOfGoods', all.filter((claim) => claim.lines.some((line) => lines.includes(line))).length)
      const id = ++lastId
      const { person } = order
      const no = `SH${order.no.slice(2)}${id}`
      const most = isPaidWhole({ order, lines }) ? undefined : form.most
      const price = Math.min(worthOf(sales.owed(order, lines).amounts), most ?? Infinity)
      // Whoever gives back what they had won gets nothing for it.
      if (form.kind !== 'exchange' && !price && lines.some((line) => hasLeft(order, line)))
        refuse('该商品没有可退的款项，请申请换货')
      const claim: Claim = { ...form, most, id, no, person, order, lines, at: now(), price, ...newClaim() }
      all.push(claim)
      for (const line of lines) line.claimed = true
      step(claim, 'asked', `提交${kindNames[form.kind]}申请`)
      agenda.at(now() + REVIEW, () => decide(claim))
      return claim
    },
    agree,
    /** The shop says yes to everything that is asked of an order. */
    agreeToAll(order: Order): void {
      const asked = all.filter((claim) => claim.order === order && claim.state === 'asked')
      if (!asked.length) refuse('订单状态已变化，请刷新后重试')
      for (const claim of asked) agree(claim)
    },
    decline,
    /** Its buyer has thought better of it, or was helped otherwise. What is on its way back can't be stopped. */
    withdraw(claim: Claim): void {
      expect(claim, 'asked', 'agreed')
      end(claim, 'withdrawn', '已撤销申请')
    },
    sendBack(claim: Claim, way: ReturnWay): void {
      expect(claim, 'agreed')
      if (claim.pickUp) refuse('快递员将上门取件，无需自行寄回')
      if (!isThere(claim, now())) refuse('商品尚未送达，请收到后再寄回')
      claim.way = way
      travelBack(claim, `商品已寄回，${way.carrier} ${way.no}`)
    },
    takeBack,
    /** Nobody reads any more what was said. */
    closeFor(person: Account): void {
      for (const claim of all.filter((claim) => claim.person === person))
        Object.assign(claim, {
          reason: '',
          goodsState: '',
          remark: '',
          mobile: '',
          pictures: [],
          pickUp: undefined,
          way: undefined,
          steps: [],
        })
      all = all.filter((claim) => claim.person !== person)
    },
  }
}

const worthIn = ({ worth }: { worth: number }) => worth

const newClaim = () => ({ state: 'asked' as ClaimState, steps: [], answer: '' })

export type Claims = ReturnType<typeof createClaims>
