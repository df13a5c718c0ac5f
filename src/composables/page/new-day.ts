import { reactive } from 'vue'
import { localDate, SECOND } from '@/domain/dates'
import { serverNow } from '@/kit/clock'
import { onPage } from '@/kit/page-hooks'
import { useLife } from './life'
import { useShown } from './shown'

/** The phone may be a little ahead of the servers, where the day has to have begun, too. */
const CAUTION = SECOND

/**
 * What holds for a day is shown anew when the next one begins: at midnight, or as soon as the page is in front again.
 * Gives the present day, "2026-12-31".
 */
export function useNewDay(renew = () => {}): { readonly today: string } {
  const life = useLife()
  const shown = useShown()
  const present = () => localDate(serverNow() - CAUTION)
  const day = reactive({ today: present() })
  // A phone whose clock was changed takes another day for today, until the next answer.
  function look(): void {
    const today = present()
    if (today === day.today || !shown.isShown()) return
    day.today = today
    renew()
  }
  life.every(SECOND, look)
  onPage('show', look)
  return day
}
