/** What the app sends to order draws. */
export const drawWish = (num: number, more: object = {}) => ({
  type: 2,
  series_id: 1,
  box_id: 1,
  num,
  use_pulse: 1,
  play_id: 1,
  user_coupon_id: 0,
  pay_type: 'app_alipay',
  ...more,
})
