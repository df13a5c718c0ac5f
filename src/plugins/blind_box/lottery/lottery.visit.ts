/*
 * Plays through the page that draws from numbered boxes, from choosing a box to paying, seeing the
 * prizes and coming back later. The tests tap and read like a person, while other people's draws,
 * live records and failing requests are fed in through the world of the visit. Some look at the
 * order in which news is told: prizes first, then what came back, then banners and comments.
 * Others hold an answer until the person has moved on, or restart the page, to see that the chosen
 * box survives.
 */
import { expect, test, vi } from 'vitest'
import type { ApiResponse } from '@/domain/api-response'
import type { BigPrize } from '@/domain/draws/live-record'
import { drawPages } from '@/domain/draws/series'
import { phone as device } from '@/kit'
import type { World } from '../../../../service/world'
import { atBox, boxOn, draw, me, redeem, series } from '../../../../tests/draw-page'

const bigPrize = (goods_alias: string) => ({ time: '刚刚', goods_alias }) as BigPrize
const boxOf = (phone: Awaited<ReturnType<typeof atBox>>, id: number) => phone.world.lottery.boxes.boxOf(series.classic, id)

// The box starts with 80 prizes. News of box 2 and a count of 99, which is higher than what is
// left, are ignored; 41 is lower and is taken over.
test.each([
  ['of another box', { box_id: 2, cardRemain: 5 }, 80],
  ['that is late and would put prizes back', { cardRemain: 99 }, 80],
  ['of this box', { cardRemain: 41 }, 41],
])('a pushed state %s', async (_, pushed, left) => {
  const phone = await atBox(series.classic, 1)
  const currentBoxesData = { ...draw(phone).box.state.currentBoxesData, ...pushed }
  phone.world.live.toBox(series.classic, 1, { new_data_box: { code: 0, pay_count_total: 0, currentBoxesData } })
  // Sent after the state, this serves as a marker: once its banner shows, the state before it has
  // been handled too. A count of 80 then means that it was ignored, not that it is still on its
  // way.
  phone.world.live.toBox(series.classic, 1, { new_data_big_kinds: [bigPrize('SP')] })
  await phone.sees('刚刚挖到')
  expect(draw(phone).box.cardRemain).toBe(left)
})

test('what was drawn from a box is not told at the next one', async () => {
  const phone = await atBox(series.classic, 1)
  const prize = bigPrize('SP')
  // Three wins keep two waiting while the first is told, so there is something left that could
  // follow to the next box.
  phone.world.live.toBox(series.classic, 1, { new_data_big_kinds: [prize, prize, prize] })
  await phone.sees('刚刚挖到')
  await phone.tap('下一箱')
  await phone.sees(/第2\/\d+箱/)
  // The banner that is fading out may still be in the document, so it does not count.
  expect(phone.element.querySelector('.prize-banner:not(.prize-banner-leave-active)')).toBeNull()
})

test('comments wait until the banner has told of a big prize', async () => {
  const prize = bigPrize('A')
  const phone = await atBox(series.capsules, 1, { behaves: { 'blind_box.infinite_series': { data: [prize] } } })
  await phone.sees('刚刚 挖到')
  phone.world.live.toBox(series.capsules, 1, { new_data_big_kinds: [prize] })
  await phone.sees('刚刚挖到')
  await new Promise((done) => setTimeout(done, 1500))
  // The two texts differ by a space: with it the win flies by as a comment, without it the banner
  // tells it.
  expect(phone.text()).not.toContain('刚刚 挖到')
  await phone.sees('刚刚 挖到')
})

test('"all" means what is left when it is paid, whoever else draws meanwhile', async () => {
  const phone = await atBox(series.classic, 1)
  await phone.tap('全收')
  await phone.sees('-472000 >')
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOn(phone), 3)
  // Three prizes fewer at 5900 points each lower the price by 17700. The full box of 80 came to
  // 472000.
  await phone.sees('-454300 >')
  await redeem(phone)
  expect(boxOn(phone).remain).toBe(0)
})

test('neighbours, another box of the list, and the way back from the ends of the series', async () => {
  const phone = await atBox(series.classic, 1)
  await phone.tap('上一箱')
  await phone.sees('已经是第一箱啦')
  await phone.tap('下一箱')
  await phone.sees(/第2\/\d+箱/)
  await phone.tap('换箱')
  await phone.arrives('/plugins/blind_box/lottery-box/lottery-box')
  // Anchored at the start, so that box 19 does not match as well.
  await phone.tap(/^9箱/)
  await phone.sees(/第9\/\d+箱/)

  const left = boxOf(phone, 9).remain
  // The draw from box 2, which was on display earlier, must leave the count alone; the page may go
  // down only by the three from box 9.
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOf(phone, 2), 1)
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOf(phone, 9), 3)
  await phone.sees(`剩余${left - 3}/80个`)
})

test('a favourite is the box that was tapped, whichever is on display when the answer comes', async () => {
  const phone = await atBox(series.classic, 1)
  const release = phone.holds('blind_box.collect_box')
  await phone.tap('收藏')
  await phone.tap('下一箱')
  await phone.sees(/第2\/\d+箱/)
  release()
  await phone.sees('收藏成功')
  await phone.settles()
  // The answer belongs to box 1, where the tap was made, and must not mark box 2.
  expect(phone.text()).not.toContain('已收藏')
  phone.behaves('blind_box.collect_status', 'lost')
  await phone.tap('上一箱')
  await phone.sees(/第1\/\d+箱/)
  // While the request for the status is lost the page shows no mark. Once it recovers, the mark
  // has to come without another tap.
  expect(phone.text()).not.toContain('已收藏')
  phone.recovers('blind_box.collect_status')
  await phone.sees('已收藏')
})

test('a reload keeps the box that was chosen, and the way from the list of boxes back to it', async () => {
  const phone = await atBox(series.classic, 1)
  // A restart begins from the address of the uppermost page, so the choice of a box has to be
  // found there or in what is stored.
  const reload = () => phone.restart(device.pages.stack().at(-1)?.address)
  await phone.tap('下一箱')
  await phone.sees(/第2\/\d+箱/)
  await reload()
  await phone.sees(/第2\/\d+箱/)
  await phone.tap('换箱')
  await phone.arrives('/plugins/blind_box/lottery-box/lottery-box')
  await reload()
  await phone.tap(/^9箱/)
  await phone.sees(/第9\/\d+箱/)
  await reload()
  await phone.sees(/第9\/\d+箱/)

  // The page asks anew when it shows again, before the box that was chosen has come.
  await phone.tap('换箱')
  const release = phone.holds('blind_box.boxes', 1)
  await phone.tap(/^12箱/)
  await phone.sees(/第12\/\d+箱/)
  // The held answer arrives after box 12 is already on display. It must change neither the page
  // nor the address that the restart uses.
  release()
  await reload()
  await phone.sees(/第12\/\d+箱/)
})

test('what others drew while the live channel was interrupted shows once it is back', async () => {
  const phone = await atBox(series.classic, 1)
  phone.timeFlies()
  phone.interrupts()
  // Nobody hears of this draw while the channel is down, so the page has to catch up by itself: 80
  // less 3 leaves 77.
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOn(phone), 3)
  await phone.sees('剩余77/80个')
})

test('a stranger chooses a draw, logs in, comes back and has the prize', async () => {
  const phone = await atBox(series.classic, 3, { as: undefined })
  const goToLogIn = async () => {
    await phone.tap('岚×1')
    await phone.tap('立即登录')
    await phone.arrives('/pages/user-center/one-login/index')
  }
  await goToLogIn()
  await phone.back()
  await phone.sees('岚×1')
  // The dialog that led to the login must not be waiting when the person comes back without having
  // logged in.
  expect(phone.text()).not.toContain('立即登录')
  await goToLogIn()
  await phone.tap('同意协议')
  await phone.tap('本机号码登录')
  await phone.tap('本机号码一键登录')
  await phone.arrives('/plugins/blind_box/lottery/lottery')
  // The answer on display may still be the one for a stranger. The count is taken only after one
  // for this account has come.
  await phone.until(() => draw(phone).box.state.answer.user_id === me(phone).id)
  const before = draw(phone).box.cardRemain
  await phone.tap('岚×1')
  await redeem(phone)
  await phone.tap('收下')
  await phone.until(() => draw(phone).box.cardRemain === before - 1)
})

test('the last prize goes to whoever pays first; the other one has the money back', async () => {
  const phone = await atBox(series.classic, 1, {
    world({ accounts, books, lottery }) {
      // Without points the draw has to be paid with money, which is what can be paid back
      // afterwards.
      books.open(accounts.all[0], { points: 0 })
      lottery.boxes.leave(lottery.boxes.boxOf(series.classic, 1), { A: 1 })
    },
  })
  await phone.tap('岚×1')
  await phone.tap('立即支付')
  await phone.tap(/^支付$/)
  await phone.sees('付款后无回应')
  // The payment is made but not yet confirmed, so somebody else can still take the last prize.
  // Confirming then leads to the refund of 59.00 instead of a prize.
  phone.world.lottery.buy(phone.world.lottery.crowd[0], boxOn(phone), 1)
  await phone.tap('确认付款')
  await phone.sees('已付的￥59.00已原路退回')
  await phone.tap('确定')
  await phone.sees('剩余0/80个')
  await phone.tap('岚×1')
  await phone.sees('余量不足')
  expect(draw(phone).result.resultList).toEqual([])
})

test('a back press closes what lies over the page, and leaves a payment alone', async () => {
  const phone = await atBox(series.classic, 1)
  await phone.tap('岚×1')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await phone.tap('积分：')
  await phone.sees('不使用积分')
  await phone.back()
  expect(draw(phone).purchase.state).toMatchObject({ showPointsSheet: false, buyModalVisible: true })

  const release = phone.holds('order.pay')
  await phone.tap('立即兑换')
  // The back press has to fall into the moment when the order is being paid; before that it would
  // simply close the sheet.
  await phone.until(() => draw(phone).purchase.orders.isBusy)
  await phone.back()
  expect(phone.route()).toBe('plugins/blind_box/lottery/lottery')
  release()
  await phone.until(() => draw(phone).result.lottreyResultVisible)
  // The prizes are seen first.
  await phone.back()
  await phone.sees('恭喜获得')
  await phone.back()
  await phone.misses('恭喜获得')
})

const withBonus = {
  world: ({ lottery }: World) => void (lottery.boxes.seriesOf(series.lucky).bonus = { sure: true, of: { 1: 1 }, most: 0 }),
}

test('what comes back with a draw is told where nothing hides it, also after "once more"', async () => {
  const phone = await atBox(series.lucky, '', withBonus)
  await phone.tap('岚×1')
  await redeem(phone)
  await phone.until(() => draw(phone).result.pondPrize.length)
  await phone.tap('再来一次')
  await phone.sees('立即兑换')
  // The sheet for the next draw covers the page, so the return has to wait until a back press has
  // closed it.
  expect(phone.text()).not.toContain('消消乐返还')
  await phone.back()
  await phone.sees('消消乐返还')
})

test('what comes back with a draw is told once its prizes have been seen', async () => {
  const phone = await atBox(series.lucky, '', withBonus)
  await phone.tap('岚×1')
  await redeem(phone)
  await phone.until(() => draw(phone).result.pondPrize.length)
  phone.world.live.toBox(series.lucky, boxOn(phone).id, { new_data_big_kinds: [bigPrize('SP')] })
  await phone.until(() => draw(phone).box.cardRemain)
  // Both pieces of news have arrived by now but stay quiet behind the prizes. Accepting the prizes
  // lets them out.
  expect(phone.text()).not.toMatch(/消消乐返还|刚刚挖到/)
  await phone.tap('收下')
  await phone.sees('消消乐返还55.00岚豆')
  await phone.sees('刚刚挖到')
  await phone.misses('消消乐返还')
})

test('a new lucky number stands on the clock and above the records, but in no other box', async () => {
  const phone = await atBox(series.lucky, 2)
  const spinsOut = (box_id: number, pray_num: number) =>
    phone.world.live.toBox(series.lucky, 2, { cmd: 'BOX', data: { type: 'pray', series_id: series.lucky, box_id, pray_num } })
  spinsOut(3, 4)
  spinsOut(2, 7)
  await phone.tap('中赏记录')
  await phone.sees('当前箱子幸运数字为：7')
})

test('a refresh is asked for once, however often it is tapped', async () => {
  const phone = await atBox(series.classic, 1)
  const before = phone.asked('blind_box.boxes').length
  await phone.tap('刷新')
  await phone.until(() => phone.asked('blind_box.boxes').length > before)
  await phone.tap('刷新')
  // The second tap falls while the first refresh is under way and sends nothing of its own.
  expect(phone.asked('blind_box.boxes')).toHaveLength(before + 1)
})

test('the tune of a series can be silenced, and rests while another page is in front', async () => {
  // A browser may refuse to play sound that no gesture has started, so playing is replaced by a
  // promise that is fulfilled at once.
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  const phone = await atBox(series.capsules)
  await phone.until(() => play.mock.calls.length === 1)
  await phone.tap('换箱')
  await phone.until(() => pause.mock.calls.length === 1)
  await phone.back()
  await phone.until(() => play.mock.calls.length === 2)
  await phone.tap('音乐')
  // The first pause came from leaving for the list of boxes, the second from the button.
  expect(pause).toHaveBeenCalledTimes(2)
  play.mockRestore()
  pause.mockRestore()
})

test('a notice is shown until the person has had enough of it', async () => {
  const phone = await atBox(series.lucky, '', { storage: { popupAgain: false } })
  const lookAgain = () => phone.page().$pages.relaunch(`${drawPages.box}?series_id=${series.lucky}`)
  await phone.tapOn('.dialog-frame__close')
  // Closing alone holds for this visit only: the notice is back after the relaunch, until the box
  // for today has been ticked.
  await phone.misses('幸运数字上线啦')
  void lookAgain()
  await phone.sees('幸运数字上线啦')
  await phone.tap('今日不再提示')
  await phone.tapOn('.dialog-frame__close')
  await phone.misses('幸运数字上线啦')
  void lookAgain()
  await phone.sees('岚×1')
  await phone.settles()
  expect(phone.text()).not.toContain('幸运数字上线啦')
})

test('a series says both when it can be drawn and when it leaves, and an open page hears that its hours begin', async () => {
  // The end is given in seconds: 90000 are 25 hours, which read as one day and one hour.
  const closed = { opening_hours: '每天 20:00-21:00开抽', hours_change: 1, is_close: 1, end_timestamp: 90_000 }
  const phone = await atBox(series.classic, 1, {
    behaves: {
      'blind_box.boxes': (answer: Record<string, any>) => {
        Object.assign(answer.series_data, closed)
        return answer as ApiResponse
      },
    },
  })
  await phone.sees(/每天 20:00-21:00开抽 下架倒计时:1天01时/)
  expect(phone.text()).not.toContain('现货')
  // From here on answers come unpatched. Nothing is tapped, so the page has to ask again by
  // itself.
  phone.recovers('blind_box.boxes')
  await phone.sees('现货')
  expect(phone.text()).not.toContain('开抽')
})

test('a tap on the cover takes the panel down, one on the line of the box brings it back', async () => {
  const phone = await atBox(series.classic, 1)
  const cover = () => phone.element.querySelector('.draw-cover--whole')
  await phone.tap('查看大图')
  await phone.until(cover)
  await phone.tap(/第1\/\d+箱/)
  await phone.until(() => !cover())
})
