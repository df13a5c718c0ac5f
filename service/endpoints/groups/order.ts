/*
 * Brings together the handlers for orders, claims, couriers and stores, and adds those that need a
 * decision first: how to cancel, which number to pay by, and which coupons fit a checkout.
 */
import type { Encoded, Value } from '../../../src/domain/answers'
import type { MerchantForm } from '../../../src/domain/sales/order-form'
import type { OwnClaimForm } from '../../../src/domain/sales/own-claim'
import type { Call, Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { paymentOf } from '../../world/sales/order'
import { appraise } from '../appraisals'
import { couponsFor } from '../coupon-sheets'
import { drawOrders } from '../draws/orders'
import { couponLinesIn } from '../mall-checkout'
import { cancelPaid, ownClaims } from '../own-claims'
import { ownOrderActions } from '../own-orders'
import { delivery, store_list } from '../stores'
import { couriers } from '../tracking'

/**
 * `cancel` must stay below the spread of `ownOrderActions`, whose own `cancel` it replaces. It
 * still calls that one by name for requests other than POST.
 */
export const order = {
  ...drawOrders,
  ...ownOrderActions,
  ...ownClaims,
  ...couriers,
  appraise,
  /** An unpaid order is given up at once; for a paid one its buyer fills in a form. */
  cancel: (call: Call<Partial<OwnClaimForm> & { id: Value }>) =>
    call.method === 'POST' ? cancelPaid(call) : ownOrderActions.cancel(call),
  delivery,
  store_list,
  /** By which number an order is paid, on the payment page. */
  list_pay_data({ world, me, number }: Call<{ id: Value }>) {
    const order = world.sales.own(me(), number('id'))
    // An order without a bill counts as paid, so its payment number is only given out while
    // something is still owed.
    if (!world.sales.bill(order)) refuse('订单已支付')
    return { id: paymentOf(order).no }
  },
  usable_coupon_list(
    call: Call<{ form_data: Encoded<MerchantForm>; is_cant_use_list: Value; sign?: Value; sort?: Value; sort_type?: Value }>,
  ) {
    // Both lists come from one call, together with the function that turns an entry into its
    // record. A flag of 0 picks the usable coupons, 1 the unusable ones.
    const { usable, unusable, record } = couponsFor(call, couponLinesIn(call))
    return { list: (call.number('is_cant_use_list') ? unusable : usable).map(record) }
  },
} satisfies Handlers
