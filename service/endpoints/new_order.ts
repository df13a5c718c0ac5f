/*
 * Offers the list and the page of own orders under this name.
 */
import type { Handlers } from '../handler'
import { ownOrderLists } from './own-orders'

export const new_order = { ...ownOrderLists } satisfies Handlers<'new_order'>
