/*
 * Holds checkouts to what the buyer was shown: an order takes just that, or isn't made. The first
 * test plays 600 random turns in one shop. In each, a checkout function gives the shown amounts,
 * something in the shop may change, the order is sent with those amounts, and what left the purse
 * or reached the bank is compared with them. Goods, purse and bank are shared by the turns, so
 * each turn refills the purse and a refusal is cleared up. Two shorter tests cover a removed
 * address and amounts that can't be a price.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../src/domain/endpoints'
import { inYuan, toCents } from '../src/domain/money/money'
import { openShop } from './test-shop'
import { COLLECTOR_CARDS } from './world/goods/catalogues'
import type { Goods } from './world/goods/goods'
import { paymentOf } from './world/sales/order'

/** Points that everything on display can be had for. */
const FEW = 4000

/** A price as a page names it, and the order that is made there. */
interface Page {
  /**
   * The endpoint that makes the order, not the one that gave the price. The total and the parts go
   * with it as what was shown, and are checked against what moved.
   */
  name: EndpointName
  data: object
  total?: string
  parts?: Record<string, string>
}

test('whatever changes between the price on the screen and the order, in every checkout: what was shown is what is taken', async () => {
  const { world, ask, me, random } = openShop()
  const { sales, bank, books, goods, advancements } = world
  // The index is rounded down, so 0.6 in a list of four gives the third entry. An empty list would
  // give undefined, which the callers don't expect.
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]
  // Goods that one piece can be ordered of without further conditions. Their points stay below
  // FEW, so that the smallest purse of the loop still covers them.
  const plain = ({ limit, least, negotiable, preSale, delivery, styles, sellsTo }: Goods) =>
    !limit &&
    least === 1 &&
    styles[0].points < FEW &&
    !negotiable &&
    !preSale &&
    !sellsTo &&
    delivery === 'express' &&
    styles[0].stock > 20
  const [mall, points, partner] = [goods.mall, goods.points, goods.partner].map(({ goods }) => goods.filter(plain).slice(0, 4))
  const limited = goods.limited.goods.slice(0, 4)
  // A limit of 0 counts as none. The loop may order the same goods many times, which a limit for
  // each person would end.
  for (const one of limited) one.limit = 0
  const front = goods.front.goods
    .filter((one) => plain(one) && !one.flashSale && !one.categories.includes(COLLECTOR_CARDS))
    .slice(0, 4)
  const onSale = goods.sale.goods.filter(({ flashSale, stock }) => flashSale && flashSale.stock > 0 && stock).slice(0, 60)
  // Starts at 0 and has no end, so the sale runs whatever the clock says. The new object sits on
  // the goods, where the change of sale prices finds it later.
  for (const one of onSale) one.flashSale = { ...one.flashSale!, from: 0, to: undefined }
  // A copy to take from: each turn in the flash sale uses up one goods, while onSale stays whole
  // for the price change.
  const waiting = [...onSale]

  const address = world.addresses.defaultOf(me.id)!
  const consignee = { consignee_name: address.name, consignee_mobile: address.mobile, consignee_address: address.address }
  // Rounds to 0 or 1, so each purse is used in about half of the turns: 0.3 gives 0 and 0.7 gives
  // 1.
  const purses = () => ({ use_integral: Math.round(random()), use_balance: Math.round(random()) })
  // A preview has to succeed, or the test ends here. Refusals are expected from the order alone.
  const see = async (name: EndpointName, data: object) => {
    const answer = await ask(name, data)
    expect(answer, name).toMatchObject({ code: 0 })
    return answer.data
  }

  // Each function runs anew in its turn, so it shows prices as earlier turns have left them. What
  // it returns must be fixed before the change comes.
  const checkouts: Record<string, () => Promise<Page>> = {
    async mall() {
      // Goods for points go through the same checkout, so the points are shown apart from the
      // money.
      const wanted = pick([...mall, ...points])
      const goods_list = [{ id: wanted.id, goods_attr_id: wanted.styles[0].id, num: 1 }]
      const data = { form_data: JSON.stringify({ address_id: address.id, list: [{ mch_id: 0, goods_list }] }) }
      const { total_price, total_integral } = await see('mch.order_preview', data)
      return { name: 'mch.order_submit', data, total: total_price, parts: { points: String(total_integral) } }
    },
    async market() {
      const wanted = pick(mall)
      const bought = [{ goods_id: wanted.id, rule_id: wanted.styles[0].id, num: 1 + Math.floor(random() * 3) }]
      const data = { ...purses(), address_id: address.id, goods: bought }
      return { name: 'vexo_shopping_market.create', data, parts: marketParts(await see('vexo_shopping_market.trail', data)) }
    },
    async marketAgain() {
      const pieces = [{ goods: mall[0], style: mall[0].styles[0], count: 1 }]
      // The unpaid order is put straight into the shop, as only paying it again is tried here. If
      // that is refused, the loop cancels it.
      const { id } = sales.order(me, { seller: 'market', pieces, address, outside: true })
      const data = { ...purses(), id }
      return {
        name: 'vexo_shopping_market.re_create',
        data,
        parts: marketParts(await see('vexo_shopping_market.repay_trail', data)),
      }
    },
    async partnerShop() {
      const pieces = [{ goods: mall[1], style: mall[1].styles[0], count: 1 }]
      const { no: order_no } = sales.order(me, { seller: 'tmall', pieces, outside: true })
      const data = { order_no, pay_type: 2, use_integral: pick([1, 2]), use_balance: pick([1, 2]) }
      const { order_amount: total, use_balance: cash, use_integral } = await see('newHome.tmallTrail', data)
      return { name: 'newHome.createOrder', data, total, parts: { cash, points: String(use_integral) } }
    },
    async partner() {
      const { styles } = pick(partner)
      const sku_info = JSON.stringify([{ sku_id: styles[0].id, sku_num: 1 }])
      const { totalFreight: freight } = await see('jd.change_area', { sku_info, addressDetailStr: address.address })
      // No preview names this sum, so it is added up in cents: goods of 1250 and a freight of 8.00
      // make 2050, shown as 20.50.
      const price = inYuan(styles[0].price + toCents(freight))
      const data = { ...consignee, sku_info, price, pay_type: pick(['multiple', 'bag', 'integral']) }
      return { name: 'jd.balance_pay', data, total: price, parts: { goods: inYuan(styles[0].price), freight } }
    },
    async flashSale() {
      // Needs something left in the list. The loop turns to the market once it is empty.
      const { id: goods_id } = waiting.pop()!
      const { price: total } = await see('panicBuying.order_preview', { goods_id })
      const data = { goods_id, address_id: address.id, pay_type: pick(['multiple', 'bag', 'market']) }
      return { name: 'panicBuying.order_submit', data, total, parts: { goods: total } }
    },
    async cards() {
      const { id: advance_id, styles } = pick(advancements.cards)
      const price = inYuan(styles[0].price)
      const data = { advance_id, detail_id: styles[0].id, price, pay_type: pick(['multiple', 'bag', 'market']) }
      return { name: 'market.card_coupon_place', data, total: price, parts: { goods: price } }
    },
    async points() {
      const { id, styles } = pick(limited)
      const { name, mobile, address: place } = address
      return {
        name: 'new_integral.exchange',
        data: { id, name, mobile, address: place },
        parts: { points: String(styles[0].points) },
      }
    },
    async shopFront() {
      const { id: advance_id, styles } = pick(front)
      const data = { advance_id, detail_id: styles[0].id, uuids: '', useIntegral: 1, useBalance: Math.round(random()) }
      // The price is all that is shown here, so the loop compares the sum of what moved and no
      // single part.
      const { price: total } = (await see('blind_box.advance_detail', { id: advance_id, detail_id: styles[0].id })).info
      return { name: 'blind_box.advance_exchange', data, total }
    },
  }
  // One point is worth one cent: a discount of 0.30 stands for 30 points. There is no total here,
  // so the market is checked part by part.
  const marketParts = (trail: any) => ({
    goods: trail.totalPrice,
    freight: trail.postageFee,
    money: trail.realPay,
    beans: trail.balanceDiscount,
    points: String(toCents(trail.integralDiscount)),
  })
  const shelves = [...mall, ...points, ...partner, ...front, ...limited, ...advancements.cards]
  // A few goods share hundreds of orders. If they sold out, orders would be refused for another
  // reason than the price.
  for (const { styles } of shelves) styles[0].stock = 1000
  const changes: Record<string, () => unknown> = {
    nothing: () => {},
    // A price of 0 stays 0, because 0 && 100 is 0, while 1250 becomes 1350. What costs points
    // alone doesn't begin to cost money.
    price: () => shelves.forEach(({ styles }) => (styles[0].price += styles[0].price && 100)),
    points: () => [...points, ...limited].forEach(({ styles }) => (styles[0].points += 1)),
    // The purse may now hold less than the page counted on, or more.
    purses: () => books.open(me, { points: Math.floor(random() * 9000), beans: Math.floor(random() * 90_000) }),
    sales: () => onSale.forEach(({ flashSale }) => (flashSale!.price += 10)),
  }

  // The first order brings a gift, which would count here.
  const first = [{ goods: mall[0], style: mall[0].styles[0], count: 1 }]
  bank.pay(sales.bill(sales.order(me, { seller: 'mall', pieces: first, address, outside: true })))

  // Counts how each checkout ended, by the words of a refusal. The end of the test reads it to see
  // that both endings came up.
  const outcomes: Record<string, number> = {}
  for (let turn = 0; turn < 600; turn++) {
    // The mixture leads to orders paid from one purse, from several, or partly through the bank.
    // There are at least FEW points each time.
    books.open(me, { points: pick([FEW, 90_000]), beans: pick([0, 900, 800_000]), cash: pick([0, 3000, 800_000]) })
    const checkout = waiting.length ? pick(Object.keys(checkouts)) : 'market'
    const { name, data, total, parts = {} } = await checkouts[checkout]()
    const change = pick(Object.keys(changes))
    changes[change]()
    // Read after the change, since that may fill the purse anew, and before the order. The spread
    // keeps the old numbers when the purse moves on.
    const before = { ...me.purse, money: bank.taken() }
    const { code, msg } = await ask(name, data, { total, parts })
    const isMade = code === 0 || code === 204
    // What the purses don't cover is paid through the bank now, or it would be missing from the
    // money that moved.
    if (isMade && paymentOf(sales.of(me)[0]).state === 'open') bank.pay(sales.bill(sales.of(me)[0]))
    // Taken amounts are positive: the purses are subtracted from before, the bank the other way
    // round because it gains.
    const moved = {
      points: before.points - me.purse.points,
      beans: before.beans - me.purse.beans,
      cash: before.cash - me.purse.cash,
      money: bank.taken() - before.money,
    }
    const key = `${checkout}: ${isMade ? 'made' : msg}`
    outcomes[key] = (outcomes[key] ?? 0) + 1
    if (!isMade) {
      expect(moved, key).toEqual({ points: 0, beans: 0, cash: 0, money: 0 })
      // An order left unpaid would reach into later turns, so it goes, after the purse has been
      // compared.
      for (const order of sales.of(me)) if (order.state === 'unpaid') sales.cancel(order)
      continue
    }
    // Goods and freight are sent with the order, but nothing moves under these names, so they drop
    // out of the comparison.
    const named = Object.entries(parts).filter(([part]) => part in moved)
    for (const [part, amount] of named)
      expect(moved[part as keyof typeof moved], `${key}, ${change}, ${part}`).toBe(
        part === 'points' ? Number(amount) : toCents(amount),
      )
    // In the mall, points are asked on top of the total: 20.00 and 300 points must move 2300 in
    // all. Elsewhere they pay a part of the total, or there is no total.
    const asked = checkout === 'mall' ? Number(parts.points) : 0
    if (total) expect(moved.points + moved.beans + moved.cash + moved.money, `${key}, ${change}`).toBe(toCents(total) + asked)
  }
  // Random turns could miss a case without failing, so each checkout must have made an order and
  // refused one for its price.
  for (const checkout in checkouts)
    for (const outcome of ['made', '价格已变化，请重新确认'])
      expect(outcomes[`${checkout}: ${outcome}`], `${checkout}: ${outcome}`).toBeGreaterThan(0)
})

test('an order goes to the address that was shown, or nowhere: it may have been removed on another phone', async () => {
  const { world, ask, me } = openShop()
  const { addresses, goods, now } = world
  const address_id = addresses.defaultOf(me.id)!.id
  const plain = ({ limit, preSale, delivery, least, stock }: Goods) =>
    !limit && !preSale && delivery === 'express' && least === 1 && stock > 9
  const [{ id, styles }] = goods.mall.goods.filter(plain)
  const [{ id: inMarket, styles: rules }] = goods.market.goods.filter(plain)
  // The sale must be running now. One without an end fails the comparison with undefined and isn't
  // chosen.
  const onSale = goods.sale.goods.find(({ flashSale, stock }) => stock && flashSale!.from < now() && flashSale!.to! > now())!
  const list = [{ mch_id: 0, goods_list: [{ id, goods_attr_id: styles[0].id, num: 1 }] }]
  const orders: [EndpointName, object][] = [
    ['mch.order_submit', { form_data: JSON.stringify({ address_id, list }) }],
    ['vexo_shopping_market.create', { address_id, goods: [{ goods_id: inMarket, rule_id: rules[0].id, num: 1 }] }],
    ['panicBuying.order_submit', { address_id, goods_id: onSale.id, pay_type: 'multiple' }],
  ]
  const sent = world.sales.of(me).length
  addresses.remove(me.id, address_id)
  // Another address is left that the shop could have fallen back on, so the refusals below mean
  // something.
  expect(addresses.of(me.id).length).toBeGreaterThan(0)
  for (const [name, data] of orders) expect(await ask(name, data), name).toMatchObject({ code: 1, msg: '该地址已被删除' })
  expect(world.sales.of(me)).toHaveLength(sent)
})

test('a price that could not be shown is none: nobody pays with half a point', async () => {
  const { world, ask, me } = openShop()
  const address_id = world.addresses.defaultOf(me.id)!.id
  const [{ id, styles }] = world.goods.market.goods.filter(
    (one) => !one.limit && !one.preSale && one.least === 1 && one.stock > 9,
  )
  const wanted = { address_id, goods: [{ goods_id: id, rule_id: styles[0].id, num: 1 }], use_integral: 1, use_balance: 1 }
  const order = (parts: object) => ask('vexo_shopping_market.create', wanted, { parts })
  // Half a point, no number, less than nothing, a number that overflows to Infinity, and beans
  // that are a word: each is refused like a changed price.
  for (const parts of [{ points: '0.5' }, { points: 'NaN' }, { points: '-7' }, { points: '1e400' }, { beans: 'abc' }])
    expect(await order(parts), JSON.stringify(parts)).toMatchObject({ code: 1, msg: '价格已变化，请重新确认' })
  // The same order with whole points is made, so the refusals came from the amounts. Its first
  // payment holds just these 7.
  await order({ points: '7' })
  expect(world.sales.of(me)[0].payments[0].price.points).toBe(7)
})
