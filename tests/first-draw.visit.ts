import { expect, test } from 'vitest'
import { visit } from './visit'

test('a visitor finds a series, logs in, draws, and has the prize shipped', { timeout: 60_000 }, async () => {
  const phone = await visit('/pages/home/index', {
    world({ accounts, books, lottery }) {
      const [person] = accounts.all
      books.open(person, { points: 0 })
      lottery.bag.forget(person.id)
    },
  })
  const [person] = phone.world.accounts.all

  await phone.tap('抽赏')
  await phone.tap('关闭')
  await phone.tap(/云朵兔 云端下午茶.*箱/)
  await phone.tap(/^岚×1/)
  await phone.tap('立即登录')
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  await phone.tap('本机号码一键登录')
  await phone.arrives('/plugins/blind_box/lottery/lottery')

  await phone.tap(/^岚×1/)
  await phone.sees('￥59.00')
  await phone.tap('同意协议')
  await phone.tap('立即支付')
  await phone.tap('支付')
  await phone.tap('确认付款')
  await phone.sees('恭喜获得')
  await phone.tap('收下')
  await phone.back()
  await phone.tap('赏袋')
  await phone.arrives('/plugins/blind_box/bag/bag')

  await phone.tap(/共计 \d+ 个赏品/)
  await phone.tap('全选')
  await phone.tap('发货')
  await phone.tap('去发货')
  await phone.sees('漕溪北路')
  await phone.tap('确认发货')
  await phone.sees('申请成功')
  expect(phone.world.lottery.shipments.of(person)).toHaveLength(1)
  expect(phone.world.lottery.bag.lying(person.id)).toEqual([])
})
