/*
 * Gives the list component a generic signature, so that the row type of `list` also holds for
 * `actions`, `id` and the row in the slot. The cast concerns types alone and leaves the component
 * as it is.
 */
import type { Drawn } from '@/components/basic-component/lists/list-of'
import type { PagedList } from '@/composables/asking/paged-list'
import List, { type RowAction } from './desk-list.vue'

export type { RowAction }

interface Props<Row> {
  list: PagedList<Row, any, any>
  actions?: (row: Row) => RowAction[]
  menu?: boolean
  id?: keyof Row & string
  none?: string
  nonePicture?: string
}

/** Its slot knows what the rows are, as with `ListOf`. */
export default List as unknown as <Row>(props: Props<Row>, context?: any) => Drawn<Props<Row>, { row: Row; place: number }>
