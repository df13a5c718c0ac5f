import type { Address } from '../../../src/domain/address'
import { Refusal, refuse } from '../../refusal'
import type { Account } from '../accounts'
import type { createBank } from '../bank'
import type { Books } from '../books'
import type { createCoupons } from '../coupons'
import type { Env } from '../env'
import type { Journal } from '../journal'
import type { Bag, Piece, Wanted } from './bag'

const MOST = 100
/** Postage, and from which retail value on the shop pays it; in cents. */
const NEAR = { postage: 1200, freeFrom: 9900 }
const FAR = { postage: 2000, freeFrom: 29_900 }
const farProvinces = /内蒙古|新疆|西藏|青海|宁夏|甘肃|海南/

export interface Parcel {
  wanted: Wanted[]
  address: Address
  coupon: number
  remark: string
}

export interface Postage {
  /** What the parcel costs by itself, and after the coupon. */
  full: number
  price: number
  /** What the balance doesn't cover. */
  due: number
}

export interface Shipment extends Parcel {
  no: string
  account: Account
  pieces: Piece[]
  price: number
  at: number
}

/** A parcel whose postage is paid outside. It leaves as soon as the money is there. */
export interface PostageBill extends Parcel {
  no: string
  account: Account
  price: Postage
  order: string
  state: 'open' | 'sent' | 'failed'
}

interface Parts {
  bag: Bag
  bank: ReturnType<typeof createBank>
  books: Books
  coupons: ReturnType<typeof createCoupons>
  journal: Journal
}

export function createShipments({ now, random }: Env, { bag, bank, books, coupons, journal }: Parts) {
  const shipments: Shipment[] = []
  const bills: PostageBill[] = []
  /** A quote is good for one parcel of one person. */
  const tokens = new Map<string, Account>()

  const sameParcel = (one: Parcel, other: Parcel) =>
    JSON.stringify([one.wanted, one.address.id, one.coupon]) === JSON.stringify([other.wanted, other.address.id, other.coupon])

  function pick(account: Account, wanted: Wanted[]): Piece[] {
    const pieces = bag.pick(account.id, wanted)
    if (!pieces.length) refuse('请选择赏品')
    if (pieces.length > MOST) refuse(`发货赏品数量上限为${MOST}~`)
    if (pieces.some(({ series }) => series.releasedAt > now())) refuse('包含未出荷的赏品，暂不可发货')
    return pieces
  }

  function price(account: Account, wanted: Wanted[], address?: Address, coupon = 0): Postage {
    const value = pick(account, wanted).reduce((sum, { prize }) => sum + prize.value, 0)
    const { postage, freeFrom } = farProvinces.test(address?.province ?? '') ? FAR : NEAR
    const full = value >= freeFrom ? 0 : postage
    const off = full ? coupons.price(account.id, coupon, [{ cents: full, is: ['postage'] }]) : 0
    return { full, price: full - off, due: Math.max(0, full - off - account.purse.cash) }
  }

  /** The pieces leave the bag, and the postage the wallet; `paid` came from outside. */
  function send(account: Account, parcel: Parcel, no: string, paid = 0): void {
    const pieces = pick(account, parcel.wanted)
    const { price: cents, full } = price(account, parcel.wanted, parcel.address, parcel.coupon)
    if (account.purse.cash < cents - paid) refuse('余额不足，请重新支付运费')
    books.move({ person: account, kind: 'postage', title: '赏品运费', order: no, cash: paid - cents })
    if (full) coupons.take(account.id, parcel.coupon, no)
    for (const piece of pieces) piece.place = 'shipped'
    const shipment = { ...parcel, no, account, pieces, price: cents, at: now() }
    shipments.push(shipment)
    journal.note(account, 'shipment', shipment)
  }

  function arrive(bill: PostageBill): void {
    try {
      send(bill.account, bill, bill.no, bill.price.due)
      bill.state = 'sent'
    } catch (refusal) {
      if (!(refusal instanceof Refusal)) throw refusal
      bill.state = 'failed'
      bank.refund(bill.no)
    }
  }

  const newNumber = () => `FH${now()}${shipments.length + bills.length}`

  return {
    pick,
    price,
    of: (account: Account) => shipments.filter((shipment) => shipment.account === account),
    bill: (account: Account, no: string) =>
      bills.find((bill) => bill.no === no && bill.account === account) ?? refuse('运费订单不存在'),

    token(account: Account): string {
      const token = Array.from({ length: 2 }, () => Math.floor(random() * 2 ** 48).toString(36)).join('') + tokens.size
      tokens.set(token, account)
      return token
    },

    /** Sends a parcel, or gives the bill for its postage. The same parcel has one bill, however often it is asked for. */
    request(account: Account, parcel: Parcel, token: string): PostageBill | undefined {
      if (tokens.get(token) !== account) refuse('运费信息错误，请重试')
      const postage = price(account, parcel.wanted, parcel.address, parcel.coupon)
      if (!postage.due) {
        send(account, parcel, newNumber())
        tokens.delete(token)
        return undefined
      }
      const isSame = (bill: PostageBill) => bill.price.due === postage.due && sameParcel(bill, parcel)
      const known = bills.find((bill) => bill.account === account && bill.state === 'open' && isSame(bill))
      if (known) return known
      const bill: PostageBill = { ...parcel, no: newNumber(), account, price: postage, order: '', state: 'open' }
      bill.order = bank.bill({ number: bill.no, subject: '赏品运费', cents: postage.due, onPaid: () => arrive(bill) })
      bills.push(bill)
      return bill
    },
  }
}
