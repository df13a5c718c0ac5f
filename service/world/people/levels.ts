import { rewardNames } from '../../../src/domain/campaigns/reward'
import type { Books, EntryKind } from '../books'
import { beans, coupon, points, type Reward, type Rewards } from '../rewards'
import { levelOf, levels, type Account, type createAccounts } from './accounts'
import { framePicture, type FrameLook, type Frames } from './frames'
import type { People } from './people'

/** What somebody gets who reaches a level. */
export interface Benefit {
  rewards: Reward[]
  frame?: FrameLook
}

/** Worn by nobody below these levels. */
const frames: Record<number, FrameLook> = { 3: 'clouds', 5: 'stars', 10: 'crown', 20: 'flame' }

const AMOUNT_OFF = 1
const POSTAGE = 7

/** Coupons, points and 岚豆 take turns, and grow with the level. */
function rewardsOf(level: number): Reward[] {
  if (!level) return []
  if (level % 5 === 0) return [beans(level * 2)]
  if (level % 3 === 1) return [coupon(level === 1 ? POSTAGE : AMOUNT_OFF)]
  return [points(level * 100)]
}

const benefits = levels.map((_, level): Benefit => ({ rewards: rewardsOf(level), frame: frames[level] }))

export const benefitPicture = ({ rewards: [first], frame }: Benefit): string =>
  frame ? framePicture(frame) : `/img/reward/${first?.kind ?? 'experience'}.png`

/** "积分x200、头像挂件" */
export const benefitText = ({ rewards, frame }: Benefit): string =>
  [...rewards.map(({ kind, amount }) => `${rewardNames[kind]}x${amount}`), ...(frame ? ['头像挂件'] : [])].join('、')

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  books: Books
  frames: Frames
  people: People
  rewards: Rewards
}

/** Whoever reaches a level gets what it brings: once, however often they fall below it and come back, or begin anew. */
export function createLevels({ accounts, books, frames, people, rewards }: Parts) {
  const highest = new WeakMap<Account, number>(accounts.all.map((person) => [person, levelOf(person.purse)]))
  /** By level: the accounts that had what it brings. */
  const given = levels.map(() => new Set<number>())
  const listeners = new Set<(person: Account, level: number) => void>()

  function giveFrame(person: Account, level: number): void {
    const { frame } = benefits[level]
    if (frame) frames.give(person, frame)
  }
  /** Whoever begins with a level has had everything up to it, and still owns the frames. */
  function begin(person: Account, level: number): void {
    given[level].add(person.id)
    giveFrame(person, level)
  }
  for (const person of accounts.all) for (let level = 1; level <= levelOf(person.purse); level++) begin(person, level)

  function reach(person: Account, level: number): void {
    if (people.had(person, given[level])) return begin(person, level)
    given[level].add(person.id)
    rewards.give(person, benefits[level].rewards, `${levels[level].name}等级福利`)
    giveFrame(person, level)
    for (const tell of listeners) tell(person, level)
  }

  function look(person: Account, kind: EntryKind): void {
    const before = highest.get(person) ?? 0
    const level = levelOf(person.purse)
    if (level <= before) return
    highest.set(person, level)
    const come = kind === 'opening' ? begin : reach
    for (let next = before + 1; next <= level; next++) come(person, next)
  }
  books.onEntry(({ person, purse, kind }) => void (purse === 'experience' && look(person, kind)))

  return {
    benefits,
    /** What a level still brings somebody: its rewards come once, whichever account reaches it. */
    benefitFor: (person: Account, level: number): Benefit =>
      people.had(person, given[level]) ? { ...benefits[level], rewards: [] } : benefits[level],
    onReached: (listener: (person: Account, level: number) => void) => void listeners.add(listener),
  }
}
