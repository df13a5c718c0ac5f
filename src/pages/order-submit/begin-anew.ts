import { phone } from '@/kit'
import type { QueryInput } from '@/kit/query'

const CHECKOUT = 'pages/order-submit/order-submit'

/**
 * Goes back to a checkout whose form is gone, after a reload: it begins anew with what was chosen for it. False where the form
 * is still there.
 */
export function beginAnew(chosen: QueryInput): boolean {
  const below = phone.pages.stack().at(-2)
  if (below?.route !== CHECKOUT || below.vm) return false
  phone.pages.back()
  void phone.pages.redirect(`/${CHECKOUT}`, { ...below.options, ...chosen })
  return true
}
