import { DAY } from '@/domain/dates'
import { phone } from '@/kit'

interface OpenOrder {
  order_no: string
  /** What was bought, such as "draws/1"; "draws/1/ahead" is a part of it. */
  purchase: string
  user_id?: number
  madeAt: number
}

export const OPEN_ORDERS = 'open_orders'
/** After that nobody waits for an order any more. */
const PATIENCE = DAY

const read = (): OpenOrder[] => {
  const kept: unknown = phone.storage.get(OPEN_ORDERS)
  return Array.isArray(kept) ? kept.filter(({ madeAt }) => Date.now() - madeAt < PATIENCE) : []
}

function leave(fits: (order: OpenOrder) => boolean): void {
  const left = read().filter(fits)
  if (left.length) phone.storage.set(OPEN_ORDERS, left)
  else phone.storage.remove(OPEN_ORDERS)
}

/** Orders whose outcome their owner has not seen yet. They outlive the app: phones like to end it while another one takes the money. */
export const openOrders = {
  /** The order numbers of somebody's purchase, the oldest first. */
  of: (purchase: string, user_id?: number): string[] =>
    read()
      .filter((order) => order.user_id === user_id && `${order.purchase}/`.startsWith(`${purchase}/`))
      .map(({ order_no }) => order_no),
  keep(order: Omit<OpenOrder, 'madeAt'>): void {
    const known = read()
    if (known.some(({ order_no }) => order_no === order.order_no)) return
    phone.storage.set(OPEN_ORDERS, [...known, { ...order, madeAt: Date.now() }])
  },
  drop: (order_no: string): void => leave((order) => order.order_no !== order_no),
  /** Nobody waits for the orders of somebody who has left. */
  forget: (user_id?: number): void => leave((order) => order.user_id !== user_id),
}
