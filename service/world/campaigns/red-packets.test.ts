/*
 * Checks the walls of red packets, from joining and bringing friends to fetching what was opened.
 * `claim` and `wallOf` use the same request, which joins only with `is_open`; `fission.unite`
 * opens a further packet and `fission.log` lists the opened ones. Most tests go through requests,
 * while the one on ordering sets up its walls directly in the world. Time is moved by hand,
 * because cash, reminders and expiry depend on it.
 */
import { expect, test } from 'vitest'
import { letCrowdPlay } from '../../busy/campaigns'
import { openShop, type Shop } from '../../test-shop'
import type { Account } from '../people/accounts'
import { removePerson } from '../removal'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const claim = ({ ask }: Shop, as: Account, invite_user_id = 0, attempt = '') =>
  ask('fission.activity', { activity_id: 1, is_open: 1, invite_user_id }, { as, attempt })
const wallOf = async ({ ask }: Shop, as: Account) => (await ask('fission.activity', {}, { as })).data
/**
 * In the order of the rewards: -1 for one not opened yet, 0 for one opened but still to be paid or
 * ordered, 1 for one its owner has.
 */
const states = async (shop: Shop, as: Account) =>
  (await wallOf(shop, as)).rewards.map(({ is_exchange }: { is_exchange: number }) => is_exchange)

test('everybody joins once, and nobody helps themselves', async () => {
  const shop = openShop()
  const { me, other, ask } = shop
  // Reading by GET doesn't join, even with `is_open`, so there is no wall yet and its id is 0.
  expect((await ask('fission.activity', { is_open: 1 }, { method: 'GET' })).data.activity_log_id).toBe(0)
  const before = me.purse.beans
  const first = await claim(shop, me, me.id, 'once')
  expect(first.data.invite_user).toBeUndefined()
  // The same attempt gets the same reply instead of a refusal; without it, the next claim counts
  // as a second try and is refused.
  expect(await claim(shop, me, me.id, 'once')).toEqual(first)
  expect((await claim(shop, me)).msg).toBe('您已领取过该红包')
  // The amount is shown in hundreds of beans: 0.5 stands for 50. Rounding takes away what the
  // multiplication leaves behind the point.
  expect(me.purse.beans - before).toBe(Math.round(Number(first.data.first_rewards.real_reward) * 100))
  expect((await wallOf(shop, me)).child_user).toEqual([])

  // Whoever comes by a link helps the one who sent it, once.
  await claim(shop, other, me.id)
  // Refused, since this person has a wall already, so the inviter's wall still shows one friend.
  await claim(shop, other, me.id)
  expect((await wallOf(shop, me)).child_user).toHaveLength(1)
  expect((await wallOf(shop, other)).invite_user.nickname).toBe(me.nickname)
})

test('people with two accounts have one wall, which both fill and open', async () => {
  const shop = openShop()
  const { ask, world } = shop
  // The fourth and fifth accounts belong to one person, which the whole test rests on.
  const [, , , big, small] = world.accounts.all
  await claim(shop, big)
  // Invited by the account that never joined itself, and still they land on the wall the other one
  // began.
  for (const friend of world.lottery.crowd.slice(0, 2)) await claim(shop, friend, small.id)
  const walls = [await wallOf(shop, big), await wallOf(shop, small)]
  expect(walls[1]).toEqual(walls[0])
  expect(walls[0].child_user).toHaveLength(2)
  const { activity_log_id } = walls[1]
  const before = small.purse.points
  const unite = async (as: Account) => (await ask('fission.unite', { activity_log_id, reward_id: 12 }, { as })).code
  // The order matters: one account opens the packet, the other is then refused, and the purse is
  // read last. The 100 points go to the account that did the opening.
  expect([await unite(small), await unite(big), small.purse.points - before]).toEqual([0, 1, 100])

  // Seven more make nine friends, as many as the goods need.
  for (const friend of world.lottery.crowd.slice(2, 9)) await claim(shop, friend, big.id)
  await ask('fission.unite', { activity_log_id, reward_id: 15 }, { as: small })
  const log = async (as: Account) => (await ask('fission.log', {}, { as })).data.list
  // Latest first. A packet opened by the person's other account has that account's name in
  // brackets.
  expect((await log(big)).map(({ name }: { name: string }) => name)).toEqual([
    expect.stringContaining('公仔'),
    '积分红包（小号阿蓝）',
    '岚豆红包',
  ])
  const [goods] = await log(big)
  // Either account can look the packet up, but it keeps the account that opened it.
  expect(world.redPackets.ownPacket(big, goods.reward_log_id).person).toBe(small)
  // The goods were set aside for this account and are given up with it, so the packet counts as
  // expired (type 2) long before its seven days are over.
  removePerson(world, small)
  expect((await log(big))[0]).toMatchObject({ type: 2 })
})

test('friends who get the link fill the wall, and every reward arrives', async () => {
  const shop = openShop()
  const { world, me, other, time, ask } = shop
  letCrowdPlay(world)
  await claim(shop, me)
  const { activity_log_id } = await wallOf(shop, me)
  const unite = (reward_id: number) => ask('fission.unite', { activity_log_id, reward_id })
  expect((await unite(12)).msg).toBe('邀请满1位好友即可解锁')
  for (let sent = 0; sent < 5; sent++) world.messenger.send(`plugins/fission/index/index?activity_id=1&invite_user_id=${me.id}`)
  time.now += 2 * MINUTE
  // Friends alone open nothing: nine have come, enough for all rewards, but just the packet from
  // joining is claimed.
  expect(await states(shop, me)).toEqual([1, -1, -1, -1, -1])
  // Ten places, one of them the person's own, leave nine, however often the link is sent.
  expect((await wallOf(shop, me)).child_user).toHaveLength(9)

  // A copy, because the purse itself changes. It is taken after joining, so the beans of the first
  // packet don't blur the sums below.
  const before = { ...me.purse, coupons: world.coupons.of(me.id).length }
  for (const reward of [12, 13, 14, 15]) expect((await unite(reward)).code).toBe(0)
  expect((await unite(12)).msg).toBe('您已领取过该红包')
  // Points and coupon are paid on opening. Cash waits for the desk and goods for an order, so both
  // are still at 0.
  expect(await states(shop, me)).toEqual([1, 1, 1, 0, 0])
  // Just as long as the desk takes, so the cash is due at this very moment.
  time.now += 3 * MINUTE
  expect(await states(shop, me)).toEqual([1, 1, 1, 1, 0])
  const { beans, points } = me.purse
  expect([points - before.points, world.coupons.of(me.id).length - before.coupons]).toEqual([100, 1])
  // The cash packet is paid as beans, a hundred for each unit: 6.66 to 8.88 become 666 to 888.
  expect(beans - before.beans).toBeGreaterThanOrEqual(666)
  expect(beans - before.beans).toBeLessThanOrEqual(888)

  // A second wall fills as well, though most people have one by now.
  await claim(shop, other)
  for (let sent = 0; sent < 3; sent++)
    world.messenger.send(`plugins/fission/index/index?activity_id=1&invite_user_id=${other.id}`)
  time.now += 2 * MINUTE
  expect((await wallOf(shop, other)).child_user).toHaveLength(9)
})

test('a goods is ordered once, and in time', async () => {
  const shop = openShop()
  const { world, me, other, time, ask } = shop
  const campaign = world.redPackets.campaign(1)
  const { crowd } = world.lottery
  const order = async (as: Account) => {
    // Read before the order is sent, so `type` shows how things stood until then: 0 to be ordered,
    // 1 ordered, 2 expired.
    const [entry] = (await ask('fission.log', { status: 'goods' }, { as })).data.list
    const goods_list = [{ id: entry.id, attr: entry.attr, goods_attr_id: entry.attr_id, num: 1 }]
    const list = [{ mch_id: 0, reward_log_id: entry.reward_log_id, goods_list }]
    const address_id = world.addresses.defaultOf(as.id)?.id
    const answer = await ask('fission.order_submit', { form_data: JSON.stringify({ address_id, list }) }, { as })
    return [entry.type, answer.msg]
  }
  for (const [place, person] of [me, other].entries()) {
    const { id } = world.redPackets.join(person, campaign)
    // The first person gets friends 0 to 8, the second 9 to 17. They can't share any, because a
    // friend joins once and so helps one wall.
    for (const friend of crowd.slice(place * 9, place * 9 + 9)) world.redPackets.join(friend, campaign, person)
    world.redPackets.unlock(person, id, 15)
  }
  expect([await order(me), await order(me)]).toEqual([
    [0, '提交成功'],
    [1, '该奖品已领取'],
  ])
  // Goods are kept for seven days and the reminder is due one day before that, so it comes now,
  // and only to the one who hasn't ordered.
  time.now += 6 * DAY
  world.agenda.catchUp()
  const reminders = (person: Account) => world.messages.of(person, 1).filter(({ text }) => text.includes('还未兑换'))
  expect([reminders(me).length, reminders(other).length]).toEqual([0, 1])
  // At seven days exactly the time is up; the last moment no longer counts.
  time.now += DAY
  expect(await order(other)).toEqual([2, '该奖品已超出兑换期限，无法领取'])
})
