/*
 * Walks through the customer service page: copying the contact's code, saving the picture after
 * one failed try, and the group section that a flag in the link brings.
 */
import { expect, test, vi } from 'vitest'
import { phone as device } from '@/kit'
import { visit } from '../../../tests/visit'

test('whoever needs help finds whom to ask, and takes their code and name along', async () => {
  const phone = await visit('/pages/customer/index')
  await phone.sees('微信号：vexo_xiaoman')
  expect(phone.asked('vexoPlay.article')).toHaveLength(0)
  const copy = vi.spyOn(device.device, 'copy').mockResolvedValue()
  await phone.tap('复制客服微信号')
  await phone.sees('复制成功')
  expect(copy).toHaveBeenCalledWith('vexo_xiaoman')

  // Just the first save is rejected. The answer set afterwards lasts, so the second tap shows that
  // a failure does not block another try.
  const save = vi.spyOn(device.files, 'saveToAlbum').mockRejectedValueOnce('no')
  await phone.tap('保存客服二维码图片')
  await phone.sees('下载失败')
  save.mockResolvedValue()
  await phone.tap('保存客服二维码图片')
  await phone.sees('保存成功')

  const withGroups = await visit('/pages/customer/index?isShowArticle=true')
  await withGroups.sees('加入官方福利群')
})
