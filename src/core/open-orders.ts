import { watch } from 'vue'
import { DAY } from '@/domain/dates'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { store } from '@/store'
import { token } from './token'
import { user } from './user'

interface OpenOrder {
  order_no: string
  /** What was bought, such as "draws/1"; "draws/1/ahead" is a part of it. */
  purchase: string
  /** Unknown while the person's record is on its way: then it is whoever is logged in. */
  user_id?: number
  madeAt: number
}

export const OPEN_ORDERS = 'open_orders'
/** After that nobody waits for an order any more. */
const PATIENCE = DAY

const read = (): OpenOrder[] => {
  const kept: unknown = phone.storage.get(OPEN_ORDERS)
  return Array.isArray(kept) ? kept.filter(({ madeAt }) => serverNow() - madeAt < PATIENCE) : []
}

const keptOf = (purchase: string) => read().filter((order) => `${order.purchase}/`.startsWith(`${purchase}/`))

function leave(fits: (order: OpenOrder) => boolean): void {
  const left = read().filter(fits)
  if (left.length) phone.storage.set(OPEN_ORDERS, left)
  else phone.storage.remove(OPEN_ORDERS)
}

const me = () => store.state.user.info?.user_id

// The record has come: orders without an owner are this person's.
watch(
  me,
  (user_id) => {
    const orders = user_id ? read() : []
    if (orders.some((order) => !order.user_id))
      phone.storage.set(
        OPEN_ORDERS,
        orders.map((order) => ({ ...order, user_id: order.user_id ?? user_id })),
      )
  },
  { flush: 'sync' },
)

// Nobody can tell any more whose they were.
token.onChange((value, before) => {
  if (before && value !== before) leave(({ user_id }) => Boolean(user_id))
})

/** Orders whose outcome their owner has not seen yet. They outlive the app: phones like to end it while another one takes the money. */
export const openOrders = {
  /** Whether any is kept of this purchase, whoever made it. */
  mayHave: (purchase: string): boolean => keptOf(purchase).length > 0,
  /** The order numbers of the person's purchase, the oldest first. Rejects while nobody knows whose the kept ones are. */
  async of(purchase: string): Promise<string[]> {
    if (!user.isLogin() || !this.mayHave(purchase)) return []
    const { user_id } = await user.getInfo()
    return keptOf(purchase).flatMap((order) => (order.user_id === user_id ? [order.order_no] : []))
  },
  /** An order of whoever is logged in. */
  keep(order: Pick<OpenOrder, 'order_no' | 'purchase'>): void {
    const known = read()
    if (known.some(({ order_no }) => order_no === order.order_no)) return
    phone.storage.set(OPEN_ORDERS, [...known, { ...order, user_id: me(), madeAt: serverNow() }])
  },
  drop: (order_no: string): void => leave((order) => order.order_no !== order_no),
  /** Nobody waits for the orders of somebody who has left. */
  forget: (user_id?: number): void => leave((order) => order.user_id !== user_id),
}
