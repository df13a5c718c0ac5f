/*
 * Checks three rules on small hand-made data: how chances add up by tier, how free places are
 * picked, and how a record's prizes are put in words.
 */
import { expect, test } from 'vitest'
import { randomPlaces } from '../random-places'
import type { PrizeTier } from './draw'
import { prizesLine, type DrawRecord } from './draw-record'
import { tierRates } from './tier-rates'

const prize = (kinds: string, refresh_probability: string) =>
  ({ kinds, kinds_name: `${kinds}赏`, refresh_probability }) as PrizeTier

test('the chances of a tier are those of its prizes together', () => {
  const rates = tierRates([
    prize('A', '1.5%'),
    prize('B', '0.1%'),
    prize('A', '0.25%'),
    prize('Last', '附赠'),
    prize('Last', '2%'),
    prize('B', '0.2%'),
  ])
  // In floating point 0.1 + 0.2 gives 0.30000000000000004, so B needs a rounded sum. One 附赠 prize
  // leaves Last without a rate, despite its 2%.
  expect(rates.map(({ kinds, rate }) => [kinds, rate])).toEqual([
    ['A', 1.75],
    ['B', 0.3],
    ['Last', undefined],
  ])
})

test('random places are free, different and at most as many as there are', () => {
  const free = [2, 5, 7, 11]
  expect(randomPlaces(free, 9)).toEqual(free)
  expect(randomPlaces(free, -1)).toEqual([])
  // An even choice skips a given place half the time, so 400 runs practically surely reach all
  // four.
  const chosen = Array.from({ length: 400 }, () => randomPlaces(free, 2))
  expect(chosen.every(([one, other]) => one < other && free.includes(one) && free.includes(other))).toBe(true)
  expect(new Set(chosen.flat()).size).toBe(free.length)
})

test('a record names its prizes, in brief only the big ones, and counts the others by tier', () => {
  const record = {
    lottery_kinds: [
      { kinds: 'Flast', kinds_name: '', name: '典藏公仔', num: 1 },
      { kinds: 'A', kinds_name: 'A赏', name: '公仔', num: 2 },
      { kinds: 'A', kinds_name: 'A赏', name: '抱枕', num: 1 },
    ],
  } as DrawRecord
  expect(prizesLine(record)).toBe('Flast 典藏公仔*1 A赏 公仔*2 A赏 抱枕*1')
  // Without names both A prizes share one title, so 2 + 1 become A赏*3.
  expect(prizesLine(record, true)).toBe('Flast 典藏公仔*1 A赏*3')
  expect(prizesLine({ ...record, isTopPlayer: true, goods_name: '公仔' })).toBe('公仔')
})
