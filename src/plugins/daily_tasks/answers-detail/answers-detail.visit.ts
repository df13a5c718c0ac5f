/*
 * Plays the quiz from its home page to the result, with lost and refused answers, a clock that is
 * moved by hand and an app that restarts midway. The tests watch three things that must agree: the
 * question and time on the screen, the requests that were sent, and the attempts that the test's
 * world has counted. An attempt has ten questions and three minutes, and a day has three attempts.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { timeOf } from '@/domain/dates'
import { visit, type Visit } from '../../../../tests/visit'

const HOME = '/plugins/daily_tasks/answers-challenge/answers-challenge'
const QUIZ = '/plugins/daily_tasks/answers-detail/answers-detail'
const MINUTE = 60_000

afterEach(() => void vi.useRealTimers())

async function enter(phone: Visit) {
  await phone.tap('参与答题')
  await phone.arrives(QUIZ)
  await phone.sees('共10题')
}
/**
 * Places count from 1, as nth-of-type does.
 */
const option = (place: number) => `.question-card button:nth-of-type(${place})`

test('one answer to each question, no skip by a double tap, and one hand-in that can be tried again', async () => {
  const phone = await visit(HOME, { as: 'collector' })
  await phone.sees('3/3')
  await enter(phone)
  const answered = () => phone.asked('new_integral.qaActivity_submit')
  await phone.tapOn(option(1))
  await phone.until(() => phone.element.querySelector('.question-card .right'))
  // The question already has its answer, so this tap must not send another.
  await phone.tapOn(option(2))
  await phone.tap('下一题')
  await phone.tapsAgain()
  // One answer was sent, and the double tap moved on by one question, not two.
  expect([answered().length, phone.element.querySelector('.question-card b')?.textContent]).toEqual([1, '2'])

  phone.behaves('new_integral.qaActivity_submit', 'lost', 1)
  await phone.tapOn(option(2))
  await phone.until(() => phone.element.querySelector('.question-card .right'))
  // Eight rounds lead from question 2 to question 10. From the third on, the questions are left
  // without an answer, and moving on reports each as skipped.
  for (let question = 2; question < 10; question++) {
    await phone.tap('下一题')
    await phone.until(() => phone.element.querySelector('.question-card b')?.textContent === String(question + 1))
  }
  phone.refuses('new_integral.qaActivity_finalSubmit', '系统繁忙')
  await phone.tap('提交')
  await phone.sees('系统繁忙')
  // Taken after the refused hand-in, which had already reported question 10 as skipped. Trying
  // again must send the hand-in alone.
  const before = answered().length
  phone.recovers('new_integral.qaActivity_finalSubmit')
  await phone.tap('提交')
  await phone.tapsAgain()
  await phone.sees('今日排行')
  // Only the first two questions were answered; skipped ones do not count.
  await phone.sees(/得分 \d+ 答题 2/)
  expect(answered()).toHaveLength(before)
  expect(phone.world.journal.read('quiz', { by: phone.world.accounts.all[0] })).toHaveLength(1)

  await phone.tap('再来一次')
  await phone.sees('共10题')
  await phone.sees(/03 : 00|02 : 59/)
})

test('when the time is over, what was answered counts, and the hand-in can be tried again', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const phone = await visit(HOME, { as: 'collector' })
  await enter(phone)
  await phone.tapOn(option(1))
  phone.refuses('new_integral.qaActivity_finalSubmit', '系统繁忙')
  // Exactly the whole time of an attempt, so the clock runs out and the page hands in by itself.
  vi.setSystemTime(Date.now() + 3 * MINUTE)
  await phone.sees('时间到')
  await phone.sees('系统繁忙')
  phone.recovers('new_integral.qaActivity_finalSubmit')
  // The time stays over after the refusal, so the hand-in is all that can be repeated.
  await phone.tap('交卷')
  await phone.sees(/答题 1 /)
})

test('a start whose answers are lost costs one attempt, and the clock shows what is left of it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const phone = await visit(HOME, { as: 'collector' })
  // Enough lost answers for the page to give up and offer a retry, though the attempt has begun on
  // the servers.
  phone.behaves('new_integral.qaActivity_start', 'lost', 4)
  await phone.tap('参与答题')
  await phone.sees('点击重试')
  vi.setSystemTime(Date.now() + MINUTE)
  await phone.tap(/点击重试/)
  await phone.sees('共10题')
  await phone.tapOn(option(1))
  // One of the three minutes passed before the retry. The answer to the question says how much is
  // left, and that puts the clock right at about two minutes.
  await phone.sees(/02 : 00|01 : 5\d/)
  const { accounts, quiz } = phone.world
  // The retry found the attempt that was already running and did not begin a second.
  expect(quiz.startedToday(accounts.all[0])).toBe(1)

  vi.setSystemTime(Date.now() + 3 * MINUTE)
  await phone.sees(/答题 1 /)
})

test('an answer that is heard at the second try brings no time back', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const phone = await visit(HOME, { as: 'collector' })
  await enter(phone)
  phone.behaves('new_integral.qaActivity_submit', 'lost', 4)
  await phone.tapOn(option(1))
  await phone.sees('网络开了会儿小差')
  vi.setSystemTime(Date.now() + MINUTE)
  // Sends the same answer again, because the servers were not heard the first time. The time left
  // in their reply is that of the first try, about three minutes; counted from now it would give
  // back the minute that has passed, so it is counted from the first sending.
  await phone.tap('下一题')
  await phone.until(() => phone.element.querySelector('.question-card b')?.textContent === '2')
  await phone.sees(/02 : 00|01 : 5\d/)
})

test('leaving a running attempt asks first, and the third one was the last', async () => {
  const phone = await visit(HOME, { as: 'collector' })
  for (let attempt = 0; attempt < 3; attempt++) {
    await enter(phone)
    await phone.back()
    await phone.sees('退出答题将消耗您一次参与机会')
    // Staying is tried once, in the first round; the attempt goes on and can be left afterwards.
    if (!attempt) {
      await phone.tap('取消')
      await phone.misses('温馨提示')
      await phone.back()
    }
    await phone.tap('确定')
    await phone.arrives(HOME)
    // Counts down 2/3, 1/3, 0/3 as each attempt is left.
    await phone.sees(`${2 - attempt}/3`)
  }
  await phone.tap('参与答题')
  await phone.sees('今日答题次数已用完')
  // Nothing is running after the refusal, so going back asks no question.
  await phone.back()
  await phone.arrives(HOME)
})

test('an app that begins anew in the middle of a go begins no other by itself', async () => {
  const phone = await visit(HOME, { as: 'collector' })
  const { accounts, quiz } = phone.world
  await enter(phone)
  // Begins again at the address of the quiz itself, where opening the page would otherwise start
  // an attempt.
  await phone.restart(phone.page().$pages.stack().at(-1)!.address)
  await phone.sees('上次答题已结束')
  expect(quiz.startedToday(accounts.all[0])).toBe(1)
  await phone.tap('再来一次')
  await phone.sees('共10题')
  expect(quiz.startedToday(accounts.all[0])).toBe(2)
})

test('strangers see the rankings, and log in before they play', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 10, 15, 20) })
  const phone = await visit(HOME)
  await phone.sees('x300')
  await phone.tap('上期排行')
  await phone.sees('角色钥匙扣')
  await phone.misses('x300')
  await phone.tap('参与答题')
  // There is no text to wait for when something must not happen, so the page is left to come to
  // rest first.
  await phone.settles()
  expect(phone.route()).not.toContain('answers-detail')
  // A link straight to the quiz goes round the home page, so the quiz has to hold strangers back
  // on its own.
  const linked = await visit(`${QUIZ}?info=${encodeURIComponent('{"id":1}')}`)
  await linked.sees('立即登录')
  expect(linked.asked('new_integral.qaActivity_start')).toEqual([])
})
