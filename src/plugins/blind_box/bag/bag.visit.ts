import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

test('prizes go from the bag into a parcel and are shipped once', async () => {
  const phone = await visit('/plugins/blind_box/bag/bag', { as: 'collector' })
  const me = phone.world.accounts.all[0]
  const lying = () => phone.world.lottery.bag.lying(me.id).length
  const before = lying()

  await phone.tap('云朵兔 云端下午茶')
  await phone.tap('全选')
  await phone.tap('发货')
  await phone.sees('已选')
  await phone.tap('去发货')
  await phone.sees('林小满')
  await phone.tap('确认发货')
  await phone.arrives('plugins/blind_box/bag/bag')
  await phone.sees('申请成功')
  expect(lying()).toBeLessThan(before)
  await phone.misses('已选')
  expect(phone.asked('blind_box.complete_order')).toHaveLength(1)
})
