/*
 * Checks the pages of a flash sale over time: before it starts, while it runs, after it ends,
 * without an end and without stock. `open` sets the sale relative to the world's clock, so each
 * test states only the distances. The last test covers the list that leads to a sale.
 */
import { expect, test, vi } from 'vitest'
import type { FlashSaleTime } from '../../../service/world/goods/goods'
import { emptyPage, visit, type VisitOptions } from '../../../tests/visit'

const SETTLEMENT = emptyPage('/plugins/flashSale/settlement/settlement')
const SALE = 40_001
const HOUR = 3_600_000

/** Open the page of a goods whose sale runs from one moment to another, counted from now. */
const open = (from: number, to?: number, more: Partial<FlashSaleTime> = {}) =>
  visit(`/plugins/flashSale/saleDetail/saleDetail?id=${SALE}`, {
    as: 'collector',
    pages: [SETTLEMENT],
    world: ({ goods, now }) => {
      const sale = { price: 5900, stock: 3, pieces: 3, from: now() + from, to: to && now() + to, ...more }
      goods.sale.byId(SALE)!.flashSale = sale
    },
  } satisfies VisitOptions)

test('a sale begins and ends by itself, and sells only in between', async () => {
  // Only the listed timers and `Date` are faked. `shouldAdvanceTime` lets the fake clock run along
  // with the real one, so waiting for the page still works. That is why the 30 seconds left after
  // the jump may already read as twenty-something.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'], shouldAdvanceTime: true })
  const phone = await open(60_000, 90_000)
  await phone.sees(/开售时间 [\d-]+ [\d:]+/)
  await phone.tap('去抢购')
  await vi.advanceTimersByTimeAsync(60_000)
  await phone.sees(/距结束 0:00:[23]\d/)
  expect(phone.text()).toContain('活动时间')
  await vi.advanceTimersByTimeAsync(30_000)
  await phone.sees('已结束')
  // After the end the button leads nowhere: the stack still holds one page.
  await phone.tap('去抢购')
  expect(phone.stack()).toHaveLength(1)
})

test('one piece is bought while the sale runs', async () => {
  const phone = await open(-HOUR, 26 * HOUR)
  await phone.sees(/￥59\.00 .*每人限购1件 库存3 /)
  // Hours are not turned into days, so 26 stays 26. The second form allows for the seconds spent
  // opening the page.
  await phone.sees(/距结束 (26:00:00|25:59:5\d)/)
  await phone.tap('去抢购')
  await phone.arrives(SETTLEMENT.path)
  expect(phone.page().$pages.stack().at(-1).options).toEqual({ goods_id: String(SALE) })
})

test('a sale without an end has no times, one without goods sells nothing', async () => {
  const endless = await open(-HOUR)
  await endless.sees('距结束 不限')
  expect(endless.text()).not.toContain('活动时间')
  const empty = await open(-HOUR, HOUR, { stock: 0 })
  await empty.tap('去抢购')
  await empty.sees('库存不足')
})

test('the list leads to each goods, and keeps its rows when it can’t be had anew', async () => {
  const phone = await visit('/plugins/flashSale/index/index')
  const { name } = phone.world.goods.sale.byId(SALE)!
  await phone.tap(name)
  await phone.arrives('/plugins/flashSale/saleDetail/saleDetail')
  // Coming back asks for the list again. This refusal must not empty the rows already shown.
  phone.refuses('panicBuying.list', '稍后再来')
  await phone.back()
  await phone.sees(name)
})
