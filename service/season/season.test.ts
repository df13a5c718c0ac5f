import fc from 'fast-check'
import { test } from 'vitest'
import { play, step } from './play'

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
