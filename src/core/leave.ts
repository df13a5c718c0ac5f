import { phone } from '@/kit'
import { DEEDS, deeds } from './deeds'
import { ENDED_LOGINS } from './ended-logins'
import { SEARCHES, searches } from './searches'
import { endLogin } from './session'

/** The account is gone for good, and so is everything that this phone kept of it. What it keeps of others stays. */
export async function leaveForGood(user_id?: number): Promise<void> {
  deeds.end((deed) => deed.user_id === user_id)
  searches.forget(String(user_id))
  phone.storage.clear([DEEDS, SEARCHES, ENDED_LOGINS])
  await endLogin()
}
