/*
 * Loads the layout of the user centre together with the person shown there. The two are committed
 * separately, since the layout may be used by anybody while the person belongs to one login.
 */
import type { UserInfo } from '@/domain/people/user'
import { store } from '@/store'
import { services } from '../services'

const initial = () => ({
  /** The layout of the user centre. */
  data: {} as Record<string, any>,
  userInfo: null as UserInfo | null,
})

type State = ReturnType<typeof initial>

export const userCenter = {
  state: initial,
  getters: {
    data: (state: State): State['data'] => state.data,
    userCenter: (state: State): State['data'] => state.data,
  },
  mutations: {
    data(state: State, value: State['data']): void {
      state.data = value
    },
    userInfo(state: State, value: State['userInfo']): void {
      state.userInfo = value
    },
  },
  actions: {
    async data(): Promise<void> {
      // Remembered before the wait, because somebody may log in or out while the answer is on its
      // way.
      const asker = store.state.user.accessToken
      const centre = await services.user.getCentre()
      // Without an answer both layout and person stay as they were. A rejection isn't caught here
      // and reaches whoever dispatched.
      if (!centre) return
      store.commit('userCenter/data', centre.layout)
      // An answer asked for under another token would show the wrong person, so it is dropped.
      if (asker === store.state.user.accessToken) store.commit('userCenter/userInfo', centre.info)
    },
  },
}
