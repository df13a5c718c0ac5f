/*
 * Redeems codes as two people and checks who may use which code, and what happens after too many
 * wrong guesses.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

test('a printed code is for the first, a public one for everybody, and nobody guesses for long', async () => {
  const { ask, me, other, time } = openShop()
  const redeem = async (code: string, as = me) => (await ask('new_integral.doExchange', { code }, { as })).msg
  const before = other.purse.beans
  expect(await redeem('c7k2-mx94-r3ta')).toContain('岚豆 * 20')
  expect(await redeem('C7K2-MX94-R3TA', other)).toBe('该兑换码已被使用')
  expect(other.purse.beans).toBe(before)
  for (const person of [me, other]) expect(await redeem('VEXO2026', person)).toContain('积分 * 500')

  // These ten misses reach the limit, so the next request is refused although its code exists.
  // Misses are counted by person, so the other one still gets through.
  for (let guess = 0; guess < 10; guess++) expect(await redeem(`X${guess}`)).toContain('不存在')
  expect(await redeem('YUNDUOTU')).toContain('次数过多')
  expect(await redeem('YUNDUOTU', other)).toContain('免邮券')
  time.now += 3_600_000
  expect(await redeem('YUNDUOTU')).toContain('免邮券')
})
