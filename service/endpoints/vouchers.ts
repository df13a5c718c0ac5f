import type { Handlers } from '../handler'
import { refuse } from '../refusal'
import { checkoutOfWins } from './mall-checkout'

const { order_preview, order_submit } = checkoutOfWins(({ world }, { code, token }) => {
  const { styleId, count } = world.vouchers.find(code, token) ?? refuse('兑换码无效')
  return { name: `voucher/${code}`, styleId, count }
})

/** Goods that a scanned print stands for. */
export const exchange = { exchange_preview: order_preview, exchange_submit: order_submit } satisfies Handlers<'exchange'>
