/*
 * Buys boxes in a prepared world, opens each series from the page of unopened boxes and ends at
 * the purchase records. An order made on the way counts towards the later numbers, so the steps
 * depend on their order.
 */
import { expect, test } from 'vitest'
import type { World } from '../../../../service/world'
import { visit } from '../../../../tests/visit'

const PACK = 5

/**
 * An unpaid order is moved back by 3,600,000 ms, one hour, so that the records show it as timed
 * out.
 */
function buy({ accounts, lottery, series }: World, id: number, pay = true): void {
  const wanted = series.find((one) => one.id === id)!
  const choice = { kind: 'chances', series: wanted, count: 5, times: 1, coupon: 0, usePoints: false } as const
  const order = lottery.orders.create(accounts.all[0], choice)
  if (pay) lottery.orders.pay(order, 'cash')
  else order.madeAt -= 3_600_000
}

test('boxes that were bought and not opened lead to their series, and to what was paid for them', async () => {
  const app = await visit('/pages/user-center/my-blind-box/my-blind-box', {
    as: 'collector',
    world(world) {
      for (const id of [1, 3, PACK]) buy(world, id)
      buy(world, 1, false)
    },
  })
  // The names follow the order of the world's series, not of the ids, and `pages` has to match
  // that order.
  const names = [...app.world.series].filter(({ id }) => [1, 3, PACK].includes(id)).map(({ name }) => name)
  const pages = ['lottery/lottery', 'lottery/lottery-wuxian', 'lottery/lottery']
  for (const [place, name] of names.entries()) {
    await app.tap(name)
    await app.arrives(`/plugins/blind_box/${pages[place]}`)
    await app.sees('岚×1')
    expect(app.text()).not.toContain('已撤下')
    await app.back()
  }
  await app.sees('剩余盲盒个数:5')
  await app.tap(names[0])
  await app.arrives('/plugins/blind_box/lottery/lottery')
  buy(app.world, 1)
  await app.back()
  await app.sees('剩余盲盒个数:10')
  await app.tap('盲盒购买记录')
  await app.sees('支付超时')
  // Three paid orders from the start and one made on the way: 3 + 1 = 4, without the unpaid one.
  expect(app.text().match(/已支付/g)).toHaveLength(4)
  await app.tap('复制订单编号')
  await app.sees('复制成功')
})
