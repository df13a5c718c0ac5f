import { DAY, dayStart, MINUTE } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Endings } from '../endings'
import type { Env } from '../env'
import type { createStock, Pieces } from '../goods/stock'
import type { Account } from '../people/accounts'
import { createBelongings } from '../people/belongings'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import type { Reward, Rewards } from '../rewards'
import type { Sales } from '../sales/index'
import { keepPromised } from './promised'
import { goOn, type Season } from './season'

/** What waits on a wall. */
export interface WallReward {
  id: number
  name: string
  /** So many friends it takes; the first one comes with joining. */
  friends: number
  kind: 'beans' | 'points' | 'coupon' | 'cash' | 'goods'
  /** Between these, as people count it; whole points. */
  from: number
  to: number
  /** The kind of coupon. */
  couponId?: number
  /** The mall's goods, which its winner orders. */
  styleId?: number
}

/** Everybody who joins gets a red packet and a wall of their own, which fills with the friends they bring, in every season anew. */
export interface WallCampaign extends Season {
  id: number
  name: string
  /** On each wall, the person's own among them. */
  places: number
  /** How long goods and cash can be fetched. */
  days: number
  /** The first packet, then the others in the order in which they open. */
  rewards: WallReward[]
}

/** A reward that somebody has opened. */
export interface RedPacket {
  id: number
  at: number
  /** Who has opened it: with which account. */
  person: Account
  wall: Wall
  reward: WallReward
  amount: number
  until: number
  /** The reward is in its owner's purse. Goods count by their order. */
  isPaid: boolean
  /** A goods, which lies aside until it is ordered or has expired. */
  piece?: Pieces
}

export interface Wall {
  id: number
  at: number
  person: Account
  campaign: WallCampaign
  /** Whose friend came here. */
  inviter?: Account
}

/** How somebody stands to a reward. */
export type RewardState = 'locked' | 'ready' | 'open' | 'claimed'

/** The people who pay out cash take a moment. */
const DESK_TAKES = 3 * MINUTE

const campaignsFrom = (now: number): WallCampaign[] => [
  {
    id: 1,
    name: '好友红包墙',
    from: dayStart(now, -5),
    to: dayStart(now, 61),
    places: 10,
    days: 7,
    rewards: [
      { id: 11, name: '岚豆红包', friends: 0, kind: 'beans', from: 0.5, to: 5 },
      { id: 12, name: '积分红包', friends: 1, kind: 'points', from: 100, to: 100 },
      { id: 13, name: '抽赏满减券', friends: 3, kind: 'coupon', from: 1, to: 1, couponId: 1 },
      { id: 14, name: '现金红包', friends: 6, kind: 'cash', from: 6.66, to: 8.88 },
      { id: 15, name: '限定大号公仔', friends: 9, kind: 'goods', from: 1, to: 1, styleId: 5_003_000 },
    ],
  },
]

interface Parts {
  agenda: Agenda
  endings: Endings
  people: People
  rewards: Rewards
  sales: Pick<Sales, 'isOrdered' | 'onChange'>
  stock: ReturnType<typeof createStock>
  byStyle(id: number): Pieces | undefined
}

export function createRedPackets({ now, random }: Env, parts: Parts) {
  const { agenda, people, rewards, sales, stock, byStyle } = parts
  const campaigns = campaignsFrom(now())
  for (const { name, rewards: all } of campaigns) keepPromised(parts, name, () => all.map(({ styleId }) => styleId))
  const walls = createBelongings<Wall>(people)
  /** The walls of those who came by somebody's invitation. */
  const guests = createBelongings<Wall>(people)
  const packets = createBelongings<RedPacket>(people)
  /** Those with goods, by the name of the win. */
  const aside = new Map<string, RedPacket>()
  let lastId = 0
  for (const campaign of campaigns) goOn(agenda, campaign)

  const isOver = ({ from, to }: WallCampaign): boolean => now() < from || now() >= to
  /** Whether a wall belongs to the present season of a campaign. */
  const isIn = (campaign: WallCampaign) => (wall: Wall) => wall.campaign === campaign && wall.at >= campaign.from
  /** People have one, whichever account they come with. */
  const wallOf = (person: Account, campaign: WallCampaign) => walls.of(person).find(isIn(campaign))
  /** Those who came by somebody's invitation, in the order in which they joined. Nobody is their own friend, or two friends. */
  const friendsOf = (person: Account, campaign: WallCampaign): Wall[] =>
    people.firstOfEach(
      guests
        .of(person)
        .filter(isIn(campaign))
        .filter(({ person: friend }) => !people.isSame(friend, person)),
    )
  const packetOf = (wall: Wall, reward: WallReward) =>
    packets.of(wall.person).find((packet) => packet.wall === wall && packet.reward === reward)

  const winName = ({ id }: RedPacket) => `fission/${id}`
  const isClaimed = (packet: RedPacket): boolean => packet.isPaid || sales.isOrdered(winName(packet))
  /** Whoever removes the account that has opened it gives up what lies aside. */
  const hasExpired = (packet: RedPacket): boolean =>
    !isClaimed(packet) && (now() >= packet.until || (Boolean(packet.piece) && !stock.isAside(winName(packet))))

  const packetsOf = (person: Account): RedPacket[] => packets.of(person).reverse()

  function amountOf({ from, to, kind }: WallReward): number {
    const cents = Math.round((from + random() * (to - from)) * 100)
    return kind === 'points' ? Math.round(cents / 100) : cents / 100
  }

  function pay(packet: RedPacket): void {
    const { person, wall, reward, amount } = packet
    const { kind, couponId: id, name } = reward
    // People see and spend it as 岚豆.
    const given: Reward = { kind: kind === 'cash' ? 'beans' : kind, amount, id }
    rewards.give(person, [given], `${wall.campaign.name} ${name}`)
    packet.isPaid = true
  }

  const listeners = new Set<(packet: RedPacket) => void>()
  /** Whoever forgets it loses it. */
  function remind(packet: RedPacket): void {
    if (!isClaimed(packet) && !hasExpired(packet)) for (const tell of listeners) tell(packet)
  }

  /** Others can have what nobody has fetched in time. */
  const release = (packet: RedPacket): void => void (hasExpired(packet) && stock.giveBack(winName(packet)))
  sales.onChange(({ win, state }) => {
    const packet = state === 'closed' && aside.get(win ?? '')
    if (packet) release(packet)
  })

  function open(person: Account, wall: Wall, reward: WallReward): RedPacket {
    const until = now() + wall.campaign.days * DAY
    const piece = reward.styleId ? byStyle(reward.styleId) : undefined
    const packet: RedPacket = {
      id: ++lastId,
      at: now(),
      person,
      wall,
      reward,
      amount: amountOf(reward),
      until,
      isPaid: false,
      piece,
    }
    if (reward.kind === 'goods') {
      if (!piece || !stock.setAside(winName(packet), person.id, piece)) refuse('该奖品正在补货，请稍后再来领取')
      aside.set(winName(packet), packet)
      agenda.at(until - DAY, () => remind(packet))
      agenda.at(until, () => release(packet))
    } else if (reward.kind === 'cash') agenda.at(now() + DESK_TAKES, () => pay(packet))
    else pay(packet)
    packets.add(person, packet)
    return packet
  }

  function stateOf(wall: Wall | undefined, reward: WallReward): RewardState {
    if (!wall) return reward.friends ? 'locked' : 'ready'
    const packet = packetOf(wall, reward)
    if (packet) return isClaimed(packet) ? 'claimed' : 'open'
    return friendsOf(wall.person, wall.campaign).length < reward.friends ? 'locked' : 'ready'
  }

  return {
    /** The first one when none is named. */
    campaign: (id: number): WallCampaign =>
      (id ? campaigns.find((campaign) => campaign.id === id) : campaigns[0]) ?? refuse('活动不存在或已结束'),
    isOver,
    wallOf,
    friendsOf,
    packetOf,
    stateOf,
    isClaimed,
    hasExpired,
    winName,
    /** How many rewards of somebody's wall can be opened, and are not. */
    unopened(person: Account, campaign: WallCampaign): number {
      const wall = wallOf(person, campaign)
      return wall ? campaign.rewards.filter((reward) => stateOf(wall, reward) === 'ready').length : 0
    },
    /** Hears of every goods that is still to be ordered, a day before it expires. */
    onEnding: (listener: (packet: RedPacket) => void) => void listeners.add(listener),

    /** Somebody takes part, once, perhaps by a friend's invitation. Nobody invites themselves. */
    join(person: Account, campaign: WallCampaign, inviter?: Account): Wall {
      if (isOver(campaign)) refuse('活动不在进行中')
      people.check(person)
      if (wallOf(person, campaign)) refuse('您已领取过该红包')
      const isFriend = inviter && !people.isSame(inviter, person)
      const wall = { id: ++lastId, at: now(), person, campaign, inviter: isFriend ? inviter : undefined }
      walls.add(person, wall)
      if (isFriend) guests.add(inviter, wall)
      open(person, wall, campaign.rewards[0])
      return wall
    },

    /** Opens a packet for which enough friends have come. */
    unlock(person: Account, wallId: number, rewardId: number): RedPacket {
      const own = walls.of(person).find(({ id }) => id === wallId)
      const wall =
        own && wallOf(person, own.campaign) === own ? own : refuse(own ? '上期活动已结束，新一期已开始' : '请先领取您的红包')
      const reward = wall.campaign.rewards.find(({ id }) => id === rewardId) ?? refuse('红包不存在')
      if (isOver(wall.campaign)) refuse('活动不在进行中')
      const state = stateOf(wall, reward)
      if (state === 'locked') refuse(`邀请满${reward.friends}位好友即可解锁`)
      if (state !== 'ready') refuse('您已领取过该红包')
      return open(person, wall, reward)
    },

    /** Of the person, whichever account has opened them; the latest first. */
    packetsOf,
    ownPacket: (person: Account, id: number): RedPacket =>
      packetsOf(person).find((packet) => packet.id === id) ?? refuse('红包不存在'),
  }
}
