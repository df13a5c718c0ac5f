import { isWithin } from '../../../src/domain/dates'
import type { Call } from '../../handler'
import { isGift, type Entry, type EntryKind } from '../../world/books'
import { beansFor } from '../../world/draws/bag'
import { plays } from '../../world/draws/series'
import { grouped } from '../../world/grouped'
import type { Account } from '../../world/people/accounts'
import { periodIn, sum, type Period } from './figures'

const columns = [
  ...(['zx', 'zd', 'mw', 'bd', 'ht_add', 'jgg', 'yxfx', 'yxfl'] as const),
  ...(['ht_sub', 'cs', 'dh', 'integral_deal_out', 'integral_deal_in'] as const),
]
type Column = (typeof columns)[number]
const spending: readonly Column[] = ['ht_sub', 'cs', 'dh', 'integral_deal_out']

const columnOf: Partial<Record<EntryKind, Column>> = {
  throne: 'mw',
  ring: 'jgg',
  ranking: 'bd',
  invitation: 'yxfx',
  rebate: 'yxfl',
}

/** What a movement of points counts as. What has no column of its own was given or taken by the shop. */
function pointColumn({ kind, amount, draw, order = '' }: Entry): Column {
  if (kind === 'trade') return amount > 0 ? 'integral_deal_in' : 'integral_deal_out'
  if (kind === 'purchase' || kind === 'refund') return draw || order.startsWith('VX') ? 'cs' : 'dh'
  return columnOf[kind] ?? (amount > 0 ? 'ht_add' : 'ht_sub')
}

/** What moved somebody's purses in the time that the app names: points whole, everything else in cents. */
export function ledgerOf(call: Call<Partial<Period>>, person: Account) {
  const { world } = call
  const period = periodIn(call)
  const byColumn = new Map(grouped(world.books.of(person, 'points', period), pointColumn))
  const pointsIn = (column: Column) =>
    sum(byColumn.get(column) ?? [], ({ amount }) => (spending.includes(column) ? -amount : amount))
  const points = Object.fromEntries(columns.map((column) => [column, pointsIn(column)])) as Record<Column, number>

  const moved = world.books.of(person, 'beans', period)
  const beans = (fits: (entry: Entry) => boolean) => sum(moved, (entry) => (fits(entry) ? entry.amount : 0))
  const isCompensation = ({ kind }: Entry) => kind === 'compensation'
  const isOfHouse = (entry: Entry) =>
    !isCompensation(entry) && (isGift(entry) || ['opening', 'bonus', 'advancement'].includes(entry.kind))
  const cashedOut = world.cashOuts
    .all()
    .filter((one) => one.person === person && one.paidAt !== undefined && isWithin(one.paidAt, period))
  return {
    points,
    beans: {
      compensated: beans(isCompensation),
      given: beans((entry) => isOfHouse(entry) && entry.amount > 0),
      taken: -beans((entry) => isOfHouse(entry) && entry.amount < 0),
      cashedOut: sum(cashedOut, ({ amount }) => amount),
      traded: {
        in: beans(({ kind, amount }) => kind === 'trade' && amount > 0),
        out: -beans(({ kind, amount }) => kind === 'trade' && amount < 0),
      },
    },
  }
}

/** What somebody has paid through Alipay and the like, less what went back, and for the classic play; and what lies in their bag. */
export function spentBy(call: Call<Partial<Period>>, person: Account) {
  const period = periodIn(call)
  const payments = call.world.turnover.payments({ ...period, by: person })
  // As on the boards: what was bought ahead counts once it is opened.
  const draws = call.world.lottery.draws.all({ ...period, by: person })
  const refunds = call.world.sales.of(person).flatMap(({ refunds }) => refunds.filter(({ at }) => isWithin(at, period)))
  return {
    paid: sum(payments, ({ money }) => money) - sum(refunds, ({ amounts }) => amounts.money),
    classic: sum(draws, ({ series, paid }) => (series.playId === plays.classic ? paid : 0)),
    bag: sum(call.world.lottery.bag.piles(person.id), (pile) => pile.length * beansFor(pile[0].prize)),
  }
}

export type Ledger = ReturnType<typeof ledgerOf>
