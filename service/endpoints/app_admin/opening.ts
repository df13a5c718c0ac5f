import { localDateTime, readDate } from '../../../src/domain/dates'
import { answer, type Handlers } from '../../handler'
import { readJson } from '../../world/outside'
import { refuse } from '../../world/refusal'
import { rangesIn, rangesOf } from './series-info'

const EDITION = 'open-time'
const OPEN = 1
const CLOSED = 2
/** Around the clock, or at certain times of day. */
const types = { always: 1, ranges: 2 }

/** When the mall is open. */
export const opening = {
  open_time_edit({ world, method, text }) {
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
    const form = readJson<Record<string, unknown>>(text('form')) ?? refuse('保存失败，请重试')
    const is_open = Number(form.is_open) === OPEN ? OPEN : CLOSED
    const opensByItself = is_open === CLOSED && Number(form.is_auto_open) === 1
    const opensAt = opensByItself ? readDate(form.auto_open_time) : undefined
    const times = Number(form.type) === types.ranges ? rangesIn(form.time_quantum) : undefined
    world.editions.save(EDITION, form.edition, () =>
      world.shops.openMall({ is_open, opensAt, hours: times && { days: [], times } }),
    )
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers<'app_admin'>
