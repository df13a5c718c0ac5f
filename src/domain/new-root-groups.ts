import type { Group } from './endpoints'

/** These groups live under the new API root, all others under the legacy one. */
export const newRootGroups: readonly Group[] = [
  'question',
  'new_recharge',
  'vexoPlay',
  'panicBuying',
  'new_order',
  'transfer',
  'new_integral',
  'vexo_shopping_market',
  'disassemble_cards',
  'newHome',
  'roll',
]
