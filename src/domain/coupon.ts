/** A coupon as the servers list it. */
export interface Coupon {
  id: number
  user_coupon_id?: number
  name: string
  /** 1 discount, 2 amount. */
  type: number | string
  discount: number | string
  sub_price: number | string
  min_price: number | string
  coupon_min_price?: number | string
  discount_limit?: number | string | null
  /** 1 categories, 2 goods, 3 whole shop, 4 face-to-face payments, 5 gift cards. */
  appoint_type?: number | string
  cat?: { id: number; name: string }[]
  goods?: { id: number; name: string }[]
  /** 0 can be received, 1 held and usable, 2 used, 3 expired, 4 already received. */
  status?: number
  expire_type?: number | string
  /** -1 never expires. */
  expire_day?: number | string
  begin_time?: string
  end_time?: string
  start_time?: string
  rule?: string
  page_url?: string
  coupon_data?: { name?: string; appoint_type?: number | string }
  checked?: boolean
}
