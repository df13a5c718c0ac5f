/*
 * Lets somebody redeem a voucher through the checkout that wins use: the callback finds it by code
 * and token, refuses when there is none, and names the piece to order.
 */
import type { Handlers } from '../handler'
import { winName } from '../world/campaigns/vouchers'
import { refuse } from '../world/refusal'
import { checkoutOfWins } from './mall-checkout'

const { order_preview, order_submit } = checkoutOfWins(({ world }, { text }) => {
  const voucher = world.vouchers.find(text('code'), text('token')) ?? refuse('兑换码无效')
  return { name: winName(voucher), piece: voucher.piece }
})

/** Goods that a scanned print stands for. */
export const exchange = { exchange_preview: order_preview, exchange_submit: order_submit } satisfies Handlers
