/*
 * Follows a prize from the records through its exchange at the checkout and back, where it is
 * marked as exchanged. The draw is made in the world beforehand, so the page starts with a prize
 * in its list.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/plugins/pond/prize/prize'

test('a goods is on its way home after a few taps, and then says so', async () => {
  const phone = await visit(PAGE, {
    as: 'collector',
    world({ accounts, nineGrids, rewards }) {
      const grid = nineGrids.grid(1)
      // Prizes without a `styleId` get no chance, so goods are all that can be drawn, and the tab
      // 红包 stays empty at the end.
      for (const prize of grid.prizes) prize.chance = prize.styleId ? 5000 : 0
      rewards.give(accounts.all[0], [{ kind: 'draw', amount: 1, id: 1 }], '')
      nineGrids.drawAll(accounts.all[0], grid)
    },
  })
  await phone.tap('商品')
  await phone.tap('立即兑换')
  await phone.sees('￥0.00')
  await phone.tap('提交订单')
  await phone.tap('确定')
  await phone.sees('订单提交成功')
  await phone.back()
  await phone.sees('已兑换')
  expect(phone.asked('pond.prize').at(-1)).toMatchObject({ status: 'goods', page: '1' })
  await phone.tap('红包')
  await phone.sees('暂无中奖记录')
})
