import { localDate, SECOND } from '@/domain/dates'
import { serverNow } from '@/kit/clock'
import { perRun } from '@/kit/run'
import { api } from './asking/api'
import { request } from './asking/request'
import { token } from './logins/token'

/** For whom they have been asked, and for which day. */
const run = perRun(() => ({ asked: '', coming: Promise.resolve() as Promise<unknown> }))
/** The phone may be a little ahead of the servers, where the day has to have begun, too. */
const present = () => `${token.get()} ${localDate(serverNow() - SECOND)}`

/** Some member cards bring something on every day on which their owner is here. */
export function fetchBenefits(): void {
  run.asked = present()
  run.coming = request({ url: api.question.monthlyAutoSend, method: 'POST' }).catch(() => (run.asked = ''))
}

/** For whoever has logged in since the app came to the front, has stayed past midnight, or hasn't been heard. */
export function missNoBenefits(): Promise<unknown> {
  if (run.asked !== present()) fetchBenefits()
  return run.coming
}
