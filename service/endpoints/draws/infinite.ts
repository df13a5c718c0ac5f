/*
 * Serves the extras of endless series: the growing prize, the lucky number, the throne and the
 * news of big wins. Each method first finds the series through the helpers of the boxes module,
 * which refuse one that the person may not see, and then leaves the record to shared code.
 */
import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
import { ladderLevels, ladderRecord, throneRecord } from '../../records/plays'
import { boxIn, seriesIn, seriesOf, type InBox, type InSeries } from './boxes'
import { bulletComments, isPack } from './lists'

export const infinite = {
  bigger(call: Call<{ boxId: Value; seriesId: Value }>) {
    const series = seriesOf(call, call.number('seriesId'))
    return { biggerKinds: ladderLevels(series), ...ladderRecord(call.world, series) }
  },
  /** Where the big prize grows, people also hear of other endless series. */
  infinite_series(call: Call<InSeries>) {
    const own = seriesIn(call)
    // Without a ladder only wins of this series are shown; with one, those of other endless series
    // too, but not of card packs.
    return bulletComments(call, (series) => series === own || (own.ladder && series.endless && !isPack(series)))
  },

  get_pray_num(call: Call<{ boxId: Value; seriesId: Value }>) {
    const { boxes, luck } = call.world.lottery
    // Counts for the open box of the series; the boxId sent along is not read.
    return { prayNum: luck.numberOf(boxes.openBox(seriesOf(call, call.number('seriesId')))) }
  },
  /** Who holds the throne, who held it longest, and how the person stands to them. */
  be_log(call: Call<InBox>) {
    const { account } = call
    const record = throneRecord(call.world, boxIn(call).series)
    // A guest has no id, so nothing matches and the blank entry with rank 0 is used.
    const mine = record.allBeUser.find(({ user_id }) => user_id === account?.id)
    const nobody = { rank: 0, avatar: account?.avatar ?? '', nickname: account?.nickname ?? '', time: 0, award_amount: 0 }
    return { ...record, my: mine ?? nobody }
  },
} satisfies Handlers
