import type { Value } from '../../../src/domain/answers'
import type { BoxAsSent } from '../../../src/domain/draws/box-news'
import { percent } from '../../../src/domain/draws/chances'
import { answer, type Call, type Handlers } from '../../handler'
import { boxRecord, boxSummary, changesOf, drawSeries, lockRecord, prizeTier } from '../../records/draws'
import { pledgeList, placesRecord } from '../../records/plays'
import { mayMultiply, type Box } from '../../world/draws/boxes'
import { hasEmptyCar, hasLeft, isFor, isProvable, NOT_FOR_ALL, type Series } from '../../world/draws/series'
import { refuse } from '../../world/refusal'

const MALL = 1
const RANGE = 100
/** Boxes on a page of the chooser. */
const PAGE = 20
const PREVIOUS = 1

/** How the app names a series, and a box of it; the first that still holds something where it names none. */
export interface InSeries {
  series_id: Value
}
export interface InBox extends InSeries {
  box_id: Value
}

/** A series, if this person gets to see it. Whoever has bought draws ahead can open them, whomever it is for by then. */
export function seriesOf({ world, account }: Call, id: number): Series {
  const { boxes, orders } = world.lottery
  const series = boxes.seriesOf(id)
  const mayLook = isFor(series, account) || (account && orders.chances(account, series) > 0)
  return mayLook ? series : refuse(NOT_FOR_ALL)
}
export const seriesIn = (call: Call<InSeries>): Series => seriesOf(call, call.number('series_id'))
/** A series of which somebody owns something, whether it is still there for them or not. */
export const ownSeriesIn = ({ world, number }: Call<InSeries>): Series => world.lottery.boxes.everMade(number('series_id'))
/** All on the shelves that this person gets to see. */
export const seriesFor = ({ world, account }: Call): Series[] =>
  world.series.filter((series) => isFor(series, account) && !hasLeft(series, world.now()))

/** The box that somebody acts on: it has to be there. */
export function boxIn(call: Call<InBox>): Box {
  const { boxes } = call.world.lottery
  const series = seriesIn(call)
  const id = call.number('box_id')
  return id && !series.endless ? boxes.boxOf(series.id, id) : boxes.openBox(series)
}

/** The box that somebody looks at, or another one: the merchant may have thrown it away since. */
function shownBoxIn(call: Call<InBox>): Box {
  const { boxes } = call.world.lottery
  const series = seriesIn(call)
  return boxes.at(series, series.endless ? 0 : call.number('box_id')) ?? boxes.openBox(series)
}

/** The number of its last box: some before it may be gone. */
const lastOf = ({ world }: Call, series: Series): number => world.lottery.boxes.numbers(series).at(-1) ?? 0

/** "A" of "A赏", and nothing of "" or "0". */
const tierOf = (level: string) => level.replace(/赏$|^0$/, '')

export const boxes = {
  boxes(call: Call<{ appid: Value; box_id: Value; filling?: Value; series_id: Value; taken?: Value }>) {
    const { world, account } = call
    const box = shownBoxIn(call)
    const { series } = box
    const { pledges, luck, turns, visits } = world.lottery
    if (!call.isPeek) visits.note(series, account?.id ?? call.device)
    const emptyCar = hasEmptyCar(series)
    const pledged = pledgeList(world, box, account)
    const blanks = pledges.blanksOf(series, account)
    const grid = world.nineGrids.of(series.id)
    const seen = { filling: call.number('filling', -1), taken: call.number('taken') }
    return answer<BoxAsSent>({
      series_data: drawSeries(world, series, account),
      currentBoxesData: changesOf(world, box, seen) ?? boxRecord(world, box),
      boxNum: lastOf(call, series),
      lock_box_data: lockRecord(world, box, account),
      gua_list: emptyCar ? [] : pledged,
      max_gua_num: blanks,
      gua_yu: pledges.nextCycle(box),
      empty_list: emptyCar ? pledged : [],
      user_empty_info: emptyCar ? { chou: blanks } : '',
      user_id: account?.id ?? '',
      user_avatar: account?.avatar ?? '',
      mall_id: MALL,
      times_setting: {
        s_open_times: mayMultiply(box) ? 1 : 0,
        time_type: series.times.length ? 1 : 0,
        time_data: series.times.map(String),
        max_time: series.timesUpTo,
      },
      btnNumChecked: series.counts.filter((count) => count <= turns.roomFor(account, box)),
      open_once_more: 1,
      openPray: series.luck ? 1 : 0,
      ...(!series.endless && { prayNum: luck.numberOf(box) }),
      open_win_loss: series.duel ? 1 : 0,
      open_bigger: series.ladder ? 1 : 0,
      open_bigger_party: series.ladder && series.party ? 1 : 0,
      pond_data: {
        is_show_pond: grid ? 1 : 0,
        pond_pay_count: grid?.comesWith?.every ?? 0,
        pond_activity_id: grid?.id ?? 0,
      },
      open_blind_mode: series.choosable ? 1 : 0,
      openBgm: series.music ? 1 : 0,
      voiceUrl: series.music ? `/sound/${series.id}.wav` : '',
      windowContent: series.notice,
      redeemCode: 1,
      open_preorder: world.lottery.orders.sellsAhead(series) ? 1 : 0,
      jj_open: series.collections.length ? 1 : 0,
      lottery_function: isProvable(series) ? 2 : 1,
    })
  },

  find_pre_next_box_id(call: Call<{ box_id: Value; flag: Value; series_id: Value }>) {
    const box = boxIn(call)
    const back = call.number('flag') === PREVIOUS
    const numbers = call.world.lottery.boxes.numbers(box.series)
    const next = back ? numbers.findLast((id) => id < box.id) : numbers.find((id) => id > box.id)
    return { findBoxId: next ?? refuse(back ? '已经是第一箱啦' : '已经是最后一箱啦') }
  },

  boxes_range(call: Call<InSeries>) {
    const count = lastOf(call, seriesIn(call))
    const firsts = Array.from({ length: Math.ceil(count / RANGE) }, (_, index) => index * RANGE + 1)
    return answer({ ranges: firsts.map((first): [number, number] => [first, Math.min(first + RANGE - 1, count)]) })
  },

  /** The boxes of a range that still hold a tier, those with most left first or in their order. */
  boxes_range_data(
    call: Call<{
      box_id_sort: Value
      end: Value
      level: Value
      levelSort: Value
      limit: Value
      series_id: Value
      skip: Value
      start: Value
    }>,
  ) {
    const { world, number } = call
    const series = seriesIn(call)
    const { boxes } = world.lottery
    const [start, end] = [number('start', 1), number('end', RANGE)]
    const wanted = tierOf(call.text('level'))
    const holds = ({ prizes, left }: Box) => prizes.some(({ tier }, index) => tier === wanted && left[index] > 0)
    const found = boxes
      .numbers(series)
      .filter((id) => id >= start && id <= end)
      .map((id) => boxes.boxOf(series.id, id))
      .filter((box) => !wanted || holds(box))
    if (number('levelSort') === 1) found.sort((one, other) => other.remain - one.remain)
    const skip = Math.max(0, number('skip'))
    return answer({ box: found.slice(skip, skip + Math.min(number('limit', PAGE), PAGE)).map(boxSummary) })
  },

  /** Where somebody may still choose a place. */
  dong_dong_record: (call: Call<InBox>) => placesRecord(boxIn(call)),

  /** The presents of a duel: 1 the winners', 3 the losers'. They never run out. */
  win_loss_box(call: Call<{ series_id: Value; type: Value }>) {
    const { winners, losers, playId } = seriesIn(call)
    const pool = call.number('type') === 1 ? winners : losers
    const sum = pool.reduce((total, { count }) => total + count, 0)
    return {
      win_loss_kinds: pool.map((prize) => prizeTier(prize, playId, { refresh_probability: percent(prize.count / sum) })),
    }
  },
} satisfies Handlers
