/*
 * Drives the category tree and its editor as the owner, and checks the results against the
 * categories that the test world holds. The first test takes one category through creation,
 * renaming and deletion, so its steps build on each other and cannot be reordered. The second
 * covers a save that is stored although its answer is lost.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const TREE = '/pages/goods-edit/cat-setting/cat-setting'

test('a category comes to be below another one, changes, and goes', async () => {
  const phone = await visit(TREE, { as: 'owner' })
  const mall = phone.world.goods.mall
  const [wide] = mall.within(0)
  // Looks the category up anew on each call. The pattern fits both 手作 and 手作工坊, so it still works
  // after the rename.
  const own = () => mall.categories.find(({ name }) => /手作/.test(name))

  await phone.tap('新增分类')
  await phone.tap('二级')
  await phone.tap('保存')
  await phone.sees('请选择归属的一级分类')
  await phone.tap('请选择归属的一级分类')
  await phone.tap('确定')
  await phone.tap('保存')
  await phone.sees('分类名称不能为空')
  await phone.type('分类名称', '手作')
  await phone.tap('是否显示')
  await phone.tap('保存')
  await phone.tapsAgain()
  await phone.until(own)
  expect(own()).toMatchObject({ parent: wide.id, isHidden: true, isOff: false })

  await phone.arrives(TREE)
  // The two tries with a missing field and the repeated tap have added no request of their own.
  expect(phone.asked('app_admin.cat_edit')).toHaveLength(1)
  await phone.tap(wide.name)
  await phone.tap('编辑手作')
  await phone.sees('编辑分类')
  await phone.type('分类名称', '手作工坊')
  await phone.tap('保存')
  await phone.arrives(TREE)
  await phone.sees('手作工坊')
  expect(own()).toMatchObject({ parent: wide.id })

  // 手作工坊 is still below this category, so the deletion is refused; the child has to go first.
  await phone.tap(`删除${wide.name}`)
  await phone.tap('删除')
  await phone.sees('请先删除该分类的下级分类')
  await phone.tap('取消')
  await phone.tap('删除手作工坊')
  await phone.tap('删除')
  await phone.misses('手作工坊')
  expect(own()).toBeUndefined()
})

test('a category that was saved without an answer is there once, whatever is changed before the next try', async () => {
  const phone = await visit(TREE, { as: 'owner' })
  const before = phone.world.goods.mall.categories.length
  await phone.tap('新增分类')
  await phone.type('请输入分类名称', '徽章')
  phone.timeFlies()
  phone.behaves('app_admin.cat_edit', 'lost')
  await phone.tap('保存')
  await phone.sees('不会重复新增')
  phone.recovers('app_admin.cat_edit')
  await phone.type('请输入分类名称', '徽章周边')
  await phone.tap('保存')
  await phone.sees('您之前提交的内容已保存')
  await phone.tap('确定')
  await phone.back()
  await phone.tap('离开')
  await phone.arrives(TREE)
  await phone.sees('徽章')
  // The second try carries another name, yet the count grows by one: 徽章 was stored by the lost
  // save, and 徽章周边 must not join it.
  expect(phone.world.goods.mall.categories).toHaveLength(before + 1)
})
