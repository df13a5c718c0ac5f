/*
 * Follows the merchant's settings from the form to what is stored and to the store that the
 * buyers' pages read, then has a save from an outdated copy turned down. A second visit adds a
 * payment code on a page opened from the settings and comes back with it saved.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/pages/app_admin/setting/setting'

test('what the merchant sets reaches the buyers, and an old copy overwrites nothing', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const { settings } = phone.world
  await phone.type('商城名称', ' ')
  await phone.tap('保存')
  await phone.sees('请填写商城名称')
  await phone.type('商城名称', '小镇玩具店')
  await phone.type('客服电话', '021-5555')
  await phone.tap('拆谷机')
  await phone.tap('划线价')
  await phone.tap('保存')
  await phone.sees('保存成功')
  const { mallSetting, funcSetting } = settings
  expect(mallSetting).toMatchObject({ name: '小镇玩具店', is_list_underline_price: 0, isMustLogin: '1', isMobileAuth: 1 })
  expect(mallSetting.quick_navigation?.tel?.number).toBe('021-5555')
  // The functions are a list of entries here, and an array must match in length too: so guzi is
  // off and nothing else is.
  expect(funcSetting.filter(({ appStatus }) => !appStatus)).toMatchObject([{ name: 'guzi' }])
  await phone.until(() => phone.page().$store.state.mallConfig.mallSetting.name === '小镇玩具店')

  await phone.type('商城名称', '小镇玩具')
  await phone.tap('保存')
  // The second save has to be through before the edition is touched, or this save would be the one
  // turned down.
  await phone.until(() => mallSetting.name === '小镇玩具')
  phone.world.editions.touch('setting')
  await phone.type('商城名称', '旧名字')
  await phone.tap('保存')
  await phone.sees('内容已被其他人修改')
  expect(settings.mallSetting.name).toBe('小镇玩具')
})

test('the merchant shows the code that buyers pay to', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.tap('收款码')
  phone.hasPhotos(40)
  await phone.tap('添加支付宝收款码')
  await phone.tap('查看支付宝收款码')
  await phone.until(() => phone.element.querySelector('.van-image-preview'))
  // Closes the preview only; the save button tapped next is still on the page of codes.
  await phone.back()
  await phone.tap('保存')
  await phone.arrives(PAGE)
  expect(phone.world.payAccounts.codes).toEqual({ weixin: '', alipay: expect.stringContaining('/') })
})
