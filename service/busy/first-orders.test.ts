/*
 * Fills a new shop with the collector's earlier orders and asks for the lists as the app does.
 * Then it cancels what was made of prizes, receives a prize that was sent, and compares what the
 * lists show with the world behind them.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../../src/domain/endpoints'
import { openShop } from '../test-shop'
import { orderEarlier } from './first-orders'

test('a shop in full swing has something in every list', async () => {
  const { world, me, ask } = openShop()
  orderEarlier(world)
  const lists: [EndpointName, number[]][] = [
    ['new_order.list', [1, 2, 3, 4]],
    ['vexo_shopping_market.shop_list', [2, 3, 4, 6]],
    ['jd.order_list', [1, 2, 3]],
    ['card.list', [2, 3]],
    ['jd.after_sales_list', [1, 3]],
    ['vexo_shopping_market.refund_list', [2]],
  ]
  for (const [name, tabs] of lists)
    for (const status of tabs) {
      // Some endpoints wrap their list in a further `data`, others answer with the list itself.
      const { data } = await ask(name, { status, page: 1 })
      expect((data.data ?? data).length, `${name} ${status}`).toBeGreaterThan(0)
    }

  // What was made of prizes becomes prizes again.
  const before = world.lottery.bag.lying(me.id).length
  // Each entry is sent back whole as the request. `orderEarlier` advanced two goods, so two
  // cancelled entries follow.
  for (const waiting of (await ask('jd.order_list', { status: 1 })).data) await ask('jd.cancelle_order', waiting)
  expect((await ask('jd.user_avdance_order', { month: '2026-10' })).data).toMatchObject([{ is_cancel: 1 }, { is_cancel: 1 }])
  const spent = world.journal.read('advancement', { by: me }).flatMap(({ what }) => what.taken.pieces)
  // The bag regains as many pieces as both advancements had taken, counted from before the
  // cancelling.
  expect(world.lottery.bag.lying(me.id)).toHaveLength(before + spent.length)

  // Prizes out of the bag stand among the orders, and are received like them.
  const isPrize = ({ sign }: { sign: string }) => sign === 'blind_box'
  const { data: sent } = await ask('new_order.list', { status: 3, page: 1 })
  const { id, detail } = sent.find(isPrize)
  const [piece] = world.lottery.shipments.of(me)[0].taken.pieces
  expect(detail[0].goods.name).toBe(piece.prize.name)
  // A prize on its way can't be cancelled, only received. Once confirmed it stands under status 4,
  // which the last line checks.
  expect(await ask('order.cancel', { id })).toMatchObject({ code: 1 })
  expect(await ask('order.confirm', { id })).toMatchObject({ code: 0 })
  // The choice stands with the goods, in the order and on its parcel.
  const bought = sent.find((order: any) => !isPrize(order))
  const [line] = world.sales.own(me, bought.id).lines
  const names = [bought.detail[0], bought.detailExpress[0].expressRelation[0].orderDetail].map(({ goods }) => goods.name)
  expect(names).toEqual(Array(2).fill(`${line.name} ${line.options}`))
  expect((await ask('new_order.list', { status: 4, page: 1 })).data.some(isPrize)).toBe(true)
})
