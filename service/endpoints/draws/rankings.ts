import type { Value } from '../../../src/domain/answers'
import { DAY, dayStart, readDate } from '../../../src/domain/dates'
import type { Call, Handlers } from '../../handler'
import { byPerson } from '../../records/log'
import type { Draw } from '../../world/draws/draws'
import { sum } from '../../world/grouped'
import type { Account } from '../../world/people/accounts'

const TODAY = 1
const YESTERDAY = 2
const PLACES = 50

interface Period {
  status: Value
  date_start?: Value
  date_end?: Value
}

/**
 * From when to when a board counts: today, yesterday, or the dates that the link names. An activity is named with its times; other
 * boards count whole days, or else anybody could ask what somebody has just spent.
 */
function period({ world, number, text }: Call<Period>, isActivity = false): [start: number, end: number] {
  const today = dayStart(world.now())
  const status = number('status', TODAY)
  const [from, to] = [text('date_start'), text('date_end')]
  const isTime = isActivity && to.includes(':')
  const named: [number, number] = [
    isActivity ? readDate(from) : dayStart(readDate(from)),
    isTime ? readDate(to) : dayStart(readDate(to) || today, 1),
  ]
  if (status === TODAY || status === YESTERDAY) {
    const start = status === TODAY ? today : dayStart(today, -1)
    const end = status === TODAY ? today + DAY : today
    return isActivity ? [Math.max(start, named[0]), Math.min(end, named[1])] : [start, end]
  }
  return named
}

/** The people with the most of something; who has nothing of it, or has left, isn't listed. */
function board(call: Call, [start, end]: [number, number], measure: (draws: Draw[]) => number, fits = (_: Draw) => true) {
  const draws = call.world.lottery.draws.all({ since: start, until: end }).filter(fits)
  const people = byPerson(draws)
    .map(([person, own]) => ({ person, total_num: measure(own) }))
    .filter(({ person, total_num }) => person.token && total_num > 0)
    .sort((one, other) => other.total_num - one.total_num)
  const entry = ({ id, avatar, nickname }: Account, ranking: number, total_num: number) => ({
    user_id: id,
    ranking,
    avatar,
    nickname,
    total_num,
    awards: [],
  })
  const all = people.map(({ person, total_num }, index) => entry(person, index + 1, total_num))
  const { account } = call
  return {
    list: all.slice(0, PLACES),
    topThree: all.slice(0, 3),
    my: account ? (all.find(({ user_id }) => user_id === account.id) ?? entry(account, 0, 0)) : {},
  }
}

const spent = (draws: Draw[]) => sum(draws, ({ paid }) => paid)
const won = (draws: Draw[]) => sum(draws, ({ worth }) => worth)
const wholeYuan = (cents: number) => Math.floor(cents / 100)

/** Only the plays that a link names, "1,10"; all of them when it names none. */
const playIn = (named: string) => {
  const plays = named.split(',').filter(Boolean)
  return ({ series }: Draw) => !plays.length || plays.includes(String(series.playId))
}

/** The boards, worked out from everything that was drawn. */
export const rankings = {
  tt_ranking: (call: Call<Period>) => board(call, period(call), (draws) => sum(draws, ({ count }) => count)),
  play_ranking: (call: Call<Period & { play_type: Value; play_goods_type: Value }>) =>
    board(call, period(call), (draws) => wholeYuan(spent(draws)), playIn(call.text('play_type'))),
  /** What somebody has lost stands on the podium alone. */
  loss_ranking(call: Call<Period & { Losses_play_type?: Value }>) {
    const lost = (draws: Draw[]) => wholeYuan(spent(draws) - won(draws))
    const { list, my, topThree } = board(call, period(call), lost, playIn(call.text('Losses_play_type')))
    return { list: list.map((entry) => ({ ...entry, total_num: 0 })), my: { ...my, total_num: 0 }, topThree }
  },
  /** Who won most pieces of a goods during an activity; without a goods, who drew most. */
  ranking(call: Call<Period & { type: Value; showFlag: Value }>) {
    const goods = call.number('type')
    const pieces = (draw: Draw) => draw.won.reduce((total, { prize, num }) => total + (prize.id === goods ? num : 0), 0)
    return board(call, period(call, true), (draws) => sum(draws, goods ? pieces : ({ count }) => count))
  },
} satisfies Handlers
