import fc from 'fast-check'
import { test } from 'vitest'
import { habits, type Habit } from './habits'
import { people } from './life'
import { play, type Step } from './play'

const step = fc.record<Step>({
  who: fc.constantFrom(...people),
  does: fc.constantFrom(...(Object.keys(habits) as Habit[])),
  dice: fc.nat(),
})
/** Of a long way that fails, steps are left out until it is as short as can be. */
const way = fc.array(fc.noShrink(step), { minLength: 1, maxLength: 200, size: 'max' })

/** `npm run season` plays until something doesn't hold. */
const goesOn = process.env.SEASON === 'endless'

test('whatever people do, what always holds holds', { timeout: goesOn ? 0 : undefined }, () =>
  fc.assert(
    fc.asyncProperty(way, async (steps) => void (await play(steps))),
    goesOn ? { numRuns: Infinity } : { numRuns: 5, seed: 1 },
  ),
)
