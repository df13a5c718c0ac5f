/** Something that the shop tells one of its people. */
export interface UserMessage {
  id: number | string
  /** 1 until it was read. */
  status: number | string
  create_time: string
  content: string
  /** What it leads to. */
  type: number | string
  open_type: string
  link_url: string
  /** The article, series or activity that it is about. */
  business_id: number | string
  play_id: number | string
  /** 1: its series is drawn in the partner's mini program. */
  is_open_jump: number | string
  jump_series_id: number | string
}

const ORDERS = '/pages/order/index/index'

/** Where messages lead whose kind says it all. */
const places: Record<string, string> = {
  6: '/plugins/rollover/todayRollover/todayRollover',
  8: `${ORDERS}?status=3&isActive=0`,
  9: `${ORDERS}?status=2&isActive=3`,
  10: '/plugins/blind_box/bag/bag',
  11: '/pages/coupon/index/index',
  12: '/pages/user-center/integral-detail/integral-detail',
  13: '/pages/balance/balance?type=balance',
  15: `${ORDERS}?status=2&isActive=1`,
}

const coupons = ({ type, id }: UserMessage) => `/pages/user-center/coupon-over/coupon-over?type=${type}&id=${id}`

/** Where those lead that are about something of their own. */
const targets: Record<string, (message: UserMessage) => string> = {
  1: ({ open_type, link_url = '' }) => (open_type ? link_url : ''),
  2: ({ business_id }) => `/pages/article/article-detail/article-detail?id=${business_id}`,
  4: coupons,
  5: ({ link_url = '' }) => link_url,
  7: coupons,
  14: ({ business_id }) => `/plugins/roll-room/activity-detail/activity-detail?id=${business_id}`,
}

const SERIES = 3
export const isAboutSeries = ({ type }: UserMessage): boolean => Number(type) === SERIES

/** The page that a message leads to; empty when it only tells something. */
export const messageTarget = (message: UserMessage): string => targets[message.type]?.(message) ?? places[message.type] ?? ''
