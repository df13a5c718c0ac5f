/*
 * Plays a person who settles an order of the partner's shop, from the order's figures to the state
 * of purse, bag and bank afterwards. `settlement` builds a world with known amounts, opens the
 * page and waits for its first total; the tests then tap their way through points, money or
 * prizes. What the page says is checked against what the world holds, so the numbers in the setup
 * and in the expectations belong together.
 */
import { expect, test } from 'vitest'
import type { Order } from '../../../../service/world/sales/order'
import { visit } from '../../../../tests/visit'

const SHOP = '/pages/web/web-tmall'
/**
 * In the unit of prices and beans, where 100 is one yuan: three pieces count 12,000 against an
 * order of 10,000.
 */
const PIECE = 4000

/** An order for 100 yuan out of the partner's shop, for somebody with 30 yuan in points and three pieces that count 40 each. */
async function settlement() {
  let order!: Order
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    world({ accounts: { all }, books, goods, lottery, sales }) {
      // One piece of it must be orderable without running into a limit, a least number or an empty
      // stock.
      const found = goods.mall.goods.find(({ limit, least, styles }) => !limit && least === 1 && styles[0].stock > 5)!
      found.styles[0].price = 10_000
      order = sales.order(all[0], {
        seller: 'tmall',
        pieces: [{ goods: found, style: found.styles[0], count: 1 }],
        outside: true,
      })
      const [series] = lottery.series
      // Rounded up so that 30 percent of the value doesn't fall short of `PIECE`: 4000 / 0.3
      // becomes 13,334, of which 30 percent is 4000.2.
      const prize = { ...series.prizes[0], id: 199_999, name: '四十岚豆', value: Math.ceil(PIECE / 0.3) }
      // Emptied first, because the tests count what is left in the bag.
      lottery.bag.forget(all[0])
      lottery.bag.put({ at: 0, person: all[0], series, won: [{ prize, num: 3 }] })
      books.open(all[0], { points: 3000, cash: 0, beans: 0 })
    },
  })
  void phone.page().$pages.open('/plugins/shop_market/t-mall/t-mall', { order_no: order.no })
  await phone.sees('合计：￥100.00')
  return { ...phone, order, me: phone.world.accounts.all[0] }
}

test('points take off what they can, and money pays the rest, once', async () => {
  const phone = await settlement()
  await phone.tap(/^积分/)
  await phone.sees('本次抵扣：3000')
  await phone.sees('合计：￥70.00')
  await phone.tap('确认支付')
  await phone.tap('确定')
  await phone.tap('取消付款')
  // Leaving while the payment is still being asked about would mix that with the page that is
  // built next.
  await phone.until(() => !phone.page().isBusy)
  // What the order has set aside can still be spent on it.
  phone.page().$pages.renew({ withTop: true })
  // The page that is built anew has no purse ticked, so the total is whole again.
  await phone.sees('合计：￥100.00')
  await phone.sees('可用：3000')
  await phone.tap(/^积分/)
  await phone.sees('合计：￥70.00')
  await phone.tap('确认支付')
  await phone.tap('确定')
  await phone.tap('确认付款')
  await phone.sees('支付成功')
  await phone.tap('确定')
  await phone.arrives(SHOP)
  // 10,000 less 3000 points is 7000. Had the cancelled attempt been charged too, the bank would
  // have more.
  expect([phone.order.state, phone.world.bank.taken(), phone.me.purse.points]).toEqual(['paid', 7000, 0])
})

test('prizes pay the whole, and what they are worth beyond it comes back', async () => {
  const phone = await settlement()
  await phone.tap('进阶材料')
  await phone.sees(`订单号 ${phone.order.no}`)
  await phone.tap('四十岚豆')
  await phone.tap('确认')
  await phone.tap(/^进阶$/)
  await phone.sees('已选择3个')
  await phone.sees('合计：￥0.00')
  await phone.tap('确认支付')
  await phone.sees('超出部分退回至岚豆')
  await phone.tap('确定')
  await phone.arrives(SHOP)
  // Matching the whole list also proves that one order was sent; 2 says that a purse doesn't pay.
  expect(phone.asked('newHome.createOrder')).toMatchObject([{ pay_type: 1, use_balance: 2, use_integral: 2 }])
  expect([phone.me.purse.beans, phone.me.purse.points]).toEqual([3 * PIECE - 10_000, 3000])
  expect(phone.world.lottery.bag.lying(phone.me.id)).toEqual([])
})

test('who comes back without prizes pays with money, and prizes that are gone pay nothing', async () => {
  const phone = await settlement()
  await phone.tap('进阶材料')
  await phone.arrives('plugins/shop_market/tmall-advanced/tmall-advanced')
  await phone.back()
  await phone.sees('支付宝支付')
  await phone.tap('进阶材料')
  await phone.tap('四十岚豆')
  await phone.tap('确认')
  await phone.tap(/^进阶$/)
  await phone.sees('已选择3个')
  const { bag } = phone.world.lottery
  // One of the three goes after the page has counted them, so the page still offers all three.
  bag.take(bag.lying(phone.me.id).slice(0, 1), 'sent')
  await phone.tap('确认支付')
  await phone.tap('确定')
  await phone.sees('赏袋里的赏品数量已变化')
  // The refusal must spend nothing: the two remaining pieces still lie there.
  expect([phone.order.state, bag.lying(phone.me.id).length]).toEqual(['unpaid', 2])
})

test('prizes that are chosen after the app has begun anew pay the order, too', async () => {
  const phone = await settlement()
  await phone.tap('进阶材料')
  await phone.tap('四十岚豆')
  // Happens between ticking the pieces and confirming them; the choice must still reach the
  // settlement page.
  phone.page().$pages.renew()
  await phone.tap('确认')
  await phone.tap(/^进阶$/)
  await phone.sees('已选择3个')
  await phone.tap('确认支付')
  await phone.tap('确定')
  await phone.until(() => phone.order.state === 'paid')
  expect(phone.world.bank.taken()).toBe(0)
})

test("the partner's shop learns who comes at every visit, and has its orders paid", async () => {
  const phone = await settlement()
  await phone.page().$pages.redirect(SHOP)
  const frame = () => phone.element.querySelector('iframe')
  const first = await phone.until(frame)
  expect(new URL(first.src).searchParams.get('user_code')).toBe(phone.me.token)
  // The message names the frame's own window as its source, as one from the shop inside it would.
  const said = new MessageEvent('message', { source: first.contentWindow, data: { order_no: phone.order.no } })
  dispatchEvent(said)
  await phone.sees(phone.order.no)
  await phone.back()
  const second = await phone.until(() => frame() !== first && frame())
  // The number at the end differs from visit to visit. Without it both addresses must be equal,
  // and with it they must not.
  const plain = (address: string) => address.replace(/&t=\d+$/, '')
  expect([plain(second.src), second.src === first.src]).toEqual([plain(first.src), false])
})
