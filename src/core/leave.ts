import { phone } from '@/kit'
import { ENDED_LOGINS } from './ended-logins'
import { OPEN_ORDERS, openOrders } from './open-orders'
import { SEARCHES, searches } from './searches'
import { endLogin } from './session'

/** The account is gone for good, and so is everything that this phone kept of it. What it keeps of others stays. */
export async function leaveForGood(user_id?: number): Promise<void> {
  openOrders.forget(user_id)
  searches.forget(String(user_id))
  phone.storage.clear([OPEN_ORDERS, SEARCHES, ENDED_LOGINS])
  await endLogin()
}
