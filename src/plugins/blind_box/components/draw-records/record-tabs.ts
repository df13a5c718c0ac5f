import type { Tab } from '@/components/basic-component/lists/tab-strip.vue'
import type { PageOfRows } from '@/composables/asking/paged-list'
import type { Draw } from '@/composables/draw'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { Endpoint } from '@/domain/answers'
import type { DrawRecord } from '@/domain/draws/draw-record'
import { plays } from '@/domain/draws/series'

export interface RecordPage extends PageOfRows<DrawRecord> {
  /** The tiers of which big prizes were drawn. */
  tiers?: string[]
  /** A closing word under a short list. */
  closing?: string
}

export interface RecordTab extends Tab {
  /** How its records look: whole draws, one's own with their round, prizes of one tier or of all, or what duels have given away. */
  kind: 'draws' | 'rounds' | 'tier' | 'tiers' | 'duel'
  load(draw: Draw, page: number): Promise<RecordPage>
}

export const ALL = 'all'
const FULL_PAGE = 10

const at = (draw: Draw) => ({ series_id: draw.query.series_id, box_id: draw.box.state.number })

async function ask<T, Sent extends object>(url: Endpoint<T, unknown, Sent>, data: NoInfer<Sent>): Promise<T> {
  const answer = await obtain({ url, data })
  return answer.data
}

/** The big prizes of the box come first, as the winners that stand on top. */
const ofBox: RecordTab['load'] = async (draw, page) => {
  const { rewardData, bigRewardData } = await ask(api.blind_box.get_reward, { ...at(draw), page })
  const top = Object.values((bigRewardData ?? {}) as Record<string, DrawRecord[]>).flat()
  return { rows: [...top.map((record) => ({ ...record, isTopPlayer: true })), ...rewardData], last: !rewardData.length }
}

const bigPrizes: RecordTab['load'] = async (draw) => {
  const { bigRewardData } = await ask(api.blind_box.get_reward, { ...at(draw), page: 1 })
  return { rows: Object.values((bigRewardData ?? {}) as Record<string, DrawRecord[]>).flat(), last: true }
}

/** Endless series keep the big prizes in a tab for each tier. */
export const endlessRecords = (type: string): RecordTab => ({
  id: type,
  name: type === ALL ? '全部' : type,
  kind: type === ALL ? 'draws' : 'tier',
  async load(draw, page) {
    const { rewardData, bigRewardData, bigKinds, showInfo } = await ask(api.blind_box.get_reward_wx, { ...at(draw), page, type })
    const rows = type === ALL ? rewardData : bigRewardData
    return { rows, last: !rows.length, tiers: bigKinds, closing: rows.length < FULL_PAGE ? showInfo : '' }
  },
})

const duel = (type: 0 | 1, name: string): RecordTab => ({
  id: type,
  name,
  kind: 'duel',
  async load(draw, page) {
    const { win_loss_log } = await ask(api.blind_box.win_loss_lottery_log, { ...at(draw), type, goods_alias: ALL, page })
    return { rows: win_loss_log, last: !win_loss_log.length }
  },
})

const round = (tab: number, name: string, kind: RecordTab['kind'] = 'draws'): RecordTab => ({
  id: tab,
  name,
  kind,
  async load(draw, page) {
    const { data, last_page } = await ask(api.new_integral.round_lottery_log, { series_id: draw.query.series_id, tab, page })
    return { rows: data, last: page >= last_page }
  },
})

const boxTabs: RecordTab[] = [
  { id: ALL, name: '全部', kind: 'draws', load: ofBox },
  { id: 'big', name: '大赏记录', kind: 'tiers', load: bigPrizes },
]
const roundTabs = [round(1, '上一轮记录'), round(2, '本轮记录'), round(3, '我的记录', 'rounds')]
const duelTabs = [duel(1, '岚池记录'), duel(0, 'Vexo池记录')]

/** The lists of records that a box has; `first` is the one to begin with. */
export function recordTabs(
  { box }: Draw,
  { isInfinite, tiers, first }: { isInfinite: boolean; tiers: string[]; first?: string | number },
): RecordTab[] {
  const hasDuels = Boolean(box.state.answer?.open_win_loss)
  if (isInfinite) return hasDuels && typeof first === 'number' ? duelTabs : [ALL, ...tiers].map(endlessRecords)
  if (hasDuels) return [{ id: 2, name: 'PK池记录', kind: 'draws', load: ofBox }, ...duelTabs]
  const playId = Number(box.series_data?.play_id)
  if (playId === plays.flipCards) return roundTabs
  return playId === plays.capsules ? boxTabs.slice(0, 1) : boxTabs
}
