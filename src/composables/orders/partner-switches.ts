/*
 * Fetches the partner's settings and writes three of them to the phone's storage; any code but ok
 * is told to the person and leaves the stored values untouched.
 */
import { tell } from '@/composables/asking/action'
import { api } from '@/core/asking/api'
import { need } from '@/core/asking/until-there'
import { codes } from '@/domain/api-response'
import { is } from '@/domain/flags'
import { phone } from '@/kit'

/** Keeps what the partner offers at present for the pages that follow. */
export async function keepSwitches(): Promise<void> {
  const answer = await need({ url: api.jd.jd_config, shape: {} })
  if (answer.code !== codes.ok) return tell(answer.msg)
  phone.storage.set('switchBalance', answer.data.balance_purchase)
  phone.storage.set('switchExchange', is(answer.data.exchange))
  // Stored as the number 1 or 0, whereas `switchBalance` is stored just as it came.
  phone.storage.set('switchCancelOrder', is(answer.data.cance_order) ? 1 : 0)
}
