/*
 * Drives the user centre as a logged-in collector and as a stranger, with the world, the servers'
 * answers or the phone changed beforehand where a case needs it. Two cases spy on the kit, to read
 * what was shared and to make the phone want consent.
 */
import { expect, it, vi } from 'vitest'
import { phone } from '@/kit'
import { sharing } from '@/kit/sharing'
import { store } from '@/store'
import { visit } from '../../../tests/visit'

const USER_CENTRE = '/pages/user-center/user-center'

it('shows who is logged in, what they own and how far it is to the next level', async () => {
  const app = await visit(USER_CENTRE, { as: 'collector' })
  await app.sees('盲盒收藏家')
  await app.sees(/距离下一级还需\d+/)
  await app.sees('20000')
  await app.picture('user-centre')
  await app.tap('收货地址')
  await app.arrives('/pages/address/address')
})

it('offers a stranger the login, and no wallets', async () => {
  const app = await visit(USER_CENTRE)
  await app.sees('点击登录')
  await app.picture('user-centre-stranger')
  await app.misses('我的盒子')
  await app.misses('距离下一级')
})

it('shares itself in the name of whoever taps the banner; a banner without an address leads nowhere', async () => {
  // The spread comes last, so a banner's own fields would win over the blank ones.
  const banners = [{ open_type: 'share' }, { open_type: 'navigate' }].map((banner) => ({ page_url: '', pic_url: '', ...banner }))
  const app = await visit(USER_CENTRE, {
    as: 'collector',
    world: ({ settings }) => void (settings.user_center.invite_banner = JSON.stringify(banners)),
  })
  // The shared params carry the user's id, so the tap has to wait until the user info is in the
  // store.
  await app.until(() => store.state.user.info)
  const share = vi.spyOn(sharing, 'share')
  await app.tap('分享')
  await app.tap('发送')
  expect(share.mock.calls[0][0]).toMatchObject({ path: USER_CENTRE, params: { user_id: 10_001 } })
  await app.tap('活动')
  // Nothing visible marks a tap that leads nowhere, so a wrong navigation gets 50 ms to show
  // itself before route and text are compared.
  await new Promise((done) => setTimeout(done, 50))
  expect([app.route(), app.text()]).toEqual(['pages/user-center/user-center', expect.not.stringContaining('页面不存在')])
})

it('knows who is logged in as soon as the servers are back', async () => {
  const app = await visit(USER_CENTRE, {
    as: 'collector',
    behaves: { 'user.user_info': 'unreachable', 'user.config': 'unreachable', 'member.index': 'unreachable' },
  })
  await app.sees('加载失败，点击重试')
  // While the servers fail, the page must not claim that nobody is logged in.
  expect(app.text()).not.toContain('未登录')
  for (const name of ['user.user_info', 'user.config', 'member.index'] as const) app.recovers(name)
  await app.sees('盲盒收藏家')
  await app.sees('V3')
})

it('asks for consent to the privacy contract where the phone wants it', async () => {
  const wants = vi.spyOn(phone.device, 'wantsConsent').mockReturnValue(true)
  const app = await visit(USER_CENTRE, { as: 'collector' })
  await app.sees('用户隐私保护提示')
  await app.tap('拒绝')
  await app.tap('取消')
  await app.tap('同意')
  await app.misses('用户隐私保护提示')
  expect(wants).toHaveBeenCalled()
  // The spy still returns true here, so it is the consent given before that has to outlast the
  // relaunch.
  await phone.pages.relaunch(USER_CENTRE)
  await app.sees('盲盒收藏家')
  expect(app.text()).not.toContain('用户隐私保护提示')
})
