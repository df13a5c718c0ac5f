import { DEEDS, deeds } from '@/core/asking/deeds'
import { SEARCHES, searches } from '@/core/searches'
import { phone } from '@/kit'
import { ENDED_LOGINS } from './ended-logins'
import { endLogin } from './session'

/** The account is gone for good, and so is everything that this phone kept of it. What it keeps of others stays. */
export async function leaveForGood(user_id?: number): Promise<void> {
  deeds.end((deed) => deed.user_id === user_id)
  searches.forget(String(user_id))
  phone.storage.clear([DEEDS, SEARCHES, ENDED_LOGINS])
  await endLogin()
}
