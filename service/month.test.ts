/*
 * Plays thirty days of shop life for a hundred accounts through the API and keeps a second count
 * of their purses beside the shop's own. Each day every person follows one habit picked at random,
 * and `told` adds to `expected` what the answers announced. Gifts that nobody asked for reach
 * `expected` through handlers that call `gives`. In the end purses, `expected` and the entries of
 * the books must agree. The habits share one clock, and some move it forward for everybody.
 */
import { expect, test } from 'vitest'
import { toCents } from '../src/domain/money/money'
import { openShop, type Shop } from './test-shop'
import type { PurseName } from './world/books'
import type { Account } from './world/people/accounts'
import type { Reward } from './world/rewards'

const PEOPLE = 100
const DAYS = 30
const DAY = 24 * 3_600_000
const HOUR = DAY / 24

/** What somebody was told that they would pay and get. */
type Told = Partial<Record<PurseName, number>>

interface Life extends Shop {
  person: Account
  people: Account[]
  pick<T>(from: readonly T[]): T
  /** Asks as this person. */
  asks: (...request: Parameters<Shop['ask']>) => Promise<any>
  /**
   * Adds to what a purse is expected to hold, by default that of the person whose turn it is.
   * Amounts are in the purses' own units: whole points, and hundredths for beans, cash and
   * experience.
   */
  told(told: Told, who?: Account): void
}

/**
 * The purse that each way of paying draws on. `app_alipay` has none, because that money comes
 * through `world.bank` and leaves the purses alone.
 */
const payTypes = { app_alipay: undefined, market: 'cash', bag: 'beans' } as const
/** Endless ones, and one whose boxes give money back now and then. */
const SERIES = [3, 21, 6]

/** What people do in the shop. Whoever lets them do something new adds it here, with what they are told about their purses. */
const habits: Record<string, (life: Life) => Promise<void>> = {
  async draws({ asks, told, pick, world, time }) {
    const pay_type = pick(Object.keys(payTypes) as (keyof typeof payTypes)[])
    const form = {
      type: pick([1, 2]),
      series_id: pick(SERIES),
      box_id: pick([1, 2, 3, 4, 5, 6, 7, 8]),
      num: pick([1, 3, 5, 10]),
      use_pulse: pick([1, 2]),
      pay_type,
    }
    const { data: price } = await asks('order.trail', form)
    const { data: order } = await asks('order.create_order', form)
    // Another was quicker.
    if (!order) return
    const paid = await asks('order.pay', { order_no: order.order_no, pay_type })
    // Code 200 leaves the payment to the bank, 0 means that a purse has paid, and any other code
    // ends the habit with nothing told.
    if (paid.code === 200) {
      // Some forget to pay, some come too late and get their money back.
      const late = pick([0, 0, 0, 1, 2])
      // Returning without `told` is a check in itself: an order that is never paid must leave the
      // purses as they were by the end of the month.
      if (late === 2) return
      if (late) time.now += HOUR
      world.bank.pay(paid.data.order_str)
      if (late) return expect(world.bank.isRefunded(order.order_no)).toBe(true)
    } else if (paid.code) return
    const purse = payTypes[pay_type]
    // Experience counts the price less the coupon, so whatever points cover still earns it: 60.00
    // with a coupon of 5.00 brings 5500.
    told({ points: -price.userBalance, experience: toCents(price.originalAmount) - toCents(price.couponAmount) })
    if (purse) told({ [purse]: -toCents(price.totalAmount) })
    const { happyKill } = await asks('order.get_result', { order_no: order.order_no })
    if (happyKill) told({ beans: toCents(happyKill[0].amount) })
  },

  async ships({ asks, told, world, person }) {
    const [piece] = world.lottery.bag.lying(person.id)
    if (!piece) return
    const pack_order = JSON.stringify([{ series_id: piece.series.id, goods_id: piece.prize.id, num: 1 }])
    const { address, token, express_price, needPay } = await asks('blind_box.pack_order', { pack_order })
    // Goes on only without a further payment, so that the postage comes out of cash alone.
    if (needPay) return
    const form = { pack_order, address: JSON.stringify(address), token, express_price, order_no: '', postage_coupon_id: 0 }
    expect((await asks('blind_box.complete_order', form)).code).toBe(0)
    told({ cash: -toCents(express_price) })
  },

  async trades({ asks, told, pick, person, people, ask, time }) {
    // This may pick the asker too. Such an offer has to be refused, which the last line of this
    // habit confirms for every trade that goes through.
    const other = pick(people)
    const [integral, balance] = [pick([50, 300, 5000]), pick([0.5, 3, 40])]
    const offered = await asks('integral_mall.buy_balance', { user_id: other.id, integral, balance })
    if (offered.code) return
    const offers = await ask('integral_mall.buy_balance_list', { pay_type: 0 }, { as: other })
    // Relies on the newest offer coming first: the one just made is taken without comparing its
    // contents.
    const [{ id }] = offers.data.list
    // 1 accepts and is twice as likely as the rest, 2 declines, 3 has the sender take the offer
    // back, and 0 lets three hours pass without an answer. Only 1 may change the purses for good.
    const pay_type = pick([0, 1, 1, 2, 3])
    if (!pay_type) return void (time.now += 3 * HOUR)
    if (pay_type === 3) return void (await asks('integral_mall.callback_buy_balance', { id }))
    const { code } = await ask('integral_mall.sure_buy_balance', { pay_type, id }, { as: other })
    // When the other's acceptance is refused, the sender withdraws the offer, so that its points
    // don't stay tied up.
    if (code) return void (await asks('integral_mall.callback_buy_balance', { id }))
    if (pay_type !== 1) return
    // Both sides are booked at once and mirror each other: 300 points for a balance of 3 cost the
    // sender 300 points and bring 300 hundredths of beans, and the other way round for `other`.
    told({ points: -integral, beans: balance * 100 })
    told({ points: integral, beans: -balance * 100 }, other)
    expect(person).not.toBe(other)
  },

  async converts({ asks, told, pick, person, world }) {
    if (pick([1, 0, 0, 0, 0, 0, 0, 0])) return
    // Has to be read before converting, since the answer is only checked for its code and the
    // amount is needed afterwards.
    const { points } = world.conversion.stateOf(person)
    const { code } = await asks('new_integral.convert_balance')
    // Each point brings 14 cents of cash, so 500 points become 7000.
    if (!code) told({ points: -points, cash: points * 14 })
  },

  /** Buys in the market; some pay in time, some too late, some think better of it, and some want their money back. */
  async shops({ asks, told, pick, world, time, ask, person }) {
    const goods = pick(world.goods.market.goods.slice(0, 60))
    const [address] = world.addresses.of(person.id)
    const form = {
      goods: [{ goods_id: goods.id, rule_id: pick(goods.styles).id, num: pick([1, 1, 2, 3]), cart_id: 0 }],
      address_id: address.id,
      use_balance: pick([0, 1]),
      use_integral: pick([0, 1]),
    }
    const { code: refused, data: shown } = await asks('vexo_shopping_market.trail', form)
    if (refused || shown.isPreGoods) return
    const made = await asks('vexo_shopping_market.create', form)
    // Code 204 means that something is left to pay at the bank; `msg` then carries the order
    // number. Code 0 means that the purses have covered everything.
    if (made.code === 204) {
      const end = pick(['paid', 'paid', 'late', 'never'])
      if (end === 'late') time.now += HOUR
      if (end !== 'never') world.bank.pay(made.data.pay_html)
      const result = await ask('vexo_shopping_market.order_result', { order_no: made.msg }, { as: person })
      // Paid in time gives 0, paid an hour late gives 1, and an order still unpaid gives 203.
      expect(result.code).toBe({ paid: 0, late: 1, never: 203 }[end])
      if (end !== 'paid') return
    } else expect(made.code).toBe(0)
    // One order in four is refunded. Nothing is told, so beans and points must come back in full
    // and no experience may follow.
    if (!pick([0, 1, 1, 1])) return void world.sales.refund(world.sales.of(person)[0])
    // `toCents` serves for points as well, because a point takes one cent off: a discount of 3.00
    // stands for 300 points.
    const [beans, points] = [shown.balanceDiscount, shown.integralDiscount].map(toCents)
    // Experience is told at once although it arrives later, which is why the test lets more days
    // go by before it compares.
    told({ beans: -beans, points: -points, experience: beans + points + toCents(shown.realPay) })
  },

  /** Buys a member card, or has what today brings of the one in force. */
  async holdsCards({ asks, told, pick, world, person }) {
    const [card] = (await asks('question.myMonthlyList', { status: 2 })).data
    if (card) {
      const { is_get, award_json } = (await asks('question.myMonthlyDetail', { id: card.id })).data
      const { code } = await asks('question.monthlyClaimBenefits', { code: card.code })
      // `is_get` says whether today's benefits were already fetched; a second claim must then be
      // refused with 1.
      expect(code).toBe(is_get ? 1 : 0)
      if (!code) told(worthOf(award_json))
      return
    }
    const { id, price } = pick((await asks('question.monthlyList', { type: pick([1, 2]) })).data) as { id: number; price: string }
    const { data } = await asks('question.monthlyOrderCreate', { id, pay_price: price, send_price: 0 })
    if (!data) return
    world.bank.pay(`out_trade_no=${data.pay_id}`)
    told({ experience: toCents(price) })
    const [bought] = (await asks('question.myMonthlyList', { status: 1 })).data
    expect((await asks('question.monthlyActivation', { id: bought.id })).code).toBe(0)
    const { is_get, award_json } = (await asks('question.myMonthlyDetail', { id: bought.id })).data
    // If the detail shows today's benefits as fetched right after activation, they came with it
    // and are counted here. Otherwise a later turn of this habit may claim them.
    if (is_get) told(worthOf(award_json))
    expect(person.holdsCard).toBe(true)
  },

  async checksIn({ asks, told }) {
    const { code, data } = await asks('check_in.sign_in', { status: 1, id: 1 })
    if (!code) told({ points: (await asks('check_in.sign_in_result', data)).data.number })
  },

  async doesTasks({ asks, told, pick }) {
    const { data } = await asks('task.daily_task_detail', { task_id: pick([1, 2]), page: 1 })
    const tasks = data.filter((task: Record<string, unknown>) => task.is_done && !task.is_receive && !task.if_lock)
    for (const { id, award } of tasks) {
      // A refused claim skips this task alone; the others are still tried.
      if ((await asks('task.daily_get_task', { daily_task_id: id })).code) continue
      for (const { type, count } of JSON.parse(award)) {
        if (type === 0) told({ points: count })
        if (type === 1) told({ beans: count * 100 })
        if (type === 3) told({ experience: count * 100 })
      }
    }
  },

  /** Has a coupon at the counter of the points mall. */
  async exchanges({ asks, told, pick }) {
    const pay_type = pick([1, 2])
    const { list } = (await asks('new_integral.coupon', { type: pick([0, 1]), pay_type, page: 1 })).data
    const { id, integral_num, price } = pick(list) as { id: number; integral_num: number; price: string }
    const { code } = await asks('new_integral.exchangeCoupon', { id })
    // A coupon may cost points and beans together, so both are booked whatever `pay_type` was
    // asked for.
    if (!code) told({ points: -integral_num, beans: -toCents(price) })
  },

  /** Turns the nine-grid lottery: free once a day, for points afterwards. */
  async turns({ asks, told }) {
    // The free turn and the price must be read before turning, because the turn itself may use up
    // the free one.
    const { free_oppty, setting, list } = (await asks('pond.index', { id: 1 })).data
    const { code, data } = await asks('pond.lottery', { id: 1 })
    if (code) return
    const { name } = list.find(({ id }: { id: number }) => id === data.id)
    // "10积分" gives 10 points and "0.5元红包" 50 hundredths of beans. A name of another form leaves
    // `unit` undefined, and nothing is told.
    const [, amount, unit] = /^([\d.]+)(积分|元红包)$/.exec(name) ?? []
    if (!free_oppty) told({ points: -setting.deplete_integral_num })
    if (unit) told(unit === '积分' ? { points: Number(amount) } : { beans: toCents(amount) })
  },

  /** Joins by somebody's link, and opens what friends have unlocked. */
  async opensRedPackets({ asks, told, pick, people }) {
    const joined = await asks('fission.activity', { is_open: 1, invite_user_id: pick(people).id })
    if (!joined.code) told({ beans: toCents(joined.data.first_rewards.real_reward) })
    const { activity_log_id, rewards } = (await asks('fission.activity')).data
    for (const { reward_id, is_exchange } of rewards) {
      // -1 marks a reward that is unlocked but not opened yet; the others would bring nothing now.
      if (is_exchange !== -1) continue
      const { real_reward, reward } = (await asks('fission.unite', { activity_log_id, reward_id })).data
      if (reward.status === 'integral') told({ points: Number(real_reward) })
      if (reward.status === 'cash') told({ beans: toCents(real_reward) })
    }
  },

  async redeems({ asks, told }) {
    const { code } = await asks('new_integral.doExchange', { code: 'VEXO2026' })
    if (!code) told({ points: 500 })
  },
}

/** What rewards say: "50积分", "1岚豆". */
const worthOf = (awards: { name: string }[]): Told =>
  Object.fromEntries(
    awards.flatMap(({ name }) => {
      // "50积分" becomes 50 points and "1岚豆" 100 hundredths of beans; awards in other words are left
      // out.
      const [, amount, unit] = /^(\d+)(积分|岚豆)$/.exec(name) ?? []
      return unit ? [[unit === '积分' ? 'points' : 'beans', Number(amount) * (unit === '积分' ? 1 : 100)]] : []
    }),
  )

test('after a month of a hundred people, every purse holds what its owner was told, and its book says why', async () => {
  const shop = openShop()
  const { world, time, random } = shop
  const pick = <T>(from: readonly T[]): T => from[Math.floor(random() * from.length)]
  const people = Array.from({ length: PEOPLE }, (_, index) => {
    // Empty purses are among the choices on purpose: refusals for lack of money or points must
    // leave no trace either.
    const purse = { points: pick([0, 500, 20_000]), beans: pick([0, 30_000]), cash: pick([0, 10_000, 200_000]) }
    const person = world.accounts.register({
      nickname: `顾客${index}`,
      mobile: `1880000${1000 + index}`,
      realName: '顾客',
      purse,
    })
    const region = { ids: [2, 3, 4], detail: '文三路1号', type: 0, location: '', latitude: 0, longitude: 0 }
    world.addresses.save(person.id, 0, { name: '顾客', mobile: person.mobile, ...region }, false)
    return person
  })
  world.conversion.open()
  for (const person of people) world.nurture.treeOf(person)
  // The spread makes a copy. With the purse object itself, `expected` would change along with it
  // and the comparison would prove nothing.
  const expected = new Map(people.map((person) => [person, { ...person.purse }]))
  const gives = (person: Account, ...rewards: Reward[]) => {
    // Rewards also go to accounts outside the hundred; these have no entry here and are passed
    // over.
    const purse = expected.get(person)
    for (const { kind, amount } of rewards) {
      if (purse && kind === 'points') purse.points += amount
      // Rounding is needed because 0.29 * 100 gives 28.999999999999996 in floating point.
      if (purse && (kind === 'beans' || kind === 'cash')) purse[kind] += Math.round(amount * 100)
    }
  }
  // Whoever spends enough also gets what their new level brings, some are drawn in the night, and trees grow.
  world.levels.onReached((person, level) => gives(person, ...world.levels.benefits[level].rewards))
  world.turnoverDraws.onWon(gives)
  world.nineGrids.onPresents((presents, { person }) => {
    for (const { prize } of presents) if (prize.gives) gives(person, prize.gives)
  })
  world.nurture.onGrown((person, { rewards }) => gives(person, ...rewards))

  for (let day = 0; day < DAYS; day++) {
    const morning = time.now
    for (const person of people) {
      const told = (change: Told, who = person) => {
        for (const [purse, amount] of Object.entries(change)) expected.get(who)![purse as PurseName] += amount
      }
      const asks: Life['asks'] = (name, data) => shop.ask(name, data, { as: person })
      await pick(Object.values(habits))({ ...shop, person, people, pick, asks, told })
    }
    // Habits may have moved the clock already. After 5 hours of waiting it goes on to 24, after 30
    // it stays there, so time never runs backwards.
    time.now = Math.max(time.now, morning + DAY)
  }
  // Until nothing can be given back any more: what was bought brings experience then.
  time.now += 15 * DAY
  // The clock alone triggers nothing; this carries out what has fallen due since.
  world.agenda.catchUp()

  const kinds = new Set<string>()
  for (const [person, purse] of expected) {
    expect(person.purse).toEqual(purse)
    for (const [name, held] of Object.entries(purse) as [PurseName, number][]) {
      let before = 0
      // The books give the newest entry first, so the list is turned round to add up from zero.
      // The opening entry accounts for what a purse began with.
      for (const { after, amount, title, at, kind, order } of world.books.of(person, name).reverse()) {
        // Compared as one array, so that a failure shows at a glance which rule broke: the running
        // sum, no debt, a title, no date in the future.
        expect([after, after >= 0, Boolean(title), at <= time.now]).toEqual([before + amount, true, true, true])
        if (kind === 'purchase' || kind === 'trade' || kind === 'postage') expect(order).toBeTruthy()
        before = after
        kinds.add(kind)
      }
      expect(before).toBe(held)
    }
  }
  // Guards the test itself: if habits stopped causing one of these kinds, the sums above would
  // still agree but prove less. A habit that brings a new kind must extend this list.
  expect([...kinds].sort()).toEqual([
    'bonus',
    'conversion',
    'opening',
    'postage',
    'purchase',
    'refund',
    'reward',
    'ring',
    'trade',
  ])
})
