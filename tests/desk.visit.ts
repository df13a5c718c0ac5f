/*
 * Plays one long story through the merchant's phone: new boxes for a series, an order sent,
 * another refunded, beans paid out, and at last the turnover. What the buyers do goes straight
 * into the phone's world, and the test watches the same objects there to learn when a tap has
 * taken effect. Later steps need what earlier ones left behind.
 */
import { expect, test } from 'vitest'
import { inYuan } from '@/domain/money/money'
import { buy } from './buy'
import { visit } from './visit'

test('the owner runs the whole shop from the phone, and the buyers meet it', async () => {
  const phone = await visit('/pages/user-center/user-center', { as: 'owner' })
  const { world } = phone
  const { lottery, bank, sales, claims, cashOuts, turnover } = world
  const [series] = world.series
  const [buyer] = world.accounts.all

  // Other prizes, and boxes that hold them.
  await phone.tap('管理后台')
  await phone.sees('盈亏数据')
  await phone.tap('盲盒管理')
  await phone.tap(`更多操作：${series.name}`)
  await phone.tap('编辑')
  await phone.tap('绑定赏种')
  await phone.tap('编辑')
  await phone.type('总库存', '22')
  await phone.tap('保存并生成箱子列表')
  await phone.tap('确认')
  await phone.sees('箱子ID')
  const box = lottery.boxes.boxOf(series.id, 1)
  expect(box.size).toBe(100)

  // Somebody draws from them, and orders goods.
  const before = turnover.payments().reduce((sum, { total }) => sum + total, 0)
  lottery.buy(buyer, box, 10)
  expect(box.remain).toBe(90)
  const [kept, returned] = [buy(world), buy(world, { from: 'market' })]

  // One order leaves, the other comes to nothing.
  await phone.back()
  await phone.tap('首页')
  await phone.tap('订单')
  await phone.type('订单号', kept.no)
  await phone.tap('搜索')
  await phone.tap('发货')
  await phone.tap('请选择')
  await phone.tap('确定')
  await phone.tap('获取面单')
  // While nothing has been asked the length is 0 and the wait goes on, so shipping is confirmed
  // only after the waybill was requested.
  await phone.until(() => phone.asked('app_admin.order_waybill').length)
  await phone.tap('确认发货')
  await phone.until(() => kept.state === 'sent')
  await phone.arrives('/pages/app_admin/order/order')
  await phone.tap(`订单 ${kept.no}`)
  await phone.sees('复制地址')
  await phone.tap('云鹿速运')
  await phone.sees('物流状态:待揽收')
  await phone.back()
  await phone.back()
  claims.ask(returned, returned.lines, { kind: 'refund', reason: '不想要了' })
  await phone.arrives('/pages/app_admin/order/order')
  await phone.tap('售后')
  await phone.type('订单号', returned.no)
  await phone.tap('搜索')
  await phone.tap('处理售后')
  await phone.tap('同意')
  await phone.tap('确认')
  await phone.until(() => returned.state === 'closed')
  expect(bank.isRefunded(returned.no)).toBe(true)

  // Beans are paid out.
  await phone.back()
  // The same object is watched through both steps: its state is 1 after the approval and 2 after
  // the payout.
  const [application] = cashOuts.all().filter(({ kind }) => kind === 'blind_box')
  await phone.tap('退豆申请')
  await phone.tap('通过')
  await phone.tap('确认')
  await phone.until(() => application.state === 1)
  await phone.tap('待打款')
  await phone.tap('打款')
  await phone.tap('确认')
  await phone.until(() => application.state === 2)

  // And the figures tell of all this.
  await phone.back()
  await phone.tap('汇总')
  const payments = turnover.payments()
  // Only payments with a series count here, earlier ones included; orders of goods stay out.
  const drawn = payments.filter((payment) => payment.series).reduce((sum, { total }) => sum + total, 0)
  await phone.sees(`销售额 ${inYuan(drawn)}`)
  const all = payments.reduce((sum, { total }) => sum + total, 0)
  // Ten draws and the two latest orders make up the whole increase since the first sum. The
  // refunded order still counts in full: a refund takes nothing off the payments.
  expect(all - before).toBe(10 * series.price + sales.all.slice(-2).reduce((sum, { payments: [one] }) => sum + one.price.due, 0))
})
