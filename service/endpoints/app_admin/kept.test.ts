import { beforeEach, describe, expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop, type Shop } from '../../test-shop'
import type { Account } from '../../world/people/accounts'

/** What the merchant takes away or changes, and what becomes of that which people have of it. */

const QUEUE = 9
const MULTIPLIED = 10
const GIFTS = 2

let { world, me, other: owner, ask }: Shop = openShop()
let buyer: Account
beforeEach(() => {
  ;({ world, me, other: owner, ask } = openShop())
  buyer = world.accounts.all[1]
})

const desk = (name: EndpointName, data: object = {}, method?: string) => ask(name, data, { as: owner, method })
const series = (id: number) => desk('app_admin.series_edit', { id }, 'GET')
const change = async (id: number, changes: object) => {
  const { series_info } = await series(id)
  return desk('app_admin.series_edit', { series_info: { ...series_info, ...changes } }, 'POST')
}
const boxAt = (id: number, of: number) => world.lottery.boxes.boxOf(of, id)

/** Makes all boxes anew, perhaps from other rows of the pool. */
async function makeAnew(id: number, rows = (all: any[]) => all) {
  const { bind_kinds } = await series(id)
  const { bind_kinds_id } = await desk('app_admin.bind_kinds', { id, type: 2, bind_kinds: rows(bind_kinds) })
  return desk('app_admin.load_boxes', { id, bind_kinds_id })
}

describe('a new box has nothing of the one whose number it gets', () => {
  const lastBoxGoes = async (id: number) => {
    const number = world.lottery.boxes.numbers(world.lottery.boxes.seriesOf(id)).at(-1)!
    await desk('app_admin.delete_all_boxes', { ids: [boxAt(number, id).no] })
    await desk('app_admin.load_boxes', { id, add_boxes_num: 1 })
  }
  const fewerAndMore = async (id: number) => {
    const { series_info } = await series(id)
    for (const boxes_num of ['1', series_info.boxes_num]) {
      await change(id, { boxes_num })
      await makeAnew(id)
    }
  }
  const endlessAndBack = async (id: number) => {
    const { series_info } = await series(id)
    for (const play_id of ['10', series_info.play_id]) await change(id, { play_id })
  }

  test.each([
    ['deleted and added', lastBoxGoes],
    ['fewer, and then more', fewerAndMore],
    ['endless, and back', endlessAndBack],
  ])('%s', async (_, remake) => {
    for (const id of [GIFTS, QUEUE, MULTIPLIED]) {
      const last = () => boxAt(world.lottery.boxes.numbers(world.lottery.boxes.seriesOf(id)).at(-1)!, id)
      world.lottery.draws.draw({ person: buyer, box: last(), count: 40, paid: 100 })
      await remake(id)
      const box = last()
      expect([box.drawn, box.remain, world.lottery.draws.ofBox(box)]).toEqual([0, box.size, []])
      for (const pledge of box.series.pledges) expect(world.lottery.pledges.leftOf(box, pledge)).toBe(pledge.pieces)
      const { won } = world.lottery.draws.draw({ person: me, box, count: box.size, paid: 100 })
      const gifts = box.prizes.filter(({ gift }) => gift)
      // Whoever pays for all of it gets all that comes with it.
      expect(
        won
          .filter(({ reason }) => reason === 'gift')
          .map(({ prize }) => prize.tier)
          .sort(),
      ).toEqual(gifts.map(({ tier }) => tier).sort())
    }
  })
})
