/*
 * Runs the walls of red packets, on which people open rewards for the friends that they bring
 * along. Reading an activity shows the wall, and joins it first if a claim was posted. After that,
 * unite opens a reward, the log lists the packets of a person, and the checkout hands over goods
 * that were won. Reward contents and names of kinds come from shared helpers, so that wall, opened
 * packet and log describe a reward alike.
 */
import type { Value } from '../../../src/domain/answers'
import { packetStates, type FissionReward, type Invitee, type PacketKind } from '../../../src/domain/campaigns/red-packet'
import { localDate, localDateTime, SECOND } from '../../../src/domain/dates'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { couponRecord } from '../../records/coupons'
import { choiceOf } from '../../records/goods'
import { seasonInWords } from '../../records/rules'
import type { RedPacket, WallCampaign, WallReward } from '../../world/campaigns/red-packets'
import type { World } from '../../world/index'
import type { Account } from '../../world/people/accounts'
import { refuse } from '../../world/refusal'
import { checkoutOfWins } from '../mall-checkout'
import { shareLink } from '../posters'

const PAGE = '/plugins/fission/index/index'
const TIERED = 1
const FIRST = 0
const TIER = 1
const PAGE_SIZE = 20

/** As the app names them. */
const kinds: Record<WallReward['kind'], PacketKind> = {
  beans: 'balance',
  points: 'integral',
  coupon: 'coupon',
  cash: 'cash',
  goods: 'goods',
}

const campaignIn = ({ world, number }: Call<{ activity_id: Value }>) => world.redPackets.campaign(number('activity_id'))

/** The friend whose link led here; nobody is their own. */
const inviterIn = ({ world, account, number }: Call<{ invite_user_id: Value }>): Account | undefined => {
  // Without a login there is no account to compare with, so whoever the link names counts as the
  // inviter.
  const inviter = world.accounts.byId(number('invite_user_id'))
  return inviter === account ? undefined : inviter
}

const person = ({ avatar, nickname }: Account) => ({ avatar, nickname })

/** What a reward is, beyond its amount. */
function contentOf(world: World, { kind, couponId, styleId }: WallReward, packet?: RedPacket) {
  // An opened packet brings its own piece, which goes before the goods that the reward names by
  // style. A reward with neither gets no goods at all.
  const goods = packet?.piece ?? (styleId ? world.goods.byStyle(styleId) : undefined)
  const coupon = kind === 'coupon' && couponId ? world.coupons.kind(couponId) : undefined
  // Goods are exchanged online and cash offline; the rest has nothing to exchange and gets an
  // empty text. The count of a coupon is kept from falling below 0.
  return {
    exchange_type: kind === 'goods' ? 'online' : kind === 'cash' ? 'offline' : '',
    ...(coupon && { coupon: { ...couponRecord(coupon), total_count: Math.max(0, coupon.left) } }),
    ...(goods && {
      goods: {
        id: goods.goods.id,
        name: goods.goods.name,
        cover_pic: goods.goods.cover,
        stock: goods.style.stock,
        attr: choiceOf(goods.goods, goods.style),
        attr_id: goods.style.id,
      },
    }),
  }
}

function rewardRecord({ world, account }: Call, campaign: WallCampaign, reward: WallReward): FissionReward {
  const { redPackets } = world
  const wall = account && redPackets.wallOf(account, campaign)
  // A reward that needs no friends is FIRST, and the others are TIER. The level is the position in
  // the campaign, starting at 0. The amount stays empty until a packet exists, but a packet of 0
  // would still say '0', since ?? replaces only null and undefined.
  return {
    ...contentOf(world, reward),
    reward_id: reward.id,
    type: reward.friends ? TIER : FIRST,
    level: campaign.rewards.indexOf(reward),
    status: kinds[reward.kind],
    is_exchange: packetStates[redPackets.stateOf(wall, reward)],
    people_number: reward.friends,
    min_number: String(reward.from),
    max_number: String(reward.to),
    real_reward: String((wall && redPackets.packetOf(wall, reward)?.amount) ?? ''),
  }
}

const rulesOf = ({ days, rewards, places, to }: WallCampaign) => {
  // Rewards that need no friends are left out, as these lines tell what inviting brings.
  const tiers = rewards.filter(({ friends }) => friends).map(({ friends, name }) => `邀请${friends}位好友：${name}`)
  // One place is not for friends, so a wall of 10 places promises 9. Places, days, tiers and the
  // end follow the campaign, while the range of amounts is fixed text.
  const texts = [
    '领取红包即可拥有自己的红包墙。好友通过您的分享领取红包后，会住进您的墙里。',
    `每面墙有${places - 1}个好友位，邀请的好友越多，解锁的福利越多：`,
    ...tiers,
    '岚豆红包金额在0.5元至5元之间随机；每期每人只能领取一次，也只能成为一位好友的助力者。',
    `现金红包由客服以岚豆发放；商品请在${days}天内兑换，包邮到家，逾期失效。`,
    `${seasonInWords({ to })}，好友届时重新计算，未打开的福利失效，新的福利可再次领取。`,
  ]
  return texts.map((text) => `<p>${text}</p>`).join('')
}

/** A wall as its owner sees it; strangers see what waits for them. */
function wallRecord(call: Call<{ activity_id: Value; invite_user_id: Value }>) {
  const { world, account } = call
  const { redPackets } = world
  const campaign = campaignIn(call)
  const wall = account && redPackets.wallOf(account, campaign)
  // Whoever has a wall keeps the inviter that it was begun with, whatever link they open later.
  // The link counts only as long as there is no wall.
  const inviter = wall ? wall.inviter : inviterIn(call)
  // The order of the campaign's rewards matters: the first one is also sent as first_rewards and
  // is the one read for each friend below.
  const rewards = campaign.rewards.map((reward) => rewardRecord(call, campaign, reward))
  const friends = account ? redPackets.friendsOf(account, campaign) : []
  return {
    activity: {
      id: campaign.id,
      name: campaign.name,
      style: TIERED,
      number: campaign.places,
      limit_money: '',
      start_time: localDate(campaign.from),
      end_time: localDate(campaign.to - SECOND),
      expire_time: campaign.days,
      rule_title: '红包墙规则',
      rule_content: rulesOf(campaign),
      app_share_title: '',
      app_share_pic: '/img/banner/red-packets.png',
    },
    activity_log_id: wall?.id ?? 0,
    first_rewards: rewards[0],
    ...(inviter && { invite_user: person(inviter) }),
    child_user: friends.map((friend): Invitee => {
      // What a friend got is the packet of the first reward on the friend's own wall. Until it is
      // opened, the text is empty.
      const amount = redPackets.packetOf(friend, campaign.rewards[0])?.amount
      return { ...person(friend.person), real_reward: String(amount ?? '') }
    }),
    rewards,
  }
}

/** The last moment for what has to be fetched. */
const deadlineOf = ({ reward, until }: RedPacket): string => (['goods', 'cash'].includes(reward.kind) ? localDateTime(until) : '')

/** The filter is the kind, as the app names it. */
const logRecord = (world: World, packet: RedPacket, reader: Account) => {
  const { id, at, wall, reward, amount, isPaid } = packet
  const { redPackets } = world
  // It went into the purse of the account that has opened it.
  const owner = isPaid && packet.person !== reader ? `（${packet.person.nickname}）` : ''
  // The packet is passed along so that the goods shown are the piece it holds and not just what
  // the reward names.
  const { goods, exchange_type } = contentOf(world, reward, packet)
  // The type is 1 for claimed, 2 for expired and 0 otherwise. Claimed is asked first, so that a
  // packet fetched in time does not turn into an expired one later.
  return {
    activity_name: wall.campaign.name,
    time: localDateTime(at),
    name: `${goods?.name ?? reward.name}${owner}`,
    status: kinds[reward.kind],
    real_reward: String(amount),
    cover_pic: goods?.cover_pic ?? '',
    type: redPackets.isClaimed(packet) ? 1 : redPackets.hasExpired(packet) ? 2 : 0,
    end_at: deadlineOf(packet),
    exchange_type,
    id: goods?.id ?? 0,
    attr: goods?.attr ?? [],
    attr_id: goods?.attr_id ?? 0,
    reward_log_id: id,
  }
}

/**
 * The picture is found by the contact's number, so each contact needs a file of that name.
 */
const contactsIn = ({ help }: World) =>
  help.contacts.map(({ wechat_no }) => ({ name: wechat_no, qrcode: `/img/contact/${wechat_no}.png` }))

/**
 * Tells the shared checkout which win is meant. The packet is looked up as the caller's own, and
 * an expired one is refused before its piece is handed on.
 */
const checkout = checkoutOfWins(({ world, me }, { number }) => {
  const packet = world.redPackets.ownPacket(me(), number('reward_log_id'))
  if (world.redPackets.hasExpired(packet)) refuse('该奖品已超出兑换期限，无法领取')
  return { name: world.redPackets.winName(packet), piece: packet.piece }
})

/** The walls of red packets. */
export const fission = {
  ...checkout,
  setting: ({ world }) => ({
    activity_bg_color: '#e8342b',
    activity_bg_gradient_color: '#ff9a5c',
    activity_bg_pic: '',
    default_activity_bg_pic: '/img/red-packets/wall.png',
    bg_pic: '/img/red-packets/contact.png',
    contact_list: contactsIn(world),
  }),
  /** Reads a wall; only a claim that was posted joins. */
  activity(call: Call<{ activity_id: Value; invite_user_id: Value; is_open?: Value }>) {
    const { world, method, number, me } = call
    const campaign = campaignIn(call)
    // Joining comes before the wall is read, so that the answer already shows the new wall. Both
    // the method and is_open have to fit, so merely opening a shared link changes nothing.
    if (method === 'POST' && number('is_open') === 1) world.redPackets.join(me(), campaign, inviterIn(call))
    // A campaign that is over still shows its wall; just the message differs.
    return answer({ msg: world.redPackets.isOver(campaign) ? '活动已结束' : '获取成功', data: wallRecord(call) })
  },
  unite({ world, me, number }: Call<{ activity_log_id: Value; reward_id: Value }>) {
    const packet = world.redPackets.unlock(me(), number('activity_log_id'), number('reward_id'))
    const { id, amount, reward } = packet
    return {
      id,
      real_reward: String(amount),
      expire_at: deadlineOf(packet),
      reward: { status: kinds[reward.kind], ...contentOf(world, reward, packet) },
    }
  },
  log({ world, me, text, number }: Call<{ page: Value; status: Value }>) {
    // The status is compared with the app's names, so 'balance' finds packets of beans. An empty
    // one lets everything through.
    const packets = world.redPackets
      .packetsOf(me())
      .filter(({ reward }) => !text('status') || kinds[reward.kind] === text('status'))
    return {
      contact: contactsIn(world)[0],
      list: pageOf(packets, number('page', 1), PAGE_SIZE).rows.map((packet) => logRecord(world, packet, me())),
    }
  },
  poster(call: Call<{ activity_id: Value }>) {
    const { account } = call
    // A visitor can make a poster too, but has no id to put into the link, which then carries 0.
    const { id, name } = campaignIn(call)
    return {
      name,
      remark: '送你一个红包，快来领取吧',
      nickname: account?.nickname,
      avatar: account?.avatar,
      pic_list: ['/img/red-packets/poster.png'],
      link: shareLink(call, `${PAGE}?activity_id=${id}&invite_user_id=${account?.id ?? 0}`),
    }
  },
} satisfies Handlers
