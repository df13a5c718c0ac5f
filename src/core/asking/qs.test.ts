/*
 * Checks, case by case, the text that `qs.stringify` makes of a record: plain values, empty ones,
 * nested lists, and signs that need escaping.
 */
import { expect, test } from 'vitest'
import { qs } from './qs'

test.each([
  [{ a: 1, b: 'x y&z=1', c: true }, 'a=1&b=x%20y%26z%3D1&c=true'],
  [{ none: null, absent: undefined, empty: '', list: [] }, 'none=&empty='],
  [
    { detail: [{ id: 5, attr: { 尺码: 'L' } }, 'b'] },
    'detail%5B0%5D%5Bid%5D=5&detail%5B0%5D%5Battr%5D%5B%E5%B0%BA%E7%A0%81%5D=L&detail%5B1%5D=b',
  ],
  [{ "a'(b)*!": "-._~'()*!" }, 'a%27%28b%29%2A%21=-._~%27%28%29%2A%21'],
])('%j', (record, text) => expect(qs.stringify(record)).toBe(text))
