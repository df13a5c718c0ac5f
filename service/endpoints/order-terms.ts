import { isMobile, type ConsigneeForm } from '../../src/domain/parcels/address'
import type { ShownPrice, TickedPurses } from '../../src/domain/sales/order-form'
import type { Call } from '../handler'
import { isServed } from '../world/money/pay-accounts'
import { freightTo } from '../world/parcels/freight'
import { refuse } from '../world/refusal'
import type { Receiver, Spendable, Terms } from '../world/sales/order'
import type { Shown } from '../world/shown'

/** The ticked purses, as the app names them where two of them can pay. */
export const pursesIn = ({ text }: Call<{ pay_type: string }>, both: readonly Spendable[]): readonly Spendable[] => {
  const alone: Record<string, Spendable> = { bag: 'beans', integral: 'points', market: 'cash' }
  const type = text('pay_type')
  return type === 'multiple' ? both : both.filter((purse) => purse === alone[type])
}

const TICKED = 1

/** Points and a second purse pay where they are ticked; the rest is paid with Alipay. */
export const tickedTerms = ({ world, number, shown }: Call<TickedPurses>, second: Spendable) =>
  ({
    shown,
    purses: [
      ...(number('use_integral') === TICKED ? (['points'] as const) : []),
      ...(number('use_balance') === TICKED ? [second] : []),
    ],
    outside: isServed(world.payAccounts, 'app_alipay'),
  }) satisfies Terms

/** What was shown, where the order itself tells the price before the coupon, and what that takes off. */
export const shownIn = ({ cents, shown }: Call<ShownPrice>): Shown => ({
  ...shown,
  due: Math.max(0, cents('price') - cents('coupon_discount_price')),
})

export const receiverIn = ({ text }: Call<Partial<ConsigneeForm>>): Receiver =>
  receiverOf(text('consignee_name'), text('consignee_mobile'), text('consignee_address'))

/** An address that comes with the order, in one line. */
export function receiverOf(name: string, mobile: string, address: string): Receiver {
  if (!name || !isMobile(mobile)) refuse('请选择收货地址')
  const { addressInfo, detail } = freightTo(address, 1)
  const [province_id, city_id, district_id] = [addressInfo.provinceId, addressInfo.cityId, addressInfo.countyId].map(Number)
  return { name, mobile, address, province_id, city_id, district_id, detail }
}
