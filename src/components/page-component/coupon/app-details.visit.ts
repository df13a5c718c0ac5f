/*
 * Takes the coupon page through receiving, refusal and giving away, as a newcomer, a stranger and
 * a collector. The requests recorded by the simulated backend show how often something was really
 * asked, which the text alone would not reveal.
 */
import { expect, test, vi } from 'vitest'
import { user } from '@/core/logins/user'
import { phone as kit } from '@/kit'
import { place } from '../../../../tests/visit'
import AppDetails from './app-details.vue'

const DISCOUNT = '3'

test('a coupon is received once, and can then be used or given away', async () => {
  const phone = await place(AppDetails, { couponId: DISCOUNT }, { as: 'newcomer' })
  await phone.sees('8.5折 无门槛使用 优惠上限:￥30')
  await phone.sees('有效期 领取后7天内有效 使用规则 本券全场通用。')
  // Holds back the answer to the first request, so that the second call below falls into the time
  // it is under way. That call must end without a request of its own, or the count at the end
  // would be 2.
  const release = phone.holds('coupon.receive')
  await phone.tap('立即领取')
  await phone.placed().receive(3)
  release()
  await phone.sees('领取成功')
  await phone.sees('立即使用 转赠好友')
  expect(phone.asked('coupon.receive')).toHaveLength(1)
})

test('a stranger logs in first, and receives it then', async () => {
  const phone = await place(AppDetails, { couponId: DISCOUNT }, { layout: true })
  await phone.tap('立即领取')
  await phone.until(() => phone.page().$store.state.user.showLoginModal)
  expect(phone.asked('coupon.receive')).toEqual([])
  // Logging in is enough: the tap made before is carried out without another.
  user.loginByToken(phone.world.accounts.all[1].token)
  await phone.sees('领取成功')
})

test('a refusal is told, and the coupon shows how it stands', async () => {
  const phone = await place(AppDetails, { couponId: '10' }, { as: 'newcomer' })
  await phone.sees('立即领取')
  // The last coupon goes after the page has loaded, so the button is still there and the backend
  // has to refuse.
  phone.world.coupons.kind(10).left = 0
  await phone.tap('立即领取')
  await phone.sees('来晚了，优惠券已领完')
  // Asked once on opening and again after the refusal, to show the new state.
  expect(phone.asked('new_integral.detail')).toHaveLength(2)
})

test("one's own coupon goes to a friend with a code, any other as an invitation", async () => {
  // Sharing fails on purpose, which gives the message to check; the mock still records the cards
  // it was handed.
  const share = vi.spyOn(kit.sharing, 'share').mockRejectedValue({ errMsg: 'share:fail' })
  const program = { couponAppid: 'gh_1', share_type: 2, appShareId: 3 }
  const phone = await place(AppDetails, program, { as: 'collector' })
  const [held] = phone.world.coupons.of(phone.world.accounts.all[0].id)
  Object.assign(phone.props, { type: 2, couponId: String(held.id) })
  await phone.tap('转赠好友')
  await phone.sees('您的账号暂时无法分享,请联系客服')
  phone.props.shareMine = 'shareMine'
  await phone.tap('转赠好友')
  await phone.until(() => share.mock.calls.length === 2)
  const cards = share.mock.calls.map(([{ miniProgram }]) => miniProgram)
  // Read only after both attempts, since the expected path needs the code as it stands then.
  const code = held.shareCode
  expect(code).not.toBe('')
  expect(cards).toEqual([
    { id: 'gh_1', type: 2, path: 'pages/coupon/give/give?coupon_id=3' },
    { id: 'gh_1', type: 2, path: `pages/coupon/index/index?user_coupon_id=${code}&present=true` },
  ])
  share.mockRestore()
})
