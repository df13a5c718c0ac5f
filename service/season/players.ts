/*
 * Plays the pastimes of simulated customers as small scripts over one life. A script reads a page
 * with `sees`, picks at random among what it offers, and sends the request with `taps` or `does`.
 * Most end quietly when a page offers nothing, so that they can be mixed in many orders. None
 * hands back a result: what it did shows only in the world afterwards. The table `wins` feeds
 * `fetchesWins`, which draws one row, lets it find something won, and orders that through the two
 * endpoints of the same row.
 */
import { isChoice, signTypes, stepState, type CheckInStep } from '../../src/domain/campaigns/check-in'
import { isCheckIn, stateOf, type DailyTask } from '../../src/domain/campaigns/task'
import { dayStart, localDate, SECOND } from '../../src/domain/dates'
import type { EndpointName } from '../../src/domain/endpoints'
import { is } from '../../src/domain/flags'
import { inYuan } from '../../src/domain/money/money'
import { homeOf } from './checkouts'
import type { Habits, Life } from './life'

/**
 * `win` is spread into the order as it is, so its keys go out under the very names given here.
 */
interface Win {
  /** What names it in an order. */
  win: object
  /**
   * `fetchesWins` sends `attr_id` on as `goods_attr_id`.
   */
  goods: { id: number; attr_id: number }
}
/** Where goods are won, and ordered. */
const wins: { preview: EndpointName; submit: EndpointName; find(life: Life): Promise<Win | undefined> }[] = [
  {
    preview: 'pond.order_preview',
    submit: 'pond.order_submit',
    // The prize's own id names the win, while the goods are named by the nested `goods.id`. With
    // no prize at status 0 the result is undefined, which ends the errand.
    async find({ sees, pick }) {
      const { list } = await sees('pond.prize', { status: 'goods' })
      const won = pick(list.filter(({ status }: any) => is(status, 0)))
      return won && { win: { pond_id: won.id }, goods: { id: won.goods.id, attr_id: won.attr_id } }
    },
  },
  {
    preview: 'fission.order_preview',
    submit: 'fission.order_submit',
    // An entry serves as the goods itself: its `id` is used as that of the goods, and
    // `reward_log_id` names the win.
    async find({ sees, pick }) {
      const { list } = await sees('fission.log', { status: 'goods' })
      const won = pick(list.filter(({ type }: any) => is(type, 0)))
      return won && { win: { reward_log_id: won.reward_log_id }, goods: won }
    },
  },
  {
    preview: 'exchange.exchange_preview',
    submit: 'exchange.exchange_submit',
    // Looks in the world instead of on a page, and needs at least one voucher there, because the
    // pick is taken apart at once.
    async find({ pick, world }) {
      const { code, token, piece } = pick(world.vouchers.all)
      return { win: { code, token }, goods: { id: piece.goods.id, attr_id: piece.style.id } }
    },
  },
]

/** What people do for the fun of it, and for what is given away. */
export const playing: Habits = {
  /** Offers points for 岚豆 to somebody, who takes them or doesn't. */
  async trades({ does, meets, pick }) {
    // Met once and kept: the list has to be read, and the offer answered, by the very person it
    // was made to.
    const other = meets()
    const offer = { user_id: other.person.id, integral: pick([50, 300, 5000]), balance: pick([0.5, 3, 40]) }
    // Any code but 0 ends it, as the next step takes apart the first entry of a list that could
    // then be empty.
    if ((await does('integral_mall.buy_balance', offer)).code) return
    // The first entry is taken for the offer just made, which relies on the list beginning with
    // it.
    const [{ id }] = (await other.sees('integral_mall.buy_balance_list', { pay_type: 0 })).list
    // 'takes' stands twice among five, to make it likelier. 'waits' matches no branch below and
    // leaves the offer open.
    const answer = pick(['takes', 'takes', 'refuses', 'withdraws', 'waits'])
    if (answer === 'takes') await other.taps('integral_mall.sure_buy_balance', { pay_type: 1, id })
    if (answer === 'refuses') await other.taps('integral_mall.sure_buy_balance', { pay_type: 2, id })
    if (answer === 'withdraws') await does('integral_mall.callback_buy_balance', { id })
  },
  async givesCoupon({ sees, does, meets, pick }) {
    const coupon = pick(await sees('new_integral.user_coupon'))
    if (!coupon) return
    const { data } = await does('new_integral.share_coupon', { type: 'present', user_coupon_id: coupon.id })
    if (data) await meets().does('new_integral.receive', { share_code: data.share_code })
  },

  /** Has the coupons that cost nothing. */
  async collects({ sees, taps, pick }) {
    const { list } = await sees('new_integral.coupon', { pay_type: 0 })
    // Needs both: some are left, and this account hasn't had it yet.
    const offer = pick(list.filter(({ not_get_num, coupon }: any) => not_get_num && !is(coupon.is_receive)))
    if (offer) await taps('coupon.receive', { coupon_id: offer.id })
  },
  /** Has one for points or 岚豆. */
  async exchanges({ sees, taps, pick }) {
    const pay_type = pick([1, 2])
    const { list } = await sees('new_integral.coupon', { pay_type, type: pick([0, 1]) })
    // An offer without `open_status` counts as open.
    const offer = pick(list.filter(({ not_get_num, open_status = 1 }: any) => not_get_num && is(open_status)))
    // The price stands in `integral_num` for pay_type 2 and in `price` for 1. Only the first is
    // turned into text here.
    const total = offer && (pay_type === 2 ? String(offer.integral_num) : offer.price)
    if (offer) await taps('new_integral.exchangeCoupon', { id: offer.id }, { total })
  },
  /** Has a card that makes draws cheaper. */
  async hasPropCard({ sees, taps, pick }) {
    const { IntegralMallProp: cards } = await sees('new_integral.coupon', { pay_type: pick([1, 2]), type: 1 })
    const card = pick(cards)
    if (card) await taps('integral_mall.order', { id: card.id }, { total: String(card.price || card.integral_num) })
  },
  // Signs in for today where that takes a tap, then claims the steps reached. Both counts of days
  // come from the page as read before the tap, and it isn't read again.
  async checksIn({ sees, taps }) {
    const { check_in_user, config } = await sees('check_in.index')
    if (is(config.sign_type, signTypes.tap) && !check_in_user.today_check_in) await taps('check_in.sign_in', { status: 1, id: 1 })
    const reached = { continue: check_in_user.continue_day, total: check_in_user.total_day }
    // The status tells the endpoint which row of steps a claim belongs to: 2 for days in a row, 3
    // for days in all. Status 1, above, is the sign-in itself.
    for (const [status, kind] of [
      [2, 'continue'],
      [3, 'total'],
    ] as const)
      for (const step of config[kind] as CheckInStep[])
        if (stepState(step, reached[kind]) === 'claimable')
          await taps('check_in.sign_in', { status, day: step.day, choose_number: isChoice(step) ? 0 : -1 })
  },
  /** Makes up for yesterday. */
  async makesUpForADay({ sees, does, taps, time }) {
    const { is_bind, config } = await sees('check_in.get_bind')
    if (is_bind && is(config.is_done, 0)) await taps('check_in.get_supple_sign')
    // Whether there is a card to use is judged by the page as read before `get_supple_sign`.
    if (is_bind && config.add_card_num) await does('check_in.supple_sign', { date: localDate(dayStart(time.now, -1)) })
  },
  // Looks at one of three lists and claims what is finished there. Check-in tasks are left out.
  async doesTasks({ sees, taps, pick }) {
    const tasks = await sees('task.daily_task_detail', { task_id: pick([1, 2, 3]) })
    const claimable = (tasks as DailyTask[]).filter((task) => stateOf(task) === 'claimable' && !isCheckIn(task))
    const daily_task_id_list = claimable.map(({ id }) => id)
    // Two or more go in one request, so the loop below sends one claim at most, and none for an
    // empty list.
    if (claimable.length > 1) return void (await taps('task.daily_get_task_all', { daily_task_id_list }))
    for (const { id } of claimable) await taps('task.daily_get_task', { daily_task_id: id })
  },
  async answersQuiz({ sees, taps, time, pick }) {
    const { info } = await sees('new_integral.qaActivity_index')
    if (info.joined_num >= info.times_per_day) return
    const { data } = await taps('new_integral.qaActivity_start', { id: info.id })
    // If the start brings no data, `join_id` is undefined and there are no questions, so neither
    // answers nor a final submit follow.
    const { join_id } = data?.activity ?? {}
    for (const { id } of data?.topicList ?? []) {
      // Thinking takes time on the clock of the whole season: ten questions move it on by 30 to
      // 150 seconds.
      time.now += pick([3, 8, 15]) * SECOND
      await taps('new_integral.qaActivity_submit', { join_id, question_id: id, answer: pick(['A', 'B', '']) })
    }
    if (join_id) await taps('new_integral.qaActivity_finalSubmit', { join_id })
  },
  async turnsTheRing({ sees, taps, pick }) {
    const id = pick([1, 2])
    const { oppty, free_oppty, setting } = await sees('pond.index', { id })
    // A free turn costs '0', any other the set number of points. With 3 free turns, a coin decides
    // between all at once and a single one. With none free, 2 turns left and a cost of 100, one
    // turn is taken for '100'. A cost of 0 without free turns does nothing.
    const total = String(free_oppty ? 0 : setting.deplete_integral_num)
    if (free_oppty > 1 && pick([true, false])) await taps('pond.lottery_pond_all', { id })
    else if (free_oppty || (oppty && Number(total))) await taps('pond.lottery', { id }, { total })
  },
  /** Has sent home what was won on the ring and behind red packets, and what prints stand for. */
  async fetchesWins(life) {
    const { sees, taps, pick } = life
    const { preview, submit, find } = pick(wins)
    // A row that finds nothing gives undefined; the empty object lets `goods` be undefined, too,
    // and the errand ends.
    const { win, goods } = (await find(life)) ?? {}
    if (!goods) return
    const goods_list = [{ id: goods.id, goods_attr_id: goods.attr_id, num: 1 }]
    const address_id = homeOf(life).id
    // Address and list travel as one JSON text. A ring prize 7 becomes an entry with `mch_id` 0,
    // `pond_id` 7 and one line of goods.
    const data = { form_data: JSON.stringify({ address_id, list: [{ mch_id: 0, ...win, goods_list }] }) }
    // Preview and order get the same data, and an empty preview orders nothing.
    if (await sees(preview, data)) await taps(submit, data)
  },
  async opensRedPackets({ sees, taps, does, meets }) {
    // Goes before the reading, so that the page read next can hold the `activity_log_id` that
    // opening needs.
    await does('fission.activity', { is_open: 1, invite_user_id: meets().person.id }, { method: 'POST' })
    const { activity_log_id, rewards } = await sees('fission.activity')
    // Finds the first reward marked -1, so one call opens one packet at most.
    const open = rewards.find(({ is_exchange }: any) => is(is_exchange, -1))
    if (activity_log_id && open) await taps('fission.unite', { activity_log_id, reward_id: open.reward_id })
  },
  async joinsRooms({ sees, does, pick }) {
    const { data } = await sees('roll.list', { type: 2 })
    const room = pick(data)
    if (room) await does('roll.join', { id: room.id })
  },
  async converts({ sees, taps }) {
    const { is_open, integral, times, use_times } = await sees('vexoPlay.convert_info')
    // Converts the whole amount at once. With `times` 2 and `use_times` 2 nothing is sent.
    if (is(is_open) && integral && use_times < times) await taps('new_integral.convert_balance', {}, { total: String(integral) })
  },
  /** Wants a part of what was lost in draws. */
  async complainsOfLuck({ sees, taps }) {
    const { date } = await sees('user.user_log')
    const { list: waiting } = await sees('user.list', { status: 0 })
    // One complaint at a time: an earlier one still waiting at status 0 holds back the next, as
    // does a used-up count.
    if (date.apply_count < date.setting_count && !waiting.length) await taps('user.apply')
  },
  /** Has another phone number from now on. */
  async changesNumber({ does, pick }) {
    // Everybody picks from the same four numbers, so two people can ask for the same one.
    const mobile = `1390000${pick([1001, 1002, 1003, 1004])}`
    await does('app_api.send_code', { mobile })
    await does('phone.binding', { mobile, mobile_code: '123456' })
  },
  /** Tells the code of a live room to somebody else. */
  async hostsRoom({ sees, meets }) {
    const own = await sees('blind_box.anchor')
    if (own) await meets().does('blind_box.anchor_submit', { code: own.code })
  },
  async changesName({ does, taps, pick }) {
    const nickname = pick(['小满', '阿周', '星星', '月亮'])
    const { data } = await does('set_up.nickname', { nickname })
    // The first request shows whether the name costs something. If it answers with `num`, the same
    // name goes out again with type 1 and that price.
    if (data?.num) await taps('set_up.nickname', { nickname, type: 1 }, { total: inYuan(data.num) })
  },
  /** Has prizes back that were given away and haven't arrived. */
  async takesPresentsBack({ sees, taps, pick }) {
    // Status and endpoint are picked as a pair, since each endpoint is used for presents of one
    // status only.
    const [status, endpoint] = pick([
      [0, 'transfer.close_send_bags'],
      [2, 'transfer.cannel_close'],
    ] as const)
    const present = pick((await sees('transfer.send_order', { status })).list)
    if (present) await taps(endpoint, { id: present.id })
  },
  async redeems({ does }) {
    // The same code every time; the answer isn't looked at, so a refusal ends quietly.
    await does('new_integral.doExchange', { code: 'VEXO2026' })
  },
  /** Takes part in the draw of a card that not everybody can buy, and buys it when they win. */
  async drawsForMemberCard({ sees, taps, pays, pick }) {
    const cards = await sees('question.monthlyList', { type: pick([1, 2]) })
    const card = pick(cards.filter((card: any) => card.is_card_lottery))
    // Until the draw has taken place there is only joining, and that once.
    if (!card.is_draw) return card.isJoin ? undefined : void (await taps('question.drawLottery', { id: card.id }))
    const { draw } = await sees('question.drawLotteryDetail', { card_id: card.id })
    // Buys only what this account has won and hasn't bought yet.
    if (draw.my && !draw.is_buy)
      await pays(await taps('question.monthlyOrderCreate', { id: card.id, pay_price: card.price, send_price: 0 }))
  },
  async buysMemberCard({ sees, does, taps, pays, pick }) {
    await does('question.monthlyAutoSend')
    const cards = await sees('question.monthlyList', { type: pick([1, 2]) })
    const card = pick(cards.filter((card: any) => !card.is_card_lottery))
    await pays(await does('question.monthlyOrderCreate', { id: card.id, pay_price: card.price, send_price: 0 }))
    // The order counts: cards bought above can be activated here, and the list of status 2 is read
    // after that, so their benefits can be claimed in the same visit.
    for (const { id } of await sees('question.myMonthlyList', { status: 1 })) await taps('question.monthlyActivation', { id })
    for (const { id } of await sees('question.myMonthlyList', { status: 2 })) {
      // The code that claims the benefits is taken from the detail, as is the mark that they have
      // been had.
      const { is_get, code } = await sees('question.myMonthlyDetail', { id })
      if (!is_get) await taps('question.monthlyClaimBenefits', { code })
    }
  },
}
