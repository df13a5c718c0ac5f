/*
 * Checks searching: what is found, what is kept as history and what is shown when nothing matches.
 * The history belongs to the account, so the first test changes accounts on one phone and back
 * again.
 */
import { expect, test } from 'vitest'
import { phone as kit } from '@/kit'
import { visit } from '../../../tests/visit'

const PAGE = '/pages/search/search'

test('what is searched is found as it was typed, and each person finds their own searches again', async () => {
  const phone = await visit(PAGE, { as: 'collector' })
  await phone.sees('热销排行')
  // `%`, `&` and `#` have a meaning in addresses, so the words survive only if they are encoded on
  // their way.
  await phone.type('请输入商品名称', '50% & #1')
  await phone.tap('搜索')
  await phone.sees('半糖50% & #1奶茶铺联名')
  expect(phone.page().finder.list.rows).toHaveLength(1)

  phone.page().clear()
  await phone.sees('历史搜索')
  phone.page().$user.loginByToken(phone.world.accounts.all[1].token)
  // The token alone doesn't say who is logged in; the account has to be loaded before its history
  // can be told apart.
  await phone.page().$store.dispatch('user/info')
  await phone.misses('历史搜索')
  phone.page().$user.loginByToken(phone.world.accounts.all[0].token)
  await phone.page().$store.dispatch('user/info')
  await phone.tap('50% & #1')
  await phone.sees('￥')
  phone.page().clear()
  await phone.tap('清空')
  await phone.tap('确定')
  await phone.misses('历史搜索')
  // Clearing leaves an empty list under the account's id, and the other account has left no entry.
  expect(kit.storage.get('search_history')).toEqual({ [phone.world.accounts.all[0].id]: [] })
})

test('nothing found leads to what is recommended, but not away from a merchant', async () => {
  const phone = await visit(PAGE)
  await phone.type('请输入商品名称', '没有这种东西')
  await phone.tap('搜索')
  await phone.sees('以下是为您推荐的商品')
  await phone.sees('￥')

  const atMerchant = await visit(`${PAGE}?mch_id=11`)
  await atMerchant.type('请输入商品名称', '手办')
  await atMerchant.tap('搜索')
  await atMerchant.sees('抱歉，没有相关商品')
  await atMerchant.misses('以下是为您推荐')
})
