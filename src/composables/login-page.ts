import { ref, watch, type Ref } from 'vue'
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

/** Whether somebody can log in through WeChat here. iPhones don't offer it; as long as nobody knows, the tap will tell. */
export function useWechatLogin(): Ref<boolean> {
  const isOffered = ref(phone.device.systemInfo().platform !== 'ios')
  const look = async () => {
    const found = await phone.logins.providers().catch(() => undefined)
    if (found) isOffered.value = found.includes('weixin')
  }
  if (isOffered.value) void look()
  return isOffered
}
