/*
 * Keeps the shop's settings and hands them to pages through getters. `actionGetConfig` asks the
 * service and commits the answer, and `setConfig` then spreads its parts over the fields that the
 * getters read. Until then, and for parts that an answer leaves out, the values of `initial` hold,
 * so pages can be drawn before the settings are there. The limits of the current user come
 * separately, through `actionSetLimitUser`.
 */
import type { Flag } from '@/domain/flags'
import type { LimitUser } from '@/domain/people/user'
import {
  defaultTheme,
  type CommonImg,
  type FeatureSwitch,
  type MallConfig,
  type MallSetting,
  type NavBar,
  type ThemeColor,
} from '@/domain/settings'
import { store } from '@/store'
import { services } from '../services'

/**
 * The defaults have the shape that readers rely on: `getNewNavBar`, for one, reads `navbar.navs`
 * without a check.
 */
const initial = () => ({
  config: {} as Partial<MallConfig>,
  authPage: { pic_url: '' } as MallConfig['authPage'],
  cat_style: {} as Record<string, any>,
  navbar: { navs: [] } as NavBar,
  plugin: { vip_card: { setting: { background: '#f7f7f7' } } } as Record<string, any>,
  user_center: {} as Record<string, any>,
  theme_color: defaultTheme,
  theme: 'classic-red',
  windowHeight: { height: 0, width: 0, boolean: false },
  limitUser: null as LimitUser | null,
  need_check_appid: [] as string[],
  limitStatus: false as boolean | number,
  isPay: false,
  /** The home runs a designed layout. */
  isDiy: false,
  mallSetting: { shareTitle: '', sharePic: '', name: '', isMustLogin: '', isMobileAuth: '' } as MallSetting,
  commonImg: {} as CommonImg,
  funcSetting: '' as FeatureSwitch[] | '',
})

type State = ReturnType<typeof initial>

export const mallConfig = {
  state: initial,
  getters: {
    getNavBar: (state: State): NavBar => state.navbar,
    getNewNavBar: (state: State): NavBar['navs'] => state.navbar.navs,
    getUserCenter: (state: State): Record<string, any> => state.user_center,
    getWxappImg: (state: State): CommonImg => state.commonImg,
    getCatStyle: (state: State): Record<string, any> => state.cat_style,
    getVideo: (state: State): Flag => state.mallSetting.is_goods_video,
    getShowCart: (state: State): Flag => state.mallSetting.is_show_cart,
    getTheme: (state: State): ThemeColor => state.theme_color,
    getSetting: (state: State): MallSetting => state.mallSetting,
    // An empty string until the settings bring a list, so a reader can't call array methods on it
    // unchecked.
    getTabBarSetting: (state: State): FeatureSwitch[] | '' => state.funcSetting,
    getAppidNeedCheck: (state: State): string[] => state.need_check_appid,
  },
  mutations: {
    // Copies two fields out of the record for quick reading, so all three have to change together.
    // The record must not be null, since its fields are read at once.
    setLimitUser(state: State, record: LimitUser): void {
      state.limitUser = record
      state.need_check_appid = record.need_check_appid
      state.limitStatus = record.is_recharge_true
    },
    setIsDiy(state: State, isDiy: boolean): void {
      state.isDiy = isDiy
    },
    setConfig(state: State, config: MallConfig): void {
      // The whole answer is kept as it came, gaps included: `state.config.navbar` may be missing
      // while `state.navbar` still has its value.
      state.config = config
      const { mallSetting, commonImg, navbar, theme_color, theme, authPage, cat_style, plugin, user_center, funcSetting } = config
      const known = { mallSetting, commonImg, navbar, theme_color, theme, authPage, cat_style, plugin, user_center, funcSetting }
      // Drops null and undefined but lets '', 0, false and empty lists through. A missing part
      // thus keeps what was there before, which after a second answer is the value of the first
      // and not the default.
      Object.assign(state, Object.fromEntries(Object.entries(known).filter(([, value]) => value != null)))
    },
  },
  actions: {
    /** Gives whether there are settings. */
    async actionGetConfig(): Promise<boolean> {
      // A rejected request turns into undefined: nothing is committed, the earlier settings stay,
      // and the caller gets false instead of an error.
      const config = await services.mallConfig.getConfig().catch(() => undefined)
      if (config) store.commit('mallConfig/setConfig', config)
      return Boolean(config)
    },
    async actionResetConfig(): Promise<void> {
      // Speaks to the service alone; this action itself leaves the state as it is.
      services.mallConfig.resetConfig()
    },
    async actionSetLimitUser(_: unknown, record: LimitUser): Promise<void> {
      store.commit('mallConfig/setLimitUser', record)
    },
  },
}
