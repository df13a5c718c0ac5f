import { mustLogIn } from '@/domain/settings'
import { store } from '@/store'

/** Whether the page's shell has something for the person, or asks something of them. What can wait lets that go first. */
export function isPrompted(): boolean {
  const { mallConfig, page, user } = store.state
  const asksForLogin = user.showLoginModal && user.isShowLoginPop && mustLogIn(mallConfig.mallSetting)
  return page.coupon.list.length > 0 || user.showPhoneModal || user.showRealNameModal || asksForLogin
}
