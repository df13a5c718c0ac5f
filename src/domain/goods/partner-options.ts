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

/** Every goods of a family with the labels that it carries. */
export function carriedLabels(options: readonly PartnerDimension[]): Map<string, PartnerChoice> {
  const family = new Map<string, PartnerChoice>()
  for (const { dim, saleLabelMap } of options)
    for (const [key, { skuIdSet }] of Object.entries(saleLabelMap))
      for (const id of skuIdSet) family.set(String(id), Object.assign(family.get(String(id)) ?? {}, { [dim]: key }))
  return family
}

export const labelKey = (dim: PartnerDimension['dim'], key: string): string => `${dim}/${key}`

/** What a tap on each label, by `labelKey`, leads to beside what else is chosen. */
export function leadsTo(family: Map<string, PartnerChoice>, choice: PartnerChoice): Map<string, string[]> {
  const found = new Map<string, string[]>()
  for (const [sku, labels] of family) {
    const others = Object.keys(labels).filter((dim) => choice[dim] !== undefined && choice[dim] !== labels[dim])
    if (others.length > 1) continue
    for (const dim of others.length ? others : Object.keys(labels)) {
      const skus = found.get(labelKey(dim, labels[dim]))
      if (skus) skus.push(sku)
      else found.set(labelKey(dim, labels[dim]), [sku])
    }
  }
  return found
}
