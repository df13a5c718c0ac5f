/*
 * Fills the collector's books with a past, one movement for each row of a table. Each is booked
 * inside `during` with a clock set back by the row's hours, all counted from the one `now` that
 * the caller gives. Rows are booked in the order they are written, which puts a purchase before
 * the refund that names the same order.
 */
import { HOUR } from '../../../src/domain/dates'
import type { Books, EntryKind, Movement } from '../books'
import type { During } from '../env'
import type { Account } from '../people/accounts'

/**
 * Shared by the rows about draws, so that they all point at the same box.
 */
const CLOUD_RABBIT = { seriesId: 1, playId: 1, boxId: 1 }

/** What moved the collector's purses lately, oldest first: hours ago, and what it was for. In the end everything is as it began. */
const moved: [hoursAgo: number, kind: EntryKind, title: string, what: Partial<Movement>][] = [
  [1400, 'invitation', '邀请好友奖励', { points: 1000 }],
  [1390, 'reward', '新年活动赠送', { coins: 1880 }],
  [1100, 'purchase', '商城订单', { beans: -3900, order: 'SC26090177' }],
  [1090, 'refund', '商城订单退款', { beans: 3900, order: 'SC26090177', refund: 'TK26090177' }],
  [760, 'purchase', '云朵兔 云端下午茶', { points: -590, order: 'VX26091503', draw: CLOUD_RABBIT }],
  [700, 'purchase', '礼品卡', { coins: -880, order: 'LP26091801' }],
  [430, 'postage', '赏品运费', { cash: -1200, order: 'FH26093002' }],
  [420, 'refund', '赏品运费退回', { cash: 1200, order: 'FH26093002', refund: 'TK26093002' }],
  [170, 'bonus', '消消乐返还 云朵兔 云端下午茶', { beans: 5900, draw: CLOUD_RABBIT }],
  [90, 'purchase', '积分兑换优惠券', { points: -600, order: 'DH26101107' }],
  [50, 'purchase', '云朵兔 云端下午茶', { beans: -5900, order: 'VX26101402', draw: CLOUD_RABBIT }],
  [48, 'reward', '每日签到', { points: 90 }],
  [24, 'reward', '每日签到', { points: 100 }],
]

/** Gives the collector's wallets something to tell. */
export function writeFirstEntries(books: Books, during: During, collector: Account, now: number): void {
  // `what` is spread last, so a row must not name a person, kind or title there: it would replace
  // the one given before.
  for (const [hoursAgo, kind, title, what] of moved)
    during({ now: () => now - hoursAgo * HOUR }, () => books.move({ person: collector, kind, title, ...what }))
}
