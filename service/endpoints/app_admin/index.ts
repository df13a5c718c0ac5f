import type { Handlers } from '../../handler'
import { boxes } from './boxes'
import { figures } from './figures'
import { orders } from './orders'
import { series } from './series'

/** The merchant's desk. `access.ts` lets nobody else in. */
export const app_admin = { ...series, ...boxes, ...figures, ...orders } satisfies Handlers<'app_admin'>
