/*
 * Builds the lists of series on the home pages and the news of recent big wins. Lists start from
 * seriesFor, so they hold only what the person may see, are then narrowed by tab, kind or play,
 * and end as one page of records. The news starts from the latest draws instead and uses seriesFor
 * as a filter. Tab, shelf and kind numbers are made here, sent to the app and read back here, so
 * both directions must change together.
 */
import type { Value } from '../../../src/domain/answers'
import { seriesAddress } from '../../../src/domain/draws/series'
import { answer, pageOf, type Call } from '../../handler'
import { ago, levelNumber, seriesRecord } from '../../records/draws'
import type { Draw, Won } from '../../world/draws/draws'
import { announced, pagePlay, plays, shelves, soldOut, type Series } from '../../world/draws/series'
import { firstOf } from '../../world/grouped'
import { seriesFor } from './boxes'

/** The tabs of the box-draw home, by play type. */
const tabs: [playId: number, name: string][] = [
  [plays.classic, '一番赏'],
  [plays.queue, '排队赏'],
  [plays.multiplied, '倍开箱'],
  [plays.capsules, '扭蛋机'],
  [plays.places, '洞洞乐'],
  [plays.flipCards, '翻翻乐'],
]

/** Numbered boxes of a kind without a tab stand among the classic ones. */
const tabOf = ({ playId }: Series): number => (tabs.some(([id]) => id === playId) ? playId : plays.classic)

/** A shelf of a tab has a number of its own: the tab's and its own. */
const shelfId = (playId: number, shelf: number) => playId * 100 + shelf + 1

/**
 * The position counts: infiniteBoxType gives out index + 1 and infiniteNum looks the kind up by
 * it. A new kind in the middle would shift the numbers of those after it.
 */
const infiniteTypes: [name: string, fits: (series: Series) => boolean][] = [
  ['连击必中', ({ pledges }) => pledges.length > 0],
  ['升级大赏', ({ ladder }) => ladder],
  ['红蓝对决', ({ duel }) => duel],
  ['幸运数字', ({ luck }) => luck],
  ['魔王占领', ({ throne }) => throne],
]

export const isPack = ({ pack }: Series) => pack > 1

const rowsOf = ({ world, number }: Call<{ page?: Value }>, series: Series[]) =>
  pageOf(series, number('page', 1)).rows.map((entry) => seriesRecord(world, entry))

/** The latest wins of big prizes, newest first. */
export function bigWins(call: Call, fits: (series: Series) => boolean, most: number): { draw: Draw; won: Won }[] {
  const { world } = call
  // Built once, so that each draw is checked with a quick lookup. Wins in a series that this
  // person can't see, or that has left, are not shown.
  const shown = new Set(seriesFor(call))
  // The callback gives a falsy value for a draw to pass over and a pair for one to keep; the
  // search is for at most the given number of pairs.
  return firstOf(most, world.lottery.draws.latest(), (draw) => {
    // find stops at the first big prize, so a draw that won two of them still gives one row.
    const won = shown.has(draw.series) && fits(draw.series) && draw.won.find(({ prize }) => world.lottery.isBig(prize))
    return won && { draw, won }
  })
}

export const bulletComments = (call: Call, fits: (series: Series) => boolean) =>
  bigWins(call, fits, 20).map(({ draw, won }) => ({
    series_id: draw.series.id,
    avatar: draw.person.avatar,
    nickname: draw.person.nickname,
    time: ago(draw.at, call.world.now()),
    goods_alias: won.prize.tier,
    name: won.prize.name,
    pay_time: won.num,
  }))

export const seriesLists = {
  // Only the classic tab has shelves below it. Were its id 1, its first shelf would get 101 and
  // its second 102, which keeps them apart from the tab ids as long as those stay below 100.
  homePlayType: () =>
    tabs.map(([id, name]) => ({
      id,
      name,
      picUrl: `/img/tab/${name}.png`,
      bigPicUrl: `/img/tab/${name}-active.png`,
      children: id === plays.classic ? shelves.map((shelf, index) => ({ id: shelfId(id, index), name: shelf })) : [],
    })),

  homeSeries(call: Call<{ appid: Value; box_type_id: Value; tab: Value; page: Value }>) {
    const type = call.number('box_type_id')
    // Any other tab value, or none, gives what isn't sold out, announced series included.
    const gone = call.text('tab') === 'soldOut'
    const series = seriesFor(call).filter((one) => {
      const tab = tabOf(one)
      // The type is either a tab or one of its shelves. For a series in tab 1 that stands on the
      // second shelf, both 1 and 102 fit.
      const isThere = tab === type || one.shelves.some((place) => shelfId(tab, shelves.indexOf(place)) === type)
      return !one.endless && (one.status === soldOut) === gone && isThere
    })
    return { series: rowsOf(call, series), template_message: [] }
  },

  infiniteBoxType: () => infiniteTypes.map(([name], index) => ({ id: index + 1, name })),

  /** Endless series by their kind, or the card packs of one play. */
  infiniteNum(call: Call<{ appid: Value; box_type?: Value; playId?: Value; page: Value }>) {
    const play = call.number('playId')
    // A box_type of 0 looks up index -1 and one beyond the list finds nothing; both end in the
    // test that lets every series through.
    const fits = infiniteTypes[call.number('box_type') - 1]?.[1] ?? (() => true)
    // A play takes precedence over the kind. It is then the only condition, so packs and numbered
    // series of that play are let in as well.
    const series = seriesFor(call).filter((entry) =>
      play ? entry.playId === play : entry.endless && !isPack(entry) && fits(entry),
    )
    return answer({ data: rowsOf(call, series), template_message: [] })
  },

  infinite: (call: Call) => bulletComments(call, (series) => series.endless && !isPack(series)),

  infiniteSpList: (call: Call) =>
    bigWins(call, (series) => series.endless && !isPack(series), 30).map(({ draw, won }) => ({
      series_id: draw.series.id,
      avatar: draw.person.avatar,
      nickname: draw.person.nickname,
      cover_pic: won.prize.cover,
      goods_alias: won.prize.tier,
    })),

  /** Recent wins that cross the top of the box-draw home. */
  homeBuyData: (call: Call) =>
    bigWins(call, () => true, 20).map(({ draw: { person, series, box, at }, won }) => ({
      userLevel: levelNumber(person),
      goods_alias: won.prize.tier,
      show: 1,
      page_url: seriesAddress({ id: series.id, playId: pagePlay(series), boxId: box }),
      memberPicUrl: `/img/level/${person.level}.png`,
      nickname: person.nickname,
      memberName: person.level,
      time_str: ago(at, call.world.now()),
      content: won.prize.name,
    })),
}

/** The strip of recommended series. */
export const recommendedSeries = (call: Call<{ page?: Value }>) => {
  // The remark makes a series recommended: one with an empty remark stays out, as do those that
  // are sold out or only announced.
  const chosen = seriesFor(call).filter(({ status, remark }) => status !== soldOut && status !== announced && remark)
  return {
    data: pageOf(chosen, call.number('page', 1)).rows.map((series) => ({
      coverPic: series.pictures.cover,
      name: series.name,
      pic_url_2: series.pictures.detail,
      playId: pagePlay(series),
      seriesId: series.id,
      isOpenJump: 0,
      jumpSeriesId: 0,
    })),
  }
}
