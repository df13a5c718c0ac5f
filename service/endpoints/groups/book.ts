/*
 * Offers the list of stores under the name book.
 */
import type { Handlers } from '../../handler'
import { store_list } from '../stores'

export const book = { store_list } satisfies Handlers
