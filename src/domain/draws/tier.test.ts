/*
 * Pins how tier names match despite case or the "Safty" spelling, and which glow, picture and
 * title they lead to.
 */
import { expect, test } from 'vitest'
import { isTier, tierGlow, tierPicture, tierTitle } from './tier'

// Play 15 has a colour table of its own: SSR glows there and A doesn't, while SSR stays dark in
// play 14.
test.each([
  ['First', '', '#fbe382'],
  ['FLast', 10, '#fbe382'],
  ['lastlast', 1, '#fbe382'],
  ['sp', 1, '#c256ff'],
  ['Safty', 10, '#e255a7'],
  ['SSR', '15', '#c256ff'],
  ['A', 15, 'none'],
  ['SSR', 14, 'none'],
  ['E', 1, 'none'],
  [undefined, 1, 'none'],
])('a prize of tier %s in play %s glows %s', (tier, playId, colour) => {
  const shadow = tierGlow(tier, playId)
  // The shadow repeats one colour, so its first match is enough.
  expect(shadow === 'none' ? shadow : shadow.match(/#\w+/)?.[0]).toBe(colour)
})

test('tiers are found however their names are written', () => {
  expect(isTier('FLAST', 'First', 'Flast')).toBe(true)
  expect(isTier('', 'First')).toBe(false)
  expect(tierPicture({ Safety: '/safety.png', A: '/a.png' }, 'Safty')).toBe('/safety.png')
  expect(tierPicture(undefined, 'A')).toBe('')
  expect([{ kinds: 'A' }, { kinds: 'A', kinds_name: '隐藏赏' }, {}].map(tierTitle)).toEqual(['A赏', '隐藏赏', ''])
})
