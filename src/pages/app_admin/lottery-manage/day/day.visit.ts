/*
 * Visits the ranking boards as the owner and follows the requests that filters and scrolling
 * cause. The second test adds up a player's draws in the world and expects the same sum on the
 * board.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../../tests/visit'

const PAGE = '/pages/app_admin/lottery-manage/day/index'

test('boards follow their filters, only that of losses goes on, and a row leads to its person', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  // Reads the latest request at each call, so it has to be called after the step it checks.
  const sent = () => phone.asked('app_admin.promotion').at(-1)!
  // The wheel is found by the label it shows at the moment. Places count from 0, so 3 is the
  // fourth board, the one with rankType 4.
  const choose = async (wheel: string, place: number) => {
    await phone.tap(wheel)
    await phone.tapOn('.van-picker-column__item', place)
    await phone.tap('确定')
  }
  await phone.tap('汇总')
  await phone.sees('查看明细')
  await phone.scrollDown()
  // Still two after scrolling: this board does not ask for a second page, unlike the board of
  // losses below.
  expect(phone.asked('app_admin.promotion')).toHaveLength(2)
  expect(sent()).toMatchObject({ rankType: '2', date_start: '', play_type: '0', 'second[1]': '16:51:03', page: '1' })
  expect(sent()).not.toHaveProperty('play_id')

  await choose('流水排行榜', 3)
  await phone.until(() => phone.asked('app_admin.promotion').length === 3)
  expect(sent()).toMatchObject({ rankType: '4', sort_type: 'jf_profit_loss_all 4', play_id: '' })
  await phone.tap('展开明细')
  await phone.sees('补偿额:0.00元')
  await phone.scrollDown()
  await phone.until(() => phone.asked('app_admin.promotion').length === 4)
  expect(sent().page).toBe('2')

  await phone.tap('查看明细')
  await phone.sees('剩余积分')
  const [asked] = phone.asked('app_admin.user_log')
  expect(asked).toMatchObject({ log_user_id: expect.any(String), timeStatus: 'all', date_end: '' })
  await phone.tap('总盈亏额明细')
  await phone.sees('总收入')
})

test('what a player spent is what the ranking for buyers says', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.tap('汇总')
  await phone.tap('展开明细')
  await phone.sees('总支付（成本）')
  const [first] = phone.page().board.rows
  const draws = phone.world.lottery.draws.all().filter(({ person }) => person.id === first.user_id)
  // Draws are paid in hundredths: a sum of 12345 must read 123.45.
  const paid = draws.reduce((sum, draw) => sum + draw.paid, 0)
  await phone.sees(`总支付（成本） ${(paid / 100).toFixed(2)}`)
})
