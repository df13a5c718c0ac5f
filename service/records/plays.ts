import { GIVEN_AWAY } from '../../src/domain/draws/chances'
import type { Throne } from '../../src/domain/draws/throne'
import { inYuan } from '../../src/domain/money/money'
import type { Box } from '../world/draws/boxes'
import type { Draw, Won } from '../world/draws/draws'
import type { Series } from '../world/draws/series'
import { backwards, firstOf } from '../world/grouped'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { prizeTier } from './draws'
import { byPerson, duelRecord } from './log'

const HEADS = 6
/** So many rounds back people read who has ended them. */
const ROUNDS = 20
const FREE = 1
const TURNED = 2

/** Chosen places: 1 while free, 0 once somebody drew there. */
export const placesRecord = ({ places }: Box) => ({ sort: places.map((tier) => (tier ? 0 : 1)) })

export const roundRecord = ({ places, remain, size }: Box) => ({
  remain,
  total: size,
  award_pool: places.map((tier, index) => ({
    sort: index + 1,
    sold_out_flag: tier ? TURNED : FREE,
    lottery_user_bag_goods_alias: tier,
  })),
})

/** What the last card of a round has brought: a present, or at least its own prize. */
const lastPrize = ({ won }: Draw) =>
  (won.find(({ prize }) => prize.gift === 'last') ?? won.findLast(({ reason }) => reason === 'drawn'))?.prize

/** Who turned the last card of the rounds before, the latest first. */
export function lastCards({ lottery }: World, series: Series) {
  const told = new Set([lottery.boxes.openBox(series).round])
  return firstOf(ROUNDS, backwards(lottery.draws.of(series)), (draw) => {
    if (!draw.count || told.has(draw.round)) return undefined
    told.add(draw.round)
    return {
      goods_pic: lastPrize(draw)?.cover ?? '',
      avatar: draw.person.avatar,
      msg: `恭喜${draw.person.nickname}翻开第${draw.round}轮最后一张`,
    }
  })
}

/** The presents of one side of a duel, the latest first. */
export const duels = ({ lottery }: World, box: Box, side: 'win' | 'lose', most: number) =>
  firstOf(most, backwards(lottery.draws.ofBox(box)), (draw) => duelRecord(draw, side, ({ prize }: Won) => lottery.isBig(prize)))

export const duelHeads = (world: World, box: Box) => {
  const heads = (side: 'win' | 'lose') => duels(world, box, side, HEADS).map(({ avatar }) => avatar)
  return { win_log: heads('win'), loss_log: heads('lose') }
}

/** Everybody who drew from a box with duels, the latest first. */
export const duelists = ({ lottery }: World, box: Box) =>
  byPerson([...lottery.draws.ofBox(box)].reverse()).map(([{ id, avatar, nickname }]) => ({ user_id: id, avatar, nickname }))

/** What somebody without luck gets for certain, and how far they are. */
export function pledgeList({ lottery: { pledges } }: World, box: Box, person?: Account) {
  const { series } = box
  return series.pledges.map((pledge) => {
    const num = pledges.leftOf(box, pledge)
    return {
      ...prizeTier(pledge.prize, series.playId, { total: num, sum: pledge.pieces, refresh_probability: GIVEN_AWAY }),
      num,
      chou: pledge.after,
      gua_num: pledge.after,
      yu: pledges.dueIn(series, pledge, person),
      has_one: pledges.has(box, pledge, person) ? 1 : 0,
    }
  })
}

const person = ({ avatar, nickname }: Account) => ({ avatar, nickname })

/** The big prize that grows. */
export function ladderRecord({ lottery: { ladders } }: World, series: Series) {
  const { level, hits, winner, reveller } = ladders.of(series)
  const needed = ladders.needed(ladders.of(series))
  return {
    progress: {
      currentLevel: level,
      nextLevel: needed ? level + 1 : 0,
      currentHits: hits,
      nextLevelHits: needed,
    },
    currentBiggerObtainUserInfo: winner ? { ...person(winner.person), biggerName: winner.prize.name } : [],
    currentRevelersUserInfo: reveller ? person(reveller) : [],
  }
}

export const ladderLevels = ({ levels }: Series) =>
  levels.map(({ name, cover, value }, index) => ({ level: index + 1, name, cover_pic: cover, cost_price: inYuan(value) }))

/** Who holds the throne of a series, and who held it longest. */
export function throneRecord({ lottery: { thrones } }: World, series: Series): Throne {
  const king = thrones.king(series)
  const all = thrones.ranking(series).map((reign, index) => ({
    rank: index + 1,
    user_id: reign.person.id,
    ...person(reign.person),
    time: thrones.minutes(series, reign),
    award_amount: reign.earned,
    be_single_status: reign === king ? 1 : 0,
  }))
  return { currentBeData: all.find((entry) => entry.be_single_status) ?? [], allBeUser: all }
}
