/*
 * Fills up what people can have without paying for it, then checks both the refusal and what still
 * gets through. The first test and the one about posters share the shop opened at the top; the
 * others open their own, so that nothing held earlier counts against them. Ids of goods and of the
 * address from the first shop are used in later ones as well, so a new shop has to begin with the
 * same goods and addresses.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../../../src/domain/endpoints'
import { openShop } from '../../test-shop'
import { saleAt, saleStyle } from '../goods/goods'

const { service, world, me, ask } = openShop()
const [, friend] = world.accounts.all
/**
 * More than 90 in stock covers the orders of 90 below. Goods with rules of their own are left out,
 * so that these don't refuse an order before the limit under test does.
 */
const market = world.goods.market.goods.filter(
  ({ styles: [{ stock }], limit, least, preSale }) => stock > 90 && !limit && least === 1 && !preSale,
)
const { id: address_id, name, mobile, detail, province_id, city_id, district_id } = world.addresses.defaultOf(me.id)!
const goods = (place: number, num = 1) => [{ goods_id: market[place].id, rule_id: market[place].styles[0].id, num }]
const draw = { type: 2, series_id: 1, box_id: 1, num: 1, use_pulse: 2, pay_type: 'app_alipay' }

test.each<[string, EndpointName, (turn: number) => object, most: number]>([
  ['addresses', 'user.address', () => ({ name, mobile, detail, province_id, city_id, district_id }), 100],
  ['feedback', 'question.submit', () => ({ content: '页面打不开了，请看看' }), 20],
  ['offers', 'integral_mall.buy_balance', () => ({ user_id: friend.id, integral: 1, balance: '0.01' }), 30],
  ['unpaid orders', 'vexo_shopping_market.create', (turn) => ({ address_id, goods: goods(turn) }), 20],
  ['unpaid draws', 'order.create_order', () => draw, 300],
])('nobody makes %s without end', async (_, endpoint, data, most) => {
  const refused: string[] = []
  // One turn more than the limit, so the last is refused even if nothing was held before. Unpaid
  // orders take another goods each turn, which needs 21 of them in the market.
  for (let turn = 0; turn <= most; turn++) {
    const { code, msg } = await ask(endpoint, data(turn))
    if (code === 1) refused.push(msg)
  }
  expect(refused.length).toBeGreaterThan(0)
  expect(refused.at(-1)).toMatch(/最多|过多|明天/)
  // A limit must not come far too early either: of 101 addresses fewer than 50 may be refused,
  // which leaves space for what the shop held from the start.
  expect(refused.length).toBeLessThan(most / 2)
})

test('one unpaid order leaves something to others, and cancelling makes room', async () => {
  const { world: shop, me: buyer, ask: askShop } = openShop()
  const buy = (num: number, place: number) => askShop('vexo_shopping_market.create', { address_id, goods: goods(place, num) })
  // Two orders of 90 hold 180 of the 200 unpaid pieces, and a third would make 270. Once one is
  // cancelled, it comes to 180 again.
  for (const place of [0, 1]) expect((await buy(90, place)).code).toBe(204)
  expect((await buy(90, 2)).msg).toContain('待付款商品过多')
  shop.sales.cancel(shop.sales.of(buyer)[0])
  expect((await buy(90, 2)).code).toBe(204)
})

test('nobody ends a flash sale for the others without paying', () => {
  const { world: shop, me: buyer, time } = openShop()
  const [inSale] = shop.goods.mall.goods.filter((one) => saleAt(one, time.now) && !one.limit && one.least === 1)
  const address = shop.addresses.defaultOf(buyer.id)
  const order = (count: number, by = buyer) =>
    shop.sales.order(by, {
      seller: 'mall',
      pieces: [{ goods: inSale, style: saleStyle(inSale), count }],
      address,
      outside: true,
    })
  expect(() => order(1, shop.accounts.register({ nickname: '', mobile: '' }))).toThrow('请先绑定手机号')
  // Ten unpaid pieces are the most while the sale lasts: 11 at once are too many, and so are 6 and
  // then 6.
  expect(() => order(11)).toThrow('限时抢购')
  const first = order(6)
  expect(() => order(6)).toThrow('限时抢购')
  // Paid pieces no longer count, so the next six fit.
  shop.bank.pay(shop.sales.bill(first))
  expect(order(6).state).toBe('unpaid')
  // Two accounts with one phone number count as one person, so their 6 and 6 are added up.
  const [one, another] = shop.accounts.all.filter(({ mobile }) => mobile === '13800000004')
  order(6, one)
  expect(() => order(6, another)).toThrow('限时抢购')
  // With the sale over, its limit of ten is gone: 11 more are fine although 6 are still unpaid.
  inSale.flashSale!.to = time.now
  expect(order(11).state).toBe('unpaid')
})

test('nobody keeps a goods from others all day by ordering it anew, and who changes their mind is not in the way', () => {
  const { world: shop, me: buyer, time } = openShop()
  const [wanted, another] = shop.goods.market.goods.filter(
    (one) => !one.limit && !one.preSale && one.least === 1 && one.stock > 9,
  )
  const address = shop.addresses.defaultOf(buyer.id)
  const order = (one = wanted) =>
    shop.sales.order(buyer, {
      seller: 'market',
      pieces: [{ goods: one, style: one.styles[0], count: 1 }],
      address,
      outside: true,
    })
  // The clock stands still here, so orders cancelled at once use up none of the two hours that
  // unpaid orders may keep one goods from others.
  for (let turn = 0; turn < 20; turn++) shop.sales.cancel(order())
  const refused = Array.from({ length: 48 }, () => {
    let isRefused = false
    try {
      order()
    } catch {
      isRefused = true
    }
    // 48 turns of half an hour make a day. The clock is moved by hand, so the agenda has to catch
    // up before the next try.
    time.now += 30 * 60_000
    shop.agenda.catchUp()
    return isRefused
  }).filter(Boolean)
  // At most seven of the 48 tries may get through. Another goods can still be ordered, because the
  // time is counted for each goods by itself.
  expect(refused.length).toBeGreaterThan(40)
  expect(order(another).state).toBe('unpaid')
  time.now += 24 * 3_600_000
  expect(order().state).toBe('unpaid')
})

test('a crowd of WeChat accounts leaves something to others, too, until they show phone numbers', async () => {
  const { world: shop, ask: askShop } = openShop()
  const buy = async (name: string, mobile = '') => {
    // What makes a stranger known is the number of the account; the one in the address below
    // doesn't help.
    const buyer = shop.accounts.register({ nickname: name, mobile, identities: [`weixin-${name}`] })
    const address = await askShop(
      'user.address',
      { name: '林小满', mobile: '13800000001', province_id, city_id, district_id, detail },
      { as: buyer },
    )
    expect(address.code).toBe(0)
    const [{ id }] = shop.addresses.of(buyer.id)
    return askShop('vexo_shopping_market.create', { address_id: id, goods: goods(Number(name), 90) }, { as: buyer })
  }
  // Five strangers hold 450 of the 500 pieces that all strangers share, and a sixth would make
  // 540. The buyer with a number isn't held back by that.
  for (let place = 0; place < 5; place++) expect((await buy(String(place))).code).toBe(204)
  expect((await buy('5')).msg).toBe('请先绑定手机号')
  expect((await buy('6', '13911110001')).code).toBe(204)
})

test('people send no more pictures for having many accounts', () => {
  const { world: shop } = openShop()
  const heavy = new Blob([new Uint8Array(9_000_000)], { type: 'image/png' })
  const send = (mobile: string, turn: number) =>
    shop.uploads.add(shop.accounts.register({ nickname: '', mobile, identities: [`weixin-${turn}`] }), heavy)
  const sendAll = (mobile: string) => Array.from({ length: 30 }, (_, turn) => send(mobile, turn))
  // Eleven pictures make 99,000,000 bytes, and a twelfth would pass the 104,857,600 of one person,
  // though each comes from another account.
  expect(() => sendAll('13911110001')).toThrow('图片过多')
  // Strangers share 209,715,200 bytes, which a 24th picture would pass.
  expect(() => Array.from({ length: 30 }, (_, turn) => send('', 100 + turn))).toThrow('请先绑定手机号')
})

test('a crowd with many pictures each takes nobody else the room for theirs', () => {
  const { world: shop } = openShop()
  const [small, heavy] = [1000, 9_000_000].map((size) => new Blob([new Uint8Array(size)], { type: 'image/png' }))
  const own = shop.uploads.add(shop.accounts.all[0], small)
  for (let number = 0; number < 20; number++) {
    const guest = shop.accounts.register({ nickname: '', mobile: String(13911110000 + number), identities: [] })
    // Eleven heavy pictures stay within each guest's own limit, so none is refused, yet twenty
    // guests send 1,980,000,000 bytes together.
    for (let turn = 0; turn < 11; turn++) shop.uploads.add(guest, heavy)
  }
  expect([...shop.uploads.values()].reduce((sum, { file }) => sum + file.size, 0)).toBeLessThan(1_100_000_000)
  // The small picture came first and is still there, so what makes room is not simply the oldest.
  expect(shop.uploads.has(own)).toBe(true)
})

test('pictures have an end, and a poster is drawn once, without a portrait that is too heavy', async () => {
  const heavy = new Blob([new Uint8Array(9_000_000)], { type: 'image/png' })
  friend.avatar = world.uploads.add(friend, heavy)
  expect(() => Array.from({ length: 20 }, () => world.uploads.add(friend, heavy))).toThrow('图片过多')

  const { data } = await ask('poster.goods_new', { goods_id: market[0].id }, { as: friend })
  const look = async () => (await service.fetch(new Request(`http://shop${data.pic_url}`)))!.text()
  // The function given here fails when it is called, so the text can only come from the picture
  // that was kept.
  const [first, again] = [await look(), world.posters.picture(data.pic_url, () => Promise.reject(new Error('drawn again')))]
  expect(await again).toBe(first)
  // The portrait alone has 9,000,000 bytes, so a poster this short can't contain it.
  expect(first.length).toBeLessThan(1_000_000)
  for (let made = 0; made < 50; made++) await ask('poster.goods_new', { goods_id: market[0].id }, { as: friend })
  expect(world.posters.size).toBeLessThan(50)
})

test('postage that somebody has given up paying is in the way of their parcels for a day at most', () => {
  const { world: shop, me: owner, time } = openShop()
  const { bag, boxes, shipments } = shop.lottery
  const series = boxes.seriesOf(1)
  const address = shop.addresses.defaultOf(owner.id)!
  shop.books.open(owner, { cash: 0 })
  bag.forget(owner)
  bag.put({ person: owner, series, won: [{ prize: { ...series.prizes[0], value: 10 }, num: 100 }], at: time.now })
  // The bag was emptied before, so this is the piece just put there, 100 times.
  const [piece] = bag.lying(owner.id)
  const ask = (num: number, remark = '') => {
    const wanted = [{ series: series.id, goods: piece.number, num }]
    const form = { wanted, address: remark ? { ...address, name: remark } : address, coupon: 0, remark }
    return shipments.request(owner, form, { token: '', shown: shipments.price(owner, form).price })
  }
  // These requests ask for 5,050 pieces in all while 100 are lying there: one that waits for its
  // postage doesn't use them up. They do fill the 100 unpaid ones of a day.
  for (let num = 1; num <= 100; num++) ask(num)
  expect(() => ask(1, '朋友')).toThrow('明天')
  time.now += 24 * 3_600_000
  expect(ask(1, '朋友')?.state).toBe('open')
})
