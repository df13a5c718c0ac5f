/*
 * Serves a quiz: its terms, its rankings, and an attempt from the start through single answers to
 * the final score. Starting hands out the attempt's id as join_id, and both later steps send it
 * back so that own can look the attempt up before world.quiz works on it. The rankings for today,
 * this week and last week all go through ranking and differ only in the board and the period they
 * pass.
 */
import type { Value } from '../../src/domain/answers'
import { SECOND, dayStart, localDate, weekStart } from '../../src/domain/dates'
import { pageOf, type Call, type Handlers } from '../handler'
import { rewardName } from '../records/rewards'
import { quizRules, type Asked, type Attempt, type QuizBoard } from '../world/campaigns/quiz/index'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { refuse } from '../world/refusal'

const SINGLE_CHOICE = 1

/**
 * A rank that wins nothing still makes a full entry, with an empty award and num 0.
 */
function entryOf(world: World, { avatar, nickname }: Account, board: QuizBoard, rank: number) {
  const prize = world.quiz.prizeOf(board, rank)
  return { rank, avatar, nickname, award: prize ? rewardName(world, prize) : '', num: prize?.amount ?? 0 }
}

/** A page of a ranking, and where the person who asks stands in it. */
function ranking(
  { world, account, number }: Call<{ limit?: Value; page?: Value }>,
  board: QuizBoard,
  since: number,
  until: number,
) {
  // The whole standings are kept beside the page, because ranks are positions in all of them: the
  // first row of page 2, at ten a page, has rank 11.
  const people = world.quiz.standings({ since, until }).map(({ person }) => person)
  // This compares by identity, so the account must be the very object that the standings hold.
  // Somebody who is not in them gives -1 + 1 = 0, so rank 0 means unranked.
  const rankOf = (person: Account) => people.indexOf(person) + 1
  return {
    mine: account ? [entryOf(world, account, board, rankOf(account))] : [],
    rank: pageOf(people, number('page', 1), number('limit', 10)).rows.map((person) =>
      entryOf(world, person, board, rankOf(person)),
    ),
  }
}

/**
 * Two options are enough: the third and fourth fall back to empty text, so the record has four
 * answers either way.
 */
const questionRecord = ({ id, question, options: [a, b, c = '', d = ''] }: Asked) => ({
  id,
  question,
  answer_a: a,
  answer_b: b,
  answer_c: c,
  answer_d: d,
})

const own = ({ world, me, number }: Call<{ join_id: Value }>): Attempt => world.quiz.own(me(), number('join_id'))

export const quiz = {
  qaActivity_index(call: Call<{ limit: Value; page: Value }>) {
    const { world, account } = call
    // The ranking here covers today alone, while the dates in info span the week: its first day
    // and the day six days later.
    const [today, monday] = [dayStart(world.now()), weekStart(world.now())]
    return {
      ...ranking(call, 'day', today, dayStart(today, 1)),
      info: {
        id: quizRules.id,
        type: SINGLE_CHOICE,
        num: quizRules.questions,
        limit_time: quizRules.minutes,
        times_per_day: quizRules.attemptsADay,
        joined_num: account ? world.quiz.startedToday(account) : 0,
        start_date: localDate(monday),
        end_date: localDate(dayStart(monday, 6)),
      },
    }
  },
  qaActivity_rank: (call: Call<{ limit: Value; page: Value }>) =>
    ranking(call, 'week', weekStart(call.world.now()), weekStart(call.world.now(), 1)),
  // The end of this period is the start of the one in qaActivity_rank, so the two weeks meet
  // without a gap.
  qaActivity_preRank: (call: Call<{ limit: Value; page: Value }>) =>
    ranking(call, 'week', weekStart(call.world.now(), -1), weekStart(call.world.now())),

  qaActivity_start({ world, me, number }: Call<{ id: Value }>) {
    if (number('id') !== quizRules.id) refuse('活动不存在或已结束')
    const { id, paper } = world.quiz.start(me())
    return { topicList: paper.map(questionRecord), activity: { join_id: id, limit_time: quizRules.minutes } }
  },
  qaActivity_submit(call: Call<{ answer: Value; join_id: Value; question_id: Value }>) {
    const { world, number, text } = call
    const attempt = own(call)
    const { isRight, right } = world.quiz.answer(attempt, number('question_id'), text('answer'))
    // The time left is counted in units of SECOND and not rounded, so it can be a fraction. Once
    // endsAt has passed the difference is negative, and the maximum turns it into 0.
    return { answer: isRight, right, less_time: Math.max(0, attempt.endsAt - world.now()) / SECOND }
  },
  qaActivity_finalSubmit(call: Call<{ join_id: Value }>) {
    const { score, answered } = call.world.quiz.end(own(call))
    return { score, num: answered }
  },
} satisfies Handlers
