import type { Handlers } from '../../handler'
import { boxes } from './boxes'
import { series } from './series'

/** The merchant's desk. `access.ts` lets nobody else in. */
export const app_admin = { ...series, ...boxes } satisfies Handlers<'app_admin'>
