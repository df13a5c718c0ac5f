import type { Handlers } from '../handler'
import { wallet } from './purses'

/** What every purchase in the app can be paid with. */
const alipay = { key: 'app_alipay', name: '支付宝支付', icon: '/img/icon/wallet-active.png' }

export const new_recharge = {
  ...wallet,
  get_payments: () => ({ list: [alipay] }),
  get_api_version: () => ({ api_version: '2' }),
} satisfies Handlers<'new_recharge'>
