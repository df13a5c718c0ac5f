import { watch } from 'vue'
import { token } from '@/core/logins/token'
import { phone } from '@/kit'
import { onPage, usePage } from '@/kit/page-hooks'
import { topPage } from '@/kit/stack'
import { store } from '@/store'

/** Whoever comes back to a login page after a login is led on to where they were before it, also from one in another window. */
export function useLoginPage(): void {
  const page = usePage()
  const before = token.get()
  const leadOn = () => {
    if (page === topPage() && token.get() && token.get() !== before) phone.pages.back()
  }
  onPage('show', leadOn)
  // A login of this window has already led away by then.
  watch(() => store.state.user.accessToken, leadOn)
}
