/*
 * Lists the bags that the caller has given away and takes them back. send_order filters by state
 * and month; the two other handlers both withdraw a transfer and differ in the state they name for
 * it.
 */
import type { Value } from '../../../src/domain/answers'
import { isWithin, localDateTime, monthSpan } from '../../../src/domain/dates'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import type { Piece } from '../../world/draws/bag'
import type { Transfer } from '../../world/draws/transfers'

/** In the order of the numbers that the app sends. */
const states: Transfer['state'][] = ['underway', 'done', 'reviewed', 'cancelled']

/**
 * Counts pieces by the name of their prize, in order of first appearance: A, B, A gives A 2 and B
 * 1. Different prizes of the same name are counted together.
 */
function goodsOf(pieces: readonly Piece[]) {
  const names = new Map<string, number>()
  for (const { prize } of pieces) names.set(prize.name, (names.get(prize.name) ?? 0) + 1)
  return [...names].map(([goods_name, num]) => ({ goods_name, num }))
}

export const transfer = {
  /** What somebody has given away, by state and month. */
  send_order({ world, number, text, me }: Call<{ date: Value; page: Value; status: Value }>) {
    const month = monthSpan(text('date'))
    // The status is an index into states: 0 is underway, 3 cancelled. A number outside the list
    // gives undefined, which fits no transfer, so the list is empty.
    const fits = ({ state, at }: Transfer) => state === states[number('status')] && isWithin(at, month)
    // filter makes a new array, so reversing it leaves the order of the stored transfers alone.
    const given = world.lottery.transfers.of(me()).filter(fits).reverse()
    return {
      list: pageOf(given, number('page', 1)).rows.map(({ id, to, taken, at }) => ({
        id,
        sendUser: { nickname: to.nickname, avatar: to.avatar },
        goods_data: goodsOf(taken.pieces),
        created_at: localDateTime(at),
      })),
    }
  },
  close_send_bags({ world, number, me }: Call<{ id: Value }>) {
    // The state named here is what sets this apart from cannel_close, which names 'reviewed'.
    world.lottery.transfers.withdraw(me(), number('id'), 'underway')
    return answer({ msg: '已取消转赠，赏品已回到赏袋' })
  },
  cannel_close({ world, number, me }: Call<{ id: Value }>) {
    world.lottery.transfers.withdraw(me(), number('id'), 'reviewed')
    return answer({ msg: '已取消审核，赏品已回到赏袋' })
  },
} satisfies Handlers
