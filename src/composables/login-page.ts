import { token } from '@/core/token'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'

/** Whoever comes back to a login page after a login is led on to where they were before it. */
export function useLoginPage(): void {
  const before = token.get()
  onPage('show', () => {
    if (token.get() && token.get() !== before) phone.pages.back()
  })
}
