/*
 * Turns the height of the status bar into a CSS length that pages read through a getter. The
 * device is asked only when the action or its mutation runs, so the length is an empty string
 * before that.
 */
import { phone as device } from '@/kit'
import { store } from '@/store'

const initial = () => ({ phoneNavHeight: '' })

type State = ReturnType<typeof initial>

export const phone = {
  state: initial,
  getters: {
    phoneHieght: (state: State): string => state.phoneNavHeight,
  },
  mutations: {
    SET_PHONE_NAME_MUT(state: State): void {
      const { statusBarHeight } = device.device.systemInfo()
      // Comes to twice the status bar less 30: 44 gives '58px' and 24 gives '18px'. A bar lower
      // than 15 would give a negative length.
      state.phoneNavHeight = `${statusBarHeight - 40 + statusBarHeight + 10}px`
    },
  },
  actions: {
    SET_PHONE_NAME_ACT: async (): Promise<void> => store.commit('phone/SET_PHONE_NAME_MUT'),
  },
}
