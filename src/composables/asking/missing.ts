import { codes, type ApiResponse } from '@/domain/api-response'

/** Whether something from the servers did not come, and why: `load-again` and `missing-record` tell people. */
export interface Missing {
  failed: boolean
  /** Why the servers keep it back, in their words; empty when the answer was lost. */
  refusal: string
  /** It failed because nobody is logged in. */
  needsLogin: boolean
}

export const notMissing: Readonly<Missing> = { failed: false, refusal: '', needsLogin: false }

/** After a refusal, or a lost answer. */
export function whyMissing({ code, msg }: Partial<ApiResponse>): Missing {
  const needsLogin = code === codes.loggedOut
  return { failed: true, refusal: (code && !needsLogin && msg) || '', needsLogin }
}
