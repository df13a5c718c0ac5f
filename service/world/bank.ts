import type { Env } from './env'

interface Bill {
  number: string
  subject: string
  cents: number
  paidAt?: number
  /** In cents. */
  refunded?: number
  onPaid: () => void
}

/** Where payments outside the app happen: the bank keeps the bill and tells the shop when it is paid. */
export function createBank({ now }: Env) {
  const bills = new Map<string, Bill>()

  /** The order text that Alipay gets, or the fields for WeChat Pay, carry the bill's number. */
  const find = (order: unknown) => {
    const text = typeof order === 'string' ? order : String((order as { package?: string } | null)?.package ?? '')
    return bills.get(new URLSearchParams(text).get('out_trade_no') ?? '')
  }

  return {
    /** Hands out the order text for the phone's cashier. `onPaid` runs once, when the money has moved. */
    bill({ number, subject, cents, onPaid }: Omit<Bill, 'paidAt' | 'refunded'>): string {
      bills.set(number, { number, subject, cents, onPaid })
      return new URLSearchParams({ out_trade_no: number, subject, total_amount: yuan(cents) }).toString()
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
      return { subject: bill?.subject ?? '未知订单', amount: yuan(bill?.cents ?? 0) }
    },
    pay(order: unknown): boolean {
      const bill = find(order)
      if (!bill || bill.paidAt) return false
      bill.paidAt = now()
      bill.onPaid()
      return true
    },
    isPaid: (number: string) => Boolean(bills.get(number)?.paidAt),
    /** Sends money back the way it came: all that is left of it, or a part. Gives what went back, in cents. */
    refund(number: string, most = Infinity): number {
      const bill = bills.get(number)
      if (!bill?.paidAt) return 0
      const back = Math.min(most, bill.cents - (bill.refunded ?? 0))
      bill.refunded = (bill.refunded ?? 0) + back
      return back
    },
    isRefunded: (number: string) => Boolean(bills.get(number)?.refunded),
    /** What the shop has of all bills, in cents. */
    taken: () => [...bills.values()].reduce((sum, { paidAt, cents, refunded = 0 }) => sum + (paidAt ? cents - refunded : 0), 0),
  }
}

/** Cents as the app shows them: 1299 is "12.99". */
export const yuan = (cents: number): string => (cents / 100).toFixed(2)
