/*
 * Serves invitation campaigns: their list and details, the friends somebody brought, the rebates
 * earned, the poster and the rules. Handlers given an `invite_id` first fetch the campaign through
 * `campaignIn`. Rewards of both sides go through `rewardText`, which keeps the numeric type and
 * the form of the reward in agreement. `friendsGift` is exported for use outside this group and
 * takes its news from the same invitations.
 */
import type { Value } from '../../../src/domain/answers'
import type { InviteActivity, InviteRecord, InviteTheme, RebateRecord } from '../../../src/domain/campaigns/invitation'
import { localDateTime } from '../../../src/domain/dates'
import type { PosterForm } from '../../../src/domain/poster'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { couponRecord } from '../../records/coupons'
import { FRIENDS_A_DAY, type InvitationCampaign, type InvitationReward } from '../../world/campaigns/invitations'
import type { World } from '../../world/index'
import type { Account } from '../../world/people/accounts'
import { makePoster, shareLink } from '../posters'

const PAGE = '/plugins/invite_new/invite-detail/invite-detail'

/** As the app numbers them. */
const rewardTypes = { coupon: 0, points: 1 } as const
/**
 * These numbers leave in two places, as `receive_type` in the answers and as `invite_type` in the
 * poster link, so a change here affects links as well.
 */
const occasions = { login: 0, order: 1 } as const

const theme: InviteTheme = {
  invite_bg_color: '#ff7a59',
  invite_bg_color2: '#ffc38a',
  invite_main_bg_color: '#cb3316',
  invite_text_color: '#ffffff',
  invite_card_color: '#fff6e9',
  invite_vice_bg_color: '#ffb56b',
  invite_bg_pic: '/img/invitation/head.png',
  invite_coupon_pic: '/img/reward/coupon.png',
  invite_integral_pic: '/img/reward/points.png',
}

/** Coupons go out as JSON text. */
function rewardText({ coupons }: World, { kind, amount, id = 0 }: InvitationReward) {
  // Points go out as a plain number: 50 points become type 1 with reward 50. A coupon becomes text
  // holding an array of one entry, with the coupon's value and how many are given. A coupon reward
  // without an id is looked up as kind 0.
  const type = rewardTypes[kind]
  if (kind === 'points') return { type, reward: amount }
  return { type, reward: JSON.stringify([{ value: couponRecord(coupons.kind(id)).sub_price, num: amount }]) }
}

/** What somebody got for coming by an invitation, the first time that they can hear of it. */
export function friendsGift(world: World, account: Account) {
  // The news is taken before anything is built from it; without news the caller gets undefined,
  // not an empty gift.
  const gift = world.invitations.takeNews(account)
  if (!gift) return undefined
  const { type, reward } = rewardText(world, gift)
  return { share_success: 1, share_data: { new_eward_type: type, new_reward: reward } }
}

const campaignIn = ({ world, number }: Call<{ invite_id: Value }>) => world.invitations.campaign(number('invite_id'))

/**
 * Running is tested first, so the start only matters for a campaign that is not running: 1 before
 * it, 0 from that moment on. `now` is taken off the world and called bare, so it must not depend
 * on `this`.
 */
const stateOf = ({ invitations, now }: World, campaign: InvitationCampaign): number =>
  invitations.isRunning(campaign) ? 2 : now() < campaign.from ? 1 : 0

/**
 * The daily limit in the second rule comes from `FRIENDS_A_DAY`. The other conditions are fixed
 * text and have to be edited by hand when the behaviour they describe changes.
 */
const rules = [
  '一、活动期间，将活动页面分享给好友，好友通过您的分享首次注册并登录，即视为邀请成功。',
  `二、每位新用户只能被邀请一次；已注册过的用户或手机号、本人的其他账号和自己的链接不计入邀请；每天最多计入${FRIENDS_A_DAY}位好友。`,
  '三、登录奖励在好友登录并绑定手机号后即时到账；下单奖励在好友首次抽赏后，或首笔商品订单的售后期结束后，发放给双方。',
  '四、带有返利的活动，好友注册后的返利有效期内每抽赏一次，您都会获得相应积分。',
  '五、奖励可在个人中心的优惠券与积分记录中查看。',
]

/** Bringing somebody new. */
export const invite_new = {
  // A second is taken off the end before it is shown, so a campaign ending at midnight reads as
  // 23:59:59 of the day before. `status` is fixed at 0; the real state travels in `Conduct`.
  invite_List: ({ world, number }: Call<{ page: Value }>) =>
    pageOf(world.invitations.campaigns, number('page', 1)).rows.map((campaign): InviteActivity => ({
      id: campaign.id,
      name: campaign.name,
      status: 0,
      receive_type: occasions[campaign.on],
      start_time: localDateTime(campaign.from),
      end_time: localDateTime(campaign.to - 1000),
      Conduct: stateOf(world, campaign),
    })),
  invite_detail(call: Call<{ invite_id: Value }>) {
    const { world } = call
    const campaign = campaignIn(call)
    const { newcomer, inviter, rebate } = campaign
    // The order of the two names must follow the order of the array: `own` is the inviter's reward
    // and `theirs` the newcomer's. Swapping one side alone would show each the other's reward.
    const [own, theirs] = [inviter, newcomer].map((reward) => rewardText(world, reward))
    // `rebate_switch` runs opposite to a usual flag: 0 when the campaign has a rebate, 1 when it
    // has none. Without a rebate, `discount` and `profit_time` fall back to 0. The theme sits
    // beside `data`, not inside it.
    return answer({
      data: {
        receive_type: occasions[campaign.on],
        status: 0,
        start_time: localDateTime(campaign.from),
        end_time: localDateTime(campaign.to - 1000),
        new_reward: theirs.reward,
        new_eward_type: theirs.type,
        recommend_reward: own.reward,
        recommend_eward_type: own.type,
        rebate_switch: rebate ? 0 : 1,
        discount: rebate?.points ?? 0,
        profit_time: rebate?.days ?? 0,
      },
      bg_config: theme,
    })
  },
  invite_data(call: Call<{ invite_id: Value }>) {
    const { world, me } = call
    const campaign = campaignIn(call)
    // Worked out once for the whole list, since the inviter's reward belongs to the campaign and
    // not to the single friend.
    const { type, reward } = rewardText(world, campaign.inviter)
    // Friends who still have something to do have brought nothing yet.
    const nothing = type === rewardTypes.coupon ? '[]' : 0
    // `isKept` decides status and reward together: '2' comes with the full reward, '1' with an
    // empty one of the same form, '[]' for coupons or 0 for points, so both kinds of row can be
    // read alike.
    return world.invitations.of(me(), campaign).map(({ at, friend, isKept }): InviteRecord => ({
      nickname: friend.nickname,
      created_at: localDateTime(at),
      invite_name: campaign.name,
      status: isKept ? '2' : '1',
      recommend_eward_type: type,
      recommend_reward: isKept ? reward : nothing,
    }))
  },
  invite_profit_data(call: Call<{ invite_id: Value }>) {
    const rebates = call.world.invitations.rebatesOf(call.me(), campaignIn(call))
    // `count` is the sum of points, not the number of rows: two rebates of 5 and 8 points give 13.
    return answer({
      data: rebates.map(({ at, invitation, draws, points }): RebateRecord => ({
        nickname: invitation.friend.nickname,
        created_at: localDateTime(at),
        pay_count: draws,
        reward: points,
      })),
      count: rebates.reduce((sum, { points }) => sum + points, 0),
    })
  },
  invite_poster(call: Call<Partial<PosterForm> & { appid: Value; invite_id: Value }>) {
    const { account } = call
    const { id, name, on } = campaignIn(call)
    // The poster also works without an account, and the link then carries `user_id=0`. For
    // campaign 3, rewarded on an order, that gives
    // `invite_id=3&user_id=0&share_type=invite&invite_type=1`.
    const query = `invite_id=${id}&user_id=${account?.id ?? 0}&share_type=invite&invite_type=${occasions[on]}`
    return makePoster(call, {
      name,
      remark: '欢迎来到潮玩世界，新人福利等你领',
      nickname: account?.nickname,
      avatar: account?.avatar,
      pic_list: ['/img/invitation/poster.png'],
      link: shareLink(call, `${PAGE}?${query}`),
    })
  },
  get_rules: () => rules.map((text) => `<p>${text}</p>`).join(''),
} satisfies Handlers
