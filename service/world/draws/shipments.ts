import { dayStart } from '../../../src/domain/dates'
import { tierTitle } from '../../../src/domain/draws/tier'
import type { Address } from '../../../src/domain/parcels/address'
import type { Books } from '../books'
import type { Env } from '../env'
import { addTo } from '../grouped'
import type { Journal } from '../journal'
import type { createBank } from '../money/bank'
import { createConsignments } from '../parcels/consignments'
import { prizeRateTo } from '../parcels/freight'
import type { Carried, Consignment, Parcels } from '../parcels/parcels'
import type { Account } from '../people/accounts'
import { keepLatest, leaveRoom } from '../people/limits'
import type { Receipts } from '../receipts'
import { Refusal, refuse } from '../refusal'
import type { createCoupons } from '../sales/coupons'
import { newSecret } from '../secrets'
import { holdTo, type Shown } from '../shown'
import type { Bag, Piece, Taken, Wanted } from './bag'
import type { Draw } from './draws'

const MOST = 100
const MOST_QUOTES = 100

const FIRST_ID = 600_001

const NO_QUOTE = '运费信息错误，请重试'

/** What is to be sent where. */
export interface ShippingForm {
  wanted: readonly Wanted[]
  /** As it was read by the person: it may change or go in the address book. */
  address: Readonly<Address>
  coupon: number
  remark: string
}

export interface Postage {
  /** What it costs by itself, and after the coupon. */
  full: number
  price: number
  /** What the balance doesn't cover. */
  due: number
}

/** What the person has agreed to. */
export interface Quoted {
  token: string
  /** The postage, in cents. */
  shown: number
  /** What of it comes from where, as far as the page says so. */
  parts?: Shown
}

export interface Shipment extends ShippingForm, Consignment {
  /** Names it for lists, where it stands among orders. */
  id: number
  address: Readonly<Address>
  taken: Taken
  price: number
  /** What of the price came from outside. */
  money: number
  at: number
}

/** Postage that is paid outside. The prizes leave as soon as the money is there. */
export interface PostageBill extends ShippingForm {
  no: string
  account: Account
  price: Postage
  order: string
  state: 'open' | 'sent' | 'failed'
  at: number
}

/** What people read of an address. */
export type Place = Pick<Address, 'id' | 'name' | 'mobile' | 'address'>
type ToPlace = Pick<ShippingForm, 'wanted'> & { address: Place }

/** Whether both send the same prizes to the same place. */
export function isSameShipment(one: ToPlace, other: ToPlace): boolean {
  const told = ({ wanted, address: { id, name, mobile, address } }: ToPlace) =>
    JSON.stringify([wanted.map(({ series, goods, num }) => [series, goods, num]), id, name, mobile, address])
  return told(one) === told(other)
}

interface Parts {
  bag: Bag
  bank: ReturnType<typeof createBank>
  books: Books
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
  parcels: Parcels
  receipts: Receipts
}

export function createShipments({ now }: Env, { bag, bank, books, coupons, journal, parcels, receipts }: Parts) {
  const shipments = createConsignments<Shipment>()
  /** The first that brought its winner something of a draw, by its number. */
  const ofDraws = new Map<number, Shipment>()
  const bills = new Map<Account, PostageBill[]>()
  const billsOf = (account: Account): readonly PostageBill[] => bills.get(account) ?? []
  let billed = 0
  /** A quote is good for one shipment of one person, and knows it afterwards. */
  const quotes = new Map<Account, Map<string, { sent?: ShippingForm }>>()
  function quotesOf(account: Account) {
    const own = quotes.get(account) ?? new Map<string, { sent?: ShippingForm }>()
    quotes.set(account, own)
    return own
  }

  const listeners = new Set<(shipment: Shipment) => void>()

  const isReleased = ({ series }: Piece) => series.releasedAt <= now()

  const linesOf = (pieces: readonly Piece[]): Carried[] =>
    bag.alike(pieces).map(([, own], index) => {
      const { name, tier, cover: picture } = own[0].prize
      return { id: index + 1, name, options: tierTitle({ kinds: tier }), picture, count: own.length }
    })

  /** Nobody looks for more than a parcel can hold. */
  function checkCount(wanted: readonly Wanted[]): void {
    if (wanted.reduce((sum, { num }) => sum + num, 0) > MOST) refuse(`发货赏品数量上限为${MOST}~`)
  }

  function pick(account: Account, wanted: readonly Wanted[]): Piece[] {
    checkCount(wanted)
    const pieces = bag.pick(account.id, wanted)
    if (!pieces.length) refuse('请选择赏品')
    if (!pieces.every(isReleased)) refuse('包含未出荷的赏品，暂不可发货')
    return pieces
  }

  /** The balance pays no more than the person has seen. */
  function price(
    account: Account,
    { wanted, address, coupon }: Partial<ShippingForm> & Pick<ShippingForm, 'wanted'>,
    mostCash = Infinity,
  ): Postage {
    const value = pick(account, wanted).reduce((sum, { prize }) => sum + prize.value, 0)
    const { postage, freeFrom } = prizeRateTo(address?.province)
    const full = value >= freeFrom ? 0 : postage
    const off = full && coupon ? coupons.price(account.id, coupon, [{ cents: full, is: ['postage'] }]) : 0
    return { full, price: full - off, due: Math.max(0, full - off - Math.max(0, Math.min(account.purse.cash, mostCash))) }
  }

  /** The pieces leave the bag, and the postage the wallet; `paid` came from outside. */
  function send(account: Account, form: ShippingForm, no: string, paid = 0): void {
    const pieces = pick(account, form.wanted)
    const { price: cents, full } = price(account, form)
    if (account.purse.cash < cents - paid) refuse('余额不足，请重新支付运费')
    books.move({ person: account, kind: 'postage', title: '赏品运费', order: no, cash: paid - cents })
    if (full) coupons.take(account.id, form.coupon, no)
    const shipment: Shipment = {
      ...form,
      id: FIRST_ID + shipments.all.length,
      no,
      person: account,
      price: cents,
      money: paid,
      at: now(),
      taken: bag.take(pieces, 'shipped'),
      lines: linesOf(pieces),
      state: 'paid',
      parcels: [],
    }
    shipments.add(shipment)
    for (const { draw, formerOwners } of pieces) if (!formerOwners && !ofDraws.has(draw)) ofDraws.set(draw, shipment)
    receipts.hand({ no, state: () => (shipment.state === 'closed' ? 'closed' : 'paid') })
    parcels.pack(shipment)
    journal.note(account, 'shipment', shipment)
  }

  function handBill(bill: PostageBill): PostageBill {
    const states = { open: 'unpaid', sent: 'paid', failed: 'closed' } as const
    // The shop may have given it up since.
    const isCancelled = () => shipments.find(bill.no)?.state === 'closed'
    receipts.hand({ no: bill.no, state: () => (isCancelled() ? 'closed' : states[bill.state]) })
    return bill
  }

  function arrive(bill: PostageBill): void {
    try {
      send(bill.account, bill, bill.no, bill.price.due)
      bill.state = 'sent'
    } catch (refusal) {
      if (!(refusal instanceof Refusal)) throw refusal
      bill.state = 'failed'
      bank.turnAway(bill.no, bill.account)
    }
  }

  const newNumber = () => `FH${now()}${shipments.all.length + billed}`

  return {
    pick,
    price,
    /** What of this can still be shipped. */
    left(account: Account, wanted: readonly Wanted[]): Wanted[] {
      checkCount(wanted)
      return bag.wanted(bag.free(account.id, wanted).flat().filter(isReleased))
    },
    of: shipments.of,
    /** Of everybody, for the merchant. */
    all: shipments.all,
    find: shipments.find,
    ofDraw: ({ id }: Pick<Draw, 'id'>): Shipment | undefined => ofDraws.get(id),
    waiting: shipments.waiting,
    /** Nothing of it has left: the prizes go back into the bag, and the postage to where it came from. */
    cancel(shipment: Shipment): void {
      const { no, state, taken, parcels: sent } = shipment
      if (state !== 'paid' || sent.length) refuse('赏品已发出，不能取消')
      shipment.state = 'closed'
      bag.giveBack(taken)
      books.giveBack(no)
      bank.refund(no)
      coupons.giveBack(no)
      for (const tell of listeners) tell(shipment)
    },
    /** Hears of everything that the shop doesn't send. */
    onCancelled: (listener: (shipment: Shipment) => void) => void listeners.add(listener),
    bill: (account: Account, no: string) => billsOf(account).find((bill) => bill.no === no) ?? refuse('运费订单不存在'),

    /** Nobody learns any more where it all went. */
    closeFor(account: Account): void {
      for (const shipment of shipments.of(account)) {
        shipment.remark = ''
        parcels.takeDown(shipment)
      }
      bills.delete(account)
      quotes.delete(account)
    },

    token(account: Account): string {
      const token = newSecret()
      const own = quotesOf(account).set(token, {})
      keepLatest(own, MOST_QUOTES)
      return token
    },

    /** Whether this has left already: one quote ships once, however often it is asked for. */
    hasLeft(account: Account, token: string, form: ToPlace): boolean {
      const quote = quotesOf(account).get(token) ?? refuse(NO_QUOTE)
      if (quote.sent && !isSameShipment(quote.sent, form)) refuse(NO_QUOTE)
      return Boolean(quote.sent)
    },
    /** Ships at the price that was shown, or gives the bill for what the balance doesn't cover: the same one for the same shipment. */
    request(account: Account, form: ShippingForm, { token, shown, parts = {} }: Quoted): PostageBill | undefined {
      const postage = price(account, form, parts.cash)
      if (postage.price !== shown) refuse(NO_QUOTE)
      holdTo(parts, { cash: postage.price - postage.due, money: postage.due })
      if (!postage.due) {
        send(account, form, newNumber())
        quotesOf(account).set(token, { sent: form })
        return undefined
      }
      const known = billsOf(account).find(
        (bill) =>
          bill.state === 'open' && bill.price.due === postage.due && bill.coupon === form.coupon && isSameShipment(bill, form),
      )
      // What stood there last goes with the parcel.
      if (known) return handBill(Object.assign(known, { remark: form.remark }))
      const isUnpaid = (bill: PostageBill) => bill.state === 'open' && bill.at >= dayStart(now())
      leaveRoom('unpaidPostageToday', billsOf(account).filter(isUnpaid).length)
      const bill: PostageBill = { ...form, no: newNumber(), account, price: postage, order: '', state: 'open', at: now() }
      bill.order = bank.bill({ number: bill.no, subject: '赏品运费', cents: postage.due, onPaid: () => arrive(bill) })
      addTo(bills, account, bill)
      billed++
      return handBill(bill)
    },
  }
}
