import { reactive } from 'vue'
import { dayStart, localDate, SECOND } from '@/domain/dates'
import { serverNow } from '@/kit/clock'
import { useCountdown } from './countdown'

/** The phone may be a little ahead of the servers, where the day has to have begun, too. */
const CAUTION = SECOND

/**
 * What holds for a day is shown anew when the next one begins: at midnight, or as soon as the page is in front again.
 * Gives the present day, "2026-12-31".
 */
export function useNewDay(renew = () => {}): { readonly today: string } {
  const countdown = useCountdown()
  const day = reactive({ today: '' })
  function begin(): void {
    day.today = localDate(serverNow())
    countdown.start(dayStart(serverNow(), 1) + CAUTION, () => {
      begin()
      renew()
    })
  }
  begin()
  return day
}
