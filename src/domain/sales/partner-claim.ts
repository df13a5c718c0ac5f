import { is, type Flag } from '../flags'

/** One goods of the partner's, on its way back or not. */
export interface PartnerClaim {
  child_order_sn: string
  /** A whole address. */
  image_path: string
  sku_name: string
  sku_num: number | string
  /** Of one piece, in spite of its name. */
  sku_total_price: number | string
  /** Where its exchange stands, in words; empty without one. */
  status_name: string
  /** One of `partnerClaimStates`, or any other number. */
  after_sales_order_status: Flag
}

export const partnerClaimStates = { none: 0, underWay: 1, asked: 3, again: 4, done: 7 } as const

export const partnerClaimTabs = [
  { id: '1', name: '售后申请' },
  { id: '2', name: '处理中' },
  { id: '3', name: '处理完成' },
]

/** Whether an exchange can be asked for now. Otherwise its state says why not. */
export const isExchangeOpen = ({ status_name, after_sales_order_status }: PartnerClaim): boolean =>
  !status_name || is(after_sales_order_status, partnerClaimStates.again)

export type PartnerClaimAction = 'cancel' | 'apply' | 'finished'

export function partnerClaimActions({ after_sales_order_status: state }: PartnerClaim): PartnerClaimAction[] {
  if (is(state, partnerClaimStates.done)) return ['finished']
  return is(state, partnerClaimStates.asked) ? ['cancel', 'apply'] : ['apply']
}
