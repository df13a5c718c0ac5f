/*
 * Describes coupons for posters and has posters made of coupons and goods. In both cases a
 * PosterInfo is built first and handed to makePoster, which returns the picture's address.
 */
import type { PosterInfo } from '../../src/domain/poster'
import { couponRule, couponThreshold, couponValue } from '../../src/domain/coupon'
import { couponRecord } from '../coupon-records'
import { goodsPage } from '../goods-records'
import type { Call, Handlers } from '../handler'
import { refuse } from '../refusal'
import { goodsPoster, makePoster, shareLink } from '../posters'

function couponPoster(call: Call): PosterInfo {
  const { world, number, account } = call
  const kind = world.coupons.kind(number('coupon_id'))
  const coupon = couponRecord(kind)
  // The coupon's worth comes in three parts, which are joined again into the price text. Without
  // an account the nickname and avatar stay undefined.
  const { sign, figure, unit } = couponValue(coupon)
  return {
    name: kind.name,
    remark: [couponThreshold(coupon.min_price), couponRule(coupon)].join('，'),
    price: sign + figure + unit,
    pic_list: [`/img/figure/coupon-${kind.id}.png`],
    nickname: account?.nickname,
    avatar: account?.avatar,
    link: shareLink(call, `/pages/coupon/give/give?coupon_id=${kind.id}`),
  }
}

export const poster = {
  goods_new(call) {
    const goods = call.world.goods.byId(call.number('goods_id')) ?? refuse('该商品已删除或已下架')
    return makePoster(call, goodsPoster(call, goods, goodsPage(goods.id)))
  },
  coupon: couponPoster,
  // Uses the same information as coupon, so both describe a coupon alike.
  coupon_share: (call) => makePoster(call, couponPoster(call)),
} satisfies Handlers<'poster'>
