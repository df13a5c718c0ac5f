import { localDateTime } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money'
import { answer, pageOf, type Handlers } from '../../handler'
import { picturesOf } from '../../records/draws'
import { pagePlay } from '../../world/draws/series'
import { boxIn } from './boxes'

const SOLD_OUT = 3
const NEWEST_FIRST = 1

export const favourites = {
  collect_status: (call) => (call.account && call.world.lottery.favourites.has(call.account, boxIn(call)) ? 1 : 0),
  collect_box(call) {
    call.world.lottery.favourites.add(call.me(), boxIn(call))
    return answer({ msg: '收藏成功' })
  },
  collect_box_no(call) {
    call.world.lottery.favourites.remove(call.me(), boxIn(call))
    return answer({ msg: '已取消收藏' })
  },

  /** All favourites (0), those that still hold something (1), or the empty ones (3). */
  collect_box_list({ world, number, me }) {
    const { favourites: all } = world.lottery
    const status = number('status')
    const chosen = all.of(me()).filter(({ box }) => !status || !box.remain === (status === SOLD_OUT))
    if (number('sort', NEWEST_FIRST) === NEWEST_FIRST) chosen.reverse()
    return pageOf(chosen, number('page', 1)).rows.map(({ box, at }) => ({
      series_id: box.series.id,
      box_id: box.id,
      play_id: pagePlay(box.series),
      created_at: localDateTime(at),
      collect_num: all.countOf(box),
      ...picturesOf(box.series),
      name: box.series.name,
      price: inYuan(box.series.price),
      surplus_num: box.remain,
    }))
  },
} satisfies Handlers<'blind_box'>
