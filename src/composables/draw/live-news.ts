import { codes, type ApiResponse } from '@/domain/api-response'
import type { GuaranteeNews, LiveRecord, LuckyNumber } from '@/domain/draws/live-record'
import { inShape, type Shape } from '@/domain/shape'
import { isRecord } from '@/kit/query'

type Command = NonNullable<LiveRecord['data']>

const ofBox = ({ cmd, data }: LiveRecord, type: Command['type']) => (cmd === 'BOX' && data?.type === type ? data : undefined)
/** Whatever its type says, anything may have come. */
const known = <T>(news: T | undefined, shape: NoInfer<Shape<T>>): T | undefined => inShape<T>(news, shape as Shape<T>)
const found = <T>(answer: Pick<ApiResponse<T>, 'code' | 'data'> | undefined, shape: NoInfer<Shape<T>>): T | undefined =>
  answer?.code === codes.ok ? inShape<T>(answer.data, shape) : undefined
const some = <Item>(list: Item[] | undefined, row: NoInfer<Shape<Item>>): Item[] | undefined => {
  const items = inShape<Item[]>(list, [row] as Shape<Item[]>)
  return items?.length ? items : undefined
}
const progress = { currentLevel: 0, nextLevel: 0, currentHits: 0, nextLevelHits: 0 } as const
const guarantees: Shape<GuaranteeNews> = { new_data_gua_data: [{}] }

/**
 * All that the live channel tells a draw page: where it lies in a record, and where it goes. What makes no sense is no news.
 * Whoever listens to one of them says so with `draw.hear(name, ...)`.
 */
export const liveNews = {
  /** What became of the person's payment: the draw machine. */
  result: ({ cmd, data }: LiveRecord) =>
    cmd === 'lotteryResult' && data?.type !== 'safety' ? (known(data, {}) ?? {}) : undefined,
  /** How the box stands: the draw machine. */
  box: ({ new_data_box }: LiveRecord) => known(new_data_box, {}),
  /** The same record, for the queue and the lock of the box: their time runs, whatever the person is looking at. */
  turns: ({ new_data_box }: LiveRecord) => known(new_data_box, {}),
  /** Guarantee counters: the draw machine. Endless series tell them beside the command. */
  guarantee: (record: LiveRecord): GuaranteeNews | undefined =>
    inShape(record.new_data_gua_data ? record : record.data?.type === 'safety' && record.data, guarantees),
  /** What came on top of somebody's draw: the draw machine, for `pond-tip`. */
  presents: ({ pond_arr, new_data_user_id, xiaoxiao }: LiveRecord) =>
    some(pond_arr, '')?.map((content) => ({ user_id: new_data_user_id, content })) ??
    some(xiaoxiao, { user_id: '', content: '' }),
  /** Big prizes: `PrizeBanner`, and then `BulletComments`. */
  bigPrizes: ({ new_data_big_kinds }: LiveRecord) => some(new_data_big_kinds, { goods_alias: '' }),
  /** The lucky number of a box: `LuckyClock`. */
  luckyNumber: (record: LiveRecord) => inShape<LuckyNumber>(ofBox(record, 'pray'), { series_id: '', box_id: '', pray_num: 0 }),
  /** The prize that grows: `ladder.ts`. */
  ladder: ({ cmd, data }: LiveRecord) => (cmd === 'BOX' && inShape(data?.progress, progress) ? data : undefined),
  /** Who holds the box: `throne.ts`. */
  king: ({ new_data_be_current_data }: LiveRecord) => known(new_data_be_current_data, { allBeUser: [{ avatar: '' }] }),
  /** The holes of a box: `places.ts`. */
  holes(record: LiveRecord) {
    const holes = found(ofBox(record, 'dongDongDetail')?.dongDongDetail, {})
    // By their numbers.
    const isKnown = Array.isArray(holes?.sort) || isRecord(holes?.sort)
    return isKnown ? holes : undefined
  },
  /** The cards of a round: `places.ts`. */
  cards: (record: LiveRecord) => found(ofBox(record, 'roundLog')?.round_log, { award_pool: [{}] }),
  /** Who turned the last card of a round: `LastWinners`. */
  lastWinners: (record: LiveRecord) => found(ofBox(record, 'pushRoundLastLast')?.pushRoundLastLast, [{ avatar: '', msg: '' }]),
  /** Who won and who lost the latest duels: `DuelHeads`. */
  duels: ({ win_loss_user_log }: LiveRecord) => known(win_loss_user_log, { win_log: [''], loss_log: [''] }),
  /** Who waits for a duel: `DuelHeads`. */
  duelists: (record: LiveRecord) => found(ofBox(record, 'pkQueue')?.pkQueue, [{ avatar: '' }]),
}

type NewsName = keyof typeof liveNews
type News<Name extends NewsName> = NonNullable<ReturnType<(typeof liveNews)[Name]>>

/** They would give away what the person's own cards still hide, or pass unseen behind them. */
const spoilers: NewsName[] = ['box', 'guarantee', 'bigPrizes', 'luckyNumber', 'ladder', 'king', 'cards', 'lastWinners', 'duels']

/** Passes on what the live channel tells, to whoever listens to it; what would spoil a draw once `whenSeen` lets it. */
export function createNews(whenSeen: (act: () => void) => void) {
  const listeners = new Map<NewsName, Set<(news: any) => void>>()
  return {
    pass(record: LiveRecord): void {
      for (const name of Object.keys(liveNews) as NewsName[]) {
        const news = liveNews[name](record)
        if (!news) continue
        const pass = () => listeners.get(name)?.forEach((listener) => listener(news))
        if (spoilers.includes(name)) whenSeen(pass)
        else pass()
      }
    },
    /** Listens to one kind of news. Gives the way to stop. */
    hear<Name extends NewsName>(name: Name, listener: (news: News<Name>) => void): () => void {
      const others = listeners.get(name) ?? new Set()
      listeners.set(name, others.add(listener))
      return () => void others.delete(listener)
    },
  }
}
