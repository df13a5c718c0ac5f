/*
 * Shows the red packets that somebody got for prizes, as a list in pages and one by one. Both read
 * the person's own advancements from the journal and share the same basic fields, to which the
 * detail adds the account and the terms of use.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime } from '../../src/domain/dates'
import { advanceTypes } from '../../src/domain/goods/advancement'
import { pageOf, type Call, type Handlers } from '../handler'
import type { Advancement } from '../world/draws/advancements'
import { refuse } from '../world/refusal'

/** How long a packet can be spent, in days. */
const VALID = 30

/** The red packets that somebody's prizes were turned into, the latest first. */
const vouchersOf = ({ world, me }: Call): Advancement[] =>
  world.journal
    .read('advancement', { by: me() })
    .map(({ what }) => what)
    .filter(({ target }) => target.kind === advanceTypes.redPacket)
    .reverse()

const record = ({ no, at, target, num }: Advancement) => ({
  order_sn: no,
  thumb: target.picture,
  card_data: target.name,
  num,
  created_at: localDateTime(at),
})

export const alipayVouchers = {
  getAlipayOrder: (call: Call<{ page: Value }>) => pageOf(vouchersOf(call), call.number('page', 1)).rows.map(record),
  getAlipayDetail(call: Call<{ order_sn: Value }>) {
    // The search covers only the caller's own packets, so somebody else's order number is answered
    // as if it did not exist.
    const voucher = vouchersOf(call).find(({ no }) => no === call.text('order_sn')) ?? refuse('订单不存在')
    // When the offer is no longer found, the packet is still shown, with an empty list of rules.
    const { rules = [] } = call.world.advancements.offers.find(({ id }) => id === voucher.target.advancement) ?? {}
    return {
      ...record(voucher),
      account: voucher.account?.account ?? '',
      user_name: voucher.account?.username ?? '',
      config: {
        alipay_user_dtbankcust_channelvoucherconfig_query_response: {
          coupon_effect_time: { coupon_available_period_type: 'RELATIVE', coupon_relative_end_value: VALID },
          user_instruction_list: rules,
        },
      },
    }
  },
} satisfies Handlers
