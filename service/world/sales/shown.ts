import type { PricePart } from '../../../src/domain/sales/price'
import { refuse } from '../refusal'

/** What somebody saw of a price before they agreed: all that is asked now, and whatever else the page names. In cents; points whole. */
export type Shown = Partial<Record<'due' | PricePart, number>>

/** What was shown is what is taken; everything else is refused. */
export function holdTo(shown: Shown, price: Shown): void {
  for (const name in shown) if (shown[name as keyof Shown] !== price[name as keyof Shown]) refuse('价格已变化，请重新确认')
}
