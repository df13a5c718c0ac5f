import fc from 'fast-check'
import { expect, vi } from 'vitest'
import { DAY, HOUR, MINUTE, dayStart } from '../../src/domain/dates'
import { buying, owning } from './buyers'
import { lawsOf } from './laws'
import { GivesUp, openSeason, people, type Habits, type Season, type Who } from './life'
import { changing, serving } from './owner'
import { playing } from './players'
import { promisesOf } from './promises'

/** Somebody does something, and the dice fall like this. */
export interface Step {
  who: Who
  does: string
  dice: number
  /** What happens before they tap on what they see. */
  meanwhile?: Step
}

export const passing: Habits = {
  async leaves({ leaves, oneIn }) {
    if (oneIn(3)) await leaves()
  },
  async works({ works }) {
    works()
  },
  /** Nobody does anything until another minute, hour, midnight or month. */
  async waits({ time, pick }) {
    const pauses = [MINUTE, MINUTE, 5 * MINUTE, 5 * MINUTE, HOUR, HOUR, DAY, 3 * DAY, 30 * DAY]
    time.now = pick([...pauses.map((pause) => time.now + pause), dayStart(time.now, 1)])
  },
}
export const habits: Habits = { ...buying, ...owning, ...playing, ...serving, ...changing, ...passing }

/** Some of it happens more often. */
const often = [buying, owning, playing, serving, changing, passing].map((kind, place) => ({
  weight: [5, 5, 3, 2, 2, 2][place],
  arbitrary: fc.constantFrom(...Object.keys(kind)),
}))
const alone = fc.record<Step>({ who: fc.constantFrom(...people), does: fc.oneof(...often), dice: fc.nat() })
/** Anybody does anything, or the same person does something else or the very same thing in another window. */
const ofWhom = fc.constantFrom('anybody', 'same person', 'same thing')
export const step = fc.tuple(alone, fc.nat(3), alone, ofWhom).map(([own, isAlone, other, whose]): Step => {
  if (isAlone) return own
  return { ...own, meanwhile: { anybody: other, 'same person': { ...other, who: own.who }, 'same thing': own }[whose] }
})

/** Fails with all that was asked so far; also when the servers complain of themselves. */
export async function withStory<T>({ story }: Season, act: () => Promise<T>): Promise<T> {
  const complaints = vi.spyOn(console, 'error').mockImplementation((complaint) => {
    throw complaint instanceof Error ? complaint : new Error(complaint)
  })
  try {
    return await act()
  } catch (failure) {
    throw new Error(`${(failure as Error).message}\n\n${story.join('\n')}`, { cause: failure })
  } finally {
    complaints.mockRestore()
  }
}

/** Looks whether everything holds in a season that should, whenever it is asked to. */
export function watch(season: Season): () => void {
  const laws = Object.entries({ ...lawsOf(season), ...promisesOf(season) })
  return () => {
    for (const [law, findWrong] of laws) expect(findWrong(), law).toEqual([])
  }
}

type Shop = Parameters<typeof openSeason>[0]

/** A season from its first day on, and what comes after it. */
export async function play(
  way: readonly Step[],
  shop: Shop = {},
  end: (season: Season, check: () => void) => unknown = () => {},
): Promise<void> {
  const season = openSeason(shop)
  const check = watch(season)
  await withStory(season, async () => {
    const act = ({ who, does, dice, meanwhile }: Step): Promise<unknown> => {
      season.throwAnew(dice)
      season.looksAnew(meanwhile && (() => act(meanwhile)))
      return habits[does](season.lifeOf(does in serving || does in changing ? 'owner' : who)).catch((failure) => {
        if (!(failure instanceof GivesUp)) throw failure
      })
    }
    for (const one of way) {
      await act(one)
      season.world.agenda.catchUp()
      check()
    }
    await end(season, check)
  })
}
