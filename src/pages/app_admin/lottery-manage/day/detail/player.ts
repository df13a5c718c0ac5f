/*
 * Turns the servers' answer about one player, along with that player's row on the board, into the
 * figures and texts of the detail tabs. The item lists name figures by key with their labels, and
 * their keys are typed against what `figuresOf` returns. `figuresOf` does all the arithmetic in
 * one call and keeps nothing between calls. `periodText` puts the searched period into words.
 */
import type { DataOf } from '@/domain/answers'
import type { BoardEntry, FigurePeriod } from '@/domain/desk'

/** Whose figures, and of when. */
export interface PlayerSearch extends FigurePeriod {
  log_user_id: BoardEntry['user_id']
}

/**
 * Without null and undefined, because `figuresOf` takes the answer apart at once: call it only
 * when an answer has come.
 */
export type PlayerLog = NonNullable<DataOf<'app_admin.user_log'>>

export interface Item {
  key: string
  label: string
  /** It stands out. */
  red?: boolean
}

/**
 * Drawn from the result of `figuresOf`, so the lists below follow it when a figure is renamed
 * there.
 */
type FigureName = keyof ReturnType<typeof figuresOf> & string

const items = (...entries: [key: FigureName, label: string, red?: true][]): Item[] =>
  entries.map(([key, label, red]) => ({ key, label, red }))

export const tabs = [
  { id: '1', name: '抽赏积分' },
  { id: '2', name: '交易积分' },
  { id: '3', name: '账户岚豆' },
  { id: '4', name: '总盈亏额明细' },
]

export const income = items(
  ['zx', '最小赏积分', true],
  ['zd', '指定商品积分', true],
  ['mw', '玩法积分奖励', true],
  ['bd', '榜单积分奖励', true],
  ['ht_add', '后台充值', true],
  ['jgg', '九宫格抽奖', true],
  ['yxfx', '邀新分享'],
  ['yxfl', '邀新返利'],
)
export const spending = items(['ht_sub', '后台扣除'], ['cs', '抽赏支出', true], ['dh', '积分商城兑换', true])

export const trades = items(
  ['integral_deal_out', '积分交易支出（积分）'],
  ['balance_in', '积分交易岚豆收入（元）'],
  ['integral_deal_in', '积分交易收入（积分）'],
  ['balance_out', '积分交易岚豆支出（元）'],
  ['remain_integral', '当前账户剩余积分'],
)
/**
 * Three of these are not the servers' plain fields: `back_add_money`, `current_balance` and
 * `yingkuiresult` are put together in `figuresOf`.
 */
export const balance = items(
  ['pay_money', '岚豆充值（元）'],
  ['back_add_money', '人工补偿（元）'],
  ['back_sub_money', '手动提现（元）'],
  ['finace_money', '提现（元）'],
  ['yfs_total', '一番赏支付（元）'],
  ['bag_money', '当前赏袋剩余价值（元）'],
  ['current_balance', '当前账户剩余岚豆'],
  ['yingkuiresult', '盈亏（元）'],
)

/** A figure that the servers leave out counts as none. */
const number = (value: unknown) => Number(value) || 0
/** Free of what computers make of tenths. */
const exact = (value: number) => String(Number(value.toFixed(6)))
/**
 * Keeps both decimals, so 12.5 becomes "12.50", where `exact` would give "12.5".
 */
const cents = (value: number) => value.toFixed(2)

/** Everything that the tabs show: the servers' figures, and what follows from them. */
export function figuresOf({ user_info, integral_data, balance_data }: PlayerLog, row: BoardEntry) {
  const { pay_money, back_add_money, back_normal_money, back_sub_money, finace_money, yfs_total, bag_money } = balance_data
  // Two sums in one pass: what was put in, and what was taken out or is still held. With 100 put
  // in, 30 withdrawn and a balance of 20, `yingkuiresult` becomes "50".
  const [added, taken] = [
    [pay_money, back_add_money, back_normal_money],
    [back_sub_money, finace_money, yfs_total, bag_money, user_info.balance],
  ].map((values) => values.reduce((sum, value) => sum + number(value), 0))
  // Already text with two decimals, since it is also shown as a part; `earned` turns it back into
  // a number.
  const recharged = cents(number(pay_money) + number(back_normal_money))
  const compensated = row.admin_add_balance ?? 0
  // What the row has won came of all draws, those of the classic play included.
  const paid = number(row.zy_total_price) + number(row.yfs_total_price)
  const spent = paid + number(integral_data.balance_out) + number(finace_money)
  const earned = number(row.costPrice) + number(integral_data.balance_in) + number(recharged) + number(compensated)
  // Recharges, trades and withdrawals stay out of this. Won 80, paid 100, points worth 5 and
  // compensation of 10 give "-5.00".
  const result = number(row.costPrice) - paid + number(row.jf_profit) + number(compensated)
  // The order counts: the keys written after the two spreads replace fields of the same name in
  // them.
  return {
    ...integral_data,
    ...balance_data,
    back_add_money: `补偿 ${back_add_money ?? 0}\n充值 ${back_normal_money ?? 0}`,
    remain_integral: user_info.integral,
    current_balance: user_info.balance,
    yingkuiresult: exact(added - taken),
    sums: [
      {
        label: '总支出',
        total: cents(spent),
        parts: [
          ['一番赏支付', row.yfs_total_price],
          ['自营支付', row.zy_total_price],
          ['积分交易岚豆支出', integral_data.balance_out],
          ['提现', finace_money],
        ],
      },
      {
        label: '总收入',
        total: cents(earned),
        parts: [
          ['赏品收入', row.costPrice],
          ['积分交易岚豆收入', integral_data.balance_in],
          ['充值', recharged],
          ['补偿额', compensated],
        ],
      },
      { label: '剩余抽赏积分', total: String(row.integralAdd ?? 0), parts: [['价值', row.jf_profit]] },
      {
        label: '总盈亏额',
        total: cents(result),
        parts: [
          ['赏品收入', row.costPrice],
          ['一番赏支付', row.yfs_total_price],
          ['自营支付', row.zy_total_price],
          ['剩余积分价值', row.jf_profit],
          ['补偿额', compensated],
        ],
      },
    ] as { label: string; total: string; parts: [name: string, value: unknown][] }[],
  }
}

const captions: Record<string, string> = { today: '今日', yesterday: '昨日', one_week: '近7日', all: '全部时间' }

/**
 * A period without a caption is shown by its two dates, and a missing date leaves its place empty.
 */
export const periodText = ({ timeStatus, date_start, date_end }: PlayerSearch): string =>
  captions[timeStatus] ?? `${date_start ?? ''} ${date_end ?? ''}`
