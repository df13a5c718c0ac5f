import { is, type Flag } from '../flags'
import type { Sku } from '../goods/goods'
import type { Coupon } from '../sales/coupon'

/** What a red packet holds. */
export const packetKinds = {
  cash: '红包',
  balance: '岚豆',
  integral: '积分',
  coupon: '优惠券',
  goods: '商品',
  card: '卡券',
} as const
export type PacketKind = keyof typeof packetKinds

export const packetStates = { locked: -2, ready: -1, open: 0, claimed: 1 } as const

/** First reward or tier: what waits on a wall. */
export interface FissionReward {
  reward_id: number | string
  /** 0 for the one that comes with joining. */
  type: Flag
  level: number | string
  status: PacketKind
  is_exchange: Flag
  /** So many friends unlock it. */
  people_number: number | string
  real_reward: number | string
  min_number: number | string
  max_number: number | string
  /** "online" is ordered, "offline" comes from customer service. */
  exchange_type: string
  coupon?: Partial<Coupon> & { total_count: number | string }
  card?: { pic_url: string; name: string; total_count?: number | string }
  goods?: { cover_pic: string; name: string; stock: number | string }
}

/** What can be tapped on a wall: a reward, or a place for a friend. */
export type WallEntry = Pick<FissionReward, 'reward_id' | 'type' | 'is_exchange' | 'people_number'> & Partial<FissionReward>

/** A friend who has joined. */
export interface Invitee {
  avatar: string
  nickname: string
  real_reward: number | string
}

/** A packet that was just unlocked. */
export interface FissionRewardLog {
  id: number | string
  real_reward: number | string
  /** The last day for fetching it. */
  expire_at: string
  reward: {
    status: PacketKind
    exchange_type: string
    goods?: { id: number | string; attr: Sku['attr_list']; attr_id: number | string; cover_pic: string; name: string }
    card?: { user_card_id: number | string; pic_url: string; name: string }
    coupon?: Partial<Coupon>
  }
}

/** Who pays out what the app doesn't. */
export interface PacketContact {
  name: string
  qrcode: string
}

export const isFirst = ({ type }: Pick<WallEntry, 'type'>): boolean => is(type, 0)
export const isLocked = ({ is_exchange }: Pick<FissionReward, 'is_exchange'>): boolean => is(is_exchange, packetStates.locked)
export const isReady = ({ is_exchange }: Pick<FissionReward, 'is_exchange'>): boolean => is(is_exchange, packetStates.ready)
/** Unlocked, whether it has been fetched or not. */
export const isOpen = (reward: Pick<FissionReward, 'is_exchange'>): boolean => !isLocked(reward) && !isReady(reward)

/** What stands below a packet. */
export function stateWord({ is_exchange, people_number }: FissionReward): string {
  if (is(is_exchange, packetStates.locked)) return `${people_number}人解锁`
  if (is(is_exchange, packetStates.ready)) return '可解锁'
  return is(is_exchange, packetStates.open) ? '已解锁' : '已领取'
}

type Amount = number | string | undefined

/** Long amounts are cut so that they fit their place. */
export const shortAmount = {
  first: (amount: Amount): string => cut(amount, 1000, (text) => (text.length > 4 ? text.slice(0, 4) : undefined)),
  friend: (amount: Amount): string => cut(amount, 1000, (text) => text.slice(0, 3)),
  tier: (amount: Amount): string => cut(amount, 10_000, (text) => text.slice(0, 4)),
  claimed: (amount: Amount): string => cut(amount, 10_000, (text) => text.slice(0, -3)),
}

function cut(amount: Amount, limit: number, shorten: (text: string) => string | undefined): string {
  const text = String(amount ?? '')
  const short = Number(text) > limit ? shorten(text) : undefined
  return short === undefined ? text : `${short}...`
}

/** The person's amount: what it may rise to, or else what it is at least. */
export const offeredAmount = ({ max_number, min_number }: Partial<FissionReward>): string =>
  String(Number(max_number) > 0 ? max_number : (min_number ?? ''))

const TIERED = 1
const PLACE = 'small'
/** A place on a wall without tiers. */
const place = { reward_id: '', type: -1, level: PLACE, people_number: 0 } satisfies Partial<FissionReward>

export const isPlace = ({ level }: WallEntry): boolean => level === PLACE

export interface InvitationStrip {
  friends: Invitee[]
  /** Places that are still open. */
  open: number
  /** What an open place stands for: a tap on it acts as one on this. */
  next?: WallEntry
}

/** Who has come, and for whom there is still room: `number` are the places on a wall, the person's own among them. */
export function invitationStrip(
  { style, number }: { style: Flag; number: number | string },
  rewards: readonly FissionReward[],
  friends: readonly Invitee[],
): InvitationStrip {
  const places = Math.max(0, Number(number) - 1)
  if (!is(style, TIERED)) {
    const is_exchange = friends.length < places ? packetStates.locked : packetStates.claimed
    return { friends: [], open: places, next: places ? { ...place, is_exchange } : undefined }
  }
  const tiers = rewards.filter((reward) => !isFirst(reward))
  const room = Math.max(places, ...tiers.map(({ people_number }) => Number(people_number)))
  const shown = friends.slice(0, room)
  return { friends: shown, open: tiers.length ? Math.max(0, places - shown.length) : 0, next: tiers.at(-1) }
}
