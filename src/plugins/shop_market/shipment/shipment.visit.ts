/*
 * Follows goods from the shop front through the checkout into the bag, paid with points or beans.
 * chooseGoods brings a person with a given purse to the checkout, and each test goes on from
 * there. They cover a plain purchase, a purse that holds too little, and a price that changes
 * while somebody is paying.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

/** Chosen in the shop front, by somebody with these amounts. */
async function chooseGoods(purse: { points: number; beans: number }) {
  const phone = await visit('/plugins/shop_market/index/index?classifyId=3', {
    as: 'collector',
    // Sets the purse and gives each style a stock of 9 before the page loads, so that whichever
    // tile comes first can be bought.
    world: ({ accounts, books, goods }) => {
      books.open(accounts.all[0], purse)
      for (const style of goods.front.goods.flatMap(({ styles }) => styles)) style.stock = 9
    },
  })
  await phone.tapOn('.goods-tile__open')
  await phone.tap('去支付')
  await phone.sees(/使用积分：剩余\d/)
  return { ...phone, me: phone.world.accounts.all[0] }
}

test('goods come into the bag for what the ticked purses hold, at the price that was shown', async () => {
  const phone = await chooseGoods({ points: 100_000, beans: 0 })
  // Purses count in hundredths while the page shows whole units, so 12.34 becomes 1234; rounding
  // removes what floating point leaves over.
  const price = Math.round(phone.page().goods.goods_price * 100)
  const before = phone.world.lottery.bag.lying(phone.me.id).length
  const { goods_name } = phone.page().goods
  // The points are ticked from the start, so this tap unticks them and the order finds no way to
  // pay. The same tap further down ticks them again.
  await phone.tap(/^使用积分/)
  await phone.tap('确认订单')
  await phone.sees('请选择支付方式')
  await phone.tap(/^使用积分/)
  await phone.tap('确认订单')
  await phone.sees('兑换后商品可在赏袋中查看')
  await phone.tap('确定')
  await phone.sees('兑换成功')
  await phone.arrives('plugins/shop_market/index/index')
  expect(phone.me.purse.points).toBe(100_000 - price)
  expect(phone.world.lottery.bag.lying(phone.me.id)).toHaveLength(before + 1)
  expect(phone.world.lottery.bag.lying(phone.me.id).at(-1)!.prize.name).toBe(goods_name)
  // Exactly one question: the order without a ticked purse never reached the servers.
  expect(phone.asked('blind_box.advance_exchange')).toMatchObject([{ uuids: '', useIntegral: '1', useBalance: '0' }])
})

test.each([
  { purse: { points: 0, beans: 0 }, told: '您目前积分为0，暂时无法兑换' },
  { purse: { points: 3, beans: 5 }, told: '积分/岚豆不足' },
])('whoever has $purse hears at the first tap that it is not enough', async ({ purse, told }) => {
  // No confirmation comes in between: the shortage is told before 确定 could be asked for.
  const phone = await chooseGoods(purse)
  await phone.tap('确认订单')
  await phone.sees(told)
})

test('whoever was at the checkout when a flash sale ended can pay the price that holds now', async () => {
  const phone = await chooseGoods({ points: 100_000, beans: 0 })
  const { advance_id, goods_price } = phone.page().goods
  // Five more than the price shown: 12.34 gives 1234 + 500 = 1734, which reads ￥17.34.
  const cents = Math.round(goods_price * 100) + 500
  const price = `￥${(cents / 100).toFixed(2)}`
  const goods = phone.world.goods.front.byId(advance_id)!
  // Both happen behind the back of the open checkout, which still shows the old price. All styles
  // get the new one, so it doesn't matter which was chosen.
  goods.flashSale = undefined
  for (const style of goods.styles) style.price = cents
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('价格已变化，请重新确认')
  await phone.sees(`合计：${price}`)
  // The front must show the new price as well, without being opened anew.
  await phone.back()
  await phone.arrives('plugins/shop_market/index/index')
  await phone.sees(price)
  await phone.tapOn('.goods-tile__open')
  await phone.tap('去支付')
  await phone.sees(`合计：${price}`)
  await phone.tap('确认订单')
  await phone.tap('确定')
  await phone.sees('兑换成功')
  // Only the new price is gone, and only once: the refused order cost nothing.
  expect(phone.me.purse.points).toBe(100_000 - cents)
})
