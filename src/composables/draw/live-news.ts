import { codes, type ApiResponse } from '@/domain/api-response'
import type { PrizeTier } from '@/domain/draw'

/** What the servers push: one record may bring several kinds of news. */
type LiveRecord = Record<string, any>

/** A big prize that somebody has just drawn. */
export interface BigPrize {
  series_id?: number | string
  avatar?: string
  nickname?: string
  time?: string
  goods_alias: string
  name?: string
  pay_time?: number | string
}

export interface GuaranteeNews {
  new_data_gua_data?: PrizeTier[]
  /** Whose draw it was, and how far their own counter is now. */
  new_data_user_id?: number | string
  new_data_max_gua_num?: number | string
  new_data_gua_yu?: unknown
  bd_cz?: unknown
}

const ofBox = ({ cmd, data }: LiveRecord, type: string) => (cmd === 'BOX' && data?.type === type ? data : undefined)
const found = (answer?: ApiResponse) => (answer?.code === codes.ok ? answer.data : undefined)
const some = <Item>(list: unknown): Item[] | undefined => (Array.isArray(list) && list.length ? list : undefined)

/**
 * All that the live channel tells a draw page: where it lies in a record, and where it goes.
 * Whoever listens to one of them says so with `draw.hear(name, ...)`.
 */
export const liveNews = {
  /** What became of the person's payment: the draw machine. */
  result: ({ cmd, data }: LiveRecord) => (cmd === 'lotteryResult' && data?.type !== 'safety' ? (data ?? {}) : undefined),
  /** How the box stands: the draw machine, with its queue and its lock. */
  box: ({ new_data_box }: LiveRecord) => new_data_box as Partial<ApiResponse> | undefined,
  /** Guarantee counters: the draw machine. Endless series tell them beside the command. */
  guarantee: (record: LiveRecord): GuaranteeNews | undefined =>
    record.new_data_gua_data ? record : record.data?.type === 'safety' ? record.data : undefined,
  /** What came on top of somebody's draw: the draw machine, for `pond-tip`. */
  presents: ({ pond_arr, new_data_user_id, xiaoxiao }: LiveRecord) =>
    some<string>(pond_arr)?.map((content) => ({ user_id: new_data_user_id, content })) ??
    some<{ user_id: number | string; content: string }>(xiaoxiao),
  /** Big prizes: `PrizeBanner`, and then `BulletComments`. */
  bigPrizes: ({ new_data_big_kinds }: LiveRecord) => some<BigPrize>(new_data_big_kinds),
  /** The lucky number of a box: `LuckyClock`. */
  luckyNumber: (record: LiveRecord) => ofBox(record, 'pray'),
  /** The prize that grows: `ladder.ts`. */
  ladder: ({ cmd, data }: LiveRecord) => (cmd === 'BOX' && data?.progress ? data : undefined),
  /** Who holds the box: `throne.ts`. */
  king: ({ new_data_be_current_data }: LiveRecord) => new_data_be_current_data,
  /** The holes of a box: `places.ts`. */
  holes: (record: LiveRecord) => found(ofBox(record, 'dongDongDetail')?.dongDongDetail),
  /** The cards of a round: `places.ts`. */
  cards: (record: LiveRecord) => found(ofBox(record, 'roundLog')?.round_log),
  /** Who turned the last card of a round: `LastWinners`. */
  lastWinners: (record: LiveRecord) => found(ofBox(record, 'pushRoundLastLast')?.pushRoundLastLast),
  /** Who won and who lost the latest duels: `DuelHeads`. */
  duels: ({ win_loss_user_log }: LiveRecord) => win_loss_user_log,
  /** Who waits for a duel: `DuelHeads`. */
  duelists: (record: LiveRecord) => found(ofBox(record, 'pkQueue')?.pkQueue),
}

export type NewsName = keyof typeof liveNews
export type News<Name extends NewsName> = NonNullable<ReturnType<(typeof liveNews)[Name]>>

/** They would give away what the person's own cards still hide. */
export const spoilers: NewsName[] = ['bigPrizes', 'ladder', 'king']
