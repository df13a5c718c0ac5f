import { api } from '@/core/asking/api'
import { need } from '@/core/asking/until-there'
import type { Endpoint } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { phone } from '@/kit'
import { perRun } from '@/kit/run'
import { store } from '@/store'
import { token } from './token'

/** An endpoint that knows whether the person is new, and whether its refusal counts as new. */
export interface NewUserSource {
  url: Endpoint<Record<string, number>>
  field: 'isNew' | 'is_new'
  elseNew: boolean
}

export const fromHome: NewUserSource = { url: api.newHome.userNew, field: 'isNew', elseNew: true }

/** Whose answer has been asked for: a login, or nobody's. */
const run = perRun(() => ({ asked: undefined as string | undefined }))

/** New people see other offers. */
export async function askWhetherNew({ url, field, elseNew } = fromHome): Promise<void> {
  const asker = (run.asked = token.get())
  const answer = await need({ url, shape: { [field]: 0 } })
  if (asker !== token.get() || (answer.code !== codes.ok && !elseNew)) return
  const isNew = answer.code === codes.ok ? answer.data[field] : 1
  phone.storage.set('is_new_user', isNew)
  void store.dispatch('cart/is_new_user', isNew)
}

/** For pages on which nobody else has asked. */
export function knowWhetherNew(): void {
  if (run.asked !== token.get()) void askWhetherNew()
}
