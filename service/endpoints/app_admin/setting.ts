import { isRecord } from '../../../src/kit/query'
import { answer, type Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { readJson } from '../../world/outside'
import type { World } from '../../world/index'

type Values = Record<string, any>

const EDITION = 'setting'
const LONGEST = 100
const PHONE = /^[+(]?\d[\d\s()-]+$/

const texts = ['name', 'contact_tel', 'shareTitle', 'sharePic', 'sell_out_pic'] as const
/** What the merchant turns on and off, or chooses by its number. */
const flags = [
  ...['isMustLogin', 'isMobileAuth', 'show_contact_type', 'is_comment', 'is_remind_sell_time', 'is_show_goods_name'],
  ...['is_show_sales_num', 'is_list_underline_price', 'is_show_stock', 'is_use_stock', 'is_show_cart', 'is_show_cart_fly'],
  ...['is_show_hot_goods', 'is_show_score_top', 'is_goods_video', 'is_show_super_vip', 'is_show_normal_vip'],
]
/** Some pages know a setting by another name. */
const twins: Record<string, string> = { is_show_stock: 'isShowStock', is_use_stock: 'isUseStock', sell_out_pic: 'sellOutPic' }

const pick = (keys: readonly string[], from: Values): Values => Object.fromEntries(keys.map((key) => [key, from[key] ?? '']))

const detail = ({ settings: { mallSetting, funcSetting } }: World): Values => ({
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

function change({ settings: { mallSetting, funcSetting } }: World, form: Values): void {
  const sent = (key: string) => (isRecord(form[key]) ? form[key] : {}) as Values
  for (const key of texts) mallSetting[key] = String(form[key] ?? '').trim()
  for (const key of flags) mallSetting[key] = asBefore(mallSetting[key], form[key])
  for (const [key, twin] of Object.entries(twins)) mallSetting[twin] = mallSetting[key]
  const { quick_navigation: links } = mallSetting
  if (links) links.navSwitch = asBefore(links.navSwitch, sent('quick_navigation').navSwitch)
  if (links?.tel) links.tel.number = mallSetting.contact_tel
  for (const entry of funcSetting) entry.appStatus = asBefore(entry.appStatus, sent('funcSetting')[entry.name])
}

/** What the mall is called, and what its pages show. */
export const setting = {
  setting_edit({ world, method, text }) {
    if (method !== 'POST') return { detail: { ...detail(world), edition: world.editions.mark(EDITION) } }
    const sent = readJson<Values>(text('form'))
    if (!isRecord(sent)) return refuse('保存失败，请重试')
    const form = { ...detail(world), ...sent }
    if (!String(form.name).trim()) refuse('请填写商城名称')
    if (!PHONE.test(String(form.contact_tel).trim())) refuse('请填写正确的客服电话')
    if ([form.name, form.shareTitle, form.contact_tel].some((one) => String(one).length > LONGEST))
      refuse('内容过长，请精简后保存')
    world.editions.save(EDITION, form.edition, () => change(world, form))
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers<'app_admin'>
