/*
 * Pins exact results of `readable` and `wordsOn`, which rest on the same contrast limit.
 */
import { expect, test } from 'vitest'
import { readable, wordsOn } from './readable-colour'

// #333333 has enough contrast and stays; `rgb(...)` isn't six-digit hex, so it comes back as
// given.
test.each([
  ['#ff4544', undefined, '#d71d1c'],
  ['#ff4544', '#f39800', '#bf4501'],
  ['#63be72', undefined, '#247f33'],
  ['#333333', undefined, '#333333'],
  ['rgb(255, 0, 0)', undefined, 'rgb(255, 0, 0)'],
])('%s (with %s) is read as %s', (colour, second, deep) => expect(readable(colour, second)).toBe(deep))

test.each([
  ['#f39800', '#492e00'],
  ['#d71d1c', '#ffffff'],
])('words on %s are %s', (ground, words) => expect(wordsOn(ground)).toBe(words))
