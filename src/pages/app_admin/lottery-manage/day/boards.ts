/*
 * Holds what differs between the ranking boards: their filters, whether they have details, and the
 * figures of a row in words. The string `rankType` ties it together. Chosen on a wheel, it decides
 * which further filters apply and which list of figures `figuresOf` goes through.
 */
import type { Filter } from '@/components/page-component/desk/desk-filters.vue'
import { playOptions, type BoardEntry, type BoardFigures, type FigurePeriod } from '@/domain/desk'

/**
 * The fields with a literal type can hold just that one value; the others vary with the search.
 */
export interface Search extends FigurePeriod {
  time: ''
  platform: ''
  rule_play_id: '0'
  rank_play_id: '0'
  second: [string, string]
  user_id: string
  sort_type: string
  play_type: string
  play_id?: string
  goods_alias: string
  rankType: string
  log_user_id?: number | string
}

/**
 * Like the other board numbers this is a string, and must stay one, since the comparisons here do
 * not convert.
 */
export const LOSSES = '4'
export const KINDS = '5'

const rankTypes = [
  { value: '1', label: '推推排行榜' },
  { value: '2', label: '流水排行榜' },
  { value: '3', label: '占领时间排行榜' },
  { value: LOSSES, label: '累计亏损榜' },
  { value: KINDS, label: '赏种累计榜' },
]

export const hasDetail = (rankType: string): boolean => ['2', LOSSES].includes(rankType)
/**
 * A search without a `rankType` counts as one without a play, so that filter does not apply.
 */
const hasPlay = ({ rankType }: Partial<Search>) => ['2', LOSSES, KINDS].includes(rankType ?? '')

const playList = playOptions('0', '-1', '10', '1', '2', '3', '4', '5', '6', '7', '8', '9', '11', '12')

/**
 * The kinds become options at the call, with the name as both value and label.
 */
export const filtersFor = (kinds: { kindsName: string }[]): Filter[] => [
  { kind: 'search', key: 'user_id', placeholder: '输入用户id搜索' },
  { kind: 'wheel', key: 'rankType', title: '排行类型', options: rankTypes },
  { kind: 'wheel', key: 'play_type', title: '系列玩法', options: playList, when: hasPlay },
  {
    kind: 'wheel',
    key: 'goods_alias',
    title: '赏种',
    placeholder: ' ',
    options: kinds.map(({ kindsName }) => ({ value: kindsName, label: kindsName })),
    when: ({ rankType }) => rankType === KINDS,
  },
]

/**
 * A key gives one line with that property of the row; a function can give several and may look at
 * the search too.
 */
interface Figure {
  label: string
  value: keyof BoardFigures | ((row: BoardEntry, search: Search) => string[])
}

const turnover: Figure[] = [
  { label: '支付件数', value: 'num' },
  { label: '总支付（成本）', value: 'total_price' },
  { label: '一番赏支付', value: 'yfs_total_price' },
  { label: '自营支付', value: 'zy_total_price' },
  { label: '赏品收入（收益）', value: 'costPrice' },
  { label: '盈亏', value: 'profitLossAmount' },
  { label: '盈亏率', value: 'profitLossRate' },
  {
    label: '剩余抽赏积分/价值',
    // Only null and undefined become 0; an empty string would stay empty.
    value: ({ backend_integral, integralAdd, jf_profit }) => [
      `后台充值: ${backend_integral ?? 0}积分`,
      `剩余抽赏积分：${integralAdd ?? 0}积分`,
      `剩余积分价值：${jf_profit ?? 0}元`,
    ],
  },
  {
    label: '总盈亏额/总盈亏率',
    // For a single play there are two bare lines, amount and rate. An empty or missing `play_id`
    // gives three labelled ones, starting with the compensation, such as "补偿额:0.00元".
    value: ({ admin_add_balance, jf_profit_loss_all, jf_profit_loss_rate }, { play_id }) =>
      play_id
        ? [`${jf_profit_loss_all ?? 0}元`, `${jf_profit_loss_rate ?? 0}`]
        : [`补偿额:${admin_add_balance ?? 0}元`, `盈亏额:${jf_profit_loss_all ?? 0}元`, `盈亏率:${jf_profit_loss_rate ?? 0}`],
  },
]
const count: Figure[] = [{ label: '数量', value: 'total_num' }]

/**
 * Each value of `rankTypes` needs an entry, because `figuresOf` looks its list up without a
 * fallback.
 */
const figures: Record<string, Figure[]> = {
  '1': count,
  '2': turnover,
  '3': [
    { label: '占领时间', value: 'time' },
    { label: '所获奖励', value: 'award_amount' },
  ],
  [LOSSES]: turnover,
  [KINDS]: count,
}

/** What a board tells of somebody, in words. */
export const figuresOf = (row: BoardEntry, search: Search) =>
  figures[search.rankType].map(({ label, value }) => ({
    label,
    lines: typeof value === 'function' ? value(row, search) : [String(row[value] ?? '')],
  }))
