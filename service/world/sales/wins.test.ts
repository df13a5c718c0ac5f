/*
 * Takes goods that were won in three ways through the checkout of a test shop, and checks that
 * each win is had once. Each entry of the table wins a piece in a fresh shop and gives back the
 * submit endpoint, the fields that name the win there and the piece, so one test body serves all
 * of them. Its steps build on each other: order, repeat, give up, order again, let the parcel
 * leave. The second test follows the stock of a ring prize through drawing and the removal of its
 * winner.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop, type Shop } from '../../test-shop'
import type { Pieces } from '../goods/stock'
import { boards } from '../people/messages'
import { removePerson } from '../removal'

/** Each way to win a goods: gives how its winner names it in the checkout. */
const ways: Record<string, (shop: Shop) => { submit: EndpointName; named: object; piece: Pieces }> = {
  'at the ring'({ world, me }) {
    const { nineGrids, rewards } = world
    // The non-null find two lines down needs a draw that holds a piece, so a prize with a style
    // gets a high chance and 500 draws are given.
    nineGrids.grid(1).prizes.find(({ styleId }) => styleId)!.chance = 1000
    rewards.give(me, [{ kind: 'draw', amount: 500, id: 1 }], '')
    const { id: pond_id, piece } = nineGrids.drawAll(me, nineGrids.grid(1)).find((draw) => draw.piece)!
    return { submit: 'pond.order_submit', named: { pond_id }, piece: piece! }
  },
  'on the wall'({ world, me }) {
    const { redPackets, lottery } = world
    const campaign = redPackets.campaign(1)
    const { id } = redPackets.join(me, campaign)
    for (const friend of lottery.crowd.slice(0, 9)) redPackets.join(friend, campaign, me)
    const { id: reward_log_id, piece } = redPackets.unlock(me, id, 15)
    return { submit: 'fission.order_submit', named: { reward_log_id }, piece: piece! }
  },
  'by a print'({ world }) {
    const [{ code, token, piece }] = world.vouchers.all
    return { submit: 'exchange.exchange_submit', named: { code, token }, piece }
  },
}

test.each(Object.keys(ways))('what was won %s can be had, once, whatever the shop does with the goods', async (way) => {
  const shop = openShop()
  const { world, me, ask } = shop
  const { submit, named, piece } = ways[way](shop)
  const { goods, style } = piece
  const address = world.addresses.defaultOf(me.id)!
  // The ordinary order below uses up this limit of one, so the win is asked for by somebody who
  // has already bought all they may.
  goods.limit = 1
  const before = goods.stock
  world.sales.order(me, { seller: 'mall', pieces: [{ goods, style, count: 1 }], address, outside: true })
  const sold = goods.stock
  Object.assign(goods, { withdrawn: true, deleted: true, sellsTo: 1, least: 2, delivery: 'city', noDeliveryTo: [''] })
  style.stock = 0
  // The piece keeps its own reference to the style, so its stock can still be read when the goods
  // no longer lists it.
  goods.styles = []

  const form_data = JSON.stringify({ address_id: address.id, list: [{ mch_id: 0, ...named }] })
  const order = () => ask(submit, { form_data }, { total: '0.00' })
  // Only the first match is replaced: 'exchange.exchange_submit' becomes
  // 'exchange.exchange_preview'.
  const preview = submit.replace('submit', 'preview') as EndpointName
  expect((await ask(preview, { form_data })).data).toMatchObject({ total_price: '0.00' })
  expect((await order()).msg).toBe('提交成功')
  expect((await order()).msg).toBe('该奖品已领取')
  // The ordinary order took one from the stock; the win took none, or the style would stand at -1.
  expect([before - sold, style.stock]).toEqual([1, 0])

  // Who gives it up before it leaves has it to come again. What has left has been had.
  world.sales.refund(world.sales.of(me)[0])
  expect(world.messages.of(me, boards.system)[0].text).toContain('可重新兑换')
  // Giving up a win puts nothing on the shelf, since nothing was taken from there for it.
  expect(style.stock).toBe(0)
  expect((await order()).msg).toBe('提交成功')
  const [last] = world.sales.of(me)
  // A day later the parcel has left. The refund then no longer frees the win: a line that doesn't
  // stay keeps it ordered, even in a closed order.
  shop.time.now += 24 * 3_600_000
  world.agenda.catchUp()
  expect(last.parcels).toHaveLength(1)
  world.sales.refund(last)
  expect((await order()).msg).toBe('该奖品已领取')
})

test('the ring gives no goods that is not there, and takes it off the shelf when it does', async () => {
  const { world, me, ask, time } = openShop()
  const grid = world.nineGrids.grid(1)
  const prize = grid.prizes.find(({ name }) => name === '徽章套装')!
  prize.chance = 500
  const { style } = world.goods.byStyle(prize.styleId!)!
  const shown = async () => (await ask('pond.index', { id: 1 })).data.list.find(({ id }: { id: number }) => id === prize.id)
  const won = () => {
    world.rewards.give(me, [{ kind: 'draw', amount: 499, id: 1 }], '')
    return world.nineGrids.drawAll(me, grid).filter((draw) => draw.prize === prize).length
  }
  style.stock = 3
  expect(await shown()).toMatchObject({ stock: 3, origin_stock: 10 })
  // The elements are evaluated from left to right, so the stock is read after both rounds: three
  // wins empty it, and the next 499 draws give none.
  expect([won(), won(), style.stock]).toEqual([3, 0, 0])
  expect(await shown()).toMatchObject({ stock: 0 })
  time.now += 24 * 3_600_000
  expect(won()).toBe(0)
  // Whoever leaves needs none of them.
  removePerson(world, me)
  // The three that were won but never ordered go back on the shelf with their winner's removal.
  expect(style.stock).toBe(3)
})
