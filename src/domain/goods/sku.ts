import type { AttrGroup, GoodsDetail, Sku } from './goods'

/** The value that somebody has chosen in each attribute group, by the group's id. */
export type AttrChoice = Record<string, number | string>

/** Goods without attributes have one combination, which may come without a list. */
const valuesOf = ({ attr_list }: Pick<Sku, 'attr_list'>) => attr_list ?? []

const isChosen = (choice: AttrChoice, { attr_group_id, attr_id }: Sku['attr_list'][number]) =>
  choice[attr_group_id] === undefined || Number(choice[attr_group_id]) === Number(attr_id)

export const choiceOf = (sku: Pick<Sku, 'attr_list'>): AttrChoice =>
  Object.fromEntries(valuesOf(sku).map(({ attr_group_id, attr_id }) => [attr_group_id, attr_id]))

/** What a choice that may not be whole yet still leaves open. */
export const matchingSkus = (skus: readonly Sku[], choice: AttrChoice): Sku[] =>
  skus.filter((sku) => valuesOf(sku).every((value) => isChosen(choice, value)))

/** The first group in which nothing is chosen. */
export const openGroup = (groups: readonly AttrGroup[], choice: AttrChoice): AttrGroup | undefined =>
  groups.find(({ attr_group_id }) => choice[attr_group_id] === undefined)

export const valueKey = (group: number | string, value: number | string): string => `${group}/${value}`

/** The values, by `valueKey`, that leave something in stock beside what is chosen in the other groups. */
export function valuesInStock(skus: readonly Sku[], choice: AttrChoice): Set<string> {
  const found = new Set<string>()
  for (const sku of skus) {
    if (Number(sku.stock) <= 0) continue
    const values = valuesOf(sku)
    const others = values.filter((value) => !isChosen(choice, value))
    // What differs from the choice in one group only is had by another choice there.
    const within = others.length ? others : values
    if (others.length <= 1) for (const { attr_group_id, attr_id } of within) found.add(valueKey(attr_group_id, attr_id))
  }
  return found
}

/** How many pieces one order may have. */
export function mostToBuy(stock: number, limit?: GoodsDetail['limit_buy'] | null): number {
  const most = Number(limit?.value)
  return Number(limit?.status) === 1 && most > 0 ? Math.min(stock, most) : stock
}
