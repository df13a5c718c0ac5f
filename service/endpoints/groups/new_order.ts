/*
 * Joins the own-order lists and the Alipay voucher handlers into one group.
 */
import type { Handlers } from '../../handler'
import { alipayVouchers } from '../alipay-vouchers'
import { ownOrderLists } from '../own-orders'

export const new_order = { ...ownOrderLists, ...alipayVouchers } satisfies Handlers
