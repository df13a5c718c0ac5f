import type { AttrGroup, Sku } from '@/domain/goods/goods'

/** One combination of a goods' values. What else the servers keep with it goes back unchanged. */
export interface AttrSkuRow {
  attr_list: Sku['attr_list']
  price: number | string
  stock: number | string
  no: string
  weight: number | string
  [more: string]: unknown
}

/** One more than the last. */
export const nextId = (ids: readonly (number | string)[]): number => Number(ids.at(-1) ?? 0) + 1

const keyOf = (list: Sku['attr_list']) => list.map(({ attr_group_id, attr_id }) => `${attr_group_id}:${attr_id}`).join()

/** A row for every combination, in the groups' order. Those that were there keep what they hold. */
export function combine(groups: readonly AttrGroup[], known: readonly AttrSkuRow[]): AttrSkuRow[] {
  const rows = new Map(known.map((row) => [keyOf(row.attr_list), row]))
  const lists = groups.reduce<Sku['attr_list'][]>(
    (all, { attr_group_id, attr_group_name, attr_list }) =>
      all.flatMap((list) =>
        attr_list.map(({ attr_id, attr_name }) => [...list, { attr_group_id, attr_group_name, attr_id, attr_name }]),
      ),
    [[]],
  )
  return lists.map((attr_list) => ({ price: '', stock: '', no: '', weight: '', ...rows.get(keyOf(attr_list)), attr_list }))
}
