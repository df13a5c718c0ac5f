/*
 * Shows the movements of a person's beans, coins, cash and points, and handles trades of points
 * for beans and the conversion of points into cash. The lists go through movements and the details
 * through entryIn; both use movement for the common fields and then name the moved amount as that
 * purse's screen expects. Trades and conversions are carried out by world.trades and
 * world.conversion, and the handlers translate their results.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime, monthSpan } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { tradeStates } from '../../src/domain/money/trade'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { directions, inPurse, movement, origin } from '../records/purses'
import type { Entry, PurseName } from '../world/books'
import type { Trade } from '../world/money/trades'
import { refuse } from '../world/refusal'
import { mallCheckout } from './mall-checkout'
import { pointsMall } from './points-mall'

/** A page of what moved a person's purse in the month asked for. */
const movements = (
  { world, me, text, number }: Call<{ date: Value; limit?: Value; page?: Value }>,
  purse: PurseName,
  fits = (_: Entry) => true,
) => {
  // The filter runs before paging, so pages and their count cover the matching entries alone. A
  // page holds 10 unless limit says otherwise.
  return pageOf(world.books.of(me(), purse, monthSpan(text('date'))).filter(fits), number('page', 1), number('limit', 10))
}

/**
 * Looks within one purse of the person asking, so the id has to belong to both.
 */
const entryIn = ({ world, me, number }: Call<{ id: Value }>, purse: PurseName): Entry =>
  world.books.own(me(), purse, number('id'))

export const wallet = {
  balance: ({ me }) => ({
    setting: { bj_pic_url: { url: '/img/purse/beans.png' } },
    balance: inYuan(me().purse.beans),
    recharge_page_custom: { balance_title: '岚豆' },
  }),
  balanceList: (call: Call<{ date: Value; limit: Value; page: Value }>) => ({
    list: movements(call, 'beans').rows.map((entry) => {
      const { record, moved } = movement(entry)
      // The balance is the one right after this movement, not today's.
      return { ...record, money: moved, current_balance: inYuan(entry.after) }
    }),
  }),
  // card_id carries the tail of the card number, while id is what identifies the card.
  check_quick_bind: ({ world, me }) => ({
    user_card_list: world.bankCards.of(me()).map(({ id, bank, tail }) => ({ id, bank_name: bank, card_id: tail })),
  }),
} satisfies Handlers

export const balance = {
  log_detail(call: Call<{ id: Value }>) {
    const entry = entryIn(call, 'beans')
    const { record, moved } = movement(entry)
    // Details add the origin of the movement, which the lists leave out.
    return { detail: { ...record, money: moved, ...origin(entry) } }
  },
  virtual_index: ({ me }) => ({ virtual_coin: inYuan(me().purse.coins) }),
  virtual_logs: (call: Call<{ date: Value; page: Value; limit?: Value }>) => ({
    list: movements(call, 'coins').rows.map((entry) => {
      const { record, moved } = movement(entry)
      return { ...record, amount: moved, current_amount: inYuan(entry.after) }
    }),
  }),
  virtual_log_detail(call: Call<{ id: Value }>) {
    const entry = entryIn(call, 'coins')
    const { record, moved } = movement(entry)
    return { detail: { ...record, amount: moved, ...origin(entry) } }
  },
} satisfies Handlers

/** A movement of the cash purse. */
export function cashDetail(call: Call<{ id: Value }>) {
  const entry = entryIn(call, 'cash')
  const { record, moved } = movement(entry)
  // Returned without the detail wrapper that the other purses use.
  return { ...record, price: moved, ...origin(entry) }
}

const ACCEPT = 1

/**
 * Picks three fields, so the rest of the account stays out of the answer.
 */
const party = ({ id, nickname, avatar }: Trade['from']) => ({ id, nickname, avatar })

/**
 * The time left is in seconds, rounded up: 1500 milliseconds count as 2. Once the deadline has
 * passed it is 0 or negative. The beans are turned into a number here, where other answers pass on
 * inYuan's result directly.
 */
const tradeRecord = ({ now }: Call['world'], { id, from, to, points, beans, at, until, state }: Trade) => ({
  id,
  status: tradeStates[state],
  from_user_id: from.id,
  to_user_id: to.id,
  fromUser: party(from),
  toUser: party(to),
  created_at: localDateTime(at),
  integral: points,
  balance: Number(inYuan(beans)),
  overdue_time: Math.ceil((until - now()) / 1000),
})

/**
 * Handlers of the checkout and the mall are merged in first, so on an equal name the later one
 * wins, and those written below win over both.
 */
export const points = {
  ...mallCheckout,
  ...pointsMall,
  log(call: Call<{ date: Value; page: Value; type: Value; limit?: Value }>) {
    const incoming = call.number('type', directions.in) === directions.in
    // Reads as (amount > 0) === incoming: an amount of -50 fits the outgoing list, and so would 0.
    // A type other than directions.in means outgoing.
    const { rows, pages } = movements(call, 'points', ({ amount }) => amount > 0 === incoming)
    return {
      list: rows.map((entry) => {
        const { record, moved } = movement(entry)
        // old_integral holds the points after the movement.
        return { ...record, integral: moved, old_integral: entry.after }
      }),
      pagination: { page_count: pages },
    }
  },
  integral_log_detail(call: Call<{ id: Value }>) {
    const entry = entryIn(call, 'points')
    const { record, moved } = movement(entry)
    return { detail: { ...record, integral: moved, ...origin(entry) } }
  },

  buy_balance({ world, me, number, cents }: Call<{ balance: Value; integral: Value; user_id: Value }>) {
    // The person asking gives the points, and user_id is asked to pay the beans. The points are
    // read as a plain number and the beans in hundredths.
    const { to } = world.trades.offer(me(), world.accounts.byId(number('user_id')), number('integral'), cents('balance'))
    return answer({ msg: `已向${to.nickname}发送积分交易请求` })
  },
  buy_balance_list({ world, me, number }: Call<{ limit: Value; page: Value; pay_type: Value }>) {
    const wanted = number('pay_type')
    const trades = world.trades.of(me()).filter(({ state }) => tradeStates[state] === wanted)
    return { list: pageOf(trades, number('page', 1), number('limit', 10)).rows.map((trade) => tradeRecord(world, trade)) }
  },
  buy_balance_detail({ world, me, number }: Call<{ id: Value }>) {
    // The search covers the person's own trades, so somebody else's trade is answered as not
    // existing.
    const trade = world.trades.of(me()).find(({ id }) => id === number('id')) ?? refuse('交易不存在')
    return { info: tradeRecord(world, trade) }
  },
  sure_buy_balance({ world, me, number }: Call<{ id: Value; pay_type: Value }>) {
    // Anything but 1 refuses the trade, including a missing pay_type. The refuse called here
    // belongs to the trades and lets the handler go on to answer.
    if (number('pay_type') !== ACCEPT) {
      world.trades.refuse(me(), number('id'))
      return answer({ msg: '已拒绝交易请求', data: { status: tradeStates.refused } })
    }
    const { points } = world.trades.accept(me(), number('id'))
    return answer({ msg: `交易成功，${points}积分已到账`, data: { status: tradeStates.done } })
  },
  callback_buy_balance({ world, me, number }: Call<{ id: Value }>) {
    world.trades.withdraw(me(), number('id'))
    return answer({ msg: '已撤销交易请求，积分已退回' })
  },
} satisfies Handlers

/** Strangers and newcomers hear nothing of it. */
export function convertInfo({ world, account }: Call<{ type?: Value }>) {
  if (!account) return { is_open: 0, times: 0, use_times: 0, integral: 0 }
  // used is how many of the allowed times are gone, not how many are left.
  const { isOffered, times, used, points } = world.conversion.stateOf(account)
  return { is_open: isOffered ? 1 : 0, times, use_times: used, integral: points }
}

export function convertPoints({ world, me, agree }: Call) {
  // convert works out the points and passes them to the callback, which agrees them times 100, as
  // take does for offers: 30 points are agreed as 3000. What it returns is the cash gained, used
  // for the message.
  const cash = world.conversion.convert(me(), (points) => agree(points * 100))
  return answer({ msg: `转换成功，${inPurse('cash', cash)}余额已到账` })
}
