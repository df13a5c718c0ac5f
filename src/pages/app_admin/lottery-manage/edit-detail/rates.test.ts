/*
 * Checks how shares are worked out from totals, and when the rates set by hand follow them. `rows`
 * builds prizes from the few fields that matter, and `change` runs `changeRow` on them and gives
 * both rates of each row. The rows are changed in place, so later steps of a test go on from
 * earlier ones.
 */
import { expect, test } from 'vitest'
import { changeRow, isWhole, totalOf, type LotteryManagePrize } from './rates'

/**
 * Each prize is of kind A with a total of 1 unless the test says otherwise.
 */
const rows = (...given: Partial<LotteryManagePrize>[]) =>
  given.map((row) => ({ kinds: 'A', total: 1, probability: '', real_probability: '', ...row })) as LotteryManagePrize[]

const change = (list: LotteryManagePrize[], index: number, key: string, value: string, inBox = false) => {
  changeRow(list, index, key, value, inBox)
  return list.map(({ real_probability, probability }) => [real_probability, probability])
}

// Three equal totals give 33.333 each, 99.999 together; the missing 0.001 goes to the last of the
// largest. In the second case 3 of 4 makes 75.000, and the 9 set by hand is replaced.
test.each([
  [
    'the last third takes up what rounding leaves',
    rows({}, {}, {}),
    'total',
    '1',
    [
      ['33.333', '33.333'],
      ['33.333', '33.333'],
      ['33.333', '33.334'],
    ],
  ],
  [
    'a new total resets all rates',
    rows({}, { probability: '9' }),
    'total',
    '3',
    [
      ['75.000', '75.000'],
      ['25.000', '25.000'],
    ],
  ],
  [
    'what is given away has no share',
    rows({}, { probability: '9' }),
    'kinds',
    'Flast',
    [
      ['赠送', '赠送'],
      ['100.000', '9'],
    ],
  ],
  ['nothing is nothing', rows({ total: '' }), 'total', '', [['0.000', '0.000']]],
])('%s', (_, list, key, value, expected) => {
  expect(change(list, 0, key, value)).toEqual(expected)
})

test('in a box a new total leaves the rates set by hand alone', () => {
  expect(change(rows({ probability: '60' }, { probability: '40' }), 0, 'total', '3', true)).toEqual([
    ['75.000', '60'],
    ['25.000', '40'],
  ])
})

test('a gift that becomes a prize gets its hand-set rate with the next total', () => {
  const list = rows({ kinds: 'Happy' }, {})
  change(list, 0, 'total', '1')
  // The new kind works out the shares again, but only a changed total copies them to the hand-set
  // rate.
  expect(change(list, 0, 'kinds', 'B')[0]).toEqual(['50.000', '赠送'])
  expect(change(list, 1, 'total', '1')[0]).toEqual(['50.000', '50.000'])
})

test('only one growing prize is in effect, and rates set by hand are saved once they are whole', () => {
  const list = rows({ kinds: 'Bigger', active: '1' }, { kinds: 'Bigger' }, {})
  change(list, 1, 'active', '1')
  // `Number` evens out the typed '1' and the 0 that the other rows were given.
  expect(list.map(({ active }) => Number(active ?? 0))).toEqual([0, 1, 0])
  change(list, 0, 'total', '1')
  expect([totalOf(list, 'real_probability'), isWhole(list)]).toEqual(['99.999', true])
  // This row held 33.334, so the sum falls to 99.999. The first row then takes the missing
  // thousandth.
  change(list, 2, 'probability', '33.333')
  expect(isWhole(list)).toBe(false)
  change(list, 0, 'probability', '33.334')
  expect(isWhole(list)).toBe(true)
})
