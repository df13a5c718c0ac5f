/*
 * Forwards two events of the lottery to live connections: each draw to whoever watches its box,
 * and the outcome of a draw order with a bill to the account that placed it. `tellViewers` only
 * registers the two handlers, so nothing is sent before it runs.
 */
import { boxRecord } from './draw-records'
import { troubleText } from './draw-orders'
import type { World } from './world/index'

/** Tells everyone who looks at a box what happens to it, and everyone who paid what came of it. */
export function tellViewers({ lottery, live }: World): void {
  lottery.draws.onDraw((draw, box) => {
    const { series, id } = box
    if (!live.isWatched(series.id, id)) return
    const news = series.endless
      ? { code: 0, pay_count_total: box.drawn }
      : { code: 0, currentBoxesData: boxRecord(box), pay_count_total: box.drawn, lock_user_current: '' }
    const big = draw.won.filter(({ prize }) => lottery.isBig(prize))
    // Without a big prize `big.length` is 0, and spreading 0 adds no key, so `new_data_big_kinds`
    // is either missing or non-empty.
    live.toBox(series.id, id, {
      new_data_box: news,
      ...(big.length && {
        new_data_big_kinds: big.map(({ prize, num }) => ({
          series_id: series.id,
          avatar: draw.person.avatar,
          nickname: draw.person.nickname,
          time: '刚刚',
          goods_alias: prize.tier,
          name: prize.name,
          pay_time: num,
        })),
      }),
    })
  })

  lottery.orders.onSettled((order) => {
    if (order.kind !== 'draw' || !order.bill) return
    const data = order.draw
      ? { status: 200, msg: '', pay_id: order.id }
      : { status: 1, msg: troubleText(order), pay_id: order.id }
    live.toUser(order.account.id, { cmd: 'lotteryResult', data })
  })
}
