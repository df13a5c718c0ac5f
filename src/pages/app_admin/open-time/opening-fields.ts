/*
 * Describes the form for opening hours as a list of fields whose visibility depends on the record.
 * Closing the shop reveals the switch for automatic opening, and that switch reveals the time; the
 * custom ranges depend on the type alone.
 */
import type { Edited, Field } from '@/composables/desk/fields'
import { DAY, localDate } from '@/domain/dates'
import { is } from '@/domain/flags'

const types = { always: 1, ranges: 2 }
const OPENING = '10:00:00'

type Opening = Edited<'app_admin.open_time_edit'>

const isClosed = ({ is_open }: Opening) => !is(is_open)

/** When the mall is open, as seen from now. */
export function openingFields(now: number): Field<Opening>[] {
  // At 15:00 today this gives 10:00 today, where the choice of a moment starts, and 10:00
  // tomorrow, which is the suggestion.
  const [today, tomorrow] = [0, DAY].map((later) => `${localDate(now + later)} ${OPENING}`)
  return [
    { kind: 'switch', key: 'is_open', title: '营业中', off: '2', note: '关闭后商城商品暂停下单' },
    {
      kind: 'switch',
      key: 'is_auto_open',
      title: '定时恢复营业',
      when: isClosed,
      take(is_auto_open, record) {
        // A time that is already in the record is kept; only an empty one becomes tomorrow's
        // opening.
        Object.assign(record, { is_auto_open, auto_open_time: record.auto_open_time || tomorrow })
      },
    },
    {
      kind: 'moment',
      key: 'auto_open_time',
      title: '恢复时间',
      from: today,
      when: (record) => isClosed(record) && is(record.is_auto_open),
    },
    {
      kind: 'choice',
      key: 'type',
      title: '营业时间',
      options: [
        { value: types.always, label: '全天' },
        { value: types.ranges, label: '自定义' },
      ],
    },
    { kind: 'ranges', key: 'time_quantum', title: '时间段', from: OPENING, when: ({ type }) => is(type, types.ranges) },
  ]
}
