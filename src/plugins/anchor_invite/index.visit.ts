/*
 * Follows an invitation code from both sides: the host sees it run down and be replaced, the
 * newcomer types it in and stays bound to it.
 */
import { expect, test, vi } from 'vitest'
import { visit } from '../../../tests/visit'

const PAGE = '/plugins/anchor_invite/index'

test('a host sees and copies their code, and another one when it has run out', async () => {
  // setTimeout stays real, so waits built on it go on while the clock is moved by hand.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  const phone = await visit(PAGE, { as: 'collector' })
  const code = () => phone.element.querySelector('.anchor-invite__own strong')?.textContent
  const first = await phone.until(code)
  await phone.sees('24:00:00后失效')
  await phone.tap('复制')
  await phone.sees('邀请码复制成功')
  // Jumps to one second before the goal and lets the last second run, so that an interval of the
  // page fires at the new time: after pass(2), 24 hours have become 22.
  const pass = async (hours: number) => {
    vi.setSystemTime(Date.now() + hours * 3_600_000 - 1000)
    await vi.advanceTimersByTimeAsync(1000)
  }
  await pass(2)
  await phone.sees('22:00:00后失效')
  await pass(22)
  await phone.until(() => code() && code() !== first)
})

test("a friend's code is bound once, and stays", async () => {
  const phone = await visit(PAGE, { as: 'newcomer' })
  await phone.tap('提交')
  await phone.sees('请输入邀请码~')
  await phone.type('请填写好友邀请码', 'WRONG')
  await phone.tap('提交')
  await phone.sees('邀请码不存在或已失效')
  const { accounts, anchors } = phone.world
  const { code } = anchors.codeOf(accounts.all[0])
  await phone.type('请填写好友邀请码', code)
  await phone.tap('提交')
  await phone.tapsAgain()
  await phone.sees('绑定成功')
  await phone.arrives('/pages/index/index')
  // The empty submission and the second tap send nothing; the two requests are those for WRONG and
  // for the real code.
  expect(phone.asked('blind_box.anchor_submit')).toHaveLength(2)
  await phone.page().$pages.open(PAGE)
  await phone.sees(`您已经绑定了好友邀请码 ${code}`)
})
