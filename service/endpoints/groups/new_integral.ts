/*
 * Combines handlers for levels, messages, points and the quiz with its own for prizes, account
 * switching and the coupon wallet. Giving a coupon away takes two calls by two people: its owner
 * gets a code from `share_coupon`, and the other person hands that code to `receive`. Wallet
 * handlers pass the caller's own id along with the coupon or code.
 */
import type { Value } from '../../../src/domain/answers'
import { appIdentity } from '../../../src/siteinfo'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { heldDetail, statusOf, userCouponRecord } from '../../records/coupons'
import { prizeText } from '../../records/rules'
import { refuse } from '../../world/refusal'
import { codes } from '../codes'
import { kindDetail, sorted } from '../coupon-sheets'
import { rounds } from '../draws/records'
import { kefu } from '../help'
import { messages } from '../messages'
import { overview } from '../own-orders'
import { pointsCounter } from '../points-mall'
import { convertPoints } from '../purses'
import { quiz } from '../quiz'
import { levelList } from './member'

export const new_integral = {
  ...levelList,
  ...messages,
  ...rounds,
  ...codes,
  ...pointsCounter,
  ...quiz,
  convert_balance: convertPoints,
  /** More about a prize. */
  content({ world, number }: Call<{ id: Value }>) {
    // The id is first translated by the bag, and the result is tried as a front goods, then as a
    // style. Prize text is the last resort. Because of `??`, a goods whose description is empty
    // keeps it instead of falling through to the prize.
    const id = world.lottery.bag.goodsOf(number('id'))
    const goods = world.goods.front.byId(id) ?? world.goods.byStyle(id)?.goods
    return { content: goods?.description ?? prizeText(world.lottery.boxes.prize(id)) }
  },
  // The whole settings object goes out, so a field added to it reaches the app too.
  config: ({ world }: Call<{ appid: Value }>) => world.settings,
  overview,
  kefu,
  version: () => ({ version: appIdentity.runtimeVersion }),
  /** Its token proves the chosen account; both must belong to one phone number. */
  switchAccount({
    world,
    text,
    me,
  }: Call<{ accessToken: Value; appid: Value; code: Value; deviceId: Value; deviceName: Value; system: Value }>) {
    const { mobile } = me()
    // The test for a missing number has to come first: without it, an account with no number and
    // an unknown token would both give undefined and count as a match.
    if (!mobile || world.accounts.byToken(text('accessToken'))?.mobile !== mobile) refuse('账号信息已失效，请重新登录')
    return null
  },

  /** The coupons of a wallet: 1 to be used, 2 used, 3 expired. */
  user_coupon(call: Call<{ page: Value; sort: Value; sort_type: Value; status: Value }>) {
    const { world, number, me } = call
    const wanted = number('status', 1)
    // The status is judged against the clock on each request, and a missing one means 1. Filtering
    // comes before sorting and paging, so pages are counted over the wanted coupons alone.
    const rows = world.coupons.of(me().id).filter((held) => statusOf(held, world.now()) === wanted)
    return pageOf(sorted(call, rows), number('page', 1)).rows.map(userCouponRecord)
  },
  user_coupon_detail: ({ world, number, me }: Call<{ user_coupon_id: Value }>) =>
    heldDetail(world.coupons.own(me().id, number('user_coupon_id')), world.now()),
  /** `user_id`: who shows it to this person. */
  detail(call: Call<{ coupon_id: Value; user_id?: Value }>) {
    const { world, number } = call
    // An unknown or absent `user_id` leaves avatar and nickname empty, and the coupon is shown all
    // the same.
    const { avatar = '', nickname = '' } = world.accounts.byId(number('user_id')) ?? {}
    return { list: { ...kindDetail(call, world.coupons.kind(number('coupon_id'))), avatar, nickname } }
  },
  share_coupon({ world, number, text, me }: Call<{ type: Value; user_coupon_id: Value }>) {
    if (text('type') !== 'present') refuse('暂不支持该分享方式')
    return { share_code: world.coupons.share(me().id, number('user_coupon_id')) }
  },
  receive({ world, text, me }: Call<{ share_code: Value }>) {
    // The result is not looked at: the success message goes out whenever `accept` returns, so a
    // failure has to interrupt the call.
    world.coupons.accept(me().id, text('share_code'))
    return answer({ msg: '领取成功，优惠券已放入“我的优惠券”' })
  },
} satisfies Handlers
