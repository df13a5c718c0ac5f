/*
 * Plays one merchant's session on the page of payment settings: saves with gaps are turned down
 * with a complaint, a complete one is stored, and one made after a change elsewhere is turned down
 * again. A second visit begins with the stored option, which stands in for the reload.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../../tests/visit'

const PAGE = '/pages/app_admin/setting/pay/index'

test('accounts and channels are chosen for each way to pay, and stand after a reload', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.sees('微信商户 小程序 (所属appid:wxdemo0000000001)')

  await phone.tap('移除微信商户 主店')
  await phone.tap('移除微信商户 小程序')
  await phone.tap('保存')
  await phone.sees('有未选择的小程序支付渠道配置')
  await phone.tap('小程序跳转支付：新增跳转支付配置')
  await phone.tap('保存')
  await phone.sees('有未选择的跳转支付配置项')
  expect(phone.asked('app_admin.pay_type_setting_edit')).toHaveLength(1)

  // The remaining buttons move up after a removal, so place 0 is tapped twice: first for the
  // channel binding, then for the jump binding.
  await phone.tapOn('.pay-bindings__remove', 0)
  await phone.tapOn('.pay-bindings__remove', 0)
  await phone.tap('保存')
  await phone.sees('保存成功')
  const { wxapp, app } = phone.world.payAccounts.option
  expect(Object.keys(wxapp)[0]).toBe('wx')
  expect(wxapp).toMatchObject({ wx_pay_ids: [], wxapp_jump: [], wx: '1', wxauto: '' })
  expect(app.app_ali_pay_ids).toMatchObject([{ target_pay_id: ['11'] }])

  // Somebody else saves from another phone.
  phone.world.editions.touch('pay-ways')
  await phone.tap('保存')
  await phone.sees('已被其他人修改')

  const again = await visit(PAGE, { as: 'owner', world: (world) => (world.payAccounts.option = { wxapp, app }) })
  await again.sees('App支付宝 一号')
  await again.misses('删除配置 微信')
})
