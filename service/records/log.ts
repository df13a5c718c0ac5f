import { localDateTime } from '../../src/domain/dates'
import type { Draw, Won } from '../world/draws/draws'
import { grouped } from '../world/grouped'
import type { Account } from '../world/people/accounts'
import { levelNumber, tierName, together } from './draws'

const BIG = '#b3000e'
const ORDINARY = '#6b5020'

export const personFields = (person: Account) => ({
  avatar: person.avatar,
  head_frame: person.headFrame,
  nickname: person.nickname,
  userLevel: levelNumber(person),
  level: levelNumber(person),
  levelName: person.level,
  memberPicUrl: `/img/level/${person.level}.png`,
  user_flag: '',
})

const entry = ({ prize, num, lucky }: Won, times: number) => ({
  kinds: prize.tier,
  kinds_name: tierName(prize.tier),
  name: prize.name,
  num,
  multipleNum: times,
  pray_times: lucky?.times ?? 0,
  prayTimes: lucky?.times ?? 0,
  goodName: prize.name,
})

/** What a draw brought, but for the presents of a duel: these have records of their own, and their namesakes may still be in the box. */
export const ownPrizes = ({ won }: Draw): Won[] => won.filter(({ reason }) => reason !== 'duel')

/** One draw in the records of a box; `won` narrows it down to some of its prizes. */
export function drawRecord(draw: Draw, isBig: (won: Won) => boolean, won = ownPrizes(draw)) {
  const best = won.find(isBig) ?? won[0]
  const lucky = won.find((one) => one.lucky)?.lucky
  return {
    id: draw.id,
    ...personFields(draw.person),
    created_at: localDateTime(draw.at),
    sort: draw.number,
    color: best && isBig(best) ? BIG : ORDINARY,
    goods_name: best?.prize.name ?? '',
    goods_alias: best?.prize.tier ?? '',
    lottery_kinds: together(won).map((one) => entry(one, draw.times)),
    is_time: draw.times > 1 ? 1 : 0,
    prayTimes: lucky?.times ?? 0,
    prayNum: lucky?.number ?? -1,
    round: draw.round,
  }
}

/** The presents that a draw brought on one side of a duel, and what they came with. */
export function duelRecord(draw: Draw, side: 'win' | 'lose', isBig: (won: Won) => boolean) {
  const bought: Won[] = []
  const given: Won[] = []
  draw.won.forEach((won, index) => {
    if (won.reason !== 'duel' || draw.won[index - 1].prize.side !== side) return
    bought.push(draw.won[index - 1])
    given.push(won)
  })
  if (!given.length) return undefined
  return { ...drawRecord(draw, isBig, given), lottery_kinds_buy: together(bought).map((one) => entry(one, draw.times)) }
}

export const byPerson = (draws: readonly Draw[]): [Account, Draw[]][] => grouped(draws, ({ person }) => person)
export const drawn = (draws: readonly Draw[]): number => draws.reduce((sum, { count }) => sum + count, 0)
