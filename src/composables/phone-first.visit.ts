/*
 * Walks an account without a phone number through check-in, once binding a number and once
 * declining. Both tests start from the same helper, which leaves the request for a number open
 * after one tap on check-in, so their request counts include that tap.
 */
import { expect, test } from 'vitest'
import { visit } from '../../tests/visit'

const CHECK_IN = '/plugins/check_in/index/index'

/** Somebody who came by WeChat, at the page for checking in. */
async function atCheckIn() {
  const phone = await visit('/pages/order-submit/map')
  // The empty `mobile` is what makes check-in ask for a number.
  const { token } = phone.world.accounts.register({ nickname: '新朋友', mobile: '' })
  phone.page().$user.loginByToken(token)
  void phone.page().$pages.open(CHECK_IN)
  // The app has asked once at the start.
  await phone.tap('取消')
  await phone.tap('立即签到')
  await phone.sees('获取您快捷登录的手机号')
  return phone
}

test('who lacks a phone number is asked for it, and then has what they tapped for', async () => {
  const phone = await atCheckIn()
  await phone.tap('允许')
  await phone.arrives('/pages/binding/binding')
  await phone.type('输入手机号', '13911112222')
  await phone.tap('获取验证码')
  await phone.type('输入验证码', '123456')
  await phone.tap('确认')
  await phone.sees('已绑定手机')
  await phone.arrives(CHECK_IN)
  await phone.sees('签到成功')
  // One tap, two requests: the first led to the question, the second follows the binding without
  // another tap.
  expect(phone.asked('check_in.sign_in')).toHaveLength(2)
})

test('who wants to tell no number can go on, and is asked again with the next tap', async () => {
  const phone = await atCheckIn()
  await phone.tap('取消')
  await phone.misses('获取您快捷登录的手机号')
  await phone.tap('立即签到')
  await phone.tap('允许')
  await phone.arrives('/pages/binding/binding')
  await phone.back()
  await phone.sees('立即签到')
  await phone.settles()
  // One request for each of the two taps; coming back from binding without a number adds no third.
  expect(phone.asked('check_in.sign_in')).toHaveLength(2)
  await phone.tap('立即签到')
  await phone.sees('获取您快捷登录的手机号')
})
