/*
 * Checks which favourites the list shows for each status, as series get announced, close, change
 * their audience or have their prizes renewed. Each test opens a shop of its own, alters the world
 * directly and then asks through the endpoints, so lookup and filtering are both covered. Status 0
 * stands for the whole list.
 */
import { expect, test } from 'vitest'
import { saleStates } from '../../../src/domain/draws/series'
import { openShop } from '../../test-shop'

test('a favourite whose series is only announced is neither on sale nor sold out', async () => {
  const { world, me, ask } = openShop()
  // Takes the first series with that status, so the test shop must have one of each, and each of
  // them a box 1.
  const ofState = (state: number) => world.series.find(({ status }) => status === state)!
  const { onSale, soldOut, announced } = saleStates
  for (const series of [onSale, soldOut, announced].map(ofState))
    world.lottery.favourites.add(me, world.lottery.boxes.boxOf(series.id, 1))
  // Turns the rows back into the status of their series, so the expectations below can be written
  // in states.
  const found = async (status: number) => {
    const { data } = await ask('blind_box.collect_box_list', { status })
    return data.map(({ series_id }: { series_id: number }) => world.series.find(({ id }) => id === series_id)!.status)
  }
  // Three in all, but one under each filter: the announced one shows up only here.
  expect(await found(0)).toHaveLength(3)
  expect(await found(onSale)).toEqual([onSale])
  expect(await found(soldOut)).toEqual([soldOut])
})

test('a favourite whose series is not to be had any more stands among all of them, until it is removed', async () => {
  const { world, me, ask, time } = openShop()
  const boxes = world.series.slice(0, 2).map(world.lottery.boxes.openBox)
  for (const box of boxes) world.lottery.favourites.add(me, box)
  // Closing at this very moment already counts as having left, which is why only one of the two is
  // still on sale below.
  boxes[0].series.closesAt = time.now
  // An empty list means the series is for nobody, this person included. It still counts as on
  // sale, and it can still be removed.
  boxes[1].series.only = []
  const found = async (status: number) => (await ask('blind_box.collect_box_list', { status })).data.length
  expect([await found(0), await found(saleStates.onSale), await found(saleStates.soldOut)]).toEqual([2, 1, 0])
  for (const { id, series } of boxes) await ask('blind_box.collect_box_no', { series_id: series.id, box_id: id })
  expect(await found(0)).toBe(0)
})

test('an endless series stays a favourite when its prizes change, though its box is a new one', async () => {
  const { world, me, ask } = openShop()
  const { boxes, pools, favourites } = world.lottery
  const [endless, numbered] = [boxes.seriesOf(3), boxes.seriesOf(1)]
  for (const series of [endless, numbered]) favourites.add(me, boxes.openBox(series))
  // Renewing replaces the open box. The numbered favourite goes with its old box, while the
  // endless one stays and shows what remains in the new box.
  for (const series of [endless, numbered]) pools.renew(series, 1)
  const found = async () => (await ask('blind_box.collect_box_list')).data.map((one: any) => [one.series_id, one.surplus_num])
  expect(await found()).toEqual([[endless.id, boxes.openBox(endless).remain]])
  // The box number doesn't matter for an endless series: boxIn takes the open box whatever the app
  // sends.
  expect((await ask('blind_box.collect_status', { series_id: endless.id, box_id: 1 })).data).toBe(1)
  await ask('blind_box.collect_box_no', { series_id: endless.id, box_id: 1 })
  expect(await found()).toEqual([])
})
