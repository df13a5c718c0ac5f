import { expect, test } from 'vitest'
import { visit } from '../../../tests/visit'

const DESK = '/pages/app_admin/lottery-manage/setting/index'
const ASKS = '修改还没有保存，是否离开？'

test.each([
  ['/pages/app_admin/open-time/open-time', '', '[role=switch]'],
  ['/pages/app_admin/payment-code/payment-code', '', ''],
  ['/pages/app_admin/setting/setting', '', '[role=switch]'],
  ['/pages/app_admin/add-goods/add-goods', '', '[role=switch]'],
  ['/pages/app_admin/add-goods/add-goods', '5001', '[role=switch]'],
  ['/pages/app_admin/lottery-manage/edit-detail/index', '1', '[role=switch]'],
])('%s %s is left with a question once something was changed', async (page, id, control) => {
  const phone = await visit(DESK, { as: 'owner' })
  const open = async () => {
    await phone.page().$pages.open(page, id ? { id } : {})
    await phone.until(() => phone.element.querySelector('.desk-form'))
  }
  await open()
  await phone.back()
  await phone.arrives(DESK)
  if (!control) return

  await open()
  await phone.tapOn(control)
  await phone.back()
  await phone.sees(ASKS)
  await phone.tap('取消')
  await phone.arrives(page)
  await phone.back()
  await phone.tap('离开')
  await phone.arrives(DESK)
  expect(phone.text()).not.toContain(ASKS)
})
