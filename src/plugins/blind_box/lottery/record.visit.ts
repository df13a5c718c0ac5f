/*
 * Checks the page of past draws through its requests to blind_box.record. One test lets an answer
 * arrive after the month has changed back, the other supplies a handmade record to see its seeds
 * and the way to its series.
 */
import { expect, test, vi } from 'vitest'
import { readDate } from '@/domain/dates'
import { visit } from '../../../../tests/visit'

const RECORDS = '/plugins/blind_box/lottery/record'

/**
 * One record as the servers send it. What is in more comes last and so replaces or extends the
 * defaults.
 */
const draw = (play_id: number, more: object = {}) => ({
  series_id: 1,
  box_id: 3,
  play_id,
  name: '云朵兔',
  record: 'A赏×1',
  payCount: 1,
  payTotal: '59.00',
  created_at: '2026-03-01 12:00:00',
  status: '1',
  ...more,
})

test('months change, and late answers for another one are dropped', async () => {
  // A month has just begun now and then.
  vi.useFakeTimers({ now: readDate('2026-10-15 12:00'), toFake: ['Date'] })
  // Only Date is faked, which fixes the month to October; timers still run in real time.
  const phone = await visit(RECORDS, { as: 'collector' })
  await phone.sees(/第\d+箱，.+ 抽赏次数:\d+ 支付金额: .+ 赏袋中/)
  // September's answer is held back and let go only after October has been chosen again.
  const late = phone.holds('blind_box.record')
  await phone.tap('上一个月')
  await phone.misses('抽赏次数')
  await phone.tap('下一个月')
  late()
  await phone.sees('抽赏次数')
  // The three requests are for October, September and October, so the first and last dates match
  // and the middle one is smaller.
  const [first, before, again] = phone.asked('blind_box.record').map(({ date }) => date)
  expect([again, before < first]).toEqual([first, true])
})

test('a draw that can be checked shows its seeds, and leads to its series once', async () => {
  const phone = await visit('/plugins/transferInfo/index', { as: 'collector' })
  const hash_reward = [
    { kinds: 'SSR', num: 1, range: '1-20', hash_time: '1790000000', hash_key: 'abc', hash_no: 'f00' },
    { kinds: 'R', num: 2 },
  ]
  phone.behaves('blind_box.record', { data: { list: [draw(1, { hash_reward })], template_message: [] } }, 1)
  void phone.page().$pages.open(RECORDS)
  await phone.sees(/SSR\*1 抽中范围: 1-20 时间种子: 1790000000 我的种子: abc 结果种子hash：f00 R\*2 .* 已完结/)
  const { subscribe } = phone.page()
  // Two calls in a row, without waiting for the first, may open only one page: the stack is then
  // the start page, the records and the series.
  void subscribe(draw(1))
  void subscribe(draw(1))
  await phone.arrives('plugins/blind_box/lottery/lottery')
  expect(phone.stack()).toHaveLength(3)
})
