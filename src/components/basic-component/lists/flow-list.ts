/*
 * Gives the flow list the type `ListOf`, so that its slot knows the items; nothing changes at run
 * time.
 */
import List from './flow-list.vue'
import type { ListOf } from './list-of'

export default List as unknown as ListOf
