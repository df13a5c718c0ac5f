/*
 * Checks how a choice of colour and size narrows the combinations, which values stay in stock
 * beside it, and how many pieces an order may have.
 */
import { expect, test } from 'vitest'
import type { Sku } from './goods'
import { choiceOf, matchingSkus, mostToBuy, valuesInStock } from './sku'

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
 * Only colour 1 in size 1 and colour 2 in size 2 are in stock, so the two sold-out pairs must
 * never add a value.
 */
const skus = [sku(1, 1, 3), sku(1, 2, 0), sku(2, 1, 0), sku(2, 2, 5)]

// In the last row each pair in stock differs from the choice in one group and adds just that
// value: size 1 as "2/1", colour 2 as "1/2".
test.each([
  ['nothing chosen', {}, ['1/1', '1/2', '2/1', '2/2']],
  ['beside the chosen size', { [SIZE]: '2' }, ['1/2', '2/1', '2/2']],
  ['beside the chosen colour', { [COLOUR]: 1 }, ['1/1', '1/2', '2/1']],
  ['beside a combination that is sold out', { [COLOUR]: 1, [SIZE]: 2 }, ['1/2', '2/1']],
])('values in stock: %s', (_, choice, expected) => {
  expect([...valuesInStock(skus, choice)].sort()).toEqual(expected)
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
  // A limit counts only with status 1 and a value above zero; the last one cuts 4 pieces to 2.
  expect(
    [null, { status: 1, type: '', value: '' }, { status: '1', type: '', value: '2' }].map((limit) => mostToBuy(4, limit)),
  ).toEqual([4, 4, 2])
})
