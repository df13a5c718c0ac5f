/*
 * Lists what is still to come: series about to open, boxes to be refilled, and series that open
 * only at certain hours. Refills come from the calendar and the rest from the shelves, in both
 * cases only what is for this person. Each source is brought to the same shape before it is cut
 * into pages and turned into records.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import { pageOf, type Call } from '../../handler'
import { seriesRecord } from '../../records/draws'
import { weekDays } from '../../world/draws/calendar'
import { announced, isFor } from '../../world/draws/series'
import { seriesFor } from './boxes'

const REPLACED = 1
const DAILY = 2

/** "10-03 10:00" */
const shortTime = (time: number) => localDateTime(time).slice(5, 16)

export const forecastLists = {
  /** What comes: new series (0), boxes in place of empty ones (1), or the new boxes of every day (2). */
  extraFore(call: Call<{ appid: Value; type: Value; page: Value }>) {
    const { world, number } = call
    const { calendar } = world.lottery
    const kind = number('type')
    // Any type other than 1 and 2 gives the new series. The calendar knows nothing of the person,
    // so refills are filtered with isFor here, while seriesFor has done that already. The sort
    // works on the array from filter and leaves the shelves in their order.
    const coming =
      kind === REPLACED || kind === DAILY
        ? calendar
            .refills(kind === DAILY ? 'daily' : 'replacement')
            .filter(({ series }) => isFor(series, call.account))
            .map(({ series, at, boxes }) => ({ series, at, box_num: boxes }))
        : seriesFor(call)
            .filter(({ status }) => status === announced)
            .sort((one, other) => one.opensAt - other.opensAt)
            .map((series) => ({ series, at: series.opensAt, box_num: series.boxes }))
    // The fields after the spread win over those of the same name in the series record, so box_num
    // is the number of coming boxes.
    return pageOf(coming, number('page', 1)).rows.map(({ series, at, box_num }) => ({
      ...seriesRecord(world, series),
      series_id: series.id,
      fore_time: shortTime(at),
      box_num,
    }))
  },

  /** Series that open at certain hours: 1 on some days of the week, 0 on every day. */
  extraForeTiming(call: Call<{ appid: Value; page: Value }>) {
    const { world, number } = call
    const timed = seriesFor(call).filter(({ hours }) => hours)
    // An empty list of days means every day, hence type 0. The times go out as a JSON string
    // inside the answer, so the app has to parse them separately.
    return pageOf(timed, number('page', 1)).rows.map((series) => ({
      ...seriesRecord(world, series),
      series_id: series.id,
      type: series.hours?.days.length ? 1 : 0,
      week_name: weekDays(series),
      time_quantum: JSON.stringify(series.hours?.times),
    }))
  },
}
