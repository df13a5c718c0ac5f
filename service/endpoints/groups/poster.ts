/*
 * Gathers what a poster shows for goods, a coupon or a member card, and has it drawn where asked.
 * couponPoster and cardPoster build the plain information, which card and coupon return as it is,
 * while card_share and coupon_share pass it to makePoster. What is shown and what is drawn
 * therefore come from the same function.
 */
import type { Value } from '../../../src/domain/answers'
import { inYuan } from '../../../src/domain/money/money'
import type { PosterForm, PosterInfo } from '../../../src/domain/poster'
import { couponRule, couponThreshold, couponValue } from '../../../src/domain/sales/coupon'
import { linkTo } from '../../../src/kit/query'
import type { Call, Handlers } from '../../handler'
import { couponRecord } from '../../records/coupons'
import { goodsPage } from '../../records/goods'
import { refuse } from '../../world/refusal'
import { goodsPoster, makePoster, shareLink } from '../posters'

/**
 * Reads the kind of coupon, not one that somebody holds, so no account is needed; without one,
 * nickname and avatar stay undefined.
 */
function couponPoster(call: Call<{ appid?: Value; coupon_id: Value }>): PosterInfo {
  const { world, number, account } = call
  const kind = world.coupons.kind(number('coupon_id'))
  const coupon = couponRecord(kind)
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

function cardPoster(call: Call<{ cardId: Value }>): PosterInfo {
  const { world, number, account } = call
  const { id, name, picture, price, days, awards, draw } = world.memberCards.kindOf(number('cardId'))
  // Cards with a draw open on a page of their own. Both pages get the same parameters, with the
  // card's id under two names.
  const page = draw ? 'drawDetails/drawDetails' : 'cardsPay/cardsPay'
  return {
    name,
    remark: `${days}天会员，每天可领${awards.map((award) => award.name).join('、')}`,
    price: `￥${inYuan(price)}`,
    pic_list: [picture.replace('member-card', 'member-card-square')],
    nickname: account?.nickname,
    avatar: account?.avatar,
    link: shareLink(call, linkTo(`/plugins/benefitCenter/${page}`, { param: { id, card_id: id, cardType: 'buying' } })),
  }
}

export const poster = {
  goods_new(call: Call<PosterForm & { goods_id?: Value }>) {
    // refuse ends the request, so goods is certain to be there below.
    const goods = call.world.goods.byId(call.number('goods_id')) ?? refuse('该商品已删除或已下架')
    return makePoster(call, goodsPoster(call, goods, goodsPage(goods.id)))
  },
  card: cardPoster,
  card_share: (call: Call<Partial<PosterForm> & { cardId: Value }>) => makePoster(call, cardPoster(call)),
  coupon: couponPoster,
  coupon_share: (call: Call<Partial<PosterForm> & { coupon_id: Value }>) => makePoster(call, couponPoster(call)),
} satisfies Handlers
