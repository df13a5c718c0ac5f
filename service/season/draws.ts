/*
 * Plays how people draw from boxes, buy draws ahead and open them later. `drawFrom` walks through
 * page, queue, lock, coupon, preview, order, payment and result; each step needs what the one
 * before has answered, and a refusal ends the walk. The habits in `drawing` choose the series and
 * call it, or go their own shorter way.
 */
import { standings } from '../../src/domain/draws/queue'
import { saleStates } from '../../src/domain/draws/series'
import { is } from '../../src/domain/flags'
import type { Habits, Life } from './life'

/** As many draws of a box as its page offers, in their turn where others wait, too. */
async function drawFrom({ sees, does, taps, canPay, pays, pick, oneIn }: Life, wanted: { series_id: number; box_id: number }) {
  const { series_id } = wanted
  const page = await sees('blind_box.boxes', wanted)
  if (!page || !is(page.series_data.status, saleStates.onSale)) return
  // From here on the box is the one that the page shows, not the one that was asked for.
  const { box_id, cardRemain, sale_remain, can_buy_all, need_queue } = page.currentBoxesData
  const at = { series_id, box_id }
  const standing = need_queue ? (await does('blind_box.join_queue', at)).queue_status : standings.turn
  // Without a turn nothing is drawn. Some leave the queue, the others stay in it and hold their
  // place.
  if (standing !== standings.turn) return oneIn(2) && void (await does('blind_box.out_queue', at))
  // With 4 cards left, buttons for 1, 3 and 5 offer only 1 and 3. If nothing remains to pick,
  // `num` is empty and the visit ends.
  const offered = page.btnNumChecked.map(Number).filter((count: number) => count <= cardRemain)
  const num = pick([...offered, ...(is(can_buy_all) ? [sale_remain] : [])])
  if (!num) return
  const { s_open_times, time_data } = page.times_setting
  const times = pick([1, 1, ...(is(s_open_times) ? time_data.map(Number) : [])])
  const { can_use_lock_box, lock_user_current: lock } = page.lock_box_data
  if (lock && !is(lock.is_locking)) return
  if (!lock && is(can_use_lock_box) && oneIn(2)) await taps('blind_box.start_lock_box', at)

  const { coupon_list_can_use: coupons } = await sees('blind_box.user_coupon', {
    series_id,
    payTotal: page.series_data.price * num * times,
  })
  const [coupon] = oneIn(2) ? coupons : []
  // Cards are asked for only where no coupon was taken, so an order never carries both.
  const [card] = coupon ? [] : (await sees('blind_box.get_my_valid_prop')).available
  const choice = {
    ...at,
    type: 2,
    num,
    times,
    use_pulse: pick([1, 2]),
    user_coupon_id: coupon?.id ?? 0,
    prop_id: card?.id ?? 0,
  }
  const price = await sees('order.trail', choice)
  if (!price) return
  // Payment from outside is offered only while `canPay` allows it; the two purses are always
  // there.
  const pay_type = pick([...((await canPay()) ? ['app_alipay'] : []), 'market', 'bag'])
  const form = { ...choice, pay_type, userBalance: price.userBalance }
  const { data: order } = await taps('order.create_order', form, { total: price.totalAmount })
  if (!order) return
  const bill = await taps('order.pay', { order_no: order.order_no, pay_type })
  // It can be paid from a purse, too, while the cashier stands open.
  if (oneIn(6)) await does('order.pay', { order_no: order.order_no, pay_type: pick(['market', 'bag']) })
  // The first bill is paid even if a purse was tried in between, so both can meet on one order.
  await pays(bill)
  await sees('order.get_result', { order_no: order.order_no })
}

export const drawing: Habits = {
  /** Some go on as long as it is fun. */
  async draws(life) {
    const at = { series_id: life.aSeries().id, box_id: life.pick([0, 0, 1, 2, 3]) }
    // Draws at least once, and returns to the same choice of box each time.
    do await drawFrom(life, at)
    while (life.oneIn(2))
  },
  async buysAhead({ sees, taps, canPay, pays, pick, aSeries }) {
    // Asked first, because this way of buying knows no other payment than the one from outside.
    if (!(await canPay())) return
    const choice = { type: 1, series_id: aSeries().id, num: pick([1, 5, 10]), use_pulse: pick([1, 2]) }
    const price = await sees('order.trail', choice)
    if (!price) return
    const form = { ...choice, pay_type: 'app_alipay', userBalance: price.userBalance }
    const { data: order } = await taps('order.create_order', form, { total: price.totalAmount })
    if (order) await pays(await taps('order.pay', { order_no: order.order_no, pay_type: 'app_alipay' }))
  },
  async opensDraws({ sees, does, pick }) {
    const { data } = await sees('order.my_box')
    if (!data.length) return
    const { series_id, t_total } = pick(data)
    // Opens either a single draw or as many as `t_total` says.
    await does('order.open_box', { series_id, num: pick([1, t_total]) })
  },
}
