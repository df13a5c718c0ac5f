/*
 * Gathers the handlers for drawing, from boxes and the bag to payments and rankings, into one
 * group. The parts are spread into a single object, so their names must differ: of two handlers
 * with the same name, the later one silently replaces the earlier. The handlers written out at the
 * end come after the spreads and would win in the same way.
 */
import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { advancement } from '../advancement'
import { anchors } from '../anchors'
import { couponPages } from '../coupon-sheets'
import { bag } from '../draws/bag'
import { boxes } from '../draws/boxes'
import { collections } from '../draws/collections'
import { favourites } from '../draws/favourites'
import { identity } from '../draws/identity'
import { infinite } from '../draws/infinite'
import { payments } from '../draws/orders'
import { queue } from '../draws/queue'
import { rankings } from '../draws/rankings'
import { records } from '../draws/records'
import { releases } from '../draws/releases'
import { synthesizer } from '../draws/synthesizer'
import { turnover } from '../turnover'

export const blind_box = {
  ...boxes,
  ...bag,
  ...advancement,
  ...anchors,
  ...records,
  ...queue,
  ...favourites,
  ...collections,
  ...synthesizer,
  ...infinite,
  ...releases,
  ...rankings,
  ...turnover,
  ...payments,
  ...identity,
  // The purchase is described to couponPages as one entry, an amount in cents and the ware that it
  // is for: a series_id of 12 gives series/12.
  user_coupon: (
    call: Call<{ page: Value; payCount: Value; payTotal: Value; series_id: Value; sort?: Value; sort_type?: Value; type: Value }>,
  ) => couponPages(call, [{ cents: call.cents('payTotal'), is: [`series/${call.number('series_id')}`] }]),
  user_info: ({ me }) => ({ use_integral_num: me().purse.points }),
  /** A smaller version of a picture, for a share card. */
  shareImg: ({ text }: Call<{ src: Value }>) => (text('src').startsWith('/img/') ? text('src') : refuse('图片不存在')),
} satisfies Handlers
