import fc from 'fast-check'
import { expect, test } from 'vitest'
import { DAY, HOUR, MINUTE } from '../../src/domain/dates'
import { fortuneOf } from '../test-worth'
import { buysAt } from './buyers'
import { openSeason, type Habits } from './life'
import { serving } from './owner'
import { play, step, watch, withStory, type Step } from './play'
import { playing } from './players'
import { returnWhatCanBe } from './returns'

/** `npm run season` plays until something doesn't hold. */
const isNew = process.env.SEASON === 'new'
const timeout = isNew ? 0 : undefined

/** Plays some ways, the same ones each time. Of a long one that fails, steps are left out until it is as short as can be. */
const playAll = (steps: fc.Arbitrary<Step>, maxLength: number, numRuns: number, live: (way: Step[]) => Promise<unknown>) =>
  fc.assert(
    fc.asyncProperty(
      fc.array(fc.noShrink(steps), { minLength: 1, maxLength, size: 'max' }),
      async (way) => void (await live(way)),
    ),
    isNew ? { numRuns: numRuns * 20 } : { numRuns, seed: 1 },
  )

test('whatever people do, what always holds holds', { timeout }, () => playAll(step, 200, 12, play))

const { exchanges, givesCoupon, trades } = playing
/** What somebody does who has bought in the mall, and got a gift with it. */
const spending: Habits = { buys: buysAt('mall', 'market', 'flashSale', 'counter'), exchanges, givesCoupon, trades }
const spendingStep = fc.record<Step>({
  who: fc.constantFrom('large', 'small'),
  does: fc.constantFrom('buys', 'buys', ...Object.keys(spending)),
  dice: fc.nat(),
})

test('whoever gives everything back has nothing left of it', { timeout }, () =>
  playAll(spendingStep, 12, 25, (way) => {
    const season = openSeason()
    const { lifeOf, people, throwAnew, time, world } = season
    const accounts = [lifeOf('large'), lifeOf('small')]
    const fortune = () => accounts.reduce((sum, { person }) => sum + fortuneOf(world, person), 0) - world.bank.taken()
    const wait = (ms: number) => {
      time.now += ms
      world.agenda.catchUp()
    }
    for (const { works } of accounts) works()
    const before = fortune()
    const check = watch(season)

    return withStory(season, async () => {
      for (const { who, does, dice } of way) {
        throwAnew(dice)
        await spending[does]({ ...lifeOf(who), meets: () => lifeOf(who === 'large' ? 'small' : 'large') })
      }
      // Some of it has left by now, and comes back. What nobody believes is looked at by people.
      for (const pause of [...Array(8).fill(5 * MINUTE), ...Array(8).fill(8 * HOUR)]) {
        for (const account of accounts) await returnWhatCanBe(account)
        for (let claim = 0; claim < 4; claim++) await serving.decidesClaims(lifeOf('owner'))
        wait(pause)
        check()
      }
      wait(60 * DAY)
      const isOver = people.every((person) => world.sales.of(person).every(({ state }) => state === 'closed'))
      if (isOver) expect(fortune()).toBeLessThanOrEqual(before)
    })
  }),
)
