/*
 * Follows one code through its life by way of the app's requests: handed out, expired, replaced,
 * refused to its own host, bound by somebody else. The steps build on each other, since a person
 * who has bound a code can't try another.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

const DAY = 24 * 3_600_000

test('a code is good for a day, for others, and once for each', async () => {
  const { me, other, world, ask, time } = openShop()
  const own = async () => (await ask('blind_box.anchor')).data
  const bind = async (code: string, as = other) => (await ask('blind_box.anchor_submit', { code }, { as })).msg
  const { code: old, less_time } = await own()
  expect(less_time).toBe(DAY / 1000)
  // A code counts only while the time is before its end, so exactly one day later it is already
  // void and the host gets a new one.
  time.now += DAY
  const { code } = await own()
  expect(await bind(old)).toBe('邀请码不存在或已失效')
  expect(await bind(code, me)).toBe('不能填写自己的邀请码')
  const before = [world.coupons.of(other.id).length, me.purse.points]
  // Typed in small letters it still matches. The second try fails because of the first, not
  // because of the code.
  expect([await bind(code.toLowerCase()), await bind(code)]).toEqual([
    '绑定成功，优惠券已放入“我的优惠券”',
    '您已绑定过好友邀请码',
  ])
  expect([world.coupons.of(other.id).length - before[0], me.purse.points - before[1]]).toEqual([1, 100])
  expect((await ask('user.user_info', {}, { as: other })).data).toMatchObject({ is_anchor: 0, anchor_code: code })
  expect((await ask('blind_box.anchor', {}, { as: other })).code).toBe(1)
  // Another account of the same person is not asked for one again.
  const second = world.accounts.register({ nickname: '小号', mobile: other.mobile })
  expect((await ask('user.user_info', {}, { as: second })).data).toMatchObject({ anchor_code: code })
  expect(await bind(code, second)).toBe('您已绑定过好友邀请码')
})
