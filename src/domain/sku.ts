import type { AttrGroup, GoodsDetail, Sku } from './goods'

/** The value that somebody has chosen in each attribute group, by the group's id. */
export type AttrChoice = Record<string, number | string>

/** Goods without attributes have one combination, which may come without a list. */
const valuesOf = ({ attr_list }: Pick<Sku, 'attr_list'>) => attr_list ?? []

const has = (sku: Sku, choice: AttrChoice, besides?: number) =>
  valuesOf(sku).every(({ attr_group_id, attr_id }) => {
    const chosen = choice[attr_group_id]
    return attr_group_id === besides || chosen === undefined || Number(chosen) === Number(attr_id)
  })

export const choiceOf = (sku: Pick<Sku, 'attr_list'>): AttrChoice =>
  Object.fromEntries(valuesOf(sku).map(({ attr_group_id, attr_id }) => [attr_group_id, attr_id]))

/** What a choice that may not be whole yet still leaves open. */
export const matchingSkus = (skus: readonly Sku[], choice: AttrChoice): Sku[] => skus.filter((sku) => has(sku, choice))

/** The first group in which nothing is chosen. */
export const openGroup = (groups: readonly AttrGroup[], choice: AttrChoice): AttrGroup | undefined =>
  groups.find(({ attr_group_id }) => choice[attr_group_id] === undefined)

/** Whether a value would leave nothing in stock beside what is chosen in the other groups. */
export const isOutOfStock = (skus: readonly Sku[], choice: AttrChoice, group: number, value: number): boolean =>
  !skus.some((sku) => Number(sku.stock) > 0 && has(sku, choice, group) && has(sku, { [group]: value }))

/** How many pieces one order may have. */
export function mostToBuy(stock: number, limit?: GoodsDetail['limit_buy'] | null): number {
  const most = Number(limit?.value)
  return Number(limit?.status) === 1 && most > 0 ? Math.min(stock, most) : stock
}
