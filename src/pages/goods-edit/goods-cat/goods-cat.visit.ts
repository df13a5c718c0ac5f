/*
 * Opens the goods categories with one stored choice that has since been deleted, and checks that
 * it disappears, that a duplicate is refused, and what the save writes back.
 */
import { expect, test } from 'vitest'
import { phone as device } from '@/kit'
import { visit } from '../../../../tests/visit'

test('the categories of a goods are chosen once each, and one that has gone is dropped', async () => {
  const gone = { value: 999_999, label: '已删除的分类' }
  const phone = await visit('/pages/goods-edit/goods-cat/goods-cat?mch_id=0', { as: 'owner', storage: { goods_cat: [gone] } })
  await phone.tap('添加分类')
  await phone.misses('已删除的分类')
  await phone.tap('新增')
  await phone.sees('推荐 添加分类')
  await phone.tap('添加分类')
  await phone.tap('新增')
  await phone.sees('请勿重复添加')
  await phone.tap('取消')
  await phone.tap('保存')
  await phone.until(
    () => device.storage.get('goods_cat')?.length === 1 && device.storage.get('goods_cat')[0].value !== gone.value,
  )
  // The chooser was opened twice, but the tree is asked for once.
  expect(phone.asked('app_admin.cat')).toHaveLength(1)
})
