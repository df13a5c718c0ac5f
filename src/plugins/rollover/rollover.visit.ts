/*
 * Walks through the turnover pages: today's ranking, yesterday's and the rules for rewards. The
 * tests cover how a chosen rule travels between pages, when a ranking stops asking for more, and
 * the wording of each prize.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../tests/visit'

const TODAY = '/plugins/rollover/todayRollover/todayRollover'
const YESTERDAY = '/plugins/rollover/yesterdayRollover/yesterdayRollover'
const RULES = '/plugins/rollover/rewardRules/rewardRules'

const rows = Array.from({ length: 10 }, (_, index) => ({
  user_id: index + 1,
  rank: index + 1,
  avatar: '',
  nickname: `顾客${index + 1}`,
  payTotal: '9.00',
}))

test('the pages lead to each other, and the chosen rule is forgotten when its page is left', async () => {
  const phone = await visit(`${TODAY}?play_id=10`, { as: 'collector' })
  await phone.sees(/我的排名:(无|\d+)/)
  await phone.tap('奖励规则>>')
  await phone.arrives(RULES)
  await phone.sees('规则2 每日流水区间300-99999.99元')
  await phone.tapOn('.reward-rules section button', 1)
  await phone.arrives(YESTERDAY)
  await phone.sees('每日流水区间300-99999.99元')
  // The name of the current rule is tapped first, then the wanted one; the range that follows
  // proves the switch.
  await phone.tap('规则2')
  await phone.tap('规则1')
  await phone.sees('每日流水区间50-299.99元')
  await phone.tap('规则1')
  await phone.tap('规则2')
  // Not awaited, because arrives does the waiting.
  void phone.page().$pages.open(RULES)
  await phone.arrives(RULES)
  await phone.back()
  // 规则2 was chosen last, so seeing the range of 规则1 proves that leaving the page dropped the
  // choice.
  await phone.sees('每日流水区间50-299.99元')
  expect(phone.asked('blind_box.pay_award_log').at(-1)).toMatchObject({ rule_id: '5', page: '1', play_id: '10' })
})

test('a ranking has as many pages as it says, and a place only for those who spent something', async () => {
  const data = { pagination: { page_count: 2 }, banner: '', list: rows, my: { avatar: '', rank: '', pay_total: 0 } }
  const phone = await visit(TODAY, { behaves: { 'blind_box.pay_log_rank': { data } } })
  await phone.sees('我的排名:无 0.00')
  await phone.sees('TOP3')
  // Three scrolls against a page_count of 2: only the first may ask for anything.
  for (const _ of [1, 2, 3]) {
    await phone.scrollDown()
    await phone.settles()
  }
  expect(phone.asked('blind_box.pay_log_rank').map(({ page, play_id }) => [page, play_id])).toEqual([
    ['1', undefined],
    ['2', undefined],
  ])
})

test.each([
  [1, '送200积分'],
  [2, '送200岚豆'],
  [3, '送3张 品名'],
  [4, '送3个 品名'],
  [5, '送200张vexo玩卡'],
  [6, '送3张会员卡ID: 品名'],
  [7, '送200个欢乐豆'],
  [9, '送200 '],
])('a prize of kind %i reads %s', async (type, text) => {
  // Kinds whose text names 品名 take their amount from num, here 3; the others show type_value
  // itself, here 200. Kind 9 has no words of its own, so the amount stands alone.
  const type_value = text.includes('品名') ? '品名' : 200
  const rule = { id: 1, no: 1, start_total: 1, end_total: 2, type, send_num: 5, type_value, num: 3 }
  const phone = await visit(RULES, { behaves: { 'blind_box.pay_award_rules': { data: { list: [rule] } } } })
  await phone.sees(`抽取达标用户5位${text}`)
})
