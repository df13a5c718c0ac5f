import type { Handlers } from '../handler'
import { districts } from '../world/districts'

export const defaults = {
  district: () => ({ list: districts }),
} satisfies Handlers<'default'>
