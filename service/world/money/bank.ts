import type { OrderState } from '../../../src/domain/deeds'
import { inYuan } from '../../../src/domain/money/money'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import type { Receipts } from '../receipts'
import { Refusal, refuse } from '../refusal'

/** Who brings the money. */
export type PayWay = 'alipay' | 'wechat' | 'card'

interface Bill {
  number: string
  subject: string
  cents: number
  /** Whoever has it to pay may choose the way, on the payment page. */
  person?: Account
  /** Refuses it when what it was for can't be had any more. */
  check?: () => void
  /** Whether what was paid has been given back since. Less than all of the money may have gone back with it. */
  isReturned?: () => boolean
  paidAt?: number
  way?: PayWay
  /** In cents. */
  refunded?: number
  onPaid: () => void
}

/** What the phone's cashier gets of a bill. */
export const orderText = ({ number, subject, cents }: Pick<Bill, 'number' | 'subject' | 'cents'>): string =>
  new URLSearchParams({ out_trade_no: number, subject, total_amount: inYuan(cents) }).toString()

/** Where payments outside the app happen: the bank keeps the bill and tells the shop when it is paid. */
export function createBank({ now }: Env, receipts: Receipts) {
  const bills = new Map<string, Bill>()
  const listeners = new Set<(bill: Readonly<Bill>, person: Account) => void>()

  /** The order text that Alipay gets, or the fields for WeChat Pay, carry the bill's number. */
  const find = (order: unknown) => {
    const text = typeof order === 'string' ? order : String((order as { package?: string } | null)?.package ?? '')
    return bills.get(new URLSearchParams(text).get('out_trade_no') ?? '')
  }

  /** A bill that this person has to pay, or had. */
  function own(person: Account, number: string): Readonly<Bill> {
    const bill = bills.get(number)
    return bill?.person === person ? bill : refuse('订单不存在')
  }

  function stateOf({ cents, paidAt, refunded, check, isReturned }: Readonly<Bill>): OrderState {
    if (paidAt) return refunded === cents || isReturned?.() ? 'closed' : 'paid'
    try {
      check?.()
      return 'unpaid'
    } catch (refusal) {
      if (!(refusal instanceof Refusal)) throw refusal
      return 'closed'
    }
  }

  /** Sends money back the way it came: all that is left of it, or a part. Gives what went back, in cents. */
  function refund(number: string, most = Infinity): number {
    const bill = bills.get(number)
    if (!bill?.paidAt) return 0
    const back = Math.min(most, bill.cents - (bill.refunded ?? 0))
    bill.refunded = (bill.refunded ?? 0) + back
    return back
  }

  return {
    /**
     * Hands out the order text for the phone's cashier. `onPaid` runs once, when the money has moved. There is one bill for a
     * number, however often it is asked for.
     */
    bill({ number, subject, cents, person, check, isReturned, onPaid }: Omit<Bill, 'paidAt' | 'way' | 'refunded'>): string {
      // A spread would give each bill a shape of its own, which takes more memory than the bill.
      const bill: Bill = {
        number,
        subject,
        cents,
        person,
        check,
        isReturned,
        onPaid,
        paidAt: undefined,
        way: undefined,
        refunded: 0,
      }
      if (!bills.has(number)) bills.set(number, bill)
      return orderText(bill)
    },
    own,
    /** A bill of somebody that can still be paid; refuses with the reason. */
    due(person: Account, number: string): Readonly<Bill> {
      const bill = own(person, number)
      if (bill.paidAt) refuse(stateOf(bill) === 'closed' ? '订单已关闭' : '订单已支付')
      bill.check?.()
      receipts.hand({ no: number, state: () => stateOf(bill) })
      return bill
    },
    /** The same bill as the fields of WeChat Pay. */
    weixin: (order: string) => ({
      appId: 'vexo',
      timeStamp: String(Math.floor(now() / 1000)),
      nonceStr: 'demo',
      package: order,
      signType: 'MD5',
      paySign: 'demo',
    }),
    knows: (number: string) => bills.has(number),
    describe: (order: unknown) => {
      const bill = find(order)
      return { subject: bill?.subject ?? '未知订单', amount: inYuan(bill?.cents ?? 0) }
    },
    pay(order: unknown, way: PayWay = 'alipay'): boolean {
      const bill = find(order)
      if (!bill || bill.paidAt) return false
      Object.assign(bill, { paidAt: now(), way })
      bill.onPaid()
      return true
    },
    wayOf: (number: string) => bills.get(number)?.way,
    isPaid: (number: string) => Boolean(bills.get(number)?.paidAt),
    refund,
    /** Sends all of it back: it came when there was nothing to be had for it any more. */
    turnAway(number: string, person: Account): void {
      const bill = bills.get(number)
      if (bill && refund(number)) for (const tell of listeners) tell(bill, person)
    },
    /** Hears of money that was turned away. */
    onTurnedAway: (listener: (bill: Readonly<Bill>, person: Account) => void) => void listeners.add(listener),
    isRefunded: (number: string) => Boolean(bills.get(number)?.refunded),
    /** What the shop has of all bills, in cents. */
    taken: () => [...bills.values()].reduce((sum, { paidAt, cents, refunded = 0 }) => sum + (paidAt ? cents - refunded : 0), 0),
  }
}

export type Bank = ReturnType<typeof createBank>
