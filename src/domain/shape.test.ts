/*
 * Runs `inShape` over one example shape that nests a list, rows and a record, and compares what
 * comes back with the expected data, or with `undefined` where the whole must be refused.
 */
import { expect, test } from 'vitest'
import { inShape, type Shape } from './shape'

const shape: Shape = { name: '', price: 0, pics: [], rows: [{ id: 0 }], owner: { tags: [] } }
/**
 * The price is text and `more` is not in the shape: both must come through unchanged.
 */
const whole = { name: '云朵兔', price: '2.50', pics: ['a'], rows: [{ id: 1 }], owner: { tags: [] }, more: null }

// In the case of the rows, `null`, `{}` and `{ id: null }` each lack a usable id, so only `{ id: 2
// }` stays.
test.each<[string, unknown, unknown]>([
  ['is taken as it is', whole, whole],
  [
    'lists and records left out count as empty',
    { name: 'a', price: 0, pics: null, owner: [] },
    { name: 'a', price: 0, pics: [], rows: [], owner: { tags: [] } },
  ],
  ['rows that are none are left out', { ...whole, rows: [null, {}, { id: null }, { id: 2 }] }, { ...whole, rows: [{ id: 2 }] }],
  ['a name is missing', { ...whole, name: null }, undefined],
  ['a price is no number', { ...whole, price: '' }, undefined],
  ['a text stands where a list belongs', { ...whole, pics: '<html>' }, undefined],
  ['a text stands where a record belongs', { ...whole, owner: 'x' }, undefined],
  ['nothing came', null, undefined],
  ['an empty record came', {}, undefined],
  ['a list came', [whole], undefined],
])('%s', (_, data, usable) => {
  expect(inShape(data, shape)).toEqual(usable)
})

test('a list that is none can not be used', () => {
  expect(inShape({ 0: 'a' }, [])).toBeUndefined()
  // Inside a record a null list becomes `[]`, but at the top nothing stays nothing.
  expect(inShape(null, [])).toBeUndefined()
  expect(inShape([], [])).toEqual([])
})
