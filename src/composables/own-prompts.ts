import { hideLoading } from '@/core/loading'
import { onPage } from '@/kit/page-hooks'
import { store } from '@/store'

/**
 * The login popup belongs to the page that asked for it: it rests while another page lies on top,
 * and the next page starts afresh. So does the loading layer.
 */
export function useOwnPrompts(): void {
  let resting = false
  onPage('hide', () => {
    resting = store.state.user.needLoginPop
    store.commit('user/NeedLoginPop', false)
    hideLoading()
  })
  onPage('show', () => {
    if (resting) store.commit('user/NeedLoginPop', true)
    resting = false
  })
  onPage('unload', () => {
    store.commit('user/changeLoginPop', true)
    store.commit('user/IsAutoBack', true)
    store.commit('user/NeedLoginPop', false)
    hideLoading()
  })
}
