/*
 * Serves the merchant's pages about series: finding them, editing or deleting one, and adding
 * boxes now, at a set time or every day. The methods read the request and leave the changes to
 * `world.lottery`. For the editor, `infoOf` turns a series into a form and `planIn` turns the form
 * back into a plan, with an edition mark that goes out with the one and returns with the other.
 */
import type { Encoded, Value } from '../../../src/domain/answers'
import { readDate } from '../../../src/domain/dates'
import { isBoxCount } from '../../../src/domain/desk'
import { inYuan } from '../../../src/domain/money/money'
import { finder } from '../../../src/domain/search'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { nextTime } from '../../world/draws/calendar'
import { usualRules } from '../../world/draws/own-rules'
import { hasLeft, onSale, shelves, soldOut, type Series } from '../../world/draws/series'
import { refuse } from '../../world/refusal'
import { boxPage, poolRows } from './boxes'
import { kindOptions } from './kind-rows'
import { editionOf, foreTiming, infoOf, isTime, planIn, type SeriesForm } from './series-info'

/** Boxes of at most so many pieces are small. */
const SMALL = 50

/** What some filters stand for instead of a play type. */
const kinds: Record<string, (series: Series, call: Call) => boolean> = {
  '0': () => true,
  '-1': (series, { world }) => !series.endless && world.lottery.boxes.openBox(series).size <= SMALL,
  '-2': ({ hours }) => Boolean(hours),
}

/**
 * The `type` with which `load_boxes_fore` repeats daily; any other means a single date.
 */
const EVERY_DAY = 2
/** Where nothing runs out. */
const PLENTY = 9999

const countIn = ({ text, number }: Call<{ add_boxes_num?: Value }>): number =>
  isBoxCount(text('add_boxes_num')) ? number('add_boxes_num') : refuse('请输入正确的数字')

/** Whether a series is of the kind that a filter names. */
export const playFilter = (call: Call, id: string) => {
  // An empty id counts as '0' and lets all series through. `Object.hasOwn` keeps an id like
  // 'toString' from finding an inherited function. Other ids are compared as text, so '10' fits
  // play type 10.
  const isKind = Object.hasOwn(kinds, id || '0') && kinds[id || '0']
  return (series: Series): boolean => (isKind ? isKind(series, call) : String(series.playId) === id)
}

const seriesById = ({ world, number }: Call<{ id?: Value }>): Series => world.lottery.boxes.seriesOf(number('id'))

/** Makes boxes at once, and gives what the merchant reads of it. */
function addBoxes({ world }: Call, one: Series, count: number): string {
  // Read before the boxes are added, since that may change the status.
  const isBack = one.status === soldOut
  world.lottery.pools.add(one, count)
  // The editor shows the status, so a form opened before this is out of date.
  if (isBack) world.editions.touch(editionOf(one))
  return `已补${count}箱${isBack ? '，该系列恢复在售' : ''}`
}

interface SeriesFilter {
  /**
   * 0 fits all series; any other number has to equal their status.
   */
  seriesStatus: Value
  /** A play type, or one of `kinds`. */
  playId: Value
  keyword: string
}

export const series = {
  admin_series_index(call: Call<{ status: Encoded<SeriesFilter>; page: Value }>) {
    const { world, number, record } = call
    const filter = record('status')
    const [isKind, isNamed] = [playFilter(call, filter.text('playId')), finder(filter.text('keyword'))]
    const wanted = filter.number('seriesStatus')
    const found = world.series.filter((one) => [0, one.status].includes(wanted) && isKind(one) && isNamed(one.name))
    return {
      list: pageOf(found, number('page', 1)).rows.map((one) => ({
        id: one.id,
        pic_url_1: one.pictures.cover,
        goods_stock: Math.min(world.lottery.boxes.remaining(one), PLENTY),
        name: one.name,
        price: inYuan(one.price),
        pay_currency: one.inPoints ? 1 : 0,
        boxes_num: one.boxes,
      })),
    }
  },

  /** What would make all boxes anew, or draws free, needs `initialize`. */
  series_edit(call: Call<{ id?: Value; page?: Value; series_info?: SeriesForm; initialize?: Value }>) {
    const { world, method, number, record } = call
    if (method === 'POST') {
      const info = record('series_info')
      const one = world.lottery.boxes.seriesOf(info.number('id'))
      // The plan isn't read from the form until `editions.save` calls this, so a refusal in
      // `planIn` comes up in there.
      const save = () => world.lottery.plans.save(one, planIn(info), { isSure: number('initialize') === 1 })
      const endsRefills = world.editions.save(editionOf(one), info.text('edition'), save)
      // Looked at after the save, which may have set a new closing time.
      const isOver = one.status === onSale && hasLeft(one, world.now())
      const notes = [endsRefills && '已设置的补箱已取消', isOver && '下架时间已过，该系列不再出售']
      // Notes that don't apply are false and drop out. With just the second one the message is
      // 保存成功，下架时间已过，该系列不再出售.
      return answer({ msg: ['保存成功', ...notes].filter(Boolean).join('，') })
    }
    const one = seriesById(call)
    return answer({
      series_info: infoOf(world, one),
      ...kindOptions,
      bind_kinds: poolRows(world, one, 'pool'),
      bind_kinds_1: poolRows(world, one, 'winners'),
      bind_kinds_3: poolRows(world, one, 'losers'),
      boxes_list: boxPage(world, one, number('page', 1)),
      ...(one.hours && { ForeTiming: foreTiming(one) }),
    })
  },

  series_del(call: Call<{ id: Value }>) {
    call.world.lottery.pools.drop(seriesById(call))
    return answer({ msg: '删除成功' })
  },

  // Values count from 1, to match `planIn`, which looks up `shelves[place - 1]`.
  options_series: (_: Call<{ mch_id: Value }>) => ({
    data: shelves.map((label, index) => ({ label, value: String(index + 1) })),
  }),

  /** What people read about a play type, as long as nobody writes something else. */
  get_explan(call: Call<{ type: Value }>) {
    return answer({ value: usualRules(call.number('type')) })
  },

  /** More boxes, or all of them anew from the pool that was just saved. */
  load_boxes(call: Call<{ add_boxes_num?: Value; bind_kinds_id?: Value; id: Value }>) {
    const { world, text } = call
    const one = seriesById(call)
    const { pools } = world.lottery
    const pool = text('bind_kinds_id')
    // Only this way needs a count; with a pool id, one that was sent is ignored.
    if (!pool) return answer({ msg: addBoxes(call, one, countIn(call)) })
    pools.renewFrom(one, pool)
    // Read after the renewal, so this is the new number of boxes.
    return answer({ msg: `已生成${one.boxes}箱` })
  },

  load_boxes_fore(call: Call<{ add_boxes_num: Value; foreshow_time: Value; id: Value; type: Value }>) {
    const { world, text, number } = call
    const boxes = countIn(call)
    const one = seriesById(call)
    const daily = number('type') === EVERY_DAY
    const time = text('foreshow_time')
    // Of use for a daily time only: '20:00' gives 20 and 0, while a full date gives NaN for the
    // hour, which is then never used.
    const [hour, minute] = time.split(':').map(Number)
    // '25:99' fails `isTime`, so `at` is false and the request is refused like a date that can't
    // be read.
    const at = daily ? isTime(time) && nextTime(hour, world.now(), minute) : readDate(time)
    if (!at) return refuse('请选择补箱时间')
    // A moment that has already come isn't ordered: its boxes are made at once, and the answer
    // says so.
    if (at <= world.now()) return answer({ msg: `补箱时间已到，${addBoxes(call, one, boxes)}` })
    world.lottery.pools.order({ kind: daily ? 'daily' : 'replacement', series: one, at, boxes })
    return answer({ msg: daily ? `已设置每日补箱，每天${time}补${boxes}箱` : `已设置预补箱，届时补${boxes}箱` })
  },
} satisfies Handlers
