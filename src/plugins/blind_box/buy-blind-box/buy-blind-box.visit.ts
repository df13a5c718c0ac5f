/*
 * Each test opens the purchase page through packages() in a simulated world and reads the outcome
 * both from the screen and from that world. The address carries the series as the page before
 * would pass it, while the world holds its own price, in hundredths of a yuan. The flow under test
 * runs from choosing a quantity, over coupon or points, to the payment and the draws that wait
 * afterwards. Quantity limits, an interrupted payment and a price that changed meanwhile are
 * covered as well.
 */
import { expect, test } from 'vitest'
import { drawPages } from '@/domain/draws/series'
import { linkTo } from '@/kit/query'
import { visit, type Visit } from '../../../../tests/visit'

const series = {
  series_id: 1,
  play_id: 1,
  box_id: 3,
  box_name: '云朵兔 & 朋友们',
  price: '59.00',
  picture: '',
  page: `${drawPages.box}?series_id=1`,
}

/** In front of the packages of the first series, at 59 yuan a draw, perhaps with some that were bought before. */
async function packages(integral = 0, before = 0) {
  const phone = await visit(linkTo('/plugins/blind_box/buy-blind-box/buy-blind-box', { params: series }), {
    as: 'collector',
    storage: { agree: true },
    // The order matters: points for the earlier packages come first, are spent on them, and then
    // the balance that the test asks for is opened. With before = 2 at 5900 a draw, 11800 points
    // go in and are used up.
    world: ({ accounts, books, lottery: { orders }, series: [series] }) => {
      const [person] = accounts.all
      books.open(person, { points: before * series.price })
      const choice = { kind: 'chances', series, count: before, times: 1, coupon: 0, usePoints: true } as const
      if (before) orders.pay(orders.create(person, choice), 'outside')
      books.open(person, { points: integral })
    },
  })
  // The price line shows that the page has loaded; until then there is nothing to tick.
  await phone.sees('购买1个，合计 ￥')
  // What was ticked on a draw page doesn't count here.
  await phone.tap('同意协议')
  return phone
}

/**
 * Reads the draws still waiting from the world, so a message on the screen alone can't satisfy a
 * test.
 */
const owned = ({ world }: Visit) => world.lottery.orders.chances(world.accounts.all[0], world.series[0])

test('a package is paid in Alipay, and its draws wait on the draw page', async () => {
  const phone = await packages()
  await phone.sees('云朵兔 & 朋友们')
  await phone.misses('未开盲盒')
  await phone.tap('10个')
  await phone.sees('￥590.00')
  await phone.tap('确认支付')
  await phone.sees('是否确认支付590.00元')
  await phone.tap('支付')
  await phone.tap('确认付款')
  await phone.sees('购买成功')
  expect(owned(phone)).toBe(10)
  await phone.until(() => phone.route() !== 'plugins/blind_box/buy-blind-box/buy-blind-box')
})

test('points that cover everything need no other payment', async () => {
  // One point is worth a hundredth of a yuan: a draw at 59.00 costs 5900 of the 100 000 points,
  // and the two earlier draws become three.
  const phone = await packages(100_000, 2)
  await phone.sees('未开盲盒2个')
  await phone.sees('-5900')
  await phone.misses('支付宝支付')
  await phone.tap('确认兑换')
  await phone.sees('购买成功')
  expect(owned(phone)).toBe(3)
  expect(phone.world.accounts.all[0].purse.points).toBe(100_000 - 5_900)
})

test('whoever paid before the phone ended the app learns of it before paying again', async () => {
  const phone = await packages()
  // The result of the order is held back, which freezes the page between paying and learning that
  // it was paid.
  const release = phone.holds('order.get_result')
  await phone.tap('确认支付')
  await phone.tap(/^支付$/)
  await phone.tap('确认付款')
  // Both must hold: the world has already credited the draw, and the page is still waiting for its
  // answer.
  await phone.until(() => owned(phone) && phone.page().purchase.payment.state.busy)
  await phone.back()
  expect(phone.route()).toBe('plugins/blind_box/buy-blind-box/buy-blind-box')
  await phone.restart()
  release()
  await phone.sees('购买成功')
  // A single order proves that the restart picked up the old payment and didn't begin a second
  // one.
  expect(phone.world.lottery.orders.of(phone.world.accounts.all[0])).toHaveLength(1)
})

test('the price of one draw is that of the total, whatever it was on the page before', async () => {
  const phone = await packages()
  // The address still says 59.00, so 65.00 for one and 650.00 for ten can come only from the
  // answer to the new quantity.
  phone.world.series[0].price = 6500
  await phone.tap('10个')
  await phone.sees('￥650.00')
  await phone.sees('￥65.00/个')
})

test('more than the boxes hold is not for sale', async () => {
  const phone = await packages()
  await phone.type('自定义数量', '5000')
  await phone.sees('余量不足，该系列仅剩')
  await phone.sees('￥--')
})

test('any number can be typed, in whole draws and at least one', async () => {
  const phone = await packages()
  // Fractions are cut, not rounded: 2.5 becomes 2, in the field as well as in the total of 118.00.
  await phone.type('自定义数量', '2.5')
  await phone.sees('购买2个，合计 ￥118.00')
  expect(phone.element.querySelector('input')?.value).toBe('2')
  // 23 digits are beyond what a number holds exactly; the quantity stops at 99999.
  await phone.type('自定义数量', '9'.repeat(23))
  await phone.sees('购买99999个')
  await phone.type('自定义数量', '0')
  await phone.sees('盲盒起购买数量1件')
  await phone.sees('￥--')
  await phone.tap('确定')
  // Zero may stand while somebody types, without a price; once the field is left it becomes 1.
  phone.element.querySelector('input')?.dispatchEvent(new Event('blur'))
  await phone.sees('购买1个，合计 ￥59.00')
})

test('a coupon that no longer fits is dropped, and the price is right again', async () => {
  const phone = await packages()
  await phone.tap('5个')
  await phone.sees('￥295.00')
  await phone.tap(/^优惠券/)
  await phone.tap(/抽赏满减券/)
  await phone.sees('￥275.00')
  // Five draws cost 295, less 20 by the coupon is 275. A single draw at 59 no longer qualifies, so
  // the total must be the full 59 and not 39.
  await phone.type('自定义数量', '1')
  await phone.sees('不可用于本次购买')
  await phone.sees('购买1个，合计 ￥59.00')
})
