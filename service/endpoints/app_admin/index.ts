import type { Handlers } from '../../handler'
import { series } from './series'

/** The merchant's desk. `access.ts` lets nobody else in. */
export const app_admin = { ...series } satisfies Handlers<'app_admin'>
