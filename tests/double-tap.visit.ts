import { expect, test, vi } from 'vitest'
import { visit } from './visit'

const FEEDBACK = '/plugins/user_feature_feedback/user_feature_feedback'

test.each([60, 250])(
  'a second tap after %d ms reaches neither what has just come up nor what is on its way out',
  async (pace) => {
    const phone = await visit('/pages/home/index', {
      as: 'collector',
      storage: { agree: true },
      world: ({ accounts, books }) => books.open(accounts.all[0], { points: 0 }),
    })

    // Going back, the tab bar of the page below lies under the finger.
    await phone.tap('赏袋')
    await phone.tap(/共计/)
    await phone.sees('选中0个')
    await phone.tap('全选')
    await phone.tap('发货')
    await phone.tapsAgain(pace)
    await phone.sees('清空')
    expect(phone.route()).toBe('plugins/blind_box/bag/bag')

    // A row that goes lets the next one come under the finger.
    await phone.tap('去发货')
    const rows = () => phone.element.querySelectorAll('[aria-label^=移除]').length
    await phone.until(() => rows() > 2)
    const before = rows()
    await phone.tap('移除')
    await phone.tapsAgain(pace)
    expect(rows()).toBe(before - 1)
    await phone.back()

    // The cross of an offer that is wanted no more: without the offer the same means "go at once".
    await phone.tap('首页')
    await phone.tap('欢乐模式')
    await phone.tap('今日不再提示')
    await phone.tap('关闭')
    await phone.tapsAgain(pace)
    expect(phone.text()).not.toContain('gh_')

    // The next coupon slides under the finger.
    await phone.page().$pages.open('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1')
    await phone.tap('岚×1')
    await phone.tap('优惠券')
    await phone.tapOn('.coupon-picker__tick', 2)
    await phone.tapsAgain(pace)
    await phone.misses('可用优惠券')
    const chosen = phone.asked('order.trail').map((trial) => Number(trial.user_coupon_id) || 0)
    expect(new Set(chosen.filter(Boolean)).size).toBe(1)

    // The prizes come up where the payment was confirmed; an impatient tap shows them all, and closes nothing.
    await phone.tap('立即支付')
    await phone.tap(/^支付$/)
    await phone.tap('确认付款')
    await phone.tap('收下')
    await phone.tapsAgain(pace)
    await phone.misses('收下')
    expect(phone.page().$pages.stack()).toHaveLength(2)
    expect(phone.text()).not.toContain('立即支付')
  },
)

test.each([
  ['/plugins/set_up/avatarPendant/avatarPendant', '立即使用', '使用中', 'user.use_frame'],
  ['/pages/user-center/claims-compensation/claims-compensation', '补偿申请', '申请中', 'user.apply'],
  ['/plugins/blind_box/lottery/lottery?series_id=1&box_id=1', '收藏', '收藏成功', 'blind_box.collect_box_no'],
] as const)('a second tap neither repeats nor undoes what the first one has done: %s', async (page, button, says, endpoint) => {
  const phone = await visit(page, { as: 'collector', delay: 50 })
  await phone.tap(button)
  await phone.sees(says)
  const sent = phone.asked(endpoint).length
  await phone.tapsAgain(100)
  await phone.settles()
  expect(phone.asked(endpoint)).toHaveLength(sent)
  await phone.sees(says)
})

test.each([
  ['opens no other album: what is chosen in the first one would be lost', FEEDBACK, '添加图片', HTMLInputElement],
  ['saves no picture once more', '/pages/customer/index', '保存客服二维码图片', HTMLAnchorElement],
])('a second tap %s', async (_, page, button, { prototype }) => {
  const phone = await visit(page, { as: 'collector' })
  const clicked = vi.spyOn(prototype, 'click').mockReturnValue()
  await phone.tap(button)
  await phone.until(() => clicked.mock.calls.length)
  await phone.tapsAgain(100)
  await phone.settles()
  expect(clicked).toHaveBeenCalledTimes(1)
})
