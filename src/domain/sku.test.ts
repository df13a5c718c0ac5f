/*
 * Checks how a choice of attributes narrows the combinations, when a value counts as sold out, and
 * how many pieces may be bought. The tests share four combinations of two colours and two sizes.
 */
import { expect, test } from 'vitest'
import type { Sku } from './goods'
import { choiceOf, isOutOfStock, matchingSkus, mostToBuy } from './sku'

const COLOUR = 1
const SIZE = 2
const sku = (colour: number, size: number, stock: number) =>
  ({
    stock,
    attr_list: [
      { attr_group_id: COLOUR, attr_id: colour },
      { attr_group_id: SIZE, attr_id: size },
    ],
  }) as Sku

/**
 * Each colour is in stock in one size only: colour 1 in size 1, colour 2 in size 2.
 */
const skus = [sku(1, 1, 3), sku(1, 2, 0), sku(2, 1, 0), sku(2, 2, 5)]

// With size 2 chosen, colour 1 leaves only the combination with stock 0, so it is out. Ids may be
// text or numbers.
test.each([
  ['nothing chosen', {}, COLOUR, 1, false],
  ['sold out beside the chosen size', { [SIZE]: 2 }, COLOUR, 1, true],
  ['in stock beside the chosen size', { [SIZE]: '2' }, COLOUR, 2, false],
  ['the choice in its own group does not count', { [COLOUR]: 1 }, COLOUR, 2, false],
  ['a value that nothing has', {}, COLOUR, 3, true],
])('out of stock: %s', (_, choice, group, value, expected) => {
  expect(isOutOfStock(skus, choice, group, value)).toBe(expected)
})

test('a choice narrows the combinations down to one', () => {
  expect(matchingSkus(skus, {})).toHaveLength(4)
  expect(matchingSkus(skus, { [COLOUR]: 2 })).toEqual([skus[2], skus[3]])
  expect(matchingSkus(skus, { [COLOUR]: '2', [SIZE]: 1 })).toEqual([skus[2]])
})

test('goods without attributes and without a limit can be bought as far as they last', () => {
  const only = { id: 1, stock: 4, attr_list: null } as unknown as Sku
  expect(matchingSkus([only], {})).toEqual([only])
  expect(choiceOf(only)).toEqual({})
  // An empty value reads as 0, which is no limit, so all 4 remain; "2" caps them at 2.
  expect([null, { status: 1, value: '' }, { status: '1', value: '2' }].map((limit) => mostToBuy(4, limit))).toEqual([4, 4, 2])
})
