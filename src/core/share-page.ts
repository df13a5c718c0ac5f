import { insist } from '@/core/asking/insist'
import { user } from '@/core/logins/user'
import { phone } from '@/kit'
import type { ShareContent } from '@/kit/other-apps'
import { callHook, topPage } from '@/kit/stack'
import { store } from '@/store'

/** Who is logged in; 0 for a stranger. Rejects when nobody says so. */
export async function ownId(): Promise<number | string> {
  if (!user.isLogin()) return 0
  const { options } = store.state.user.info ?? (await insist(() => user.getInfo()))
  return options.user_id
}

/**
 * Shares the page on top: its `onShareAppMessage` hook says what, at once or later. The link names who sends it, so that what it
 * brings counts for them.
 */
export async function sharePage(): Promise<void> {
  const page = topPage()
  await ownId()
  if (!page || page !== topPage()) return
  const plain = { title: page.window.navigationBarTitleText || 'vexo购', path: page.address }
  const own = (await callHook(page, 'onShareAppMessage', { from: 'button' })) as ShareContent | undefined
  await phone.sharing.share({ ...plain, ...own })
}
