/*
 * Ranks people by what they drew, spent, lost or won, or by their time on a throne, and breaks
 * down one person's money. `promotion` takes the draws of a period, narrows them by play where the
 * board goes by plays, and gives them to a function from `boards`. That returns entries with a
 * number to rank by and a function for the figures. They are filtered, sorted and cut to a page
 * before those functions run, so `promotion` reads ledgers only for rows it shows.
 */
import type { Value } from '../../../src/domain/answers'
import { MINUTE } from '../../../src/domain/dates'
import type { BoardEntry, BoardFigures } from '../../../src/domain/desk'
import { isTier } from '../../../src/domain/draws/tier'
import { inYuan } from '../../../src/domain/money/money'
import { pageOf, type Call, type Handlers } from '../../handler'
import { byPerson } from '../../records/log'
import type { Draw } from '../../world/draws/draws'
import { GROWING } from '../../world/draws/ladder'
import { plays } from '../../world/draws/series'
import type { Account } from '../../world/people/accounts'
import { periodIn, share, sum, type Period } from './figures'
import { kindOptions } from './kind-rows'
import { ledgerOf, spentBy, type Ledger } from './ledger'
import { playFilter } from './series'

const LENGTH = 50

/** The app sends its whole filter, also what only it needs. */
interface Search extends Period {
  rankType: Value
  /** Where the board is about a kind of prize. */
  goods_alias: Value
  play_type: Value
  user_id: Value
  page: Value
  log_user_id?: Value
  platform: Value
  play_id?: Value
  rank_play_id: Value
  rule_play_id: Value
  second: string[]
  sort_type: Value
  time: Value
  timeStatus: Value
}

interface Entry {
  person: Account
  /** What the board goes by. */
  measure: number
  /**
   * Left uncalled until the page is cut, as working out the figures can mean going through
   * somebody's whole ledger.
   */
  fields: () => BoardFigures
}

/** What draws have cost, those of the classic play apart, and what they have brought; in one go, as there may be many. */
function totalsOf(draws: readonly Draw[]) {
  let [count, paid, classic, won] = [0, 0, 0, 0]
  for (const draw of draws) {
    count += draw.count
    paid += draw.paid
    won += draw.worth
    if (draw.series.playId === plays.classic) classic += draw.paid
  }
  return { count, paid, classic, won }
}

/** How somebody's draws have turned out for them, with what lies in their purses. */
function fieldsOf(
  person: Account,
  { count, paid, classic, won }: ReturnType<typeof totalsOf>,
  { points, beans }: Ledger,
): BoardFigures {
  const compensated = beans.compensated
  // Adds points and compensation to the result of the draws, all in hundredths of a yuan. With
  // 10000 paid, 8000 won, 500 points and 300 compensated, the draws alone give -2000 and this
  // gives -1200, which is 12 yuan lost.
  const all = won - paid + person.purse.points + compensated
  return {
    num: count,
    total_price: inYuan(paid),
    yfs_total_price: inYuan(classic),
    zy_total_price: inYuan(paid - classic),
    costPrice: inYuan(won),
    profitLossAmount: inYuan(won - paid),
    profitLossRate: `${share(won - paid, paid)}%`,
    backend_integral: points.ht_add,
    integralAdd: person.purse.points,
    jf_profit: inYuan(person.purse.points),
    admin_add_balance: inYuan(compensated),
    jf_profit_loss_all: inYuan(all),
    jf_profit_loss_rate: `${share(all, paid)}%`,
  }
}

export const turnover = (person: Account, draws: readonly Draw[], ledger: Ledger) => fieldsOf(person, totalsOf(draws), ledger)

/** Whoever has spent something, in the order of what `measure` finds. */
const spenders = (call: Call<Period>, draws: Draw[], measure: (totals: ReturnType<typeof totalsOf>) => number): Entry[] =>
  byPerson(draws).map(([person, own]) => {
    // Worked out once and used both for the rank and for the figures, so the two can't disagree.
    const totals = totalsOf(own)
    return { person, measure: measure(totals), fields: () => fieldsOf(person, totals, ledgerOf(call, person)) }
  })

/** Whoever has a place on a board, by its number. */
const boards: Record<string, (call: Call<Search>, draws: Draw[]) => Entry[]> = {
  '1': (_, draws) =>
    byPerson(draws).map(([person, own]) => {
      // This board counts draws, not orders: two orders of 5 and 10 draws measure 15.
      const total_num = sum(own, ({ count }) => count)
      return { person, measure: total_num, fields: (): BoardFigures => ({ total_num }) }
    }),
  '2': (call, draws) => spenders(call, draws, ({ paid }) => paid),
  '3': (call) => {
    // Takes no notice of the draws it is offered; throne times and awards come from the world's
    // own records for the same period.
    const { lottery, books } = call.world
    const period = periodIn(call)
    // Filtered once for the whole board. Each shown row then picks its own person's awards out of
    // this shorter list.
    const earned = books.given(period).filter(({ kind }) => kind === 'throne')
    return [...lottery.thrones.times(period)].map(([person, time]) => ({
      person,
      measure: time,
      // The minutes are rounded down for display only, while the rank goes by the exact time: two
      // and a half minutes show as 2 but still stand above two.
      fields: (): BoardFigures => ({
        time: `${Math.floor(time / MINUTE)}分钟`,
        award_amount: sum(earned, (entry) => (entry.person === person ? entry.amount : 0)),
      }),
    }))
  },
  '4': (call, draws) => spenders(call, draws, ({ paid, won }) => paid - won),
  '5': ({ text }, draws) => {
    const kind = text('goods_alias')
    // Asking for the growing tier also takes in 'Max', so prizes of both are counted together.
    const wanted = isTier(kind, GROWING) ? [GROWING, 'Max'] : [kind]
    // Counts pieces, not prizes: a win with `num` 3 adds 3.
    const pieces = ({ won }: Draw) => sum(won, ({ prize, num }) => (isTier(prize.tier, ...wanted) ? num : 0))
    return byPerson(draws).map(([person, own]) => {
      const total_num = sum(own, pieces)
      return { person, measure: total_num, fields: (): BoardFigures => ({ total_num }) }
    })
  },
}
/** The only one that goes on. */
const LOSSES = '4'
const withPlays = ['2', '4', '5']

export const boardLists = {
  promotion(call: Call<Search>) {
    const { world, text, number } = call
    const type = text('rankType')
    // Goes by the type as it was sent. Boards that aren't in `withPlays` take draws from every
    // series, whatever play the app sends along.
    const fits = withPlays.includes(type) ? playFilter(call, text('play_type')) : () => true
    const draws = world.lottery.draws.all(periodIn(call)).filter(({ series }) => fits(series))
    const wanted = text('user_id')
    // An unknown type falls back to the board of spending. The filter below drops whoever measures
    // 0 or less, which on the board of losses means everybody who won at least what they paid. It
    // also makes a new array, so sorting in place is confined to this request.
    const found = (call.choice('rankType', boards) ?? boards['2'])(call, draws)
      .filter(({ person, measure }) => measure > 0 && (!wanted || String(person.id) === wanted))
      .sort((one, other) => other.measure - one.measure)
    // Without a length `pageOf` cuts by its own page size; the other boards get up to 50 rows.
    const rows = type === LOSSES ? pageOf(found, number('page', 1)).rows : pageOf(found, number('page', 1), LENGTH).rows
    return {
      kind_list: kindOptions.kinds_list,
      user_top_list: rows.map(({ person, fields }): BoardEntry => ({
        user_id: person.id,
        tt_user_id: person.id,
        nickname: person.nickname,
        avatar: person.avatar,
        ...fields(),
      })),
    }
  },

  /** What came into somebody's purses and went out of them, by what it was for. */
  user_log(call: Call<Period & { log_user_id: Value; timeStatus: Value }>) {
    const { world, number } = call
    const person = world.accounts.byId(number('log_user_id'))
    // Has to come before the purse and the ledger are read, as both need a person. An unknown
    // number is answered with null instead of a refusal.
    if (!person) return null
    const { id, nickname, avatar, purse } = person
    const { points, beans } = ledgerOf(call, person)
    const { paid, classic, bag } = spentBy(call, person)
    return {
      user_info: { avatar, nickname, id, integral: purse.points, balance: inYuan(purse.beans) },
      integral_data: { ...points, balance_in: inYuan(beans.traded.in), balance_out: inYuan(beans.traded.out) },
      balance_data: {
        pay_money: inYuan(paid),
        back_add_money: inYuan(beans.compensated),
        back_normal_money: inYuan(beans.given),
        back_sub_money: inYuan(beans.taken),
        finace_money: inYuan(beans.cashedOut),
        yfs_total: inYuan(classic),
        bag_money: inYuan(bag),
      },
    }
  },
} satisfies Handlers
