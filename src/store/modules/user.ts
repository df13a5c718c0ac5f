import { token } from '@/core/token'
import { user as userService } from '@/core/user'
import type { UserInfo } from '@/domain/user'
import { store } from '@/store'

const initial = () => ({
  /** The login popup may show on this page. */
  isShowLoginPop: true,
  /** This page asks for the login popup. */
  needLoginPop: false,
  /** Cancelling the login popup goes back a page. */
  isAutoBack: true,
  showLoginModal: false,
  showPhoneModal: false,
  showRealNameModal: false,
  accessToken: token.get(),
  info: null as UserInfo | null,
  /** Who invited the person. */
  tempParentId: '' as string | number,
  loginPath: '',
  userConfigInfo: null as unknown,
  showAttention: false,
  showAttentionTwo: false,
  sign: '' as unknown,
  isSign: '' as unknown,
  loginModal: false,
  articleJump: '' as unknown,
})

type State = ReturnType<typeof initial>

const set =
  <Field extends keyof State>(field: Field) =>
  (state: State, value: State[Field]): void => {
    state[field] = value
  }

export const user = {
  state: initial,
  getters: {
    info: (state: State): UserInfo | null => state.info,
    headFrame: (state: State): string => state.info?.head_frame ?? '',
  },
  mutations: {
    changeLoginPop: set('isShowLoginPop'),
    NeedLoginPop: set('needLoginPop'),
    IsAutoBack: set('isAutoBack'),
    loginPath: set('loginPath'),
    accessToken: set('accessToken'),
    info: set('info'),
    showLoginModal: set('showLoginModal'),
    showPhoneModal: set('showPhoneModal'),
    showRealNameModal: set('showRealNameModal'),
    tempParentId: set('tempParentId'),
    showAttention: set('showAttention'),
    showAttentionTwo: set('showAttentionTwo'),
    sign: set('sign'),
    isSign: set('isSign'),
    userConfigCommit: set('userConfigInfo'),
    ARTICLE_JUMP: set('articleJump'),
    LOGIN_MODAL_CLOSE_MUT(state: State): void {
      state.loginModal = false
    },
  },
  actions: {
    /** Raises the login popup when there is no token, and ends when there is one or the person does not want to. */
    async accessToken(): Promise<void> {
      await userService.getAccessToken().catch(() => {})
    },
    async info(_: unknown, options?: { refresh?: boolean }): Promise<void> {
      const record = await userService.getInfo(options).catch(() => undefined)
      if (record) store.commit('user/info', record)
    },
    async refresh(): Promise<void> {
      await store.dispatch('user/info', { refresh: true })
    },
    async logout(): Promise<void> {
      if (token.get()) token.set('')
      store.commit('user/info', null)
    },
    async phone(_: unknown, show: boolean): Promise<void> {
      store.commit('user/showPhoneModal', show)
    },
    async setTempParentId(_: unknown, id: string | number): Promise<void> {
      store.commit('user/tempParentId', id)
    },
    /** Nothing in the app reads a configuration of its own for the user. */
    async userConfigAction(): Promise<void> {},
  },
}
