/*
 * Gives the long list the type `ListOf` with its own props, of which `rowHeight` is required and
 * `columns` is not.
 */
import type { ListOf } from './list-of'
import List from './long-list.vue'

export default List as unknown as ListOf<{ columns?: number; rowHeight: number }>
