import fc from 'fast-check'
import { DAY, HOUR, MINUTE, dayStart } from '../../src/domain/dates'
import { buying, owning } from './buyers'
import { lawsOf } from './laws'
import { openSeason, people, type Habits, type Season, type Who } from './life'
import { desk } from './owner'
import { playing } from './players'

/** Somebody does something, and the dice fall like this. */
export interface Step {
  who: Who
  does: string
  dice: number
}

const passing: Habits = {
  /** Nobody does anything until another minute, hour, midnight or month. */
  async waits({ time, pick }) {
    const pauses = [MINUTE, MINUTE, 5 * MINUTE, 5 * MINUTE, HOUR, HOUR, DAY, 3 * DAY, 30 * DAY]
    time.now = pick([...pauses.map((pause) => time.now + pause), dayStart(time.now, 1)])
  },
}
const habits: Habits = { ...buying, ...owning, ...playing, ...desk, ...passing }

/** Some of it happens more often. */
const often = [buying, owning, playing, desk, passing].map((kind, place) => ({
  weight: [4, 4, 3, 2, 1][place],
  arbitrary: fc.constantFrom(...Object.keys(kind)),
}))
export const step = fc.record<Step>({ who: fc.constantFrom(...people), does: fc.oneof(...often), dice: fc.nat() })

/** A season from its first day on; fails with all that was asked when something doesn't hold. */
export async function play(way: readonly Step[]): Promise<Season> {
  const season = openSeason()
  const laws = Object.values(lawsOf(season.world, season.people))
  try {
    for (const { who, does, dice } of way) {
      season.throwAnew(dice)
      await habits[does](season.lifeOf(does in desk ? 'owner' : who))
      season.world.agenda.catchUp()
      for (const holds of laws) holds()
    }
    return season
  } catch (failure) {
    throw new Error(`${(failure as Error).message}\n\n${season.story.join('\n')}`, { cause: failure })
  }
}
