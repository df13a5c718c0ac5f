/*
 * Takes back a present that is on its way, first against a refusal and then for good, and follows
 * it into the list of cancelled ones.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../tests/visit'

test('a present on its way is taken back, and stands with the cancelled ones', async () => {
  const phone = await visit('/plugins/transferInfo/index', { as: 'collector' })
  const [me] = phone.world.accounts.all
  const lying = () => phone.world.lottery.bag.lying(me.id).length
  const before = lying()
  await phone.sees(/你向.+发送了一笔商品转赠 商品明细： .+ 数量X1/)
  phone.refuses('transfer.close_send_bags', '该转赠已处理，请刷新')
  await phone.tap('取消转赠')
  await phone.sees('该转赠已处理，请刷新')
  phone.recovers('transfer.close_send_bags')
  await phone.tap('取消转赠')
  await phone.sees('已取消转赠，赏品已回到赏袋')
  await phone.sees('暂无数据')
  // The refused try has returned nothing, so exactly one piece is back.
  expect(lying()).toBe(before + 1)
  await phone.tap('已取消')
  await phone.sees('发送了一笔商品转赠')
  // What is cancelled can't be cancelled again.
  expect(phone.element.querySelector('article button')).toBeNull()
  await phone.tap('上一个月')
  await phone.sees('暂无数据')
})
