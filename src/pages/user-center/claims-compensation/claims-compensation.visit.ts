/*
 * Checks that applying for compensation uses up one of the allowed times, and how an unlimited
 * allowance reads.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const COMPENSATION = '/pages/user-center/claims-compensation/claims-compensation'

test('one tap applies, once, and the application stands in the list', async () => {
  const app = await visit(COMPENSATION, { as: 'newcomer' })
  await app.sees('3/3次')
  await app.tap('补偿申请')
  await app.tapsAgain()
  await app.sees('2/3次')
  await app.sees('亏损补偿申请中')
  // The second tap must not apply again, which would also leave 1/3 instead of 2/3.
  expect(app.asked('user.apply')).toHaveLength(1)
  await app.tap('已发放')
  await app.sees('暂无数据')
  await app.tap('规则')
  await app.sees('亏损满50元')
})

test('who may apply without end reads so', async () => {
  // -1 means without end, so the count of 2 is not shown either.
  const date = { setting_count: -1, apply_count: 2 }
  const app = await visit(COMPENSATION, { as: 'collector', behaves: { 'user.user_log': { date } } })
  await app.sees('无限/无限次')
})
