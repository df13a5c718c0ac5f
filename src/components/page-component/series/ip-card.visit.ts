/*
 * Tests the two cards that stand for a series in a list, one for boxes and one for endless draws.
 * The rows change a few fields of a common series and look for words that must appear and, where
 * given, words that must not. Further tests tap the cards and check whether they open a page, show
 * a dialog or leave the matter to their parent.
 */
import { describe, expect, test } from 'vitest'
import { localDateTime } from '@/domain/dates'
import type { BoxSeries } from '@/domain/draws/series'
import { phone as device } from '@/kit'
import { place } from '../../../../tests/visit'
import IpCardWuxian from './ip-card-wuxian.vue'
import IpCard from './ip-card.vue'

const MINUTE = 60_000
/**
 * Reckoned when the table is built, so a little time has passed once the card is seen: 30 minutes
 * ahead shows as 0:29:5, with the last digit left open.
 */
const from = (ms: number) => localDateTime(Date.now() + ms)

/**
 * Numbers and strings are mixed on purpose of the rows, which replace 1 by '3' or '0' by 1; the
 * cards have to cope with both.
 */
const series = {
  id: 7,
  addNewBoxId: 3,
  name: '云朵兔',
  play_id: '1',
  pic_url_1: '/img/series/7.png',
  price: '12.80',
  pay_currency: '0',
  status: 1,
  remark: '现货',
  remain: 4,
  boxes_num: 12,
} as BoxSeries

describe('a series of boxes', () => {
  // 90061 seconds are a day, an hour, a minute and a second, and the last digit is left open
  // because it ticks. A time prize 30 minutes away is counted down, one 90 minutes away is not
  // mentioned.
  test.each<[string, Partial<BoxSeries>, string, string?]>([
    ['on sale', {}, '云朵兔 现货 ¥ 12 /张 4/12箱'],
    ['reduced, for points', { old_price: '20.00', pay_currency: 1 }, '现货 积分 12 原价:20 /张'],
    ['sold out', { status: '3' }, '云朵兔 售罄 ¥ 12', '现货'],
    ['announced', { status: 4, fore_time: '2026-03-05 09:07:00' }, '03-05 09:07开售 云朵兔', '现货'],
    ['announced without a date', { status: 4 }, '开售 云朵兔'],
    ['of flip cards', { play_id: 13, round_sort_total: 80 }, '剩余库存0/80'],
    ['of places without their stock', { play_id: 12 }, '现货 ¥ 12 /张', '箱'],
    ['leaving the shelf', { is_close: 1, end_timestamp: 90_061 }, '下架倒计时：1天01时01分0'],
    [
      'about to draw its time prize',
      { open_auto_lottery: 1, open_auto_lottery_time: from(30 * MINUTE) },
      '时间赏倒计时：0天0:29:5',
    ],
    ['with a time prize later on', { open_auto_lottery: 1, open_auto_lottery_time: from(90 * MINUTE) }, '现货', '时间赏'],
    ['with nothing but a name', { remark: undefined, price: 'x', status: undefined, remain: undefined }, '云朵兔 ¥ 0 /张'],
  ])('%s', async (_, more, says, never) => {
    const phone = await place(IpCard, { ip: { ...series, ...more } })
    await phone.sees(says)
    // Checked only after the expected words are there, as an empty card would pass too easily.
    if (never) expect(phone.text()).not.toContain(never)
  })

  test('is drawn on phones only', async () => {
    const phone = await place(IpCard, { ip: series })
    // The real answer is kept, because the device is shared and has to be put back before the
    // second tap.
    const info = device.device.systemInfo()
    device.device.systemInfo = () => ({ ...info, screenWidth: 800 })
    await phone.tap('云朵兔')
    await phone.sees('请您切换手机端使用')
    await phone.tap('收到')
    device.device.systemInfo = () => info
    await phone.tap('云朵兔')
    await phone.arrives('/plugins/blind_box/lottery/lottery')
    // The page takes the address of whichever box it is given.
    await phone.until(() => phone.asked('blind_box.boxes').some(({ series_id, box_id }) => series_id === '7' && box_id === '3'))
  })
})

describe('an endless series', () => {
  test('tells its draws, and whole prices with cents', async () => {
    const phone = await place(IpCardWuxian, { ip: { ...series, play_id: '10', box_count: 57, pay_currency: '2' } })
    await phone.sees('云朵兔 积分 12.00 /张 实时挖矿总数 57')
    // The same price and name with play_id 15 instead of 10 must drop the count of draws.
    phone.props.ip = { ...series, play_id: 15 }
    await phone.misses('实时挖矿总数')
  })

  test('that is sold elsewhere is handed to the page', async () => {
    const phone = await place(IpCardWuxian, { ip: { ...series, play_id: 1, is_open_jump: 1, jump_series_id: 25 } })
    await phone.tap('云朵兔')
    // The card opens nothing itself here: it hands over the id of the other series, 25, and the
    // parent decides. Without is_open_jump the next tap opens the page directly.
    expect(phone.events).toEqual([['changeIsJumpGoods', true, 25]])
    phone.props.ip = series
    await phone.tap('云朵兔')
    await phone.arrives('/plugins/blind_box/lottery/lottery-wuxian')
  })
})
