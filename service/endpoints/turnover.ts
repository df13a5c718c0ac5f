/*
 * Shows how people rank by what they spent in a day, which prizes the ranks can win, and how the
 * last draw went. Today's list and the log of the draw share rowOf for their rows and standingOf
 * for the person who asks, who thus sees a place even when it is on another page. Amounts spent
 * stay in cents until these two turn them into yuan.
 */
import type { Value } from '../../src/domain/answers'
import { turnoverRewards } from '../../src/domain/campaigns/reward'
import { dayStart } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { pageOf, type Call, type Handlers } from '../handler'
import { rewardName } from '../records/rewards'
import type { Spender, TurnoverRule } from '../world/campaigns/turnover-draws'
import type { World } from '../world/index'
import { refuse } from '../world/refusal'

/**
 * The rank is handed in because its source differs: today's list counts positions, while a drawn
 * spender brings one along.
 */
const rowOf = ({ person: { id, avatar, nickname }, cents }: Spender, rank: number) => ({
  user_id: id,
  rank,
  avatar,
  nickname,
  payTotal: inYuan(cents),
})

/** Where the person who asks stood on a day. */
function standingOf({ world, account, number }: Call<{ play_id: Value }>, day: number) {
  const ranking = world.turnoverDraws.ranking(day, number('play_id'))
  // Nobody signed in gives an empty record, whereas somebody without a place below gets their
  // avatar with rank and total as empty text.
  if (!account) return {}
  const place = ranking.findIndex(({ person }) => world.people.isSame(person, account))
  return { avatar: account.avatar, rank: place < 0 ? '' : place + 1, pay_total: place < 0 ? '' : inYuan(ranking[place].cents) }
}

function ruleRecord(world: World, { id, from, to, winners, prize }: TurnoverRule, index: number) {
  // A prize with an id is shown by its name, with the amount as num. One without an id has nothing
  // to name, so the amount itself becomes type_value and num stays empty.
  const [name, isNamed] = [rewardName(world, prize), prize.id !== undefined]
  return {
    id,
    no: index + 1,
    start_total: from,
    end_total: to,
    send_num: winners,
    type: turnoverRewards.indexOf(prize.kind) + 1,
    ...(isNamed ? { num: prize.amount, type_value: name } : { num: '', type_value: prize.amount }),
  }
}

export const turnover = {
  pay_log_rank(call: Call<{ page: Value; play_id: Value }>) {
    const { world, number } = call
    // The whole ranking is kept so that the numbers run on from page to page: each row's rank is
    // its position here plus one.
    const ranking = world.turnoverDraws.ranking(dayStart(world.now()), number('play_id'))
    const { rows, pages } = pageOf(ranking, number('page', 1))
    return {
      pagination: { page_count: pages },
      banner: '/img/turnover/head.png',
      list: rows.map((spender) => rowOf(spender, ranking.indexOf(spender) + 1)),
      my: standingOf(call, dayStart(world.now())),
    }
  },
  pay_award_rules: ({ world, number }: Call<{ play_id?: Value }>) => ({
    list: world.turnoverDraws.rulesOf(number('play_id')).map((rule, index) => ruleRecord(world, rule, index)),
  }),
  /** Who had a chance yesterday, and who was drawn. */
  pay_award_log(call: Call<{ page: Value; play_id: Value; rule_id: Value }>) {
    const { world, number } = call
    // This comes before the rule is looked up because the refusal below carries it too: a person
    // still sees their standing when the rule is gone.
    const my = standingOf(call, dayStart(world.now(), -1))
    const rule = world.turnoverDraws.rulesOf(number('play_id')).find(({ id }) => id === number('rule_id'))
    const { standard, ranks } = rule ? world.turnoverDraws.lastDraw(rule) : refuse('该规则已下线', undefined, { my })
    // Only the rows are cut to the page. The summary takes its count and its first and last rank
    // from the whole list, and both ranks are 0 when that is empty.
    const { rows, pages } = pageOf(standard, number('page', 1))
    return {
      pagination: { page_count: pages },
      my,
      list: rows.map((spender) => rowOf(spender, spender.rank)),
      summary: {
        standard_users: standard.length,
        rank_start: standard[0]?.rank ?? 0,
        rank_end: standard.at(-1)?.rank ?? 0,
        rank_list: ranks,
      },
    }
  },
} satisfies Handlers
