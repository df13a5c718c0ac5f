/*
 * Plays two visits from the home page on, tapping what a person reads and waiting for what the
 * screen answers. The first starts without a login: tapping a draw leads through the login and
 * back to the lottery, then through payment, the bag and shipping. It ends by looking into the
 * world behind the service. The second puts a coupon into the store itself and follows which
 * message comes up at which moment.
 */
import { expect, test } from 'vitest'
import { visit } from './visit'

test('a visitor finds a series, logs in, draws, and has the prize shipped', { timeout: 60_000 }, async () => {
  const phone = await visit('/pages/home/index', {
    world({ accounts, books, lottery }) {
      // This is the same account that the login by phone number is expected to reach, so the
      // shipment below can be looked up under it.
      const [person] = accounts.all
      books.open(person, { points: 0 })
      lottery.bag.forget(person)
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
  // The message on the screen is not proof enough: the world must hold one shipment, and nothing
  // may be left in the bag.
  expect(phone.world.lottery.shipments.of(person)).toHaveLength(1)
  expect(phone.world.lottery.bag.lying(person.id)).toEqual([])
})

test('somebody new closes one thing before the first box; what else there is to say comes when they rest, and when they are back', async () => {
  const phone = await visit('/pages/home/index', { as: 'newcomer', storage: { newcomer_tips: true } })
  const list = [{ name: '新人见面礼', type: 2, sub_price: '5' }]
  phone.page().$store.dispatch('page/actionSetCoupon', { list, type: 'register' })
  await phone.tap('去使用')
  await phone.arrives('/pages/index/index')
  await phone.tap(/云朵兔 云端下午茶.*箱/)
  await phone.sees('全收')
  // The order matters: the tutorial has to be absent first, and then come by itself while nobody
  // taps.
  await phone.misses('跳过教程')
  await phone.sees('跳过教程')
  await phone.tap('跳过教程')
  await phone.back()
  await phone.tap('查看活动')
})
