import { phone } from '@/kit'
import type { QueryInput } from '@/kit/query'

/**
 * For pages on which something is chosen for the one below. After a reload nobody waits there for the choice: the page begins
 * anew, with `chosen` in its address or `handed` in memory. False where it is still there, or is none of the `routes`.
 */
export function beginAnew(routes: readonly string[], chosen: QueryInput, handed?: unknown): boolean {
  const below = phone.pages.stack().at(-2)
  if (!below || below.vm || !routes.includes(below.route)) return false
  phone.pages.back()
  void phone.pages.redirect(`/${below.route}`, { ...below.options, ...chosen }, handed)
  return true
}
