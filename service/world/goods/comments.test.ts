/*
 * Takes one order from payment to receipt and checks that its buyer can comment only after
 * receiving it, and only once. Each request builds on the state left by those before it.
 */
import { expect, test } from 'vitest'
import { HOUR } from '../../../src/domain/dates'
import { buy } from '../../../tests/buy'
import { openShop } from '../../test-shop'

test('who has bought says what they think, once', async () => {
  const { world, time, me, other, ask } = openShop()
  const order = buy(world, { kinds: 2 })
  const photo = world.uploads.add(me, new Blob([], { type: 'image/png' }))
  const [{ id, goods }, unsent] = order.lines
  const said = { id, content: '很喜欢', pic_list: [photo], grade_level: 3, is_anonymous: true }
  const appraise = (as = me, appraisals = [said]) =>
    ask('order.appraise', { order_id: order.id, appraiseData: JSON.stringify(appraisals) }, { as })
  const canAppraise = async () => (await ask('new_order.list', { status: 0, page: 1 })).data[0].action_status.is_show_comment
  expect((await appraise()).code).toBe(1)
  // Refunded before any parcel holds it, this line never counts as having come, even once the
  // order is done.
  world.sales.refund(order, [unsent])
  time.now += HOUR
  world.agenda.catchUp()
  world.parcels.receive(order)
  // The refused attempts must not use up the one chance: a doubled line is turned down before any
  // comment is stored or the order is marked.
  expect([await canAppraise(), (await appraise(other)).code, (await appraise(me, [said, said])).code]).toEqual([1, 1, 1])
  expect(await appraise(me, [{ ...said, id: unsent.id }])).toMatchObject({ code: 1, msg: '商品不存在' })
  expect((await appraise()).code).toBe(0)
  expect([await canAppraise(), (await appraise()).code]).toEqual([0, 1])
  // Comments from the shop's past are dated before its start, so this one is the newest and leads
  // the list.
  const read = await ask('order.appraise', { goods_id: goods.id, status: 0, page: 1 }, { method: 'GET' })
  expect(read.data.list[0]).toMatchObject({ content: '很喜欢', nickname: '匿名用户' })
})
