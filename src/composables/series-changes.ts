import { toRaw, watch } from 'vue'
import { useCountdown } from '@/composables/page/countdown'
import { readDate, SECOND } from '@/domain/dates'
import type { BoxSeries } from '@/domain/draws/series'
import { serverNow } from '@/kit/clock'

/** When a series opens or leaves the shelf; 0 while neither is known. */
function changeOf({ fore_time, end_timestamp }: BoxSeries): number {
  const left = Number(end_timestamp) || 0
  return readDate(fore_time) || (left > 0 ? serverNow() + left * SECOND : 0)
}

/** Lists anew what opens or leaves the shelf while somebody looks at the list. */
export function useSeriesChanges(list: { rows: BoxSeries[]; refresh(): unknown }): void {
  const next = useCountdown()
  /** The time left counts from the answer on. */
  const changes = new WeakMap<BoxSeries, number>()

  watch(
    () => list.rows,
    (rows) => {
      for (const row of rows.map(toRaw)) if (!changes.has(row)) changes.set(row, changeOf(row))
      const coming = rows.map((row) => changes.get(toRaw(row)) ?? 0).filter((at) => at > serverNow())
      if (coming.length) next.start(Math.min(...coming) + SECOND, () => void list.refresh())
      else next.stop()
    },
  )
}
