/*
 * Describes the form of a series as data: which fields there are, in which order, with what
 * choices, and when each is shown. `seriesFields` builds the main list from the record, using
 * small tests such as `is` and `all` as conditions. `happyFields` and `experienceFields` give the
 * inputs for the bonus and the limits of experience, for which the main list only holds places of
 * kind `own`. Nothing is stored here; only `changeCurrency` writes to the record it is given.
 */
import type { Field, Option } from '@/composables/desk/fields'
import type { BesideOf } from '@/domain/answers'
import { playOptions } from '@/domain/desk'

export type SeriesInfo = BesideOf<'app_admin.series_edit'>['series_info']

/**
 * The order is that of the wheel, not of the numbers, and the visits choose by place in it.
 */
export const playTabList = playOptions('1', '5', '2', '6', '3', '4', '7', '8', '9', '10', '11', '12')

/** Play types that a series can have but not be changed to. */
const otherPlays: Record<string, string> = { 13: '翻翻乐', 14: '卡包', 15: '谷子包' }

/**
 * Compared with `play_id`; it brings the two queue fields.
 */
const QUEUE = 3
/**
 * Compared with `status`. It must stay the value that the choice of `status` offers for 新品预告.
 */
const ANNOUNCED = 4

/**
 * Monday is 1 and Saturday 6, while Sunday, seventh in the list, becomes 7 % 7 = 0.
 */
const weekdays: Option[] = ['周一', '周二', '周三', '周四', '周五', '周六', '周日'].map((label, index) => ({
  label,
  value: String((index + 1) % 7),
}))

const options = (...entries: [value: string, label: string][]): Option[] => entries.map(([value, label]) => ({ value, label }))

/**
 * Compares as numbers, so '1' and 1 are the same. A missing field becomes NaN and matches nothing,
 * but an empty text counts as 0.
 */
const is =
  (key: keyof SeriesInfo, value = 1) =>
  (record: SeriesInfo) =>
    Number(record[key]) === value
/**
 * Stops at the first test that fails.
 */
const all =
  (...tests: ((record: SeriesInfo) => boolean)[]) =>
  (record: SeriesInfo) =>
    tests.every((test) => test(record))
const isAnnounced = is('status', ANNOUNCED)
/**
 * An announced series shows no timed fields, even if its switch is still on from before.
 */
const isTimed = all((record) => !isAnnounced(record), is('foretiming_switch'))

/**
 * Lets through a minus in front and a point with or without decimals: "8." and "-5" pass, "a1" and
 * an empty text do not.
 */
const isUserId = /^-?\d+(\.\d*)?$/

/**
 * The order matters, as the fixed mode takes the first `FIXED` entries. A `note` or `unit` given
 * here wins over the one of the mode.
 */
const happyList = [
  { key: 'first', title: '1抽' },
  { key: 'third', title: '3抽' },
  { key: 'five', title: '5抽' },
  { key: 'ten', title: '10抽' },
  { key: 'thanks', title: '谢谢参与', note: '抽中后仍不返还', unit: '%' },
  { key: 'limitHappyKill', title: '获得上限', note: '每人最多返还', unit: '次' },
]
/** In the fixed mode nobody goes without, and there is no limit. */
const FIXED = 4

/** How winners of a bonus are found. */
type Bonus = { activity_setting: Pick<SeriesInfo['activity_setting'], 'type'> }

/**
 * A record without settings becomes NaN here and so counts as random.
 */
export const isFixed = ({ activity_setting }: Bonus): boolean => Number(activity_setting?.type) === 1

/**
 * Each entry is spread after the texts of the mode, so 谢谢参与 and 获得上限 keep their own. The random
 * mode gives all six fields, the fixed mode the first four, counted in draws instead of percent.
 */
export const happyFields = (record: Bonus): Field<SeriesInfo>[] =>
  happyList.slice(0, isFixed(record) ? FIXED : undefined).map(({ key, ...field }) => ({
    kind: 'number',
    key: `activity_setting.value.${key}`,
    ...(isFixed(record) ? { note: '每次返还', unit: '抽' } : { note: '返还1抽的概率', unit: '%' }),
    ...field,
    placeholder: '请填写抽数',
  }))

export const experienceFields: Field<SeriesInfo>[] = [
  { kind: 'number', key: 'min_ep', title: '最小值', placeholder: '不限' },
  { kind: 'number', key: 'max_ep', title: '最大值', placeholder: '不限' },
]

/** ￥59 are not 59 points: the prices are asked for anew. */
function changeCurrency(currency: string, record: SeriesInfo): void {
  // Choosing the currency that is already set must not empty the prices, hence the comparison
  // first.
  if (!is('pay_currency', Number(currency))(record)) Object.assign(record, { pay_currency: currency, price: '', old_price: '' })
}

/**
 * `opened` has to be a date and a time with one space between them, since the time ranges start
 * from its second part.
 */
interface Surroundings {
  record: SeriesInfo
  optionsSeries: Option[]
  /** When the page was opened. */
  opened: string
  /**
   * Receives the choice from the wheel of play types; what follows from a change is up to the
   * caller.
   */
  changePlaySeries: (playId: string) => unknown
}

/**
 * The unit, the title of the bonus and the placeholder of the play type are read from the record
 * at the time of the call. The list has to be built again when the currency, the mode or the play
 * type changes. The `when` conditions are functions, and get the record when they are called.
 */
export function seriesFields({ record, optionsSeries, opened, changePlaySeries }: Surroundings): Field<SeriesInfo>[] {
  // Points when `pay_currency` is 1, otherwise yuan; both price fields share it.
  const unit = is('pay_currency')(record) ? '积分' : '元'
  return [
    { kind: 'chips', key: 'box_type', title: '盲盒分类', as: 'commas', options: optionsSeries },
    {
      kind: 'wheel',
      key: 'play_id',
      title: '系列玩法',
      required: true,
      options: playTabList,
      placeholder: otherPlays[record.play_id],
      take: changePlaySeries,
    },
    { kind: 'number', key: 'queue_number', title: '排队抽数', when: is('play_id', QUEUE) },
    { kind: 'number', key: 'buy_all_limit', title: '排队开门限抽', when: is('play_id', QUEUE) },
    {
      kind: 'choice',
      key: 'activity_type',
      title: '活动套类型',
      options: options(['0', '无'], ['1', '消消乐'], ['3', '手动发放']),
    },
    {
      kind: 'choice',
      key: 'pay_currency',
      title: '支付类型',
      required: true,
      options: options(['0', '岚豆'], ['1', '积分']),
      take: changeCurrency,
    },
    { kind: 'own', key: 'experience', title: '经验值限制' },
    { kind: 'switch', key: 'show_permission', title: '是否开启显示权限' },
    {
      kind: 'chips',
      key: 'permission_user_list',
      title: '系列专属用户',
      as: 'json',
      placeholder: '输入id',
      // Gives the message to show, or an empty text if the id is accepted.
      refuse: (typed) => (isUserId.test(typed) ? '' : '请输入正确的id'),
      when: is('show_permission'),
    },
    {
      kind: 'choice',
      key: 'activity_setting.type',
      title: '消消乐模式',
      when: is('activity_type'),
      options: options(['1', '固定模式'], ['2', '随机模式']),
    },
    { kind: 'own', key: 'happy', title: isFixed(record) ? '固定模式' : '随机模式', when: is('activity_type') },
    { kind: 'text', key: 'name', title: '系列名称', required: true, placeholder: '请输入系列名称' },
    { kind: 'pictures', key: 'pic_url_3', title: '右下角标' },
    { kind: 'text', key: 'remark', title: '副标题', required: true, placeholder: '请输入副标题' },
    { kind: 'number', key: 'price', title: '单价', required: true, decimal: true, placeholder: '请输入单价', unit },
    { kind: 'number', key: 'old_price', title: '原价', decimal: true, placeholder: '请输入原价', unit },
    { kind: 'number', key: 'boxes_num', title: '总箱数', required: true, placeholder: '请输入总箱数' },
    { kind: 'choice', key: 'status', title: '是否预告', options: options(['1', '在售'], ['3', '售罄'], ['4', '新品预告']) },
    { kind: 'moment', key: 'foreshow_time', title: '预告时间', from: opened, when: isAnnounced },
    { kind: 'switch', key: 'is_coupon', title: '发放专属优惠券', when: isAnnounced },
    {
      kind: 'number',
      key: 'fore_coupon_id',
      title: '优惠券id',
      placeholder: '请输入优惠券id',
      when: all(isAnnounced, is('is_coupon')),
    },
    { kind: 'moment', key: 'coupon_time', title: '领取时间', from: opened, when: all(isAnnounced, is('is_coupon')) },
    { kind: 'switch', key: 'foretiming_switch', title: '定时预告', when: (record) => !isAnnounced(record) },
    {
      kind: 'choice',
      key: 'foretiming_type',
      title: '定时周期',
      when: isTimed,
      options: options(['0', '每天'], ['1', '自定义时间']),
    },
    { kind: 'chips', key: 'week_open', title: '自定义时间', options: weekdays, when: all(isTimed, is('foretiming_type')) },
    { kind: 'ranges', key: 'time_quantum', title: '时间范围', from: opened.split(' ')[1], when: isTimed },
    { kind: 'switch', key: 'is_close', title: '下架定时' },
    { kind: 'moment', key: 'end_time', title: '下架时间', from: opened, when: is('is_close') },
    { kind: 'pictures', key: 'pic_url_1', title: '主图', required: true },
    { kind: 'pictures', key: 'pic_url_2', title: '详情图', required: true },
    { kind: 'text', key: 'buy_description', title: '购买说明', long: true },
  ]
}
