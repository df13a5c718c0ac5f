import { expect, test } from 'vitest'
import { readable } from './readable-colour'

test.each([
  ['#ff4544', undefined, '#db2120'],
  ['#ff4544', '#f39800', '#c54701'],
  ['#63be72', undefined, '#247f33'],
  ['#333333', undefined, '#333333'],
  ['rgb(255, 0, 0)', undefined, 'rgb(255, 0, 0)'],
])('%s (with %s) is read as %s', (colour, second, deep) => expect(readable(colour, second)).toBe(deep))
