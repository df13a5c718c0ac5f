/*
 * Visits the merchant's list of users to give points while answers get lost, and checks that each
 * gift counts once, both on the screen and in the account. The second visit carries an unanswered
 * gift across a restart of the app. The last one looks at the page without the rights to it.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

test('the merchant finds somebody, and gives them points once, also when the answer is lost', async () => {
  const phone = await visit('/pages/app_admin/user/user?share=0', { as: 'owner' })
  const [collector, newcomer] = phone.world.accounts.all
  const before = newcomer.purse.points
  await phone.type('用户ID', newcomer.nickname)
  await phone.tap('搜索')
  await phone.misses(collector.nickname)
  await phone.tap('充值扣除')
  await phone.type('数量', '1.5')
  await phone.tap('确认')
  await phone.sees('请填写正确的数量')
  await phone.type('数量', '30')
  // The answer to the first attempt alone is lost. The total must still rise by 30 without another
  // tap; 60 would mean that the gift was carried out twice.
  phone.behaves('app_admin.user_recharge', 'lost', 1)
  await phone.tap('确认')
  await phone.sees(`积分 ${before + 30}`)
  expect(newcomer.purse.points).toBe(before + 30)

  await phone.tap('收支明细')
  await phone.sees('后台充值 30')
})

test('whoever gave points without an answer, and comes back later, hears of it before they give any again', async () => {
  const phone = await visit('/pages/app_admin/user/user', { as: 'owner' })
  const [collector] = phone.world.accounts.all
  const before = collector.purse.points
  const give = async () => {
    await phone.tap('充值扣除')
    await phone.type('数量', '30')
    await phone.tap('确认')
  }
  phone.timeFlies()
  // Without a count the answers stay lost until `recovers`, so the outcome is still open when the
  // app restarts.
  phone.behaves('app_admin.user_recharge', 'lost')
  await give()
  await phone.sees('不会重复充值或扣除')
  phone.recovers('app_admin.user_recharge')
  await phone.restart()
  await phone.sees('您之前提交的操作已完成（充值成功）')
  await phone.tap('确定')
  await phone.sees(`积分 ${before + 30}`)
  expect(collector.purse.points).toBe(before + 30)
})

test('somebody without rights reads why there is nothing to see', async () => {
  const phone = await visit('/pages/app_admin/user/user', { as: 'collector' })
  await phone.sees('您没有管理权限')
  expect(phone.text()).not.toContain('重试')
})
