/*
 * Places the conversion dialog on its own and follows points into balance through a cancelled, an
 * outdated, a successful and a repeated attempt. The purse is compared after the attempts that
 * were confirmed, and the events tell what a parent would hear.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import TipInfo from './TipInfo.vue'

test('all points become balance, once', async () => {
  const phone = await place(
    TipInfo,
    { showNum: 107 },
    { as: 'collector', world: ({ books, accounts }) => books.open(accounts.all[0], { points: 107, cash: 0 }) },
  )
  const { purse } = phone.world.accounts.all[0]
  await phone.tap('确认')
  await phone.sees('是否确定将107积分转换成14.98余额')
  await phone.tap('取消')
  expect(phone.events).toEqual([])

  // The points change behind the dialog, so the amount it offered no longer holds.
  phone.world.books.open(phone.world.accounts.all[0], { points: 9000 })
  await phone.tap('确认')
  await phone.tap('确定')
  await phone.sees('价格已变化，请重新确认')
  expect(purse.points).toBe(9000)
  phone.world.books.open(phone.world.accounts.all[0], { points: 107 })
  await phone.tap('确认')
  await phone.tap('确定')
  await phone.sees('转换成功，14.98余额已到账')
  // Cash is in hundredths: 107 points at 0.14 make 14.98, which is 1498.
  expect([purse.points, purse.cash]).toEqual([0, 1498])
  expect(phone.events.map(([name]) => name)).toEqual(['closeDialog', 'closeDialog', 'converted'])

  // New points show that the refusal comes from the earlier conversion and not from an empty
  // purse.
  phone.world.books.open(phone.world.accounts.all[0], { points: 50 })
  await phone.tap('确认')
  await phone.tap('确定')
  await phone.sees('您已兑换过，不能再次兑换')
  expect([purse.points, purse.cash]).toEqual([50, 1498])
})
