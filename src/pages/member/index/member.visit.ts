/*
 * Walks the member page as two kinds of account: a collector who has a level and awards, and a
 * newcomer who has neither rules to read nor anything fetched. What counts is the text on display,
 * and in the last test also how often the servers were asked.
 */
import { expect, test } from 'vitest'
import { phone } from '@/kit'
import { visit } from '../../../../tests/visit'

const MEMBER = '/pages/member/index/index'

test('a member sees their level, what the next one takes, and what has brought them here', async () => {
  const app = await visit(MEMBER, { as: 'collector' })
  await app.sees(/V3 经验值\d+/)
  await app.sees(/还差\d+个经验值解锁下一等级/)
  await app.until(() => app.element.querySelector('[aria-current]')?.textContent?.includes('已领取'))
  await app.tap('等级规则')
  await app.sees('累计8000个经验值即为V3会员')
  await phone.pages.redirect('/pages/member/upgrade/upgrade')
  await app.sees(/当前经验值\d+ V4 还差\d+个经验值 可获得：优惠券x1/)
  await app.back()
  await app.tap(/V3 经验值/)
  await app.sees(/\+\d+/)
})

test('newcomers see the level that they have by name, and nothing unlocked', async () => {
  const app = await visit(MEMBER, { as: 'newcomer' })
  await app.sees('还差500个经验值')
  await app.sees('V1')
  expect(app.text()).not.toContain('已领取')
  expect(app.element.querySelector('[aria-label=等级规则]')).toBeNull()
})

test('an award is fetched once, and the list is asked for anew', async () => {
  const app = await visit(MEMBER, {
    as: 'collector',
    world: ({ accounts, journal }) => journal.note(accounts.all[0], 'share', 'nothing'),
  })
  const { purse } = app.world.accounts.all[0]
  await app.tap('新人特权')
  await app.sees('新人福利')
  // The number is copied out before the award, because purse is read again at the end for
  // comparison.
  const { points } = purse
  await app.tap('未领取')
  await app.tapsAgain()
  await app.sees('领取成功')
  // The list is asked for again after the award, so its third request is waited for; by then a
  // second fetch from the repeated tap would show in the count below.
  await app.until(() => app.asked('task.daily_task_detail_v2').length === 3)
  expect(app.asked('task.daily_get_task')).toHaveLength(1)
  expect(purse.points).toBeGreaterThanOrEqual(points)
  await app.tap('新人福利')
  await app.arrives('/pages/article/article-detail/article-detail')
})
