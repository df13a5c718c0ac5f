/*
 * Visits the first page of the shop's desk: its counts, its figures for today and its refusal of
 * people without rights.
 */
import { expect, test, vi } from 'vitest'
import { dayStart, SECOND } from '@/domain/dates'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const PAGE = '/pages/app_admin/index/index'

test('the shop’s desk tells what waits, and leads there', async () => {
  // Two purchases are made in the world, hence the 2 beside 待发货.
  const phone = await visit(PAGE, { as: 'owner', world: (world) => void [buy(world), buy(world)] })
  const { applications } = phone.world
  await phone.sees('待发货 2')
  await phone.tap('待发货')
  await phone.arrives('/pages/app_admin/order/order')
  await phone.until(() => phone.element.querySelectorAll('.desk-list article').length === 2)
  await phone.back()

  const count = applications.all().length
  await phone.sees(`审核 ${count}`)
  // Decided behind the page's back, so the count falls by one only if the page asks again on
  // return.
  applications.decide(applications.all()[0], 1, {})
  await phone.tap('设置')
  await phone.arrives('/pages/app_admin/setting/setting')
  await phone.tap('首页')
  await phone.sees(`审核 ${count - 1}`)
})

test('after midnight "今日" is the new day', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  // Counts the different start days that were asked for, not the requests.
  const days = () => new Set(phone.asked('app_admin.table').map(({ date_start }) => date_start)).size
  await phone.until(() => days() === 1)
  // Only Date is replaced; timers keep running, so the page can notice the new day by itself.
  vi.useFakeTimers({ toFake: ['Date'], now: dayStart(Date.now(), 1) + 2 * SECOND })
  await phone.until(() => days() === 2)
})

test('nobody else sees it', async () => {
  const phone = await visit(PAGE, { as: 'newcomer' })
  await phone.sees('您没有管理权限')
  expect(phone.text()).not.toContain('待发货')
  expect(phone.asked('app_admin.table')).toHaveLength(0)
})
