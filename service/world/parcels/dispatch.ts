import { dayStart } from '../../../src/domain/dates'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Pieces } from '../goods/stock'
import type { createBank } from '../money/bank'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import type { Receipts } from '../receipts'
import { refuse } from '../refusal'
import type { Sales } from '../sales/index'
import type { Order, Receiver } from '../sales/order'
import { newNumber } from '../secrets'
import { freightTo } from './freight'
import type { Parcels } from './parcels'

/** What somebody pays for having their goods sent out. */
interface FreightBill {
  no: string
  person: Account
  orders: readonly Order[]
  to: Receiver
  cents: number
  /** For the phone's cashier. */
  text: string
  state: 'open' | 'sent' | 'failed'
  at: number
}

interface Parts {
  bank: ReturnType<typeof createBank>
  books: Books
  parcels: Parcels
  receipts: Receipts
  sales: Sales
}

/** Goods of the partner that prizes were turned into wait for their owner, who pays what bringing them costs. */
export function createDispatch({ now }: Env, { bank, books, parcels, receipts, sales }: Parts) {
  let bills: FreightBill[] = []

  /** Their owner hasn't said yet where they go. */
  const isWaiting = ({ seller, state, address }: Order) => seller === 'partner' && state === 'paid' && !address
  const isSame = (one: readonly Order[], other: readonly Order[]) =>
    one.length === other.length && one.every((order) => other.includes(order))

  function freightOf(pieces: readonly Pick<Pieces, 'goods' | 'style' | 'count'>[], { address }: Receiver): number {
    const [number, cents] = pieces.reduce(([sum, worth], { style, count }) => [sum + count, worth + style.price * count], [0, 0])
    const goods = pieces.map((piece) => piece.goods)
    return freightTo(address, number, goods, cents).freight
  }

  /** What was paid for it belongs to the orders from now on, and goes back with them. */
  function leave(
    orders: readonly Order[],
    to: Receiver,
    ...freight: [no: string, purse: 'beans' | 'money', cents: number]
  ): void {
    sales.payFreight(orders, ...freight)
    for (const order of orders) {
      order.address = { ...to }
      parcels.pack(order)
    }
  }

  function handBill(bill: FreightBill): FreightBill {
    const states = { open: 'unpaid', sent: 'paid', failed: 'closed' } as const
    // They may have been given up since.
    const isCancelled = () => bill.state === 'sent' && bill.orders.every(({ state }) => state === 'closed')
    receipts.hand({ no: bill.no, state: () => (isCancelled() ? 'closed' : states[bill.state]) })
    return bill
  }

  /** Whoever has paid has nothing more to do; what can't leave any more is paid back. */
  function arrive(bill: FreightBill): void {
    bill.state = bill.orders.every(isWaiting) ? 'sent' : 'failed'
    if (bill.state === 'sent') leave(bill.orders, bill.to, bill.no, 'money', bill.cents)
    else bank.turnAway(bill.no, bill.person)
  }

  return {
    freightOf,
    isWaiting,
    bill: (person: Account, no: string): FreightBill =>
      bills.find((bill) => bill.person === person && bill.no === no) ?? refuse('运费订单不存在'),
    forget(person: Account): void {
      bills = bills.filter((bill) => bill.person !== person)
    },
    /** Whether these orders have left with this bill. */
    hasLeft: (person: Account, orders: readonly Order[], no: string): boolean =>
      bills.some((bill) => bill.person === person && bill.no === no && bill.state === 'sent' && isSame(bill.orders, orders)),

    /** Sends them out when the 岚豆 cover it, or gives the bill for it: the same one for the same orders and address. */
    request(person: Account, orders: readonly Order[], to: Receiver): FreightBill | undefined {
      if (orders.some(({ address }) => address)) refuse('商品已申请发货，可在“我的订单”中查看')
      if (!orders.length || !orders.every(isWaiting)) refuse('部分商品已不能发货，请返回订单重新选择')
      const cents = freightOf(
        orders.flatMap(({ lines }) => lines),
        to,
      )
      const no = `YF${now()}${newNumber()}`
      if (cents <= person.purse.beans) {
        books.move({ person, kind: 'postage', title: '商品运费', order: no, beans: -cents })
        leave(orders, to, no, 'beans', cents)
        return undefined
      }
      const isKnown = (bill: FreightBill) =>
        bill.state === 'open' && bill.cents === cents && isSame(bill.orders, orders) && bill.to.address === to.address
      const known = bills.find((bill) => bill.person === person && isKnown(bill))
      if (known) return handBill(Object.assign(known, { to }))
      const isUnpaid = (bill: FreightBill) => bill.person === person && bill.state === 'open' && bill.at >= dayStart(now())
      leaveRoom('unpaidPostageToday', bills.filter(isUnpaid).length)
      const bill: FreightBill = { no, person, orders, to, cents, text: '', state: 'open', at: now() }
      bill.text = bank.bill({ number: no, subject: '商品运费', cents, onPaid: () => arrive(bill) })
      bills.push(bill)
      return handBill(bill)
    },
  }
}
