import { ACCESS_TOKEN } from '@/core/asking/client-headers'
import { DEEDS } from '@/core/asking/deeds'
import { ENDED_LOGINS } from '@/core/logins/ended-logins'
import { phone } from '@/kit'
import { store } from '@/store'

/** Empties the app's storage after asking. The person stays logged in, and still learns what becomes of what they have begun. */
export async function clearCache(): Promise<void> {
  const { confirm } = await phone.feedback.showModal({
    content: '确定要清理缓存？',
    cancelText: '取消',
    confirmText: '确认',
  })
  if (!confirm) return
  phone.storage.clear([ACCESS_TOKEN, DEEDS, ENDED_LOGINS])
  void store.dispatch('cart/is_edit', false)
  void store.dispatch('mallConfig/actionResetConfig')
  // In place: storage keeps no record of them, so that the next start begins with the defaults.
  for (const display of Object.values(store.state.open.featureOpen)) Object.assign(display, { isShow: true, isSet: false })
  phone.feedback.showToast({ title: '清理完成', duration: 1000 })
}
