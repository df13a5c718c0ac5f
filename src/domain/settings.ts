import { is } from './flags'

/** A feature that the mall can turn on (1) or off. */
export interface FeatureSwitch {
  name: string
  appStatus: number | string
}

export const isOn = (entry: FeatureSwitch) => Number(entry.appStatus) === 1

/**
 * The flags that a page keeps for the features it knows. An empty list changes nothing,
 * and a feature that the list does not name keeps its flag.
 */
export function readSwitches<Flag extends string>(
  list: FeatureSwitch[] | undefined,
  flags: Record<string, Flag>,
): Partial<Record<Flag, boolean>> {
  const read: Partial<Record<Flag, boolean>> = {}
  for (const entry of Array.isArray(list) ? list : []) {
    const flag = flags[entry.name]
    if (flag) read[flag] = isOn(entry)
  }
  return read
}

export interface ThemeColor {
  key: string
  color: string
  background: string
  border: string
  border_s: string
  background_s: string
  main_text: string
  secondary_text: string
  border_m: string
  background_o: string
  background_p: string
  background_l: string
  background_q: string
  background_gradient: string
  background_gradient_l: string
  background_gradient_o: string
  background_s_gradient_o: string
  background_gradient_btn: string
  background_s_gradient_btn: string
}

export const defaultTheme: ThemeColor = {
  key: 'a',
  color: '#ff4544',
  background: '#ff4544',
  border: '#ff4544',
  border_s: '#f39800',
  background_s: '#f39800',
  main_text: '#ffffff',
  secondary_text: '#ffffff',
  border_m:
    'border-color: #ff4544;border-bottom-color: transparent;border-left-color: transparent;border-right-color: transparent;',
  background_o: 'rgba(255,69,68, 0.1)',
  background_p: 'rgba(255,69,68, 0.2)',
  background_l: 'rgba(255,69,68, 0.35)',
  background_q: 'rgba(255,69,68, 0.8)',
  background_gradient: 'linear-gradient(140deg, #ff4544, #f39800)',
  background_gradient_l: 'linear-gradient(to right, rgba(255,69,68, 1), rgba(255,69,68, 0.5))',
  background_gradient_o: 'linear-gradient(to right, rgba(255,69,68, 1), rgba(255,69,68, 0.7))',
  background_s_gradient_o: 'linear-gradient(to right, rgb(243,152,0),rgba(243,152,0, 0.7))',
  background_gradient_btn: 'linear-gradient(to left, rgb(255,69,68),rgba(255,69,68, 0.7))',
  background_s_gradient_btn: 'linear-gradient(to right, rgb(243,152,0),rgba(243,152,0, 0.7))',
}

export interface TabBarItem {
  url: string
  text: string
  icon: string
  activeIcon: string
  color: string
  activeColor: string
  open_type: string
}

export interface NavBar {
  navs: TabBarItem[]
  topBackgroundColor?: string
  topTextColor?: string
}

/** One of the quick links that float over a goods page. */
export interface QuickLink {
  /** 1: shown. */
  opened: number | string
  name: string
  picUrl: string
  open_type: string
  link_url?: string
  number?: string
  appId?: string
  page?: string
}

export interface QuickNavigation extends Partial<
  Record<'home' | 'customerService' | 'tel' | 'web' | 'mApp' | 'customize', QuickLink>
> {
  /** 1: shown. */
  navSwitch: number | string
  /** 1: folded until it is tapped. */
  navStyle: number | string
  openedPicUrl: string
  closedPicUrl: string
}

/** What the owner turns on and off, or chooses by its number. */
export type MallFlag =
  | 'isMustLogin'
  | 'isMobileAuth'
  | 'show_contact_type'
  | 'is_comment'
  | 'is_remind_sell_time'
  | 'is_show_goods_name'
  | 'is_show_sales_num'
  | 'is_list_underline_price'
  | 'is_show_stock'
  | 'is_use_stock'
  | 'is_show_cart'
  | 'is_show_cart_fly'
  | 'is_show_hot_goods'
  | 'is_show_score_top'
  | 'is_goods_video'
  | 'is_show_super_vip'
  | 'is_show_normal_vip'

/** What the mall is called, and what its pages show. */
export interface MallSetting extends Record<MallFlag, number | string> {
  name: string
  shareTitle: string
  sharePic: string
  contact_tel: string
  sell_out_pic: string
  web_service_url: string
  /** How buyers ask for a price that is open to talk. */
  good_negotiable: string[]
  quick_navigation: QuickNavigation
  /** The price from before, struck through on the page of a goods for points. */
  is_underline_price?: number | string
  webSocketUrl: string
  webApiUrl: string
  /** Some settings have a second name. */
  isShowStock: number | string
  isUseStock: number | string
  sellOutPic: string
}

/** What the mall's lists tell of each goods. */
export const toldOfGoods = ({ is_show_goods_name, is_show_sales_num }: MallSetting) => ({
  named: is(is_show_goods_name),
  counted: is(is_show_sales_num),
})

/** The mall asks for a login at all; some settings hold the flag as text. */
export const mustLogIn = ({ isMustLogin }: MallSetting): boolean => Number(isMustLogin || 0) !== 0

/** Common pictures, by group and name. */
export type CommonImg = Record<string, any>

/** A part of a picture that can be tapped, in the picture's own units. */
export interface Hotspot {
  left: number
  top: number
  width: number
  height: number
}

/** What the mall's owner has set up; everything the app shows starts from it. */
export interface MallConfig {
  mallSetting: MallSetting
  commonImg: CommonImg
  navbar: NavBar
  theme_color: ThemeColor
  theme?: string
  /** The login popup: its picture, and where on it one agrees or cancels. */
  authPage: { picUrl: string; pic_url?: string; hotspot: Hotspot; hotspotCancel: Hotspot }
  cat_style: Record<string, any>
  plugin: Record<string, any>
  user_center: Record<string, any>
  funcSetting: FeatureSwitch[]
}
