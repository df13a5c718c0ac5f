import { isMobile } from '../../src/domain/address'
import { answer, type Call, type Handlers } from '../handler'
import { refuse } from '../refusal'
import { yuan } from '../world/bank'
import { deliveryTo, rates } from '../world/delivery'
import type { Receiver, Spendable } from '../world/sales/order'
import { partnerLines } from './partner-goods'

/** The ticked purses, as the app names them where two of them can pay. */
const pursesIn = ({ text }: Call, both: readonly Spendable[]): readonly Spendable[] => {
  const alone: Record<string, Spendable> = { bag: 'beans', integral: 'points', market: 'cash' }
  const type = text('pay_type')
  return type === 'multiple' ? both : both.filter((purse) => purse === alone[type])
}

/** Partner goods go to an address that comes with the order. */
function receiverIn({ text }: Call): Receiver {
  const [name, mobile, address] = ['consignee_name', 'consignee_mobile', 'consignee_address'].map(text)
  if (!name || !isMobile(mobile)) refuse('请选择收货地址')
  return { name, mobile, address, province_id: Number(deliveryTo(address, 1).addressInfo.provinceId) }
}

export const partnerCheckout = {
  balance_pay(call) {
    const { world, text, number, cents, me } = call
    const { sales, partner } = world
    if (!partner.sells) refuse('暂不支持余额支付！')
    const pieces = partnerLines(call)
    const lines = partner.carts.of(me().id)
    const ids = pieces.map(({ style }) => lines.find(({ styleId }) => styleId === style.id)?.id ?? 0)
    const wish = {
      ...({ seller: 'partner', pieces, address: receiverIn(call), coupon: number('coupon_id') } as const),
      purses: pursesIn(call, ['points', 'beans']),
      cart: text('buy_type') === 'car' ? { lines, ids: [...new Set(ids)] } : undefined,
    }
    const { goods, freight, due } = sales.price(me(), wish)
    const shown = [cents('price'), Math.max(0, cents('price') - cents('coupon_discount_price'))]
    if (shown[0] !== goods + freight || shown[1] !== due) refuse('价格已变化，请重新确认')
    sales.order(me(), wish)
    return answer({ msg: '支付成功' })
  },
} satisfies Handlers<'jd'>

/** What is missing for free freight, by the worth of the goods. */
export const freightPrompt = {
  jdFreightPrompt({ cents }) {
    const { freeFrom } = rates.partner
    const missing = Math.max(0, freeFrom - cents('price'))
    return { prompt: missing ? yuan(missing) : 0, freight: yuan(freeFrom) }
  },
} satisfies Handlers<'question'>
