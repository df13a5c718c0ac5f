import { phone } from '@/kit'
import type { QueryInput } from '@/kit/query'

/** They keep in their addresses what was chosen. */
const checkouts = ['pages/order-submit/order-submit', 'plugins/blind_box/packing-boxes/packing-boxes']

/** After a reload nobody waits for the choice: the checkout below begins anew with it. False where it is still there. */
export function beginAnew(chosen: QueryInput): boolean {
  const below = phone.pages.stack().at(-2)
  if (!below || below.vm || !checkouts.includes(below.route)) return false
  phone.pages.back()
  void phone.pages.redirect(`/${below.route}`, { ...below.options, ...chosen })
  return true
}
