import { isRecord } from '../../../src/kit/query'
import { refuse } from '../refusal'

/** An account of the shop that money can be paid into: 1 WeChat, 2 Alipay, 3 WeChat for one mini program. */
interface PayAccount {
  id: number
  name: string
  type: 1 | 2 | 3
  appid?: string
}

/** Which account serves which way of paying. The merchant saves the whole of it. */
export type PayOption = { wxapp: Record<string, unknown>; app: Record<string, unknown> } & Record<string, unknown>

const accounts: PayAccount[] = [
  { id: 1, name: '微信商户 主店', type: 1 },
  { id: 2, name: '微信商户 周边', type: 1 },
  { id: 3, name: '支付宝 主店', type: 2 },
  { id: 4, name: '支付宝 周边', type: 2 },
  { id: 5, name: '微信商户 小程序', type: 3, appid: 'wxdemo0000000001' },
]

/** The ways to pay in the app, and the setting that says which channels serve each. */
const channelsOf = { app_wechat: 'app_wx_pay_ids', app_alipay: 'app_ali_pay_ids', quick_pay: 'app_quick_pay_ids' } as const
export type AppWay = keyof typeof channelsOf

/** Whether money can come in this way: a channel is bound to it. */
export const isServed = ({ option }: Pick<PayAccounts, 'option'>, way: AppWay): boolean =>
  Object.values((option.app[channelsOf[way]] as object | undefined) ?? {}).some(
    (binding: Record<string, unknown>) => Object.values(binding.target_pay_id || {}).length > 0,
  )

/** Refuses a way to pay that the merchant doesn't offer, or no more. */
export function checkWay(accounts: Pick<PayAccounts, 'option'>, wanted: string): AppWay {
  const way = (Object.keys(channelsOf) as AppWay[]).find((known) => known === wanted) ?? refuse('请选择支付方式')
  return isServed(accounts, way) ? way : refuse('该支付方式已停用，请选择其他支付方式')
}

/** A form text has no way to write an empty list: one that was there before and is missing now is empty. */
const withLists = (sent: unknown, known: Record<string, unknown>): Record<string, unknown> => ({
  ...Object.fromEntries(Object.entries(known).map(([key, value]) => [key, Array.isArray(value) ? [] : value])),
  ...(isRecord(sent) ? sent : {}),
})

/** The merchant has decided which account serves which way. */
export function bindAccounts(accounts: PayAccounts, sent: Record<string, unknown>): void {
  const { option } = accounts
  accounts.option = { ...option, ...sent, wxapp: withLists(sent.wxapp, option.wxapp), app: withLists(sent.app, option.app) }
}

/** The pictures that buyers scan when they pay the merchant face to face. */
export const changeCodes = ({ codes }: PayAccounts, sent: PayAccounts['codes']): void => void Object.assign(codes, sent)

/** The accounts of the shop, and what each is used for. */
export const createPayAccounts = () => ({
  list: accounts,
  wx_appid_list: [
    { appid: 'wxdemo0000000001', name: 'vexo购' },
    { appid: 'wxdemo0000000002', name: 'vexo周边' },
    { appid: 'wxdemo0000000003', name: '' },
  ],
  app_alipay_list: [
    { id: 11, name: 'App支付宝 一号' },
    { id: 12, name: 'App支付宝 二号' },
  ],
  quick_pay_list: [
    { id: 21, name: '快捷支付 一号' },
    { id: 22, name: '快捷支付 二号' },
  ],
  third_pay: [{ id: 1, name: '联合收银台' }],
  /** Pictures of the codes that buyers scan when they pay face to face. */
  codes: { weixin: '', alipay: '' },
  option: {
    wxapp: {
      wx: 1,
      wxinvest: 1,
      wxauto: '',
      ali: 3,
      wx_pay_ids: [{ appid: 'wxdemo0000000001', target_pay_id: [1, 5] }],
      wxapp_jump: [],
      wx_quick_pay_ids: [],
      liansu_jump: [],
    },
    app: {
      app_ali_pay_ids: [{ appid: '', has_third: 1, target_pay_id: [11] }],
      app_quick_pay_ids: [{ appid: '', has_third: 1, target_pay_id: [21] }],
      app_wx_pay_ids: [{ appid: '', has_third: 1, target_pay_id: [2] }],
    },
  } as PayOption,
})

export type PayAccounts = ReturnType<typeof createPayAccounts>
