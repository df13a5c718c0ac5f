import type { Handlers } from '../../handler'
import { applications } from './applications'
import { boardLists } from './boards'
import { boxes } from './boxes'
import { cash } from './cash'
import { categories } from './categories'
import { comments } from './comments'
import { figures } from './figures'
import { goods } from './goods'
import { messages } from './messages'
import { opening } from './opening'
import { orders } from './orders'
import { pay } from './pay'
import { series } from './series'
import { setting } from './setting'
import { shipping } from './shipping'
import { users } from './users'

/** The merchant's desk. `access.ts` lets nobody else in. */
export const app_admin = {
  ...series,
  ...boxes,
  ...categories,
  ...figures,
  ...goods,
  ...boardLists,
  ...orders,
  ...shipping,
  ...cash,
  ...messages,
  ...pay,
  ...users,
  ...comments,
  ...opening,
  ...setting,
  ...applications,
} satisfies Handlers
