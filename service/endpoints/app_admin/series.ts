import { isBoxCount } from '../../../src/domain/desk'
import { readDate } from '../../../src/domain/dates'
import { readJson } from '../../../src/kit/query'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { refuse } from '../../refusal'
import { yuan } from '../../world/bank'
import { nextTime } from '../../world/draws/calendar'
import type { Series } from '../../world/draws/series'

/** Boxes of at most so many pieces are small. */
const SMALL = 50

/** What some filters stand for instead of a play type. */
const kinds: Record<string, (series: Series, call: Call) => boolean> = {
  '0': () => true,
  '-1': (series, { world }) => !series.endless && world.lottery.boxes.openBox(series).size <= SMALL,
  '-2': ({ hours }) => Boolean(hours),
}

const EVERY_DAY = 2
/** Where nothing runs out. */
const PLENTY = 9999

const countIn = ({ data }: Call): number =>
  isBoxCount(data.add_boxes_num) ? Number(data.add_boxes_num) : refuse('请输入正确的数字')

export const series = {
  admin_series_index(call) {
    const { world, number } = call
    const { seriesStatus = '0', playId = '0', keyword = '' } = readJson<Record<string, string>>(call.data.status) ?? {}
    const isKind = kinds[playId] ?? ((one: Series) => String(one.playId) === playId)
    const found = world.series.filter(
      (one) => [0, one.status].includes(Number(seriesStatus)) && isKind(one, call) && one.name.includes(keyword),
    )
    const stock = (one: Series) => Math.min(world.lottery.boxes.remaining(one), PLENTY)
    return {
      list: pageOf(found, number('page', 1)).rows.map((one) => ({
        id: one.id,
        pic_url_1: `/img/series/${one.id}.png`,
        goods_stock: stock(one),
        name: one.name,
        price: yuan(one.price),
        boxes_num: one.boxes,
      })),
    }
  },

  load_boxes(call) {
    const count = countIn(call)
    call.world.lottery.boxes.seriesOf(call.number('id')).boxes += count
    return answer({ msg: `已补${count}箱` })
  },

  load_boxes_fore(call) {
    const boxes = countIn(call)
    const one = call.world.lottery.boxes.seriesOf(call.number('id'))
    const daily = call.number('type') === EVERY_DAY
    const [hour, minute] = call.text('foreshow_time').split(':').map(Number)
    const at = daily ? nextTime(hour, call.world.now(), minute) : readDate(call.text('foreshow_time'))
    if (!at) refuse('请选择补箱时间')
    call.world.lottery.calendar.order({ kind: daily ? 'daily' : 'replacement', series: one, at, boxes })
    return answer({ msg: daily ? '已设置每日补箱' : '已设置预补箱' })
  },
} satisfies Handlers<'app_admin'>
