/*
 * Takes in the measurements of the device and a few settings of the page shell. There are no
 * mutations: the actions write straight to the state they are handed, so changes come by dispatch.
 */
import type { SystemInfo } from '@/kit/device'

const initial = () => ({
  systemInfo: {} as Partial<SystemInfo>,
  mBarHeight: 0,
  imageWidth: 0,
  iphone: false,
  tabBarBoolean: true,
  promptBox: { show: false, text: '' },
  reportAndError: { boolean: false, content: '' },
})

type State = ReturnType<typeof initial>
type Context = { state: State }

/** What the phone is like, and the page shell's prompt box and error report. */
export const gConfig = {
  state: initial,
  actions: {
    async setSystemInfo({ state }: Context, info: SystemInfo): Promise<void> {
      state.systemInfo = info
      // Both fields are derived from `info` here and nowhere else, so a system info set by another
      // way would leave them outdated.
      state.mBarHeight = info.statusBarHeight
      state.iphone = info.platform === 'ios'
    },
    async setImageWidth({ state }: Context, width: number): Promise<void> {
      state.imageWidth = width
    },
    async setTabBarBoolean({ state }: Context, shown: boolean): Promise<void> {
      state.tabBarBoolean = shown
    },
  },
}
