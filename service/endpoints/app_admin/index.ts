import type { Handlers } from '../../handler'
import { boxes } from './boxes'
import { figures } from './figures'
import { series } from './series'

/** The merchant's desk. `access.ts` lets nobody else in. */
export const app_admin = { ...series, ...boxes, ...figures } satisfies Handlers<'app_admin'>
