/*
 * Follows invitations from both ends: a newcomer who opens a link and registers, and a member who
 * sends a card and looks into the records. Logins go through the real pages, so the tests also
 * cover that an invitation outlives the ways in between. Both sides are checked, what the screen
 * says and what the world or the phone's storage has kept.
 */
import { expect, test, vi } from 'vitest'
import { utils } from '@/core/utils'
import { localDate, MINUTE } from '@/domain/dates'
import { letCrowdPlay } from '../../../../service/busy/campaigns'
import { visit } from '../../../../tests/visit'

const PAGE = '/plugins/invite_new/invite-detail/invite-detail'
const LINK = `${PAGE}?invite_id=1&user_id=10001&share_type=invite&invite_type=0`

test('somebody new follows a link, logs in, and finds what waited for them', async () => {
  // No advert takes the way back for itself.
  const phone = await visit(LINK, { storage: { popup_ad_shown: { day: localDate(Date.now()), times: 9 } } })
  await phone.tap('立即登录')
  await phone.tap('其他号码登录')
  await phone.tap('同意协议')
  await phone.type('请输入手机号', '13911112222')
  await phone.tap('获取验证码')
  await phone.type('请输入验证码', '123456')
  await phone.tap('立即登录/注册')
  await phone.arrives(PAGE)
  // The gift for registering comes first, and may lead away.
  await phone.tap('去使用')
  // The invitation's own message has to wait until the person is back from here.
  await phone.arrives('/pages/index/index')
  await phone.back()
  await phone.sees('新人福利已到账，可至个人中心去查看！ 5元 x2')
  // The remembered invitation is used up once the gift has been told of, so a later login can't
  // bring it up again.
  expect(localStorage.getItem('vexo:invite_id')).toBeNull()
  await phone.tap('我也来邀请赚礼包')
  await phone.arrives('/plugins/invite_new/index')
  const { accounts, invitations } = phone.world
  // Exactly one, although the newcomer has come to the campaign's page more than once.
  expect(invitations.of(accounts.all[0], invitations.campaign(1))).toHaveLength(1)
})

test('whoever comes by WeChat hears of the gift when their phone number has brought it', async () => {
  const phone = await visit(LINK, { platform: 'android' })
  await phone.tap('同意')
  await phone.tap('同意协议')
  await phone.tap('微信号登录')
  await phone.tap('换个新账号')
  await phone.tap('允许')
  // This login isn't finished without a phone number, and the gift is looked for after the number
  // is confirmed.
  await phone.arrives('/pages/binding/binding')
  await phone.type('输入手机号', '13911112222')
  await phone.tap('获取验证码')
  await phone.type('输入验证码', '123456')
  await phone.tap('确认')
  // The dialog in between may close by one of several buttons, so any of these texts will do.
  await phone.tap(/开心收下|立即使用|关闭|知道了/)
  await phone.back()
  await phone.arrives(PAGE)
  await phone.sees('新人福利已到账，可至个人中心去查看！ 5元 x2')
})

test('a card that is sent brings somebody, who stands in the records', async () => {
  const phone = await visit('/plugins/invite_new/index', { as: 'collector', world: letCrowdPlay })
  await phone.tap(/好友邀请赛/)
  await phone.sees('活动未开始')
  await phone.tap(/开业邀请季/)
  await phone.sees('活动已截止')
  await phone.tap(/邀新有礼/)
  await phone.tap('分享给好友')
  await phone.tap('发送')
  await phone.settles()
  await phone.sees('0 已成功邀请(人)')
  // Sending a card must not leave an invitation on the sender's own phone.
  expect(localStorage.getItem('vexo:invite_id')).toBeNull()
  // Six minutes pass on the clock at once, which gives the invited friend time to join and draw
  // before the records are opened.
  vi.useFakeTimers({ now: Date.now() + 6 * MINUTE, toFake: ['Date'] })
  await phone.tap('查看邀请记录')
  await phone.sees('小雨点')
  await phone.sees('200积分')
  await phone.tap('返利记录')
  await phone.sees('抽赏3次')

  // Holds the answer back to show the state before it: the page has to say -- and not 0. The
  // records are opened while it is still missing and have to fill in when it is released.
  const release = phone.holds('invite_new.invite_data')
  void phone.page().$pages.open(PAGE, { invite_id: 1 })
  await phone.sees('-- 已成功邀请(人)')
  await phone.tap('查看邀请记录')
  release()
  await phone.sees('小雨点')
})

test('a poster that did not come is asked for again, and never saved as if it had', async () => {
  const phone = await visit(`${PAGE}?invite_id=1`, { as: 'collector', behaves: { 'invite_new.invite_poster': 'unreachable' } })
  await phone.tap('生成分享海报')
  await phone.sees('海报生成失败')
  // Without a picture there must be nothing to save, so the button is missing until the second
  // attempt succeeds.
  expect(phone.text()).not.toContain('保存图片分享')
  phone.recovers('invite_new.invite_poster')
  await phone.tap('生成分享海报')
  await phone.tap('保存图片分享')
  await phone.sees('保存成功')
  // The catch turns the rejection into a value that can be compared, so the reason is checked
  // along with the failure.
  await expect(utils.batchSave(['']).catch((failure) => failure)).resolves.toBe('fail')
})

test('what is over says so and is left; a link of nothing offers a way back', async () => {
  const phone = await visit(`${PAGE}?invite_id=4`, { as: 'collector' })
  await phone.sees('活动已结束')
  await phone.tap('收到')
  // No campaign has this number, so the page has nothing to show but the message and the way back.
  const gone = await visit(`${PAGE}?invite_id=99`, { as: 'collector' })
  await gone.sees('活动不存在')
  await gone.sees('返回')
})
