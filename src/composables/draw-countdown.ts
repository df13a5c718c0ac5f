import { computed } from 'vue'
import { readDate } from '@/domain/dates'
import { serverNow } from '@/kit/clock'
import { useCountdown } from './countdown'

/** The time until the winners of a card are drawn, in words. */
export function useDrawCountdown() {
  const countdown = useCountdown({ days: true })
  return {
    words: computed(() => {
      const { days, hours, minutes, seconds } = countdown
      return `距开奖 ${Number(days)}天${hours}时${minutes}分${seconds}秒`
    }),
    start(end_time: string | undefined, onDrawn?: () => void): void {
      const end = readDate(end_time)
      // Whoever is late with the draw is not asked about it without end.
      countdown.start(end, end > serverNow() ? onDrawn : undefined)
    },
    stop: countdown.stop,
  }
}
