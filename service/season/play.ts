import { habits, type Habit } from './habits'
import { laws } from './laws'
import { openSeason, type Season, type Who } from './life'

/** Somebody does something, and the dice fall like this. */
export interface Step {
  who: Who
  does: Habit
  dice: number
}

/** A season from its first day on; fails with all that was asked when something doesn't hold. */
export async function play(way: readonly Step[]): Promise<Season> {
  const season = openSeason()
  try {
    for (const { who, does, dice } of way) {
      season.throwAnew(dice)
      await habits[does](season.lifeOf(who))
      season.world.agenda.catchUp()
      for (const law of Object.values(laws)) law(season)
    }
    return season
  } catch (failure) {
    throw new Error(`${(failure as Error).message}\n\n${season.story.join('\n')}`, { cause: failure })
  }
}
