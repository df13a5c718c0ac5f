import { defaultLimitUser } from '../../src/domain/user'
import type { Handlers } from '../handler'

export const index = {
  new_config: () => defaultLimitUser(),
  /** Code 0 lets the app offer the partner's mini program. */
  mode: () => null,
} satisfies Handlers<'index'>
