import type { LiveRecord } from '../../src/domain/draws/live-record'
import { inYuan } from '../../src/domain/money/money'
import { troubleText } from '../records/draw-orders'
import { boxNews, lockRecord } from '../records/draws'
import {
  duelHeads,
  duelists,
  ladderRecord,
  lastCards,
  placesRecord,
  pledgeList,
  roundRecord,
  throneRecord,
} from '../records/plays'
import type { Box } from '../world/draws/boxes'
import type { Draw } from '../world/draws/draws'
import { hasEmptyCar, hasThrone, plays } from '../world/draws/series'
import type { World } from '../world/index'

/** So many of those who look at a box are shown, the latest. */
const FACES = 20

/** How a box stands, after so many draws or with other prizes. */
const newsOf = (world: World, box: Box, draws?: number, isLaidAnew = false): LiveRecord => ({
  new_data_box: {
    code: 0,
    pay_count_total: box.drawn,
    ...((isLaidAnew || !box.series.endless) && {
      currentBoxesData: boxNews(world, box, draws),
      lock_user_current: lockRecord(world, box).lock_user_current,
    }),
  },
})

const bigNews = ({ lottery }: World, { won, person, series }: Draw): LiveRecord => {
  const big = won.filter(({ prize }) => lottery.isBig(prize))
  if (!big.length) return {}
  return {
    new_data_big_kinds: big.map(({ prize, num }) => ({
      series_id: series.id,
      avatar: person.avatar,
      nickname: person.nickname,
      time: '刚刚',
      goods_alias: prize.tier,
      name: prize.name,
      pay_time: num,
    })),
  }
}

const command = (data: LiveRecord['data']): LiveRecord => ({ cmd: 'BOX', data })
const found = <T>(data: T) => ({ code: 0, data })

/** What a draw changes beside the box itself, by the way the series is played. */
function* playNews(world: World, draw: Draw, box: Box): Generator<LiveRecord> {
  const { lottery } = world
  const { series, id } = box
  if (series.playId === plays.places) yield command({ type: 'dongDongDetail', dongDongDetail: found(placesRecord(box)) })
  if (series.playId === plays.flipCards) yield command({ type: 'roundLog', round_log: found(roundRecord(box)) })
  if (series.duel) {
    yield { win_loss_user_log: { series_id: series.id, box_id: id, ...duelHeads(world, box) } }
    yield command({ type: 'pkQueue', pkQueue: found(duelists(world, box)) })
  }
  if (series.pledges.length && !hasEmptyCar(series)) {
    const counters = {
      new_data_gua_data: pledgeList(world, box, draw.person),
      new_data_user_id: draw.person.id,
      new_data_max_gua_num: lottery.pledges.blanksOf(series, draw.person),
      bd_cz: 0,
      new_data_gua_yu: lottery.pledges.nextCycle(box),
    }
    yield series.endless ? counters : { cmd: 'lotteryResult', data: { type: 'safety', ...counters } }
  }
  if (series.ladder) yield { cmd: 'BOX', data: ladderRecord(world, series) }
  if (hasThrone(series)) yield { new_data_be_current_data: throneRecord(world, series) }
}

/** Tells everyone who looks at a box what happens to it, and everyone who paid what came of it. */
export function tellViewers(world: World): void {
  const { agenda, lottery, live, nineGrids } = world

  // What happens by itself reaches those who only look, too.
  live.whileWatched(agenda.catchUp)

  lottery.draws.onDraw((draw, box) => {
    const { id } = box.series
    if (!live.isWatched(id, box.id)) return
    live.toBox(id, box.id, { ...newsOf(world, box, draw.count), ...bigNews(world, draw) })
    for (const news of playNews(world, draw, box)) live.toBox(id, box.id, news)
    if (!draw.bonus) return
    const content = `消消乐返还${inYuan(draw.bonus)}岚豆，已到账`
    live.toViewer(draw.person.id, id, box.id, { xiaoxiao: [{ user_id: draw.person.id, content }] })
  })

  nineGrids.onPresents((presents, { person, series, box }) => {
    const pond_arr = presents.map(({ grid, prize }) => `${grid.name}：${prize.name}`)
    live.toViewer(person.id, series.id, box, { pond_arr, new_data_user_id: person.id })
  })

  lottery.draws.onRound((box) => {
    const { id } = box.series
    live.toBox(id, box.id, command({ type: 'roundLog', round_log: found(roundRecord(box)) }))
    live.toBox(id, box.id, command({ type: 'pushRoundLastLast', pushRoundLastLast: found(lastCards(world, box.series)) }))
  })

  live.onJoin(({ seriesId, boxId, filling, taken, tell }) => {
    const box = lottery.boxes.seen(seriesId, boxId)
    // Draws since they have loaded it; who has seen another filling needs the whole box.
    const missed = box && !box.series.endless ? box.taken.length - taken : 0
    if (box && (missed > 0 || box.filling !== filling)) tell(newsOf(world, box, missed))
    const viewers = live.viewers(seriesId, boxId)
    const avatarList = viewers.slice(-FACES).map(({ person }) => person?.avatar ?? '')
    live.toAudience(seriesId, boxId, { is_avatar: 1, avatarList, count: viewers.length })
  })

  lottery.boxes.onChange((box) => live.toBox(box.series.id, box.id, newsOf(world, box, 0, true)))

  lottery.luck.onNumber((box, number) =>
    live.toBox(box.series.id, box.id, command({ type: 'pray', series_id: box.series.id, box_id: box.id, pray_num: number })),
  )

  // The queue moves on, or a lock comes or goes: the box itself is unchanged, its viewers ask where they stand.
  lottery.turns.onChange((box) => live.toBox(box.series.id, box.id, newsOf(world, box)))

  lottery.orders.onSettled((order) => {
    if (!order.box || !order.isBilled) return
    const data = order.draw
      ? { status: 200, msg: '', pay_id: order.id }
      : { status: 1, msg: troubleText(order), pay_id: order.id }
    live.toViewer(order.account.id, order.series.id, order.box.id, { cmd: 'lotteryResult', data })
  })
}
