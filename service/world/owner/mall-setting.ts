import type { MallFlag, MallSetting } from '../../../src/domain/settings'
import { isRecord } from '../../../src/kit/query'
import { refuse } from '../refusal'
import type { createSettings } from './settings'

type Settings = ReturnType<typeof createSettings>
type Values = Record<string, any>

const LONGEST = 100
const PHONE = /^[+(]?\d[\d\s()-]+$/

const texts = ['name', 'contact_tel', 'shareTitle', 'sharePic', 'sell_out_pic'] as const
/** What the merchant turns on and off, or chooses by its number. */
const flags = [
  ...['isMustLogin', 'isMobileAuth', 'show_contact_type', 'is_comment', 'is_remind_sell_time', 'is_show_goods_name'],
  ...['is_show_sales_num', 'is_list_underline_price', 'is_show_stock', 'is_use_stock', 'is_show_cart', 'is_show_cart_fly'],
  ...['is_show_hot_goods', 'is_show_score_top', 'is_goods_video', 'is_show_super_vip', 'is_show_normal_vip'],
] as const satisfies MallFlag[]
/** Some pages know a setting by another name. */
const twinsOf = ({ is_show_stock, is_use_stock, sell_out_pic }: MallSetting) => ({
  isShowStock: is_show_stock,
  isUseStock: is_use_stock,
  sellOutPic: sell_out_pic,
})

const pick = (keys: readonly string[], from: Values): Values => Object.fromEntries(keys.map((key) => [key, from[key] ?? '']))

/** What the merchant can change of the mall's settings. */
export const mallSettingOf = ({ mallSetting, funcSetting }: Settings): Values => ({
  ...pick([...texts, ...flags], mallSetting),
  quick_navigation: { navSwitch: mallSetting.quick_navigation?.navSwitch },
  funcSetting: Object.fromEntries(funcSetting.map(({ name, appStatus }) => [name, String(appStatus)])),
})

/** As a number where it was one: pages compare some of them so. What wasn't sent stays. */
function asBefore(before: any, sent: unknown): number | string {
  if (sent === undefined) return before
  const value = Math.trunc(Number(sent)) || 0
  return typeof before === 'number' ? value : String(value)
}

/** What wasn't sent stays. Everything is checked before anything changes. */
export function changeMallSetting(settings: Settings, sentForm: Values): void {
  const { mallSetting, funcSetting } = settings
  const form: Values = { ...mallSettingOf(settings), ...sentForm }
  if (!String(form.name).trim()) refuse('请填写商城名称')
  if (!PHONE.test(String(form.contact_tel).trim())) refuse('请填写正确的客服电话')
  if ([form.name, form.shareTitle, form.contact_tel].some((one) => String(one).length > LONGEST)) refuse('内容过长，请精简后保存')
  const sent = (key: string) => (isRecord(form[key]) ? form[key] : {}) as Values
  for (const key of texts) mallSetting[key] = String(form[key] ?? '').trim()
  for (const key of flags) mallSetting[key] = asBefore(mallSetting[key], form[key])
  Object.assign(mallSetting, twinsOf(mallSetting))
  const { quick_navigation: links } = mallSetting
  if (links) links.navSwitch = asBefore(links.navSwitch, sent('quick_navigation').navSwitch)
  if (links?.tel) links.tel.number = mallSetting.contact_tel
  for (const entry of funcSetting) entry.appStatus = asBefore(entry.appStatus, sent('funcSetting')[entry.name])
}
