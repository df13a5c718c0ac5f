import type { DataOf } from '@/domain/answers'
import { isSameId } from '@/domain/flags'
import { isRecord } from '@/kit/query'

export interface PayPickerOption {
  label: string
  value: number | string
  type?: number
}

/** The accounts and channels of the shop, as the servers list them. */
export type PayTypes = DataOf<'app_admin.pay_type'>

/** An entry of a list of bindings; which fields it has depends on the list. */
export interface PayBinding {
  appid: string
  appid_label?: string
  appid_name?: string
  target_appid?: string
  target_appid_label?: string
  target_appid_name?: string
  has_third?: number
  target_pay_id?: (number | string)[]
  /** The options behind `target_pay_id`, in its order. */
  target_pay_name?: (PayPickerOption | undefined)[]
}

/** One key of the settings, as the page shows it. */
export interface PaySettingRow extends PayKind {
  label: string
  picker_index: number
  valueName?: PayPickerOption
  value: any
}

type Source = 'wx' | 'ali' | 'channels' | 'appids' | 'appAlipay' | 'quickPay'
interface PayKind {
  name: string
  source: Source
  /** "special" for lists of bindings, which have their own button to add one. */
  type?: 'special'
  add?: string
  /** The word on the picker of the app id; without it a binding has none. */
  appid?: string
}

export type PaySources = Record<Source, PayPickerOption[]>

const ADD = '新增支付配置'
const APPID = '请选择appid'
const bindings = (name: string, source: Source, appid?: string, add = ADD): PayKind => ({
  name,
  source,
  appid,
  add,
  type: 'special',
})

export const payKinds: Record<'wxapp' | 'app', Record<string, PayKind>> = {
  wxapp: {
    wx: { name: '微信支付', source: 'wx' },
    wxinvest: { name: '微信充值', source: 'wx' },
    wxauto: { name: '微信零钱', source: 'wx' },
    ali: { name: '支付宝支付', source: 'ali' },
    wx_pay_ids: bindings('微信支付渠道绑定', 'channels', APPID),
    wxapp_jump: bindings('小程序跳转支付', 'appids', '请选择待跳转appid', '新增跳转支付配置'),
    wx_quick_pay_ids: bindings('小程序快捷支付渠道绑定', 'quickPay'),
    liansu_jump: bindings('联速跳转支付渠道绑定', 'channels', APPID, '新增联速支付配置'),
  },
  app: {
    app_ali_pay_ids: bindings('App支付宝支付', 'appAlipay'),
    app_quick_pay_ids: bindings('App快捷支付', 'quickPay'),
    app_wx_pay_ids: bindings('App微信支付', 'channels'),
  },
}

const named = ({ id, name }: { id: number | string; name: string }): PayPickerOption => ({ label: name, value: id })
const none: PayPickerOption = { label: '无', value: '' }

export function paySources(types: PayTypes): PaySources {
  const ofType = (wanted: number) => types.list.filter(({ type }) => Number(type) === wanted).map(named)
  return {
    wx: [
      none,
      ...ofType(1),
      ...(types.third_pay ?? []).map(({ id, name }) => ({ label: `${name}（第三方）`, value: `third_${id}` })),
    ],
    ali: [none, ...ofType(2)],
    channels: types.list
      .filter(({ type }) => [1, 3].includes(Number(type)))
      .map(({ id, name, type, appid }) => ({
        label: Number(type) === 3 ? `${name} (所属appid:${appid})` : name,
        value: id,
        type: Number(type),
      })),
    appids: types.wx_appid_list.map(({ appid, name }) => ({ label: name ? `${appid} ( ${name} )` : appid, value: appid })),
    appAlipay: types.app_alipay_list.map(named),
    quickPay: types.quick_pay_list.map(named),
  }
}

/** A row for every key that the page knows, in the order in which the keys came. */
export function payRows(group: keyof typeof payKinds, settings: unknown, sources: PaySources): PaySettingRow[] {
  return Object.entries(isRecord(settings) ? settings : {}).flatMap(([label, stored]): PaySettingRow[] => {
    const kind = payKinds[group][label]
    if (!kind) return []
    const options = sources[kind.source]
    if (!kind.type) {
      const picker_index = options.findIndex(({ value }) => isSameId(value, stored))
      return [{ ...kind, label, value: stored, picker_index, valueName: options[picker_index] }]
    }
    const value = (Array.isArray(stored) ? stored : []).map((binding: PayBinding) => {
      if (kind.source === 'appids') return { ...binding }
      const target_pay_id = binding.target_pay_id ?? []
      return {
        ...binding,
        target_pay_id,
        target_pay_name: target_pay_id.map((id) => options.find((one) => isSameId(one.value, id))),
      }
    })
    return [{ ...kind, label, value, picker_index: -1 }]
  })
}

export function newBinding({ label, source }: PaySettingRow): PayBinding {
  if (source === 'appids') return { appid: '', target_appid: '' }
  const channels = { target_pay_id: [], target_pay_name: [] }
  return label === 'liansu_jump' ? { appid: '', ...channels } : { appid: '', has_third: 1, ...channels }
}

export function bindChannel(binding: PayBinding, option: PayPickerOption): void {
  if (binding.target_pay_id?.some((id) => isSameId(id, option.value))) return
  binding.target_pay_id = [...(binding.target_pay_id ?? []), option.value]
  binding.target_pay_name = [...(binding.target_pay_name ?? []), option]
}

export function freeChannel(binding: PayBinding, place: number): void {
  binding.target_pay_id?.splice(place, 1)
  binding.target_pay_name?.splice(place, 1)
}

/** What is wrong with the bindings of mini programs; the last complaint is the one that is told. */
export function payComplaint(rows: PaySettingRow[], { appids }: PaySources): string {
  const isListed = (appid?: string) => appids.some(({ value }) => value === appid)
  const of = (key: string): PayBinding[] => rows.find(({ label }) => label === key)?.value ?? []
  let complaint = ''
  of('wx_pay_ids').forEach(({ appid, target_pay_id }, place, all) => {
    if (!isListed(appid) || !target_pay_id?.length) complaint = '有未选择的小程序支付渠道配置'
    if (appid && all.findIndex((one) => one.appid === appid) < place) complaint = '请勿重复选择小程序支付渠道配置'
  })
  for (const { appid, target_appid } of of('wxapp_jump')) {
    if (appid === target_appid) complaint = '待跳转的appid不能和目标appid相同'
    if (!isListed(appid) || !isListed(target_appid)) complaint = '有未选择的跳转支付配置项'
  }
  return complaint
}

const sentFields: Record<string, (binding: PayBinding) => Partial<PayBinding>> = {
  wx_pay_ids: ({ appid, target_pay_id }) => ({ appid, target_pay_id }),
  wxapp_jump: ({ appid, target_appid }) => ({ appid, target_appid }),
}

/** The settings as they are saved; keys that have no row stay as they were. */
export const payValues = (settings: unknown, rows: PaySettingRow[]): Record<string, unknown> => ({
  ...(isRecord(settings) ? settings : {}),
  ...Object.fromEntries(
    rows.map(({ label, type, value, valueName }) => {
      if (!type) return [label, valueName ? valueName.value : value]
      return [label, sentFields[label] ? value.map(sentFields[label]) : value]
    }),
  ),
})
