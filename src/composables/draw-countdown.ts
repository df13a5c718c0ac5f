import { computed } from 'vue'
import { readDate } from '@/domain/dates'
import { useCountdown } from './countdown'

/** The time until the winners of a card are drawn, in words. */
export function useDrawCountdown() {
  const countdown = useCountdown({ days: true })
  return {
    words: computed(() => {
      const { days, hours, minutes, seconds } = countdown
      return `距开奖 ${Number(days)}天${hours}时${minutes}分${seconds}秒`
    }),
    start: (end_time: string | undefined, onDrawn?: () => void) => countdown.start(readDate(end_time), onDrawn),
    stop: countdown.stop,
  }
}
