/*
 * Holds simple habits, each a function that gets a `Life` and acts through it. Both purchases ask
 * for a preview, order with the price it showed, and pay if there is something to pay; `waits`
 * only moves the clock.
 */
import { codes } from '../../src/domain/api-response'
import { DAY, HOUR, MINUTE, dayStart } from '../../src/domain/dates'
import type { Life } from './life'

/** What people do in the shop, asked as the app asks it. Whoever lets them do something new adds it here. */
export const habits = {
  async draws({ sees, does, pays, pick, world }) {
    const series = pick(world.series)
    const choice = { type: pick([1, 2]), series_id: series.id, num: pick([1, 3, 5, 10]), use_pulse: pick([1, 2]) }
    const price = await sees('order.trail', choice)
    if (!price) return
    const { totalAmount: total, userBalance } = price
    const pay_type = pick(['app_alipay', 'market', 'bag'])
    const box_id = world.lottery.boxes.openBox(series).id
    const { data: order } = await does('order.create_order', { ...choice, pay_type, box_id, userBalance }, { total })
    if (!order) return
    const paid = await does('order.pay', { order_no: order.order_no, pay_type })
    // A purse settles the order at once; only this code brings an `order_str` that must still be
    // paid outside.
    if (paid.code === codes.paymentDue) await pays(paid.data.order_str)
    await sees('order.get_result', { order_no: order.order_no })
  },

  async orders({ sees, does, pays, pick, world, person }) {
    const goods = pick(world.goods.mall.goods)
    const line = { id: goods.id, goods_attr_id: pick(goods.styles).id, num: pick([1, 1, 2]) }
    // Somebody without a default address sends none: JSON leaves out a field that is undefined.
    const address_id = world.addresses.defaultOf(person.id)?.id
    const data = { form_data: JSON.stringify({ address_id, list: [{ mch_id: 0, goods_list: [line] }] }) }
    const shown = await sees('mch.order_preview', data)
    if (!shown) return
    const seen = { total: shown.total_price, parts: { points: String(shown.total_integral) } }
    const { data: order } = await does('mch.order_submit', data, seen)
    // An order without a `pay_id` has nothing left to pay.
    if (order?.pay_id) await pays(`out_trade_no=${order.pay_id}`)
  },

  /** Time passes by itself. */
  async waits({ time, pick }) {
    // Sets the clock on the shared `time`, so whatever reads it afterwards sees the new moment.
    time.now = pick([time.now + MINUTE, time.now + HOUR, time.now + DAY, dayStart(time.now, 1), time.now + 30 * DAY])
  },
} satisfies Record<string, (life: Life) => Promise<void>>

export type Habit = keyof typeof habits
