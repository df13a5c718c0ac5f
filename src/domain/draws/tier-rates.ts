import { GIVEN_AWAY } from './chances'
import type { PrizeTier } from './draw'

export interface TierRate {
  kinds: string
  kinds_name: string
  /** In percent; nothing for tiers that are given away and not drawn. */
  rate?: number
}

const DIGITS = 3

/** How likely each tier is: the chances of its prizes together, in the order of their first one. */
export function tierRates(prizes: readonly PrizeTier[]): TierRate[] {
  const tiers = new Map<string, TierRate & { hidden?: boolean }>()
  for (const { kinds, kinds_name, refresh_probability = '' } of prizes) {
    const tier = tiers.get(kinds) ?? { kinds, kinds_name, rate: 0 }
    tiers.set(kinds, tier)
    if (refresh_probability === GIVEN_AWAY) tier.hidden = true
    else tier.rate = (tier.rate ?? 0) + (parseFloat(refresh_probability) || 0)
  }
  return [...tiers.values()].map(({ hidden, rate, ...tier }) => ({
    ...tier,
    rate: hidden ? undefined : +(rate ?? 0).toFixed(DIGITS),
  }))
}
