/** A voucher of Alipay's that somebody got here, in the list of their orders. */
export interface AlipayVoucher {
  order_sn: string
  thumb: string
  card_data: string
  num: number
  created_at: string
}

export interface AlipayVoucherDetail extends AlipayVoucher {
  account: string
  user_name: string
  /** What Alipay says about this kind of voucher. */
  config: {
    alipay_user_dtbankcust_channelvoucherconfig_query_response: VoucherConfig
  }
}

export interface VoucherConfig {
  coupon_effect_time: VoucherPeriod
  user_instruction_list: string[]
}

interface VoucherPeriod {
  coupon_available_period_type?: string
  coupon_relative_end_value?: number | string
  coupon_absolutely_begin_time?: string
  coupon_absolutely_end_time?: string
}

/** How long it is good for, in words; nothing where Alipay counts in another way. */
export function validity(period: VoucherPeriod = {}): string {
  const { coupon_available_period_type: type, coupon_relative_end_value: days } = period
  if (type === 'RELATIVE') return `有效期${days}天`
  if (type === 'ABSOLUTELY') return `有效期${period.coupon_absolutely_begin_time}-${period.coupon_absolutely_end_time}`
  return ''
}
