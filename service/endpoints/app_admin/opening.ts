/*
 * Reads and saves when the mall is open, both under one name. Any method but POST answers with the
 * form and the mark of its edition. A POST brings that mark back, and the new hours are handed
 * over within the save of that edition.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime, readDate } from '../../../src/domain/dates'
import { answer, type Call, type Handlers } from '../../handler'
import { formIn } from './form'
import { rangesIn, rangesOf } from './series-info'

const EDITION = 'open-time'
const OPEN = 1
const CLOSED = 2
/** Around the clock, or at certain times of day. */
const types = { always: 1, ranges: 2 }

/** When the mall is open. */
export const opening = {
  open_time_edit(call: Call<{ form?: Value }>) {
    const { world, method } = call
    const { mall } = world.shops
    if (method !== 'POST') {
      const { is_open, opensAt, hours } = mall
      return {
        detail: {
          edition: world.editions.mark(EDITION),
          is_open: String(is_open),
          is_auto_open: opensAt ? '1' : '0',
          auto_open_time: opensAt ? localDateTime(opensAt) : '',
          type: hours ? types.ranges : types.always,
          time_quantum: hours ? rangesOf(hours) : [],
        },
      }
    }
    const form = formIn(call)
    const { number, text } = form
    // Whatever is not 1 counts as closed.
    const is_open = number('is_open') === OPEN ? OPEN : CLOSED
    // An opening time is kept just for a closed mall; for an open one the field is ignored, even
    // if filled in.
    const opensByItself = is_open === CLOSED && number('is_auto_open') === 1
    const opensAt = opensByItself ? readDate(text('auto_open_time')) : undefined
    const times = number('type') === types.ranges ? rangesIn(form) : undefined
    world.editions.save(EDITION, text('edition'), () =>
      world.shops.openMall({ is_open, opensAt, hours: times && { days: [], times } }),
    )
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers
