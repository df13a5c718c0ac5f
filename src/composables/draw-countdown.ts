import { computed } from 'vue'
import { useCountdown } from '@/composables/page/countdown'
import { readDate } from '@/domain/dates'

/** The time until the winners of a card are drawn, in words. */
export function useDrawCountdown() {
  const countdown = useCountdown({ days: true })
  return {
    words: computed(() => {
      const { days, hours, minutes, seconds } = countdown
      return `距开奖 ${Number(days)}天${hours}时${minutes}分${seconds}秒`
    }),
    /** Until they are, `ask` looks whether it has happened. */
    start: (end_time: string | undefined, ask: () => unknown): void => countdown.waitFor(readDate(end_time), ask),
    stop: countdown.stop,
  }
}
