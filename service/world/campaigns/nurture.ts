import { dayStart, MINUTE } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Journal } from '../journal'
import type { Account } from '../people/accounts'
import { createBelongings } from '../people/belongings'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { beans, coupon, goods, points, type Grant, type Reward, type Rewards } from '../rewards'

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
const RIPE = treeStages.length - 1

/** In days, from one tree to the next. Whoever takes longer keeps theirs until it has borne fruit. */
export const BETWEEN_TREES = 60

/** Who has just seen the tree grow may see it again for so long. */
const SEEN_FOR = 3 * MINUTE

interface Tree {
  plantedAt: number
  /** How often it was watered. */
  count: number
  ripeAt?: number
  /** Names its rewards: people have those of one tree at a time, whichever accounts they water trees with. */
  round: number
  /** The stage that its owner saw last, since when, and the one before. */
  seen: { stage: number; before: number; at: number }
}

interface Parts {
  journal: Journal
  people: People
  rewards: Rewards
}

/**
 * Whoever comes to the garden has a tree there, and another one when that has borne fruit. It grows by what they do from then on:
 * each check-in and each reward of a task waters it once.
 */
export function createNurture({ now }: Env, { journal, people, rewards }: Parts) {
  const trees = new Map<Account, Tree>()
  const rounds = createBelongings<number>(people)

  function plant(person: Account, at = now(), before = 0): Tree {
    const last = rounds.of(person).at(-1)
    const isSame = last !== undefined && at < dayStart(last, BETWEEN_TREES)
    if (!isSame) rounds.add(person, at)
    const tree = { plantedAt: at, count: 0, round: isSame ? last : at, seen: { stage: before, before, at: 0 } }
    trees.set(person, tree)
    return tree
  }
  /** When the next tree takes its place; nobody knows before it has borne fruit. */
  const nextAt = ({ plantedAt, ripeAt }: Tree): number | undefined =>
    ripeAt === undefined ? undefined : Math.max(dayStart(plantedAt, BETWEEN_TREES), ripeAt)
  function ownTree(person: Account): Tree | undefined {
    const tree = trees.get(person)
    const next = tree && nextAt(tree)
    // Whoever comes back sees the ripe tree make room for the new one.
    return next !== undefined && now() >= next ? plant(person, next, RIPE) : tree
  }

  const stageAt = (count: number): number => treeStages.findLastIndex(({ from }) => count >= from)

  const grantOf = ({ round }: Tree, { name, rewards }: Stage): Grant => ({
    name: `tree ${name} ${round}`,
    title: `幸运树${name}奖励`,
    rewards,
  })
  const listeners = new Set<(person: Account, stage: Stage) => void>()

  journal.onDeed((person, kind, what) => {
    if (kind !== 'checkIn' && !(kind === 'claim' && String(what).startsWith('task '))) return
    const tree = ownTree(person)
    if (!tree) return
    const stage = stageAt(++tree.count)
    if (stage === RIPE) tree.ripeAt ??= now()
    for (const reached of treeStages.slice(1, stage + 1)) {
      if (!rewards.isDue(person, grantOf(tree, reached))) continue
      rewards.claim(person, grantOf(tree, reached))
      for (const tell of listeners) tell(person, reached)
    }
  })

  return {
    /** Hears whose tree has grown. */
    onGrown: (listener: (person: Account, stage: Stage) => void) => void listeners.add(listener),

    /** Somebody's tree, from which stage it has grown since they saw it, and from when on there is another one. */
    treeOf(person?: Account): { count: number; stage: number; before: number; nextAt?: number } {
      if (!person) return { count: 0, stage: 0, before: 0 }
      const tree = ownTree(person) ?? plant(person)
      const stage = stageAt(tree.count)
      if (tree.seen.stage !== stage) tree.seen = { stage, before: tree.seen.stage, at: now() }
      const before = now() - tree.seen.at < SEEN_FOR ? tree.seen.before : stage
      return { count: tree.count, stage, before, nextAt: nextAt(tree) }
    },
    /** What a stage still brings somebody: its rewards come once for each tree, whichever account's reaches it. */
    rewardsFor(person: Account | undefined, stage: Stage): Reward[] {
      const tree = person && ownTree(person)
      return tree && rewards.isClaimed(person, grantOf(tree, stage)) ? [] : stage.rewards
    },
    check: (id: number): void => void (id === 1 || refuse('活动不存在或已下线')),
    forget: (person: Account): void => void trees.delete(person),
  }
}
