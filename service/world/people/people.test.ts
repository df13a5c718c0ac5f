/*
 * Plays people with several accounts against a test shop, to see that whatever is given once goes
 * to a person and not to an account. One test lets a cheat act at random and compares what was
 * given with fixed limits; the others follow single cases: numbers that change hands, accounts
 * without a phone, the conversion of points, crowds of numbers, and taking part with a second
 * account. The calls go through the shop's endpoints, while `world` is used to prepare accounts
 * and to look at what came of it. Each test opens a shop of its own, so nothing carries over.
 */
import { expect, test, vi } from 'vitest'
import { codes } from '../../../src/domain/api-response'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop, type Shop } from '../../test-shop'
import { isGift } from '../books'
import type { Account } from './accounts'

const nobody = { token: '' } as Account
const HOST = 10_001
const FREE_COUPON = 1

/** All that can be had for nothing on one day, by the title under which it is given. */
function countGifts({ world }: Shop): Map<string, number> {
  const gifts = new Map<string, number>()
  const add = (what: string, amount: number) => gifts.set(what, (gifts.get(what) ?? 0) + amount)
  // A gift counts with its amount, under its title and purse. A conversion counts as one, however
  // much it brings, because what matters is how often it happens.
  world.books.onEntry(({ kind, title, purse, amount }) => {
    if (isGift({ kind })) add(`${title} ${purse}`, amount)
    if (kind === 'conversion' && amount > 0) add(title, 1)
  })
  // Coupons that the accounts held before the counting began. They are left out if they are
  // reported as given later on.
  const begun = new Set(world.accounts.all.flatMap(({ id }) => world.coupons.of(id)))
  world.coupons.onGiven((coupon) => void (begun.has(coupon) || add(coupon.kind.name, 1)))
  return gifts
}

/** Somebody with some phone numbers, and as many WeChat and Apple accounts as they like. */
function cheat(shop: Shop, mobiles: string[]) {
  const { ask, world, random } = shop
  const mine: Account[] = []
  // An empty list gives undefined in spite of the type, which is why `arrive` falls back to 0 as
  // the inviter while there is no account yet.
  const pick = <T>(from: readonly T[]): T => from[Math.floor(random() * from.length)]
  const arrive = async (name: 'code_login' | 'wx_app_login' | 'apple_app_login', data: object) => {
    const invited = { share_user_id: pick(mine)?.id ?? 0, invite_id: 1 }
    const answer = await ask(`app_api.${name}`, { ...data, ...invited }, { as: nobody })
    // Logging in may lead back to an account that is here already. It must stand in `mine` only
    // once, or `leave` would take out one entry and go on playing with the other.
    const account = world.accounts.byId(answer.data.user_id)!
    if (!mine.includes(account)) mine.push(account)
  }
  // Does nothing as long as there is no account to act with. The answers aren't looked at: a
  // refusal is a normal outcome here, and only what is given counts.
  const own = (how: (as: Account) => Promise<unknown>) => async () => void (mine.length && (await how(pick(mine))))
  // Thirty accounts for each provider, numbered 0 to 29, so that the same ones come back often
  // within 400 rounds.
  const code = (provider: string) => world.identities.vouch(`${provider}-${Math.floor(random() * 30)}`)

  const ways = {
    number: () => arrive('code_login', { mobile: pick(mobiles), code: '123456' }),
    wechat: () => arrive('wx_app_login', { code: code('weixin') }),
    apple: () => arrive('apple_app_login', { unionid: code('apple') }),
    changeNumber: own((as) => ask('phone.binding', { mobile: pick(mobiles), mobile_code: '123456' }, { as })),
    bindWechat: own(async (as) => {
      const { data } = await ask('app_api.wx_app_login', { code: code('weixin') }, { as })
      await ask('app_api.bind_open_id', { openid: data.post.openid }, { as })
    }),
    leave: own(async (as) => {
      await ask('app_api.log_out', {}, { as })
      // This relies on the rounds being awaited one after the other. If the account had left in
      // the meantime, `indexOf` would give -1 and the splice would drop the last account instead.
      mine.splice(mine.indexOf(as), 1)
    }),
    redeem: own((as) => ask('new_integral.doExchange', { code: pick(['VEXO2026', 'YUNDUOTU']) }, { as })),
    receive: own((as) => ask('coupon.receive', { coupon_id: FREE_COUPON }, { as })),
    convert: own((as) => ask('new_integral.convert_balance', {}, { as })),
    joinWall: own((as) => ask('fission.activity', { is_open: 1, invite_user_id: pick(mine).id }, { as })),
    unlock: own(async (as) => {
      const wall = world.redPackets.wallOf(as, world.redPackets.campaign(1))
      await ask('fission.unite', { activity_log_id: wall?.id, reward_id: pick([12, 13]) }, { as })
    }),
    bindHost: own((as) =>
      ask('blind_box.anchor_submit', { code: world.anchors.codeOf(world.accounts.byId(HOST)!).code }, { as }),
    ),
    checkIn: own((as) => ask('check_in.sign_in', { id: 1, status: 1 }, { as })),
    handOn: own(async (as) => {
      // All points go for 0.01 to an account of the same cheat, possibly the very one that offers
      // them. Gathering everything in one purse must not open a way to more gifts.
      const to = pick(mine)
      await ask('integral_mall.buy_balance', { user_id: to.id, integral: as.purse.points, balance: 0.01 }, { as })
      await ask('integral_mall.sure_buy_balance', { pay_type: 1, id: world.trades.of(to)[0]?.id }, { as: to })
    }),
  }
  return { ways, pick, mine }
}

/** What somebody can have on one day, and what each further phone number can bring them as a friend. */
const ONE = {
  新人见面礼: 2,
  抽赏满减券: 1,
  包裹免邮券: 1,
  '兑换码兑换 points': 500,
  '每日签到 points': 10,
  '好友红包墙 岚豆红包 beans': 500,
  '好友绑定邀请码 points': 100,
}
const FRIEND = { 新人见面礼: 2, 抽赏满减券: 1, '邀新有礼 邀请好友 points': 200, '好友红包墙 积分红包 points': 100 }

test.each([1, 2, 4])('whoever comes back again and again with %d numbers has no more than so many people', async (count) => {
  const mobiles = Array.from({ length: count }, (_, index) => `1391111000${index}`)
  // With 4 numbers the limit for 新人见面礼 is 4 × 2 + 3 × 2 = 14, and with one number it is 2, since
  // there is nobody left to invite. A title that is in neither table has the limit 0, so a single
  // conversion by these newcomers would fail the test.
  const most = (what: string) =>
    count * ((ONE as Record<string, number>)[what] ?? 0) + (count - 1) * ((FRIEND as Record<string, number>)[what] ?? 0)
  const seen = new Set<string>()
  for (let turn = 0; turn < 5; turn++) {
    const shop = openShop()
    shop.world.agenda.catchUp()
    // Any code is accepted for any number, so the cheat holds all of `mobiles` from the start and
    // the texts themselves put no limit on them.
    vi.spyOn(shop.world.sms, 'accepts').mockReturnValue(true)
    // The dice fall differently each time.
    for (let thrown = 0; thrown < turn; thrown++) shop.random()
    const gifts = countGifts(shop)
    const { ways, pick } = cheat(shop, mobiles)
    for (let round = 0; round < 400; round++) await pick(Object.values(ways))()
    expect([...gifts].filter(([what, amount]) => amount > most(what))).toEqual([])
    for (const what of gifts.keys()) seen.add(what)
  }
  // Guards against an empty success: if the ways stopped working, no limit would be passed either.
  // Over the five turns, each gift of `ONE` must have been given at least once.
  expect([...seen]).toEqual(expect.arrayContaining(Object.keys(ONE)))
})

test('a number that somebody has given up is as little new as one whose account is gone', async () => {
  const { ask, world, time, me } = openShop()
  const arrive = async (mobile: string) => {
    time.now += 60_000
    await ask('app_api.send_code', { mobile }, { as: nobody })
    const { data } = await ask(
      'app_api.code_login',
      { mobile, code: '123456', share_user_id: me.id, invite_id: 1 },
      { as: nobody },
    )
    return world.accounts.byId(data.user_id)!
  }
  const before = me.purse.points
  const first = await arrive('13911110001')
  time.now += 60_000
  await ask('app_api.send_code', { mobile: '13911110002' }, { as: first })
  await ask('phone.binding', { mobile: '13911110002', mobile_code: '123456' }, { as: first })
  // Nobody holds this number now, so the login makes a new account. Its mark still leads to the
  // first person, though: `handOn` lets go of a mark only for somebody who is known already, and
  // this account isn't yet. It joins that person, who then has two accounts and is not new.
  const second = await arrive('13911110001')
  await ask('app_api.log_out', {}, { as: first })
  const third = await arrive('13911110002')
  expect(new Set([first.id, second.id, third.id]).size).toBe(3)
  // The inviter gets 200 points once, for the first arrival. The other two arrivals bring neither
  // points nor coupons.
  expect([me.purse.points - before, ...[second, third].map(world.people.isNew)]).toEqual([200, false, false])
  expect([second, third].map(({ id }) => world.coupons.of(id))).toEqual([[], []])
})

test('people who take over a number in the family stay two people, and nobody begins anew with it', async () => {
  const { ask, world, me } = openShop()
  vi.spyOn(world.sms, 'accepts').mockReturnValue(true)
  const [, other] = world.accounts.all
  const { people } = world
  const old = me.mobile
  const change = (as: Account, mobile: string) => ask('phone.binding', { mobile, mobile_code: '123456' }, { as })
  await change(me, '13911110001')
  // `other` is known by a number of their own, and `me` has just given up this one, so the mark
  // moves over instead of joining the two people.
  await change(other, old)
  expect(people.isSame(me, other)).toBe(false)
  // `other` gives up two numbers in turn and ends with 13800000002. The marks of those given up
  // stay with them, so the accounts that arrive with these numbers below belong to `other` and
  // aren't new.
  for (const mobile of ['13911110002', '13800000002']) await change(other, mobile)
  const arrive = async (mobile: string) => {
    const { data } = await ask('app_api.code_login', { mobile, code: '123456' }, { as: nobody })
    return world.accounts.byId(data.user_id)!
  }
  expect([await arrive(old), await arrive('13911110002')].map(people.isNew)).toEqual([false, false])
  // This time `other` still holds the number. A number that is held at the same moment is shared,
  // not handed on, and makes the two one person.
  await change(me, '13800000002')
  expect(people.isSame(me, other)).toBe(true)
})

test.each<[EndpointName, object]>([
  ['coupon.receive', { coupon_id: FREE_COUPON }],
  ['check_in.sign_in', { id: 1, status: 1 }],
  ['fission.activity', { is_open: 1 }],
  ['new_integral.doExchange', { code: 'VEXO2026' }],
  ['new_integral.qaActivity_start', { id: 1 }],
])('of WeChat accounts there is no end: %s asks for a phone number', async (name, data) => {
  const { ask, world } = openShop()
  const login = await ask('app_api.wx_app_login', { code: world.identities.vouch('weixin-new') }, { as: nobody })
  const as = world.accounts.byId(login.data.user_id)!
  // A name and a card number can be typed by anybody. They become a mark of the person, but only a
  // phone number makes `isKnown` true, so the refusal must stay.
  world.accounts.identify(as, { realName: '随便谁', cardNo: '110101199001010000' })
  expect(await ask(name, data, { as })).toMatchObject({ code: codes.phone, msg: '请先绑定手机号' })
  world.accounts.identify(as, { mobile: '13911110001' })
  expect(await ask(name, data, { as })).toMatchObject({ code: 0 })
})

test('the conversion is for those who were here, once for all accounts of a number', async () => {
  const { ask, world, me } = openShop()
  const [, , , big, small] = world.accounts.all
  const offer = async (as: Account) => (await ask('vexoPlay.convert_info', {}, { as })).data
  const convert = async (as: Account) => {
    const { code, msg } = await ask('new_integral.convert_balance', {}, { as })
    return code ? msg : 'converted'
  }
  world.books.open(small, { points: 500 })
  // This account shares the number of `me`, who was here before, and still comes too late:
  // belonging to a known person doesn't open the conversion to an account made afterwards.
  const late = world.accounts.register({ nickname: '后来的', mobile: me.mobile, purse: { points: 500 } })
  expect([await convert(big), await convert(small), await convert(late)]).toEqual([
    'converted',
    '您已兑换过，不能再次兑换',
    '活动已结束',
  ])
  // After `big` has converted, `small` is shown the one time as used and nothing left to convert,
  // although 500 points were put into its purse.
  expect([await offer(small), (await offer(late)).is_open]).toEqual([{ is_open: 1, times: 1, use_times: 1, integral: 0 }, 0])
})

test('points that come later, by whichever way, are not worth more as cash', async () => {
  const { ask, world, me } = openShop()
  const { points, cash } = me.purse
  const friend = world.accounts.register({ nickname: '后来的', mobile: '13911110001', purse: { points: 90_000 } })
  world.trades.offer(friend, me, 90_000, 1)
  world.trades.accept(me, world.trades.of(me)[0].id)
  // The 90,000 points that were just bought are in the purse but not in the offer, which still
  // names what was there at the beginning. Converting takes exactly those, at 14 in cash for each
  // point, and leaves the 90,000 behind.
  expect((await ask('vexoPlay.convert_info')).data.integral).toBe(points)
  expect(await ask('new_integral.convert_balance', {}, { total: String(points) })).toMatchObject({ code: 0 })
  expect(me.purse).toMatchObject({ points: 90_000, cash: cash + points * 14 })
})

test('nobody begins with a crowd of numbers, no crowd keeps out those who are here, and nobody learns who that is', async () => {
  const { ask, world, time, me, other } = openShop()
  const arrive = async (mobile: string, line: string) => {
    const headers = { 'X-Forwarded-For': line }
    // Each number comes with a phone of its own, so what the crowd has in common is the line
    // alone.
    await ask('app_api.send_code', { mobile }, { as: nobody, phone: mobile, headers })
    return (await ask('app_api.code_login', { mobile, code: '123456' }, { as: nobody, phone: mobile, headers })).code
  }
  // `me` logs in from home first, so that this phone is known for the number before the crowd
  // arrives.
  await arrive(me.mobile, 'home')
  const before = world.accounts.all.length
  for (let hour = 0; hour < 6; hour++, time.now += 3_600_000)
    for (let one = 0; one < 50; one++) await arrive(`139${hour}00000${10 + one}`, 'crowd')
  // Of 6 × 50 = 300 different numbers over one line, 60 become accounts, ten for each hour on
  // average.
  expect(world.accounts.all.length - before).toBe(60)
  expect(await Promise.all([arrive(me.mobile, 'crowd'), arrive('13911110001', 'home')])).toEqual([0, 0])
  const askFor = (mobile: string) =>
    ask('app_api.send_code', { mobile }, { as: nobody, phone: 'strange', headers: { 'X-Forwarded-For': 'crowd' } })
  // One number has an account and the other has none. Equal answers mean that a stranger can't
  // find out which is which.
  expect(await askFor(other.mobile)).toEqual(await askFor('13911110002'))
})

test.each<[string, EndpointName, (shop: Shop) => object, EndpointName, (data: any) => unknown]>([
  [
    'the check-in',
    'check_in.sign_in',
    () => ({ id: 1, status: 1 }),
    'check_in.index',
    (data) => data.check_in_user.today_check_in,
  ],
  [
    'a room',
    'roll.join',
    ({ world }) => ({ id: world.rollRooms.today().find((room) => world.rollRooms.stateOf(room) === 2 && !room.codeWord)!.id }),
    'roll.detail',
    (data) => data.info.joined,
  ],
  [
    'the draw of a card',
    'question.drawLottery',
    ({ world }) => ({ id: world.memberCards.kinds.find(({ draw }) => draw && !draw.won)!.id }),
    'question.drawLotteryDetail',
    (data) => data.isJoin,
  ],
])('whoever has taken part in %s sees that with their other account, too', async (_, join, about, look, joined) => {
  const shop = openShop()
  const { ask, world } = shop
  const [, , , big, small] = world.accounts.all
  // The card counts together with the name, so both have to be the same for the two accounts to
  // share this mark.
  world.accounts.identify(big, { realName: '蓝天', cardNo: '110101199001010000' })
  world.accounts.identify(small, { realName: '蓝天', cardNo: '110101199001010000' })
  const data = about(shop)
  // Looking before anybody joins shows that the later yes comes from what `big` did. The last line
  // then makes sure that `small` doesn't just see it, but can't take part a second time.
  expect(joined((await ask(look, data, { as: small })).data)).toBeFalsy()
  expect(await ask(join, data, { as: big })).toMatchObject({ code: 0 })
  expect(joined((await ask(look, data, { as: small })).data)).toBeTruthy()
  expect((await ask(join, data, { as: small })).code).toBe(1)
})
