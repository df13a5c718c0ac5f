/*
 * Checks the order in which turnsOf turns the cards. Each row gives the drawn kinds and the kinds
 * that must turn, least first; in the last row nine Bs and an A compete for nine places, so one B
 * stays open.
 */
import { expect, test } from 'vitest'
import { tierGlow } from '@/domain/draws/tier'
import { turnsOf } from './reveal'

const drawn = (tiers: string) => tiers.split(' ').map((kinds) => ({ kinds, boxShadow: tierGlow(kinds) }))

test.each([
  ['a whole box', 'D B C D C D B C D SP A A Last', 'D C D B B A A SP Last'],
  ['a first draw', 'D First', 'D First'],
  ['a great prize among the given ones', 'SP D First', 'D First SP'],
  ['a good one after a better one', 'A B C', 'C B A'],
  ['many good ones', 'D D D D D D D D D D B B B B B B B B B A', 'B B B B B B B B A'],
])('%s: the best prizes turn, wherever they lie, and the best one last', (_, tiers, turning) => {
  const prizes = drawn(tiers)
  const turns = turnsOf(prizes)
  const told = turns.map(({ index }) => prizes[index].kinds).join(' ')
  expect(told).toBe(turning)
  expect(turns.map(({ at }) => at)).toEqual(turns.map(({ at }) => at).sort((one, other) => one - other))
})
