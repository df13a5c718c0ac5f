/*
 * Takes member cards through buying, activating, claiming the rewards of the day and receiving
 * those that are sent without a tap. The tests act on the pages and compare them with the world
 * behind, where purses, cards and the bank can be read and moved directly. Lost and unreachable
 * answers check that nothing is sold or given twice, and a faked Date carries the pages over
 * midnight.
 */
import { expect, test, vi } from 'vitest'
import { dayStart, localDateTime, SECOND } from '@/domain/dates'
import { emptyPage, visit, type Visit } from '../../../tests/visit'

const CENTRE = '/plugins/benefitCenter/index/index'
const CARD_PAGE = '/plugins/benefitCenter/cardsPay/cardsPay'
const BAG = '/pages/coupon/vipCards/vipCards'
const BAG_TAB = emptyPage('/pages/coupon/index/index')

const me = (phone: Visit) => phone.world.accounts.all[0]
/**
 * The collector starts with one card, so a single purchase makes this 2.
 */
const ownedBy = (phone: Visit) => phone.world.memberCards.of(me(phone)).length

test('a card is activated, brings its rewards of the day, and they can be used at once', async () => {
  const phone = await visit(`${BAG}?activeTab=1`, { as: 'collector' })
  const points = me(phone).purse.points
  await phone.tap('激活卡片')
  await phone.tap('确定')
  await phone.sees('暂无相关会员卡')
  await phone.tap('生效中')
  await phone.tap('元气周卡 今日权益')
  await phone.sees('50积分 未领取')
  // The answer to the first claim is lost and the button is tapped again below, yet the points may
  // grow by 50 only once.
  phone.behaves('question.monthlyClaimBenefits', 'lost', 1)
  await phone.tap('一键领取')
  await phone.sees('一元惊喜券 已领取')
  await phone.tap('一键领取')
  await phone.sees('今日权益已全部领取')
  expect(me(phone).purse.points).toBe(points + 50)
  // Only Date is faked, so real timers keep the page going. One second into the next day, a tap
  // must bring that day's rewards: 50 + 50 = 100 points since the start.
  vi.useFakeTimers({ toFake: ['Date'], now: dayStart(Date.now(), 1) + SECOND })
  await phone.tap('一键领取')
  await phone.until(() => me(phone).purse.points === points + 100)
  await phone.sees('一元惊喜券 已领取')
  // This time nobody taps first: the page has to notice the new day by itself and offer the
  // rewards again.
  vi.setSystemTime(dayStart(Date.now(), 1) + 2 * SECOND)
  await phone.sees('一元惊喜券 未领取')
  await phone.tap('一键领取')
  await phone.sees('一元惊喜券 已领取')
  vi.useRealTimers()
  expect(phone.world.coupons.of(me(phone).id).at(-1)!.kind.name).toBe('一元惊喜券')
  await phone.tap('领取记录')
  await phone.sees(/50积分 一元惊喜券 .* 已领取/)
  await phone.back()
  await phone.tap('会员权益')
  await phone.sees('激活当天起 7 天内有效')
})

test('whoever activates a second card of a kind reads when that one begins', async () => {
  const phone = await visit(`${BAG}?activeTab=1`, { as: 'collector' })
  const { bank, memberCards } = phone.world
  const [first] = memberCards.of(me(phone))
  bank.pay(`out_trade_no=${memberCards.order(me(phone), first.kind.id)}`)
  // With the first card active, first.to is the end that the second one has to wait for.
  memberCards.activate(me(phone), first.id)
  await phone.restart()
  await phone.tap('激活卡片')
  await phone.sees(`将在同款会员卡到期后生效：${localDateTime(first.to)}`)
  await phone.tap('确定')
  await phone.tap('待生效')
  await phone.sees(`生效期： ${localDateTime(first.to)}`)
})

/** Somebody is about to pay for the card whose place in the list this is. */
async function buying(place = 0) {
  const phone = await visit(CENTRE, { as: 'collector' })
  await phone.sees('元气周卡')
  await phone.tapOn('.month-card .app-button', place)
  await phone.sees('会员权益')
  await phone.tap('立即购买')
  await phone.tap('确定')
  await phone.sees('支付方式')
  return phone
}

test('a card that was paid on a web page is told on its own page, which then shows what is left', async () => {
  const phone = await buying()
  await phone.tap('支付宝支付')
  await phone.tap('去支付')
  const { src } = await phone.until(() => phone.element.querySelector<HTMLIFrameElement>('.web-view'))
  // Takes the place of the person paying inside the frame: a POST to the frame's own address with
  // pay=pay added.
  await phone.service.fetch(new Request(`${src}&pay=pay`, { method: 'POST' }))
  await phone.arrives(CARD_PAGE)
  await phone.sees('恭喜你，购买成功！')
  await phone.sees('库存299张')
  expect(ownedBy(phone)).toBe(2)
})

test('who has paid before the phone ended the app hears it where cards are sold, once, and is sold no second one', async () => {
  const phone = await buying()
  // The payment is on top of the stack, so the page below it is the card's own; its address is
  // kept for the restart.
  const { address } = phone.page().$pages.stack().at(-2)!
  await phone.tap('招商银行(0826)')
  await phone.tap('去支付')
  // The payment goes through but the app does not hear of it, as the answer to the confirmation is
  // lost.
  phone.behaves('new_recharge.quick_pay_confirm', 'lost')
  await phone.type('6位数字', '123456')
  await phone.tap('确认支付')
  await phone.until(() => ownedBy(phone) === 2)
  phone.page().$pages.pressBack()
  phone.page().$pages.pressBack()
  await phone.sees('支付方式')
  phone.behaves('question.monthlyOrderCreate', 'unreachable', 1)
  await phone.restart(address)
  await phone.sees('会员权益')
  await phone.tap('立即购买')
  await phone.tap('确定')
  await phone.sees('恭喜你，购买成功！')
  // Still 2: the tap on buying brought the news of the earlier payment instead of a second card.
  // Once that is told, the next tap leads to payment again.
  expect(ownedBy(phone)).toBe(2)
  await phone.tap('知道了')
  await phone.tap('立即购买')
  await phone.tap('确定')
  await phone.sees('支付方式')
})

/** Another app hands the person back without a word. */
async function comesBack(phone: Visit, said: string) {
  // Makes the page ask for the result when it is shown again, which opening another page and going
  // back brings about.
  phone.page().isPayStatus = 'ask'
  await phone.page().$pages.open(BAG)
  await phone.back()
  await phone.sees(said)
}

test('back from another app without a word, the servers say what became of the payment', async () => {
  const phone = await buying()
  // Read while the payment page is still open, because the bank needs this number after the page
  // is left.
  const { payId } = phone.page().bill.state
  await phone.back()
  await phone.arrives(CARD_PAGE)
  await comesBack(phone, '支付结果确认中')
  // An unreachable server says nothing about the payment, so the page must not call it failed.
  phone.behaves('payment.quick_pay_result', 'unreachable', 1)
  await comesBack(phone, '支付结果确认中')
  phone.world.bank.pay(`out_trade_no=${payId}`)
  await comesBack(phone, '恭喜你，购买成功！')
})

test('a card that could not be paid any more is said to be none', async () => {
  const phone = await buying()
  await phone.back()
  await phone.arrives(CARD_PAGE)
  phone.refuses('payment.quick_pay_result', '订单已关闭')
  await comesBack(phone, '非常抱歉，你购买失败啦~')
})

test('whoever wins a draw may buy the card once', async () => {
  const phone = await visit(CENTRE, { as: 'collector', pages: [BAG_TAB] })
  await phone.sees('消息 2')
  await phone.tap('抽奖购买')
  await phone.tap('立即参与')
  await phone.sees(/抽奖码 \d{6} 待开奖 距开奖 \d+天\d\d时/)
  await phone.back()
  await phone.sees('已参与')

  await phone.tap('我的抽奖')
  await phone.tap('已中奖')
  await phone.tap(/^幸运月卡/)
  await phone.sees('中奖用户 中奖抽签码 盲盒收藏家')
  await phone.tap('立即购买')
  await phone.sees('限购1张')
  expect(phone.text()).not.toContain('库存')
  await phone.tap('立即购买')
  await phone.tap('确定')
  await phone.tap('招商银行(0826)')
  await phone.tap('去支付')
  await phone.type('6位数字', '123456')
  await phone.tap('确认支付')
  await phone.arrives(CARD_PAGE)
  await phone.back()
  await phone.sees('已购买')
  await phone.back()

  await phone.tap(/^消息/)
  await phone.sees('恭喜中奖')
  await phone.tap(/购买成功，会员卡已放入卡包.*幸运月卡/)
  await phone.arrives(BAG_TAB.path)
  await phone.back()
  await phone.tap('权益中心')
  await phone.sees('元气周卡')
  expect(phone.text()).not.toMatch(/消息 \d/)
})

test('a stranger looks at the cards, and is asked to log in before buying one', async () => {
  const phone = await visit(CENTRE)
  // Holds the answer back to look at the page in between: the list is gone and loading is shown
  // until release is called.
  const release = phone.holds('question.getCardDetail')
  await phone.tap('购买')
  await phone.misses('元气周卡')
  await phone.sees('加载中')
  release()
  await phone.sees('会员权益')
  await phone.misses('加载中')
  await phone.tap('立即购买')
  await phone.sees('登录')
  expect(phone.asked('question.monthlyOrderCreate')).toHaveLength(0)
})

test('a draw that is late is looked for until it has happened, and not at once', async () => {
  const phone = await visit(CENTRE, { as: 'collector' })
  // The person has joined and the end lies in the past, but there is no result yet.
  const late = (record: Record<string, unknown>) => ({ ...record, isJoin: '123456', end_time: '2020-01-01 00:00:00' })
  phone.behaves('question.drawLotteryDetail', (answer) => ({ ...answer, data: late(answer.data) }))
  await phone.tap('抽奖购买')
  await phone.sees('距开奖 0天00时00分00秒')
  await phone.settles()
  // A countdown at zero must not ask without pause, so fewer than three requests are allowed by
  // now.
  expect(phone.asked('question.drawLotteryDetail').length).toBeLessThan(3)
  phone.behaves('question.drawLotteryDetail', (answer) => ({ ...answer, data: { ...late(answer.data), is_draw: 1, draw: {} } }))
  await phone.sees('未中奖')
  const asked = phone.asked('question.drawLotteryDetail').length
  phone.timeFlies()
  await phone.settles()
  expect(phone.asked('question.drawLotteryDetail')).toHaveLength(asked)
})

test('what a card brings by itself comes on every day, also to whoever logs in later, stays past midnight or is not heard', async () => {
  const phone = await visit('/pages/user-center/user-center')
  const { accounts, bank, memberCards } = phone.world
  const [person] = accounts.all
  const sent = memberCards.kinds.find(({ isSent }) => isSent)!
  bank.pay(`out_trade_no=${memberCards.order(person, sent.id)}`)
  memberCards.activate(person, memberCards.of(person)[0].id)
  const points = person.purse.points
  // The card sends 80 points a day, so gets(2) waits for exactly 160 more than at the start; a
  // reward given twice would miss that number.
  const gets = (days: number) => phone.until(() => person.purse.points === points + days * 80)

  vi.useFakeTimers({ toFake: ['Date'], now: dayStart(Date.now(), 1) + 2 * SECOND })
  phone.page().$user.loginByToken(person.token)
  await gets(1)
  vi.setSystemTime(dayStart(Date.now(), 1) + 2 * SECOND)
  // The next request for the second day's points fails, and they have to come all the same after
  // moving between pages.
  phone.behaves('question.monthlyAutoSend', 'unreachable', 1)
  void phone.page().$pages.open(BAG)
  await phone.sees('抽赏周卡')
  await phone.back()
  await gets(2)
  void phone.page().$pages.open(BAG)
  await phone.tap('抽赏周卡 今日权益')
  await phone.sees('80积分 已领取')
  // The page stays open over midnight here, and no tap or navigation helps the third day's points
  // along.
  vi.setSystemTime(dayStart(Date.now(), 1) + 2 * SECOND)
  await gets(3)
  await phone.sees('80积分 已领取')
  vi.useRealTimers()
})
