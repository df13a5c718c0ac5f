/*
 * Follows invitations from the friend's first login to the rewards of both sides. The friend logs
 * in with the inviter's id and a campaign id, and then the answers, purses, coupons and messages
 * are compared. Campaign 1 rewards the login and pays points for later draws, while campaign 2
 * waits for a purchase.
 */
import { expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'
import type { Account } from '../people/accounts'
import { boards } from '../people/messages'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
const nobody = { token: '' } as Account

/** Logs in with a number, as somebody whom a link has brought. */
async function arrive({ ask, world, time }: Shop, mobile: string, share_user_id: number, invite_id: number) {
  time.now += MINUTE
  await ask('app_api.send_code', { mobile }, { as: nobody })
  const form = { mobile, code: '123456', share_user_id, share_type: 'invite', invite_type: 0, invite_id }
  const { data } = await ask('app_api.code_login', form, { as: nobody })
  return { data, person: world.accounts.byId(data.user_id) as Account }
}
const comeTo = async ({ ask }: Shop, invite_id: number) => (await ask('invite_new.invite_data', { invite_id })).data

test('only somebody new counts, once, and both get what was promised', async () => {
  const shop = openShop()
  const { me, other, world } = shop
  const before = me.purse.points
  const { data, person } = await arrive(shop, '13911112222', me.id, 1)
  expect(data).toMatchObject({ share_success: 1, share_data: { new_eward_type: 0, new_reward: '[{"value":"5","num":2}]' } })
  // Two of the invitation beside the one that everybody gets.
  expect(world.coupons.of(person.id).map(({ kind }) => kind.id)).toEqual([2, 2, 2])
  expect(me.purse.points - before).toBe(200)

  // None of these logins adds to the list below: a number that has registered already can't be
  // invited again, id 0 names no inviter, and campaign 4 ended long before the shop opened.
  expect((await arrive(shop, '13911112222', other.id, 1)).data.share_success).toBeUndefined()
  await arrive(shop, '13800000002', me.id, 1)
  await arrive(shop, '13911113333', 0, 1)
  await arrive(shop, '13911114444', me.id, 4)
  expect(await comeTo(shop, 1)).toMatchObject([{ nickname: `新朋友${person.id}`, status: '2', recommend_reward: 200 }])
})

test('a reward for an order waits for the first one', async () => {
  const shop = openShop()
  const { me, world } = shop
  const { data, person } = await arrive(shop, '13911112222', me.id, 2)
  expect([data.share_success, (await comeTo(shop, 2))[0].status]).toEqual([undefined, '1'])
  // Taken after the login, so that whatever registering brings isn't counted as the reward for the
  // order.
  const [coupons, { points }] = [world.coupons.of(me.id).length, person.purse]
  const box = world.lottery.boxes.openBox(world.lottery.boxes.seriesOf(3))
  // Buys twice to show that the reward comes once: the first purchase marks the invitation as
  // kept, and settling skips it from then on.
  for (let times = 0; times < 2; times++) world.lottery.buy(person, box, 1)
  expect((await comeTo(shop, 2))[0].status).toBe('2')
  expect([world.coupons.of(me.id).length - coupons, person.purse.points - points]).toEqual([1, 300])
  // The friend hears of it, though the login is long past.
  expect(world.messages.of(person, boards.activity)[0].text).toContain('“好友首单礼”新人礼，奖励已到账：积分x300')
  const news = async () => (await shop.ask('user.user_info', {}, { as: person })).data.share_data
  // Reading the news marks it as told, so the second request finds none.
  expect([await news(), await news()]).toEqual([{ new_eward_type: 1, new_reward: 300 }, undefined])
})

test("a friend's draws bring points for a while", async () => {
  const shop = openShop()
  const { me, world, time, ask } = shop
  const { person } = await arrive(shop, '13911112222', me.id, 1)
  // Read after the arrival, which has already brought the inviter 200 points.
  const before = me.purse.points
  const box = world.lottery.boxes.openBox(world.lottery.boxes.seriesOf(3))
  world.lottery.buy(person, box, 3)
  // The rebate ends as soon as 30 full days have passed since the invitation, so this moment is
  // already too late. The 3 earlier draws bring 3 * 5 = 15 points, the 5 later ones nothing.
  time.now += 30 * DAY
  world.lottery.buy(person, box, 5)
  expect(await ask('invite_new.invite_profit_data', { invite_id: 1 })).toMatchObject({
    count: 15,
    data: [{ pay_count: 3, reward: 15 }],
  })
  expect(me.purse.points - before).toBe(15)
})
