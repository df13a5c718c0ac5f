import { localDateTime, readDate } from '../../../src/domain/dates'
import { isBoxCount } from '../../../src/domain/desk'
import { inYuan } from '../../../src/domain/money/money'
import type { Fields } from '../../fields'
import { ownRules } from '../../world/draws/own-rules'
import type { SeriesPlan } from '../../world/draws/plans'
import { announced, shelves, type Series } from '../../world/draws/series'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { centsIn, wholeIn } from './numbers'

type Info = Record<string, unknown>

const draws: Record<string, number> = { first: 1, third: 3, five: 5, ten: 10 }
const bonusKinds = { none: '0', bonus: '1', byHand: '3' }
const SURE = '1'

const flag = (on: unknown) => (on ? '1' : '0')
const isOn = (value: unknown) => Number(value) === 1
const moment = (at: number) => (at ? localDateTime(at) : '')

export const editionOf = ({ id }: Series) => `series/${id}`

/** The same times as the app has them, with seconds. */
export const rangesOf = ({ times }: NonNullable<Series['hours']>) =>
  times.map(([start, end]): [start: string, end: string] => [`${start}:00`, `${end}:00`])

/** When a series can be drawn, where that is limited. */
export const foreTiming = ({ hours }: Series) =>
  hours && {
    type: hours.days.length ? 1 : 0,
    time_quantum: JSON.stringify(rangesOf(hours)),
    week_open: JSON.stringify(hours.days.map(String)),
  }

/** What its switches show and hide. */
const behindSwitches: [keys: string[], isOn: (info: Info) => boolean][] = [
  [['permission_user_list'], ({ show_permission }) => isOn(show_permission)],
  [['activity_setting'], ({ activity_type }) => String(activity_type) === bonusKinds.bonus],
  [['fore_coupon_id', 'coupon_time'], ({ is_coupon }) => isOn(is_coupon)],
  [['foretiming_type', 'time_quantum', 'week_open'], ({ foretiming_switch }) => isOn(foretiming_switch)],
  [['end_time'], ({ is_close }) => isOn(is_close)],
]
const resting = (info: Info): Info =>
  Object.fromEntries(behindSwitches.flatMap(([keys, isOn]) => (isOn(info) ? [] : keys.map((key) => [key, info[key]]))))

/** A series as its editor has it. */
export function infoOf(world: World, series: Series): ReturnType<typeof liveInfo> {
  const info = liveInfo(world, series)
  return { ...info, ...(series.resting && resting({ ...info, ...series.resting })) }
}

const asTexts = (numbers: (readonly [name: string, number: number])[]): Record<string, string> =>
  Object.fromEntries(numbers.map(([name, number]) => [name, String(number)]))

function liveInfo(world: World, series: Series) {
  const { bonus, experience, only, pictures } = series
  const coupon = world.coupons.ofRelease(series.id)
  const chances = Object.entries(draws).map(([key, count]) => [key, bonus?.of[count] ?? 0] as const)
  return {
    id: series.id,
    edition: world.editions.mark(editionOf(series)),
    name: series.name,
    remark: series.remark,
    price: inYuan(series.price),
    old_price: series.oldPrice ? inYuan(series.oldPrice) : '',
    boxes_num: String(series.planned),
    play_id: String(series.playId),
    box_type: series.shelves.map((shelf) => shelves.indexOf(shelf) + 1).join(','),
    queue_number: String(series.turnDraws),
    buy_all_limit: String(series.headStart),
    activity_type: bonus ? bonusKinds.bonus : series.bonusByHand ? bonusKinds.byHand : bonusKinds.none,
    activity_setting: {
      type: bonus?.sure ? SURE : '2',
      value: asTexts([...chances, ['thanks', bonus?.thanks ?? 0], ['limitHappyKill', bonus?.most ?? 0]]),
    },
    pay_currency: flag(series.inPoints),
    min_ep: String(experience[0] || ''),
    max_ep: String(experience[1] || ''),
    show_permission: flag(only),
    permission_user_list: JSON.stringify(only ?? []),
    status: String(series.status),
    foreshow_time: moment(series.opensAt),
    is_coupon: flag(coupon),
    fore_coupon_id: coupon?.id ?? '',
    coupon_time: moment(coupon?.release?.from ?? 0),
    foretiming_switch: flag(series.hours),
    foretiming_type: flag(series.hours?.days.length),
    week_open: series.hours?.days.map(String) ?? [],
    time_quantum: series.hours ? rangesOf(series.hours) : [],
    is_close: flag(series.closesAt),
    end_time: series.closesAt ? moment(series.closesAt) : null,
    pic_url_1: pictures.cover,
    pic_url_2: pictures.detail,
    pic_url_3: pictures.corner,
    buy_description: series.rules || ownRules(series),
  }
}

/** As it comes back from there. */
export type SeriesForm = ReturnType<typeof liveInfo>

/** Whether a switch is on. */
const isSet = ({ number }: Fields<SeriesForm>, key: keyof SeriesForm) => number(key) === 1

/** A time that has to be given while its switch is on. */
const timeIn = ({ text }: Fields<SeriesForm>, key: keyof SeriesForm, otherwise: string): number =>
  readDate(text(key)) || refuse(otherwise)

/** "08:05" */
export const isTime = (text: string) => /^([01]\d|2[0-3]):[0-5]\d$|^24:00$/.test(text)

/** Times of day from when to when, as the app sends them. */
export function rangesIn({ records }: Fields<Pick<SeriesForm, 'time_quantum'>>): [start: string, end: string][] {
  const times = records('time_quantum').map(({ text }): [string, string] => {
    const [start, end] = [text('0').slice(0, 5), text('1').slice(0, 5)]
    return isTime(start) && isTime(end) ? [start, end] : refuse('请选择时间段')
  })
  if (times.some(([start, end]) => start === end)) refuse('时间段的开始和结束不能相同')
  return times
}

function hoursIn(info: Fields<SeriesForm>): Series['hours'] {
  if (!isSet(info, 'foretiming_switch')) return undefined
  const times = rangesIn(info)
  const days = isSet(info, 'foretiming_type') ? info.numbers('week_open') : undefined
  if (days && !days.length) refuse('请选择自定义时间的星期')
  return {
    days: days ?? [],
    times: times.length ? times : [['00:00', '24:00']],
  }
}

function bonusIn({ text, record }: Fields<SeriesForm>): Series['bonus'] {
  if (text('activity_type') !== bonusKinds.bonus) return undefined
  const setting = record('activity_setting')
  const value = setting.record('value')
  const sure = setting.text('type') === SURE
  const most = sure ? undefined : 100
  const of = Object.fromEntries(
    Object.entries(draws).map(([key, count]) => [count, wholeIn(value.text(key), `${count}抽`, { empty: 0, most })]),
  )
  if (sure) return { sure, of, most: 0 }
  return {
    sure,
    of,
    thanks: wholeIn(value.text('thanks'), '谢谢参与', { empty: 0, most }),
    most: wholeIn(value.text('limitHappyKill'), '获得上限', { empty: 0 }),
  }
}

/** The numbers of those who get to see a series. */
function peopleIn({ numbers }: Fields<SeriesForm>): number[] {
  const people = numbers('permission_user_list')
  return people.every(Number.isFinite) ? people : refuse('请输入正确的id')
}

function releaseIn(info: Fields<SeriesForm>): SeriesPlan['release'] {
  if (info.number('status') !== announced || !isSet(info, 'is_coupon')) return undefined
  return { coupon: wholeIn(info.text('fore_coupon_id'), '优惠券id'), from: timeIn(info, 'coupon_time', '请选择领取时间') }
}

/** What the merchant has filled in. */
export function planIn(info: Fields<SeriesForm>): SeriesPlan {
  const { number, text } = info
  const whole = (key: keyof SeriesForm, name: string) => wholeIn(text(key), name, { empty: 0 })
  const status = number('status')
  return {
    name: text('name'),
    remark: text('remark'),
    price: centsIn(text('price'), '单价'),
    oldPrice: centsIn(text('old_price'), '原价', { empty: 0 }),
    planned: isBoxCount(text('boxes_num')) ? number('boxes_num') : 0,
    playId: number('play_id'),
    shelves: info.numbers('box_type').flatMap((place) => shelves[place - 1] ?? []),
    status,
    inPoints: isSet(info, 'pay_currency'),
    hours: hoursIn(info),
    opensAt: status === announced ? timeIn(info, 'foreshow_time', '请选择预告时间') : readDate(text('foreshow_time')),
    closesAt: isSet(info, 'is_close') ? timeIn(info, 'end_time', '请选择下架时间') : 0,
    turnDraws: whole('queue_number', '排队抽数'),
    headStart: whole('buy_all_limit', '排队开门限抽'),
    resting: resting(info.sent),
    bonus: bonusIn(info),
    bonusByHand: text('activity_type') === bonusKinds.byHand,
    experience: [whole('min_ep', '经验值最小值'), whole('max_ep', '经验值最大值')],
    only: isSet(info, 'show_permission') ? peopleIn(info) : undefined,
    pictures: { cover: text('pic_url_1'), detail: text('pic_url_2'), corner: text('pic_url_3') },
    rules: text('buy_description').replace(/\r/g, ''),
    release: releaseIn(info),
  }
}
