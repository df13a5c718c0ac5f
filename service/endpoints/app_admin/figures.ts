/*
 * Works out the figures on the merchant's desk: what waits for an answer, sales and profit by kind
 * of series, and a chart of payments. Apart from `index`, the handlers take their period from the
 * call through `periodIn`. For sales and profit, `profits` narrows the turnover to the series that
 * the `type` filter admits, and the margins are derived from those same totals. Amounts are added
 * up as whole cents and put into yuan only for the answer.
 */
import type { Value } from '../../../src/domain/answers'
import { DAY, dayStart, HOUR, localDate, readDate } from '../../../src/domain/dates'
import { cashOutStates } from '../../../src/domain/money/cash-out'
import { inYuan } from '../../../src/domain/money/money'
import { applicationStates } from '../../../src/domain/people/application'
import type { Call, Handlers } from '../../handler'
import { isGift } from '../../world/books'
import { plays, type Series } from '../../world/draws/series'
import type { PayWay } from '../../world/money/bank'
import { keptOf, type Takings } from '../../world/money/turnover'
import { unanswered } from './comments'
import { waitingFor } from './orders'
import { playFilter } from './series'

/** In days. */
const LONGEST_CHART = 366

export interface Period {
  date_start: Value
  date_end: Value
}

/** The days that the app names, the last one included; always without any. */
export function periodIn({ text }: Call<Partial<Period>>) {
  // The end is the start of the day after the one named: a `date_end` of 5 March becomes 6 March,
  // 0:00, so that all of 5 March lies before it.
  const until = readDate(text('date_end'))
  return { since: readDate(text('date_start')), until: until ? dayStart(until, 1) : Infinity }
}

export const sum = <T>(entries: readonly T[], of: (entry: T) => number): number =>
  entries.reduce((total, entry) => total + of(entry), 0)
/**
 * A whole of 0 stops at `whole &&` and gives "0.00" instead of NaN or Infinity. A part of 1 in 3
 * gives "33.33", and a loss gives a negative share.
 */
export const share = (part: number, whole: number): string => ((whole && part / whole) * 100).toFixed(2)

/** What came in and what it cost, for a kind of series. */
function profits(call: Call<Period>, fits: (series: Series) => boolean) {
  const { world } = call
  const period = periodIn(call)
  const takings = world.turnover.takings(period).filter(({ series }) => fits(series))
  // Handed out with the totals, so that callers can add up further fields over the same filtered
  // takings.
  const taken = (what: (day: Takings) => number) => sum(takings, what)
  return {
    takings,
    taken,
    cost: taken(({ cost }) => cost),
    sales: taken(({ total }) => total),
    points: taken((day) => day.points),
  }
}

/** What draws have brought beyond their cost. Nothing that is drawn can be paid with Vexo币. */
const marginOf = ({ cost, sales }: Pick<ReturnType<typeof profits>, 'cost' | 'sales'>) => ({
  xn_xs: inYuan(0),
  xn_cb: inYuan(0),
  yx_xs: inYuan(sales),
  yx_cb: inYuan(cost),
  yk: inYuan(sales - cost),
  xs_lyl: share(sales - cost, sales),
})

/**
 * `jf_cb` is the part of the cost that falls to points: with a cost of 600, sales of 1000 and
 * points of 200 it is 600 * 200 / 1000 = 120 cents. Without sales it is 0, and nothing is divided.
 */
function profitFigures(call: Call<Period & { type: Value }>) {
  const { cost, sales, points, taken } = profits(call, playFilter(call, call.text('type')))
  // Thrones follow the period but not the `type` filter, so `mw` is the same for each type.
  const thrones = call.world.books.given(periodIn(call)).filter(({ kind }) => kind === 'throne')
  return {
    xs: inYuan(sales),
    cb: inYuan(cost),
    ...marginOf({ cost, sales }),
    yhq: inYuan(taken(({ off }) => off)),
    jf: inYuan(points),
    jf_cb: inYuan(sales && Math.round((cost * points) / sales)),
    mw: sum(thrones, ({ amount }) => amount),
    zx: 0,
    zd: 0,
  }
}

function salesFigures(call: Call<Period & { type: Value }>) {
  const fits = playFilter(call, call.text('type'))
  const { takings, cost, sales, points, taken } = profits(call, fits)
  const classic = (series?: Series) => series?.playId === plays.classic
  // The same selection without classic series. The difference between the two is what classic ones
  // brought: sales of 1000 with 700 here leave 300 for `yfs_xs`. `xs` and `cb` leave classic
  // series out, while the margins include them.
  const own = profits(call, (series) => fits(series) && !classic(series))
  const period = periodIn(call)
  const visits = call.world.lottery.visits.all(period).filter(({ series }) => fits(series))
  const given = call.world.books.given(period).filter((entry) => entry.purse === 'beans' && isGift(entry))
  // A part of `given`, which is why it is subtracted again for `rg_cz`: gifts of 900 with 700 in
  // compensation leave 200.
  const compensated = given.filter(({ kind }) => kind === 'compensation')
  // The set merges a buyer who occurs in several takings, as long as it is the same object.
  // Visitors are held by id instead, so the comparison below goes by `id`.
  const buyers = new Set(takings.flatMap((day) => [...day.buyers]))
  // Two visitors with five visits and one buyer without a visit make 3 for `fks` and 6 for `fwl`.
  const visitors = new Set(visits.map(({ who }) => who))
  /** Whoever has bought was there, too. */
  const unseen = [...buyers].filter(({ id }) => !visitors.has(id))
  const brought = (by: PayWay) => taken(({ money }) => money[by])
  return {
    fks: visitors.size + unseen.length,
    fwl: visits.length + unseen.length,
    zfrs: buyers.size,
    ye_zf: inYuan(taken(({ beans, cash }) => beans + cash)),
    jf_zf: inYuan(points),
    wx_zf: inYuan(brought('wechat')),
    wx_cz: inYuan(0),
    zfb_cz: inYuan(brought('alipay')),
    kj_cz: inYuan(brought('card')),
    xnb_zf: inYuan(0),
    bc_cz: inYuan(sum(compensated, ({ amount }) => amount)),
    rg_cz: inYuan(sum(given, ({ amount }) => amount) - sum(compensated, ({ amount }) => amount)),
    z_xs: inYuan(sales),
    yfs_xs: inYuan(sales - own.sales),
    xs: inYuan(own.sales),
    cb: inYuan(own.cost),
    ...marginOf({ cost, sales }),
  }
}

export const figures = {
  /** What the shop's people can do beside its orders, and how much of it waits. */
  index: ({ world }: Call<Period & { sign: Value }>) => ({
    admin_info: { share: 0, mch: 1, bonus: 0, stock: 0 },
    new_msg_num: {
      ...waitingFor(world),
      cash_num: world.cashOuts.all().filter(({ state }) => state === cashOutStates.asked).length,
      review_num: world.applications.all().filter(({ state }) => state === applicationStates.waiting).length,
      comment_num: unanswered(world).length,
    },
  }),
  all_num: (call: Call<Period & { store_id: Value; time: Value; timeStatus: Value; type: Value }>) => ({
    xs_data: salesFigures(call),
    yk_data: profitFigures(call),
  }),
  all_num_ykL: (call: Call<Period & { store_id: Value; time: Value; timeStatus: Value; type: Value }>) => ({
    yk_data: profitFigures(call),
  }),

  /** Payments of all kinds, as far as they didn't go back: by hour for one day, by day for several. */
  table(call: Call<Period & { sign: Value; type: Value }>) {
    const { turnover } = call.world
    const period = periodIn(call)
    // Whoever names no dates, or far ones, doesn't get a row for each day there is.
    const since = Math.max(period.since, dayStart(call.world.now(), -LONGEST_CHART))
    // Without this bound an open period would end at Infinity, and the loop over days would never
    // finish.
    const until = Math.min(period.until, dayStart(call.world.now(), 1))
    // `keptOf` serves as filter and as amount: a payment that went back entirely gives 0 and
    // counts neither as an order nor for its person, while one of 1000 with 600 kept counts with
    // 600.
    const row = (created_at: number | string, from: number, to: number) => {
      const own = turnover.payments({ since: from, until: to }).filter(keptOf)
      return {
        created_at,
        total_pay_price: inYuan(sum(own, keptOf)),
        order_num: own.length,
        user_num: new Set(own.map(({ person }) => person)).size,
      }
    }
    const hour = (at: number) => dayStart(since) + at * HOUR
    // One day lasts about 24 hours and two about 48, so 1.5 days tells them apart even where a
    // clock change shifts one by an hour.
    if (until - since < 1.5 * DAY) return { list: Array.from({ length: 24 }, (_, at) => row(at, hour(at), hour(at + 1))) }
    const list = []
    // Each step asks for the next day's start instead of adding 24 hours, so that rows stay on
    // midnight across clock changes.
    for (let day = since; day < until; day = dayStart(day, 1)) list.push(row(localDate(day), day, dayStart(day, 1)))
    return { list }
  },
} satisfies Handlers
