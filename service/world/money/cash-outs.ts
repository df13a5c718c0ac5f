import { HOUR } from '../../../src/domain/dates'
import { cashOutStates, type CashOutState } from '../../../src/domain/money/cash-out'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'

/** Where the beans were earned. */
export const cashOutKinds = { blind_box: '盲盒', mch: '店铺' }
export type CashOutKind = keyof typeof cashOutKinds

/** How somebody wants their money. */
export interface Receiving {
  way: 'weixin' | 'alipay' | 'bank'
  name: string
  number: string
  bank?: string
}

/** Somebody wants money for their beans; in cents. */
export interface CashOut {
  id: number
  no: string
  person: Account
  kind: CashOutKind
  amount: number
  fee: number
  receiving: Receiving
  at: number
  state: CashOutState
  reason: string
  paidAt?: number
}

const FIRST_ID = 700_001
/** The shop keeps so much of it, in hundredths. */
const FEE = 2

const seeds: [kind: CashOutKind, amount: number, way: Receiving['way']][] = [
  ['blind_box', 20_000, 'weixin'],
  ['blind_box', 35_000, 'alipay'],
  ['mch', 128_000, 'bank'],
  ['blind_box', 8800, 'alipay'],
  ['mch', 56_000, 'weixin'],
  ['blind_box', 50_000, 'bank'],
]

const receivingOf = (way: Receiving['way'], { nickname, mobile, id }: Account): Receiving =>
  way === 'bank'
    ? { way, name: nickname, number: `62220210${id}0001`, bank: '招商银行' }
    : { way, name: nickname, number: mobile }

/** What people want to have paid out. The beans are set aside at once, and come back when the shop says no. */
export function createCashOuts({ now }: Env, { books, crowd }: { books: Books; crowd: readonly Account[] }) {
  let all: CashOut[] = []
  let lastId = FIRST_ID - 1

  function ask(person: Account, kind: CashOutKind, amount: number, receiving: Receiving, at = now()): CashOut {
    const id = ++lastId
    const no = `TD${id}`
    books.move({ person, kind: 'conversion', title: '申请退豆', order: no, beans: -amount })
    const fee = Math.round((amount * FEE) / 100)
    const cashOut: CashOut = { id, no, person, kind, amount, fee, receiving, at, state: cashOutStates.asked, reason: '' }
    all.push(cashOut)
    return cashOut
  }

  /** Each step happens once. */
  function step(cashOut: CashOut, state: CashOutState, ...from: CashOutState[]): void {
    if (!from.includes(cashOut.state)) refuse('该申请已被处理，请刷新列表')
    cashOut.state = state
  }

  seeds.forEach(([kind, amount, way], index) => {
    const person = crowd[index]
    books.move({ person, kind: 'opening', title: '期初岚豆', beans: amount })
    ask(person, kind, amount, receivingOf(way, person), now() - (index + 1) * 5 * HOUR)
  })

  const { asked, agreed, paid, refused } = cashOutStates
  return {
    ask,
    /** The latest first. */
    all: (): CashOut[] => [...all].sort((one, other) => other.at - one.at),
    find: (wanted: number): CashOut => all.find(({ id }) => id === wanted) ?? refuse('申请不存在'),
    agree: (cashOut: CashOut): void => step(cashOut, agreed, asked),
    decline(cashOut: CashOut, reason: string): void {
      if (!reason) refuse('请填写拒绝理由')
      step(cashOut, refused, asked, agreed)
      cashOut.reason = reason
      books.giveBack(cashOut.no, '退豆申请被驳回')
    },
    /** The money is with its owner, less the fee. */
    pay(cashOut: CashOut): void {
      step(cashOut, paid, agreed)
      cashOut.paidAt = now()
    },
    closeFor(person: Account): void {
      all = all.filter((cashOut) => cashOut.person !== person)
    },
  }
}
