/*
 * Visits the owner's dashboard in a simulated world and compares its figures with the payments
 * that world holds. The tests cover the totals and their filters, the days the chart asks for,
 * what stays on screen when answers are lost, and who is let in.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit } from '../../../../../tests/visit'

const PAGE = '/pages/app_admin/lottery-manage/index/index'

test('the owner comes here from their own page, and sees what came in', async () => {
  const phone = await visit('/pages/user-center/user-center', { as: 'owner' })
  await phone.tap('管理后台')
  await phone.sees('盈亏数据')
  const { payments } = phone.world.turnover
  // Worked out from the payments at each call. Only those that belong to a series count, and
  // hundredths become an amount with two decimals.
  const total = () => {
    const draws = payments().filter(({ series }) => series)
    return (draws.reduce((sum, payment) => sum + payment.total, 0) / 100).toFixed(2)
  }
  await phone.tap('汇总')
  await phone.sees(`销售额 ${total()}`)
  expect(phone.asked('app_admin.all_num').at(-1)).toMatchObject({ date_start: '', date_end: '', timeStatus: 'all', type: '0' })

  await phone.tap('全部')
  await phone.tapOn('.van-picker-column__item', 2)
  await phone.tap('确定')
  // Another play type shows the same amount under another label, so the old wording has to go.
  await phone.misses(`销售额 ${total()}`)
  await phone.sees(`总销售 ${total()}`)
  await phone.tap('查看更多')
  await phone.sees('收起更多')
})

test('the chart asks for its days as they are spoken, and shows another figure of them', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.tap('30日')
  const [first, last] = ['date_start', 'date_end'].map((key) => phone.asked('app_admin.table').at(-1)![key])
  // The month has two digits, but the day has no leading zero: the 7th is sent as 7, not 07.
  expect(first).toMatch(/^\d{4}-\d\d-[1-9]\d?$/)
  expect(last).toMatch(/^\d{4}-\d\d-[1-9]\d?$/)
  await phone.tap('支付金额')
  await phone.tapOn('.van-picker-column__item', 2)
  await phone.tap('确定')
  await phone.sees('支付人数')
})

test('figures that stay, because others are lost, keep their day and their play', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.tap('昨日')
  // Yesterday's figures must have arrived before the servers fail, or there would be nothing to
  // keep.
  await phone.settles()
  phone.behaves('app_admin.all_num', 'unreachable')
  phone.behaves('app_admin.all_num_ykL', 'unreachable')
  await phone.tap('汇总')
  await phone.sees('网络开了会儿小差')
  // The pressed button has to go with the figures still shown, not with the period that was asked
  // for in vain.
  expect(phone.element.querySelector('.desk-period [aria-pressed=true]')?.textContent?.trim()).toBe('昨日')
  await phone.tap('全部')
  await phone.tapOn('.van-picker-column__item', 2)
  await phone.tap('确定')
  await phone.sees('网络开了会儿小差')
  expect(phone.element.querySelector('.figure-panel .desk-control')?.textContent).toContain('全部')
})

test('nobody else sees a figure, and a lost answer can be asked for again', async () => {
  // An empty page to land on, as the refusal leads the visitor home.
  const home = emptyPage('/pages/index/index')
  const buyer = await visit(PAGE, { as: 'collector', pages: [home] })
  await buyer.sees('该帐号无管理员权限')
  expect(buyer.text()).not.toContain('盈亏')
  await buyer.tap('确定')
  await buyer.arrives('/pages/index/index')

  // Lost from the very start, so the page has no earlier figures to fall back on.
  const phone = await visit(PAGE, { as: 'owner', behaves: { 'app_admin.index': 'unreachable' } })
  await phone.sees('加载失败，点击重试')
  phone.recovers('app_admin.index')
  await phone.tap('加载失败')
  await phone.sees('盈亏数据')
})
