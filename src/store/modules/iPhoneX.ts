/*
 * Works out from the system info how much room to leave at the bottom and at the top. One action
 * sets the three fields together, and the getters only read them, so they are zero or false until
 * it has run.
 */
import type { SystemInfo } from '@/kit/device'

const initial = () => ({ XBoolean: false, bottom: 0, navigation: 0 })

type State = ReturnType<typeof initial>

const TITLE_BAR = 44

/** The room that a notched phone keeps free. */
export const iPhoneX = {
  state: initial,
  getters: {
    getBotHeight: (state: State): number => state.bottom,
    getNavHei: (state: State): number => state.navigation,
    getEmpty: (state: State): number => state.bottom,
    getBoolEmpty: (state: State): boolean => state.XBoolean,
  },
  actions: {
    async setIphone({ state }: { state: State }, { safeAreaBottom, statusBarHeight }: SystemInfo): Promise<void> {
      // The inset at the bottom alone decides; a high status bar without one doesn't count.
      state.XBoolean = safeAreaBottom > 0
      state.bottom = safeAreaBottom
      // A status bar of 44 gives 88, one of 24 gives 68.
      state.navigation = statusBarHeight + TITLE_BAR
    },
  },
}
