import { codes } from '../../../../src/domain/api-response'
import { MINUTE, SECOND, dayStart, localDate, weekStart } from '../../../../src/domain/dates'
import type { Agenda } from '../../agenda'
import { Dice } from '../../dice'
import type { Env } from '../../env'
import type { Journal, Period } from '../../journal'
import { isRemoved, type Account } from '../../people/accounts'
import type { People } from '../../people/people'
import { refuse } from '../../refusal'
import { beans, coupon, goods, points, type Reward, type Rewards } from '../../rewards'
import { newNumber } from '../../secrets'
import { puzzles } from './puzzles'
import { questions, type Question } from './questions'

export const quizRules = { id: 1, questions: 10, minutes: 3, attemptsADay: 3 }
const POINTS_FOR_ONE = 10
/** So many are made up for each paper: the answers to all others can be collected. */
const PUZZLES = 5
const FIRST_PUZZLE = 1001
/** Nobody reads a question and answers it in less. */
const READING = 3 * SECOND
/** Answers that were given in time may arrive so much later. */
const ON_THE_WAY = 3 * SECOND

export const letters = ['A', 'B', 'C', 'D'] as const
type Letter = (typeof letters)[number]

/** A question as it stands on one person's paper. */
export interface Asked {
  id: number
  question: string
  options: string[]
  right: Letter
}

export interface QuizResult {
  score: number
  answered: number
  /** From the first question to the last answer, in ms. */
  took: number
}

export interface Attempt {
  id: number
  person: Account
  at: number
  endsAt: number
  paper: Asked[]
  /** By the question's number; empty where it was skipped. */
  answers: Map<number, string>
  lastAnswerAt: number
  result?: QuizResult
}

export interface Standing extends Omit<QuizResult, 'answered'> {
  person: Account
}

export type QuizBoard = 'day' | 'week'

/** What the first places bring, from the best one on. */
const prizes: Record<QuizBoard, Reward[]> = {
  day: [points(300), points(200), points(100), ...Array<Reward>(7).fill(points(30))],
  week: [goods(200_009), coupon(2, 2), beans(5), ...Array<Reward>(7).fill(points(100))],
}

const isBetter = (one: Standing | QuizResult, other: Standing | QuizResult) =>
  one.score > other.score || (one.score === other.score && one.took < other.took)

/** How likely somebody else plays on a day, and knows an answer. */
const PLAYS = 0.7
const KNOWS = 0.72

interface Parts {
  agenda: Agenda
  journal: Journal
  people: People
  rewards: Rewards
  crowd: readonly Account[]
}

/** Questions against the clock, with prizes for the best of each day and each week. */
export function createQuiz({ now, random }: Env, { agenda, journal, people, rewards, crowd }: Parts) {
  const attempts = new Map<number, Attempt>()
  const listeners = new Set<(person: Account, board: QuizBoard, rank: number, prize: Reward) => void>()

  function shuffled<T>(list: readonly T[]): T[] {
    const left = [...list]
    return list.map(() => left.splice(Math.floor(random() * left.length), 1)[0])
  }

  function ask({ id, question, right, wrong }: Question): Asked {
    const options = shuffled([right, ...wrong])
    return { id, question, options, right: letters[options.indexOf(right)] }
  }

  /** The best attempts of each day, added up; whoever was quicker comes first among equals. Everybody has one place. */
  function standings(period: Period): Standing[] {
    const best = new Map<Account, Map<number, QuizResult>>()
    for (const { person, at, what } of journal.read('quiz', period)) {
      const days = best.get(person) ?? new Map<number, QuizResult>()
      const before = days.get(dayStart(at))
      if (!before || isBetter(what, before)) days.set(dayStart(at), what)
      best.set(person, days)
    }
    const sum = (days: Map<number, QuizResult>, of: 'score' | 'took') => [...days.values()].reduce((all, day) => all + day[of], 0)
    const all = [...best]
      .map(([person, days]) => ({ person, score: sum(days, 'score'), took: sum(days, 'took') }))
      .filter(({ person, score }) => score && !isRemoved(person))
    return people.firstOfEach(all.sort((one, other) => (isBetter(one, other) ? -1 : 1)))
  }

  function award(board: QuizBoard, period: Period): void {
    const title = board === 'day' ? '答题挑战每日排行' : '答题挑战每期排行'
    standings(period)
      .slice(0, prizes[board].length)
      .forEach(({ person }, index) => {
        const prize = prizes[board][index]
        rewards.give(person, [prize], `${title}第${index + 1}名`, 'ranking')
        for (const tell of listeners) tell(person, board, index + 1, prize)
      })
  }

  function letOthersPlay(day: number): void {
    const dice = new Dice(`quiz ${localDate(day)}`)
    for (const person of crowd) {
      if (!dice.chance(PLAYS)) continue
      const right = Array.from({ length: quizRules.questions }, () => dice.chance(KNOWS)).filter(Boolean).length
      const took = dice.between(40, 60 * quizRules.minutes) * 1000
      const result = { score: right * POINTS_FOR_ONE, answered: quizRules.questions, took }
      agenda.at(day + dice.between(1, 24 * 60 - 1) * MINUTE, () => journal.note(person, 'quiz', result))
    }
  }

  /** Yesterday's best have their prizes, on Mondays last week's too. */
  function endDay(today: number): void {
    award('day', { since: dayStart(today, -1), until: today })
    if (today === weekStart(today)) award('week', { since: weekStart(today, -1), until: today })
    for (const [id, { at }] of attempts) if (at < today) attempts.delete(id)
  }
  /** At every midnight. Whoever has begun before it still plays for the old day. */
  function beginDay(): void {
    const today = dayStart(now())
    agenda.at(dayStart(today, 1), beginDay)
    agenda.at(today + quizRules.minutes * MINUTE + ON_THE_WAY, () => endDay(today))
    letOthersPlay(today)
  }
  agenda.at(weekStart(now(), -1), beginDay)

  /** Counts what was answered, once: at the hand-in, or when the time is over. */
  function end(attempt: Attempt): QuizResult {
    if (attempt.result) return attempt.result
    const { person, at, paper, answers, lastAnswerAt } = attempt
    const right = paper.filter((asked) => answers.get(asked.id) === asked.right).length
    const answered = [...answers.values()].filter(Boolean).length
    attempt.result = { score: right * POINTS_FOR_ONE, answered, took: Math.max(lastAnswerAt - at, answered * READING) }
    journal.note(person, 'quiz', attempt.result, at)
    return attempt.result
  }

  const startedToday = (person: Account): number =>
    [...attempts.values()].filter((attempt) => people.isSame(attempt.person, person) && attempt.at >= dayStart(now())).length

  return {
    standings,
    startedToday,
    prizeOf: (board: QuizBoard, rank: number): Reward | undefined => prizes[board][rank - 1],
    /** Hears who has won a prize by their place on a board. */
    onPrize: (listener: Parameters<(typeof listeners)['add']>[0]) => void listeners.add(listener),
    own(person: Account, id: number): Attempt {
      const attempt = attempts.get(id)
      return attempt?.person === person ? attempt : refuse('答题记录不存在')
    },
    end,

    start(person: Account): Attempt {
      people.check(person)
      if (startedToday(person) >= quizRules.attemptsADay) refuse('今日答题次数已用完，明天再来吧')
      const endsAt = now() + quizRules.minutes * MINUTE
      const known = shuffled(questions).slice(0, quizRules.questions - PUZZLES)
      const fresh = puzzles(PUZZLES, random).map((puzzle, index) => ({ id: FIRST_PUZZLE + index, ...puzzle }))
      const paper = shuffled([...known, ...fresh]).map(ask)
      const attempt = { id: newNumber(), person, at: now(), endsAt, paper, answers: new Map(), lastAnswerAt: now() }
      attempts.set(attempt.id, attempt)
      agenda.at(endsAt + ON_THE_WAY, () => void end(attempt))
      return attempt
    },

    /** Takes one answer to each question, and tells the right one to whoever has given one. */
    answer(attempt: Attempt, id: number, letter: string): { isRight: boolean; right: Letter | '' } {
      const asked = attempt.paper.find((question) => question.id === id) ?? refuse('题目不存在')
      if (!attempt.answers.has(id)) {
        if (attempt.result || now() > attempt.endsAt + ON_THE_WAY) refuse('答题时间已到', codes.refused, { less_time: 0 })
        if (letter && !asked.options[letters.indexOf(letter as Letter)]) refuse('请选择答案')
        attempt.answers.set(id, letter)
        attempt.lastAnswerAt = Math.min(now(), attempt.endsAt)
      }
      const given = attempt.answers.get(id)
      return { isRight: given === asked.right, right: given ? asked.right : '' }
    },

    /** Their attempts still count, for whoever comes back on the same day. */
    forget(person: Account): void {
      for (const attempt of attempts.values())
        if (attempt.person === person) Object.assign(attempt, { paper: [], result: { score: 0, answered: 0, took: 0 } })
    },
  }
}

export type Quiz = ReturnType<typeof createQuiz>
