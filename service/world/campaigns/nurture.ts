import { dayStart, MINUTE } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Env } from '../env'
import type { Journal } from '../journal'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import { beans, coupon, goods, points, type Grant, type Reward, type Rewards } from '../rewards'
import { goOn, type Season } from './season'

/** How far the tree has come when it has been watered so often, and what that brings. */
export interface Stage {
  from: number
  /** What the tree does then. */
  name: string
  rewards: Reward[]
}

export const treeStages: Stage[] = [
  { from: 0, name: '种下', rewards: [] },
  { from: 2, name: '发芽', rewards: [points(50)] },
  { from: 6, name: '长叶', rewards: [coupon(2)] },
  { from: 14, name: '长高', rewards: [points(200)] },
  { from: 26, name: '开花', rewards: [beans(10)] },
  { from: 40, name: '结果', rewards: [goods(100_006)] },
]

/** In days. */
const SEASON = 60

/** Who has just seen the tree grow may see it again for so long. */
const SEEN_FOR = 3 * MINUTE

interface Tree {
  plantedAt: number
  /** The stage that its owner saw last, since when, and the one before. */
  seen: { stage: number; before: number; at: number }
}

interface Parts {
  agenda: Agenda
  journal: Journal
  rewards: Rewards
}

/**
 * Whoever comes to the garden has a tree there, in every season another one. It grows by what they do from then on: each
 * check-in and each reward of a task waters it once.
 */
export function createNurture({ now }: Env, { agenda, journal, rewards }: Parts) {
  const season: Season = { from: dayStart(now()), to: dayStart(now(), SEASON) }
  goOn(agenda, season)
  const trees = new Map<Account, Tree>()
  const ownTree = (person: Account): Tree | undefined => {
    const tree = trees.get(person)
    return tree && tree.plantedAt >= season.from ? tree : undefined
  }

  function waterings(by: Account, { plantedAt: since }: Tree): number {
    const period = { by, since }
    const claimed = journal.read('claim', period).filter(({ what }) => what.startsWith('task '))
    return journal.read('checkIn', period).length + claimed.length
  }
  const stageAt = (count: number): number => treeStages.findLastIndex(({ from }) => count >= from)

  const grantOf = ({ name, rewards }: Stage): Grant => ({
    name: `tree ${name} ${season.from}`,
    title: `幸运树${name}奖励`,
    rewards,
  })
  const listeners = new Set<(person: Account, stage: Stage) => void>()

  journal.onDeed((person, kind) => {
    const tree = ownTree(person)
    if (!tree || (kind !== 'checkIn' && kind !== 'claim')) return
    for (const stage of treeStages.slice(1, stageAt(waterings(person, tree)) + 1)) {
      if (!rewards.isDue(person, grantOf(stage))) continue
      rewards.claim(person, grantOf(stage))
      for (const tell of listeners) tell(person, stage)
    }
  })

  return {
    /** Hears whose tree has grown. */
    onGrown: (listener: (person: Account, stage: Stage) => void) => void listeners.add(listener),

    /** Somebody's tree, and from which stage it has grown since they saw it. */
    treeOf(person?: Account): { count: number; stage: number; before: number } {
      if (!person) return { count: 0, stage: 0, before: 0 }
      const tree = ownTree(person) ?? { plantedAt: now(), seen: { stage: 0, before: 0, at: 0 } }
      trees.set(person, tree)
      const count = waterings(person, tree)
      const stage = stageAt(count)
      if (tree.seen.stage !== stage) tree.seen = { stage, before: tree.seen.stage, at: now() }
      return { count, stage, before: now() - tree.seen.at < SEEN_FOR ? tree.seen.before : stage }
    },
    /** What a stage still brings somebody: its rewards come once in a season, whichever account's tree reaches it. */
    rewardsFor: (person: Account | undefined, stage: Stage): Reward[] =>
      person && rewards.isClaimed(person, grantOf(stage)) ? [] : stage.rewards,
    check: (id: number): void => void (id === 1 || refuse('活动不存在或已下线')),
    forget: (person: Account): void => void trees.delete(person),
  }
}
