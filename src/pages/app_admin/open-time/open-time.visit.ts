/*
 * Closes the shop through its settings, with a time to open again, and checks that a goods page
 * then offers no purchase.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

test('a shop that its merchant closes takes no order until it opens again by itself', async () => {
  const phone = await visit('/pages/app_admin/lottery-manage/setting/index', { as: 'owner' })
  const { shops } = phone.world
  await phone.tap('营业时间')
  await phone.tapOn('[role=switch]')
  // This second switch exists only after the first has closed the shop.
  await phone.tapOn('[role=switch]', 1)
  await phone.tap('自定义')
  await phone.tap('增加时间段')
  // An added range starts and ends at the same time until it is edited, so saving is refused.
  await phone.tap('保存')
  await phone.sees('时间段的开始和结束不能相同')
  await phone.tap('全天')
  await phone.tap('保存')
  await phone.until(() => shops.statusOf()[0].is_open === 2)
  expect(shops.statusOf()[0].auto_open_text).toBe('明日10:00恢复营业')

  void phone.page().$pages.open('/pages/goods/goods', { id: 5001 })
  await phone.sees('商家已打烊 明日10:00恢复营业')
  await phone.misses('立即购买')
})
