/*
 * Keeps a person's favourite boxes and lists them with their present state. Adding and asking go
 * through boxIn, so the box has to be there and its series open to the person; removing uses a
 * wider lookup. The state is worked out anew for each list, so a favourite moves between the
 * filters as its box empties or its series leaves.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { picturesOf, priceOf } from '../../records/draws'
import type { Box } from '../../world/draws/boxes'
import { announced, hasLeft, pagePlay, soldOut } from '../../world/draws/series'
import { boxIn, type InBox } from './boxes'

const NEWEST_FIRST = 1

/** What has left the shelf is neither on sale nor sold out. */
function stateOf({ remain, series }: Box, now: number): number {
  if (hasLeft(series, now)) return 0
  // An empty box counts as sold out even while its series is on sale. An announced series keeps
  // its own status with nothing remaining, so it matches neither filter.
  return remain || series.status === announced ? series.status : soldOut
}

export const favourites = {
  // Without an account the answer is 0 before boxIn runs, so a guest isn't refused over the box.
  collect_status: (call: Call<InBox>) => (call.account && call.world.lottery.favourites.has(call.account, boxIn(call)) ? 1 : 0),
  collect_box(call: Call<InBox>) {
    call.world.lottery.favourites.add(call.me(), boxIn(call))
    return answer({ msg: '收藏成功' })
  },
  collect_box_no(call: Call<InBox>) {
    const { boxes, favourites } = call.world.lottery
    // Also of a series that is for others by now.
    const box = boxes.seen(call.number('series_id'), call.number('box_id'))
    // A box that can't be found is no error: the answer is the same, so removing twice does no
    // harm.
    if (box) favourites.remove(call.me(), box)
    return answer({ msg: '已取消收藏' })
  },

  /** All favourites (0), or those that are on sale or sold out. */
  collect_box_list({ world, number, me }: Call<{ page: Value; sort: Value; status: Value }>) {
    const { favourites: all } = world.lottery
    const status = number('status')
    const chosen = all.of(me()).filter(({ box }) => !status || stateOf(box, world.now()) === status)
    // Reverses the array that filter has just made, not the stored favourites.
    if (number('sort', NEWEST_FIRST) === NEWEST_FIRST) chosen.reverse()
    return pageOf(chosen, number('page', 1)).rows.map(({ box, at }) => ({
      series_id: box.series.id,
      box_id: box.id,
      play_id: pagePlay(box.series),
      created_at: localDateTime(at),
      collect_num: all.countOf(box),
      ...picturesOf(box.series),
      name: box.series.name,
      ...priceOf(box.series),
      surplus_num: box.remain,
    }))
  },
} satisfies Handlers
