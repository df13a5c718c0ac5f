import { api } from '@/core/api'
import { request } from '@/core/request'
import { token } from '@/core/token'
import type { UserInfo } from '@/domain/user'
import { store } from '@/store'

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
      const asker = token.get()
      const answer = await request({ url: api.user.config }).catch(() => undefined)
      const layout = answer?.code === 0 && answer.data?.config?.user_center
      if (!layout) return
      store.commit('userCenter/data', layout)
      if (asker === token.get()) store.commit('userCenter/userInfo', answer.data.user_info)
    },
  },
}
