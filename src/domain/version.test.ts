/*
 * Pieces compare as numbers; when all shared ones are equal, the longer version is the newer.
 */
import { expect, test } from 'vitest'
import { compareVersion } from './version'

test.each([
  ['5.2.0', '5.1.33', 1],
  ['5.1.33', '5.1.33', 0],
  ['5.1.9', '5.1.33', -1],
  ['5.1', '5.1.0', -1],
  ['5.1.0', '5.1', 1],
  ['1.02', '1.2', -1],
  ['5.x.2', '5.1.1', 1],
])('%s against %s: %i', (one, other, order) => expect(compareVersion(one, other)).toBe(order))
