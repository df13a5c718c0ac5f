/*
 * Puts nicknames to the endpoint that sets them, where those that read like 店长, show nothing or
 * break up the text must be refused.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

test.each([
  ['店长', false],
  ['店 长', false],
  ['店\u200b长', false],
  ['店長', false],
  ['⻓店长⻓', false],
  ['\u200b\u2060', false],
  ['\u3164', false],
  ['\u202e长店', false],
  ['小兔\n店长', false],
  ['小兔\ud83d', false],
  ['店里的长颈鹿', true],
  ['🐰', true],
])('somebody can be called "%s": %s', async (nickname, isAccepted) => {
  expect((await openShop().ask('set_up.nickname', { nickname })).code === 0).toBe(isAccepted)
})
