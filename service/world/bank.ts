import type { Env } from './env'

interface Bill {
  number: string
  subject: string
  cents: number
  paidAt?: number
  refunded?: boolean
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
    /** Sends the money back the way it came. */
    refund(number: string): void {
      const bill = bills.get(number)
      if (bill?.paidAt) bill.refunded = true
    },
    isRefunded: (number: string) => Boolean(bills.get(number)?.refunded),
  }
}

/** Cents as the app shows them: 1299 is "12.99". */
export const yuan = (cents: number): string => (cents / 100).toFixed(2)
