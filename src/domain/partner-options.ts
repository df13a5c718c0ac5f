import type { PartnerDimension, PartnerLabel } from './partner-goods'

/** What is chosen in each option, as the keys of its labels by the option's key. */
export type PartnerChoice = Record<string, string>

const isIn = ({ skuIdSet }: PartnerLabel, sku: string) => skuIdSet.some((id) => String(id) === sku)

/** The labels that a goods carries, or else those that the partner has marked. */
export const choiceOf = (options: readonly PartnerDimension[], sku: string): PartnerChoice =>
  Object.fromEntries(
    options.flatMap(({ dim, saleLabelMap }) => {
      const labels = Object.entries(saleLabelMap)
      const chosen = labels.find(([, label]) => isIn(label, sku)) ?? labels.find(([, label]) => label.selected)
      return chosen ? [[dim, chosen[0]]] : []
    }),
  )

export const chosenLabels = (options: readonly PartnerDimension[], choice: PartnerChoice): PartnerLabel[] =>
  options.flatMap(({ dim, saleLabelMap }) => saleLabelMap[choice[dim]] ?? [])

/** The goods that carry everything chosen: none where a combination is not made, several where something is left open. */
export function skusOf(options: readonly PartnerDimension[], choice: PartnerChoice): string[] {
  const [first, ...others] = chosenLabels(options, choice)
  if (!first) return []
  const sets = others.map(({ skuIdSet }) => new Set(skuIdSet.map(String)))
  return first.skuIdSet.map(String).filter((sku) => sets.every((set) => set.has(sku)))
}

/** What would be chosen after a tap on a label. */
export const withLabel = (choice: PartnerChoice, { dim }: PartnerDimension, key: string): PartnerChoice => ({
  ...choice,
  [dim]: key,
})
