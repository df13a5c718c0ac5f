import type { UserInfo } from '@/domain/people/user'
import { store } from '@/store'
import { services } from '../services'

const initial = () => ({
  // The login prompt of the page on top, as `core/logins/login-prompt` has it.
  /** A page may forbid it. */
  isShowLoginPop: true,
  needLoginPop: false,
  showLoginModal: false,
  /** Declining it goes back a page. */
  isAutoBack: false,
  showPhoneModal: false,
  showRealNameModal: false,
  accessToken: '',
  info: null as UserInfo | null,
  /** The record has changed on the servers, and the new one is not here yet. */
  isOutdated: false,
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
  /** Whom the app has already asked for a phone number in this run. */
  askedForPhone: 0,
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
    info(state: State, record: UserInfo | null): void {
      state.info = record
      state.isOutdated = false
    },
    isOutdated: set('isOutdated'),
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
    /** Raises the login prompt when there is no token, and ends when there is one or the person does not want to. */
    async accessToken(): Promise<void> {
      await services.user.getAccessToken().catch(() => {})
    },
    async info({ state }: { state: State }, options?: { refresh?: boolean }): Promise<void> {
      const record = await services.user.getInfo(options).catch(() => undefined)
      if (!record) return
      const wantsPhone = Number(store.state.mallConfig.mallSetting.isMobileAuth) === 1
      if (!wantsPhone || record.mobile || state.askedForPhone === record.user_id) return
      state.askedForPhone = record.user_id
      store.commit('user/showPhoneModal', true)
    },
    async refresh(): Promise<void> {
      await store.dispatch('user/info', { refresh: true })
    },
    async logout(): Promise<void> {
      services.token.set('')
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
