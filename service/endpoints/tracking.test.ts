/*
 * Follows a bought parcel through the tracking endpoint, asking as its receiver and as somebody
 * else, with right and wrong details.
 */
import { expect, test } from 'vitest'
import { MINUTE } from '../../src/domain/dates'
import { buy } from '../../tests/buy'
import { openShop } from '../test-shop'

test('the way of a parcel is told to whoever gets it, by its number and their name', async () => {
  const { world, time, me, ask } = openShop()
  const [, stranger] = world.accounts.all
  const order = buy(world, { from: 'market' })
  // The clock moves first and the agenda then catches up with it; the parcels are read only after
  // both.
  time.now += 3 * MINUTE
  world.agenda.catchUp()
  const [{ no, carrier }] = order.parcels
  const track = (more: object, as = me) => ask('question.express', { express: carrier.code, express_no: no, ...more }, { as })
  const { mobile, name } = order.address!
  const { data } = await track({ mobile })
  expect(data).toMatchObject({ order: { express: carrier.name, express_no: no }, express: { status_text: '运输中' } })
  expect(data.express.list.length).toBeGreaterThan(1)
  expect(data.express.list[0].time > data.express.list.at(-1).time).toBe(true)
  expect((await track({ customer_name: name })).data.express).toBeTruthy()
  // A wrong number from the buyer and the right one from a stranger both get an empty way, not an
  // error.
  for (const refused of [await track({ mobile: '13900000000' }), await track({ mobile }, stranger)])
    expect(refused.data.express).toBe('')
})
