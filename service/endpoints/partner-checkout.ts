/*
 * Pays for an order of the partner's goods from the purses, and tells how much is missing for free
 * freight. balance_pay gathers lines, receiver, coupon, purses and the price shown into one wish;
 * sales.order does the rest.
 */
import type { Value } from '../../src/domain/answers'
import type { PartnerOrderForm } from '../../src/domain/goods/partner-goods'
import { inYuan } from '../../src/domain/money/money'
import { answer, type Call, type Handlers } from '../handler'
import { rates } from '../world/parcels/freight'
import { refuse } from '../world/refusal'
import { pursesIn, receiverIn, shownIn } from './order-terms'
import { partnerLines } from './partner-goods'

export const partnerCheckout = {
  balance_pay(call: Call<PartnerOrderForm>) {
    const { world, text, number, me } = call
    const { sales, partner } = world
    if (!partner.sells) refuse('暂不支持余额支付！')
    const pieces = partnerLines(call)
    const lines = partner.carts.of(me().id)
    // Finds the cart line for each piece by its style; a piece that isn't in the cart gets 0.
    const ids = pieces.map(({ style }) => lines.find((line) => line.style === style)?.id ?? 0)
    const wish = {
      seller: 'partner' as const,
      pieces,
      address: receiverIn(call),
      coupon: number('coupon_id'),
      purses: pursesIn(call, ['points', 'beans']),
      shown: shownIn(call),
      cart: text('buy_type') === 'car' ? { lines, ids } : undefined,
    }
    sales.order(me(), wish)
    return answer({ msg: '支付成功' })
  },
} satisfies Handlers

/** What is missing for free freight, by the worth of the goods. */
export const freightPrompt = {
  jdFreightPrompt({ cents }: Call<{ price: Value }>) {
    const { freeFrom } = rates.partner
    // If freight were free from 9900, goods for 6000 would leave 3900 and the prompt '39.00'. From
    // 9900 on, the prompt is the number 0, not a text.
    const missing = Math.max(0, freeFrom - cents('price'))
    return { prompt: missing ? inYuan(missing) : 0, freight: inYuan(freeFrom) }
  },
} satisfies Handlers
