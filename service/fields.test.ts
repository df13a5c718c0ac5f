/*
 * Checks that `fieldsOf` reads the same list from every form it may travel in, and that an entry
 * of the wrong kind keeps its place instead of vanishing.
 */
import { expect, test } from 'vitest'
import { fieldsOf } from './fields'

test.each<[string, unknown, number[]]>([
  ['a list', [3, '4'], [3, 4]],
  ['JSON text', '[3, "4"]', [3, 4]],
  ['a text with commas', '3,4', [3, 4]],
  ['places', { 0: '3', 1: 4 }, [3, 4]],
  ['one number', 3, [3]],
  ['a blank text', '', []],
  ['a broken text', '[3, 4', []],
  ['what is no whole number', [1.5, 'x', null, { id: 1 }], [NaN, NaN, NaN, NaN]],
])('numbers are read from %s', (_, ids, numbers) => {
  expect(fieldsOf({ ids }).numbers('ids')).toEqual(numbers)
})

test('records are read by their own fields, also within text', () => {
  // The bare `'x'` is no record and reads like an empty one: 0 for the number, a blank for the
  // text.
  const lines = [{ id: '5', note: ' a ' }, 'x', { id: 6 }]
  for (const sent of [{ lines }, { lines: JSON.stringify(lines) }])
    expect(
      fieldsOf(sent)
        .records('lines')
        .map(({ number, text }) => [number('id'), text('note')]),
    ).toEqual([
      [5, 'a'],
      [0, ''],
      [6, ''],
    ])
})
