/*
 * Plays the quiz through the shop's requests and checks papers, attempts, deadlines, standings and
 * prizes. `start` opens an attempt, `letterOf` looks up a right or wrong letter in the world's own
 * copy of the paper, and `play` answers a whole paper with them and hands it in. The tests move
 * `shop.time.now` by hand from noon on, so twelve hours reach midnight; prizes are looked for
 * after `agenda.catchUp` has run what is due.
 */
import { expect, test } from 'vitest'
import { openShop, type Shop } from '../../../test-shop'
import type { Account } from '../../people/accounts'
import { letters } from './index'
import { puzzles } from './puzzles'
import { questions } from './questions'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/**
 * The same `attempt` sent twice counts as one request repeated. When a start is refused there is
 * no data, so `join_id` is undefined and the paper is empty, and the caller can still look at
 * `msg`.
 */
async function start({ ask }: Shop, as?: Account, attempt = '') {
  const { code, msg, data } = await ask('new_integral.qaActivity_start', { id: 1 }, { as, attempt })
  return { code, msg, join_id: data?.activity.join_id, paper: data?.topicList ?? [] }
}

/** The letter of an option that is right, or of one that isn't. */
function letterOf({ world, me }: Shop, join_id: number, asked: { id: number }, isRight: boolean, person = me) {
  const { options, right } = world.quiz.own(person, join_id).paper.find(({ id }) => id === Number(asked.id))!
  // Cut to the options there are, so that a wrong letter still stands for a real option. If B is
  // right, a wrong answer is A; if A is right, it is B.
  return letters.slice(0, options.length).find((letter) => (letter === right) === isRight)!
}

/** Answers all questions, so many of them rightly, and hands in. */
async function play(shop: Shop, right: number, as?: Account) {
  const { join_id, paper } = await start(shop, as)
  for (const [index, asked] of paper.entries()) {
    // A second for each question, so a paper of ten takes ten seconds, which the midnight test
    // relies on.
    shop.time.now += 1000
    const data = { join_id, question_id: asked.id, answer: letterOf(shop, join_id, asked, index < right, as) }
    // The reply's `answer` tells whether the choice was right; with `right` at 4, that holds for
    // the first four questions.
    expect((await shop.ask('new_integral.qaActivity_submit', data, { as })).data.answer).toBe(index < right)
  }
  return (await shop.ask('new_integral.qaActivity_finalSubmit', { join_id }, { as })).data
}

test('every question has one right answer, each time under another letter', async () => {
  const shop = openShop()
  // Each round of eight has all the kinds in it, so each kind is tried 500 times with other
  // numbers.
  const made = Array.from({ length: 500 }, () => puzzles(8, shop.random)).flat()
  // The set is as large as the options only if no wrong one equals the right one or another wrong
  // one. The question stands on both sides so that a failure shows which it was.
  for (const { question, right, wrong } of [...questions, ...made])
    expect([question, new Set([right, ...wrong]).size]).toEqual([question, wrong.length + 1])
  const { join_id, paper } = await start(shop)
  expect(new Set(paper.map(({ id }: { id: number }) => id)).size).toBe(10)
  expect(new Set(paper.map((asked: { id: number }) => letterOf(shop, join_id, asked, true))).size).toBeGreaterThan(1)
})

test('whoever has collected all answers that were told, and gives them at once, leads nothing', async () => {
  const shop = openShop()
  const { ask, me, time, world } = shop
  // From a question to the text of its right option. A letter would be no use, as options change
  // places from paper to paper.
  const answers = new Map<string, string>()
  const people = Array.from({ length: 30 }, (_, index) =>
    world.accounts.register({ nickname: '帮手', mobile: `1379999${1000 + index}` }),
  )
  async function replay(as: Account): Promise<number> {
    const { join_id, paper } = await start(shop, as)
    for (const asked of paper) {
      const known = letters.find((letter) => asked[`answer_${letter.toLowerCase()}`] === answers.get(asked.question))
      const data = { join_id, question_id: asked.id, answer: known ?? 'A' }
      const { right } = (await ask('new_integral.qaActivity_submit', data, { as })).data
      // The reply names the right letter whether or not the answer was right, so even a wrong
      // guess teaches the text.
      answers.set(asked.question, asked[`answer_${right.toLowerCase()}`])
    }
    return (await ask('new_integral.qaActivity_finalSubmit', { join_id }, { as })).data.score
  }
  // One after another, because each person plays with what those before have learnt. The next line
  // checks that thirty papers were enough to meet the whole fixed list.
  for (const person of people) await replay(person)
  expect(questions.every(({ question }) => answers.has(question))).toBe(true)
  // Three attempts are what a day allows, and here they run side by side. Knowing the whole fixed
  // list still doesn't bring full marks.
  const scores = await Promise.all([me, me, me].map(replay))
  expect(Math.max(...scores)).toBeLessThan(100)
  time.now += 11 * HOUR
  // It is 23:00 by now, so 23 hours back is the midnight at which this day began.
  const since = time.now - 23 * HOUR
  const mine = world.quiz.standings({ since }).find(({ person }) => person === me)!
  // The clock stood still during the replays, and yet at least thirty seconds are counted, so
  // answering at once gains no lead in time.
  expect(mine.took).toBeGreaterThanOrEqual(30_000)
})

test('three attempts a day, until midnight; a repeated start is the same attempt', async () => {
  const shop = openShop()
  const first = await start(shop, undefined, 'one')
  // Costs no attempt: this one and the two below make three, and the fourth is refused.
  expect((await start(shop, undefined, 'one')).join_id).toBe(first.join_id)
  await start(shop)
  await start(shop)
  expect((await start(shop)).msg).toBe('今日答题次数已用完，明天再来吧')
  shop.time.now += 12 * HOUR
  expect((await start(shop)).code).toBe(0)
})

test('the first answer to a question holds, and after the deadline none does, but the hand-in', async () => {
  const shop = openShop()
  const { join_id, paper } = await start(shop)
  const answer = (place: number, isRight: boolean) =>
    shop.ask('new_integral.qaActivity_submit', {
      join_id,
      question_id: paper[place].id,
      answer: letterOf(shop, join_id, paper[place], isRight),
    })
  await answer(0, true)
  // The reply is still true, as it speaks of the first answer and not of the wrong one sent now.
  expect((await answer(0, false)).data.answer).toBe(true)
  await answer(1, false)
  // An empty answer isn't counted as given: `num` is 2 at the end, from the first two questions.
  await shop.ask('new_integral.qaActivity_submit', { join_id, question_id: paper[2].id, answer: '' })
  shop.time.now += 3 * MINUTE + 10_000
  expect((await answer(3, true)).msg).toBe('答题时间已到')
  const handIn = () => shop.ask('new_integral.qaActivity_finalSubmit', { join_id })
  // One right answer makes 10 points. Handing in again gives the same result, and the journal
  // below has a single entry for both.
  expect([(await handIn()).data, (await handIn()).data]).toEqual(Array(2).fill({ score: 10, num: 2 }))
  expect((await shop.ask('new_integral.qaActivity_finalSubmit', { join_id }, { as: shop.other })).code).toBe(1)
  expect(shop.world.journal.read('quiz', { by: shop.me })).toHaveLength(1)
})

test('a game that goes on past midnight counts for the day on which it was begun', async () => {
  const shop = openShop()
  const { me, time, world } = shop
  // Three seconds before midnight. Ten answers take ten seconds, so the hand-in comes seven
  // seconds into the next day.
  time.now += 12 * HOUR - 3000
  const before = me.purse.points
  expect(await play(shop, 10)).toEqual({ score: 100, num: 10 })
  time.now += HOUR
  world.agenda.catchUp()
  // Had the game counted for the new day, no prize could be due yet.
  expect(me.purse.points).toBeGreaterThan(before)
})

test('the best of a day and of a week have their prizes after midnight, once', async () => {
  const shop = openShop()
  const { me, other, time, world, ask } = shop
  const board = async (name: 'index' | 'rank' | 'preRank', as = me) =>
    (await ask(`new_integral.qaActivity_${name}`, { page: 1, limit: '10' }, { as })).data
  // Rank 0 means that somebody has no place on the board.
  expect((await board('index')).mine[0].rank).toBe(0)
  expect(await play(shop, 4)).toEqual({ score: 40, num: 10 })
  await play(shop, 10)
  await play(shop, 10, other)
  expect((await board('index')).rank.length).toBeGreaterThan(3)
  const { rank, award, num } = (await board('index')).mine[0]
  const before = me.purse.points
  // Both have full marks in the same time, and the one who had them first stands higher. The 40
  // from the first game doesn't matter, as the best one counts.
  expect([award, (await board('index', other)).mine[0].rank > rank]).toEqual(['积分', true])

  // Whoever has begun is still playing for the old day.
  time.now += 12 * HOUR
  world.agenda.catchUp()
  expect(me.purse.points).toBe(before)
  time.now += HOUR
  world.agenda.catchUp()
  // Exactly the `num` announced the day before, and paid only in this later hour, not at midnight
  // itself.
  expect(me.purse.points).toBe(before + num)
  expect(world.messages.of(me, 1)[0].text).toContain(`每日排行第${rank}名`)
  expect((await board('index')).mine[0].rank).toBe(0)

  const week = (await board('rank')).mine[0]
  time.now += 4 * 24 * HOUR
  world.agenda.catchUp()
  const last = (await board('preRank')).mine[0]
  // Others may have overtaken in the days between, so the final rank can be worse than the one
  // seen earlier, but not better. The new week starts without a place.
  expect([last.rank >= week.rank, (await board('rank')).mine[0].rank]).toEqual([true, 0])
  // The weekly prize goes down to rank ten, so the number of letters depends on where the week
  // ended.
  expect(world.messages.of(me, 1).filter(({ text }) => text.includes('每期排行')).length).toBe(last.rank <= 10 ? 1 : 0)
})
