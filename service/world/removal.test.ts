/*
 * Checks when an account may be removed and what remains afterwards. One test leads a person
 * through the reasons for a refusal until they can go. The other lets somebody new use much of the
 * shop and leave, then searches a snapshot of the heap for their texts and looks at what others
 * still have. The texts cross from one step to the next only in disguise, because a plain copy
 * held by the test would be found as well. Time is moved by hand, and the agenda then catches up
 * with it.
 */
import { getHeapSnapshot } from 'node:v8'
import { expect, test } from 'vitest'
import { openShop, photograph, type Shop } from '../test-shop'
import type { Goods } from './goods/goods'
import { stores } from './parcels/places'
import { paymentOf, type Wish } from './sales/order'
import { newNumber, newSecret } from './secrets'

const MINUTE = 60_000

/** A text that this test itself doesn't keep. */
const disguise = (text: string) => Array.from(text, (letter) => -letter.charCodeAt(0))
/**
 * Undoes disguise, where A is kept as -65. The result is plain text in memory again, so it may
 * only be made once the snapshot is taken.
 */
const reveal = (disguised: number[]) => String.fromCharCode(...disguised.map((code) => -code))

/** Which of these texts are anywhere in memory. */
async function remembered(disguised: Record<string, number[]>): Promise<string[]> {
  // The engine itself keeps the text that a pattern was last looked for in.
  ;/./.exec(' ')
  // Taken before the words are revealed in the next step, or the search would find the test's own
  // copies.
  const memory = getHeapSnapshot()
  const words = Object.entries(disguised).map(([name, word]) => [name, reveal(word)])
  const found = new Set<string>()
  let rest = ''
  for await (const chunk of memory) {
    const text = rest + chunk
    for (const [name, word] of words) if (text.includes(word)) found.add(name)
    // A word can be cut in two where one chunk ends. Carrying over the last 100 characters finds
    // any word of up to 101.
    rest = text.slice(-100)
  }
  return [...found]
}

/**
 * Somebody comes, does whatever leaves a trace, and removes their account. Whoever lets the shop keep something new of people
 * adds it here. Gives what is theirs alone, disguised.
 */
async function liveAndLeave({ world, time, service, ask, other }: Shop): Promise<Record<string, number[]>> {
  // The random end makes a word this person's alone: a plain "name" or "home" would turn up in
  // memory anyway.
  const own = (word: string) => word + newSecret().slice(0, 8)
  const words = {
    nickname: own('name'),
    password: own('password'),
    detail: own('home'),
    remark: own('remark'),
    search: own('search'),
    seed: own('seed'),
    feedback: own('feedback'),
    complaint: own('complaint'),
    mobile: `139${String(newNumber()).slice(-8)}`,
    wechat: own('weixin-'),
  }
  const { nickname, password, detail, remark, mobile, wechat } = words
  const purse = { points: 5000, beans: 90_000, cash: 90_000 }
  const person = world.accounts.register({ nickname: '新来的', password, mobile, realName: '林小满', cardNo: '1', purse })
  const { token } = person
  // Each request is a new attempt unless told otherwise, and must be answered with code 0. The
  // name is compared too, so that a failure shows which request it was. An answer without data
  // comes back whole.
  const asks: Shop['ask'] = async (name, data, how) => {
    const answer = await ask(name, data, { as: person, attempt: newSecret(), ...how })
    expect([name, answer.msg, answer.code]).toEqual([name, expect.anything(), 0])
    return answer.data ?? answer
  }

  await ask('app_api.username_login', { mobile, password }, { as: { ...person, token: '' }, attempt: 'login' })
  await asks('set_up.nickname', { nickname })
  const body = new FormData()
  body.append('file', new Blob([photograph(300, 300)]), 'me.png')
  const headers = { 'X-Access-Token': token }
  // The address of this picture goes into the avatar, the question and the refund, and is itself
  // one of the traces searched for.
  const sent = await service.fetch(new Request('http://shop/web/index.php?r=upload/file', { method: 'POST', headers, body }))
  const avatar: string = (await sent!.json()).data.url
  await asks('set_up.avatar', { avatar })
  await asks('app_api.wx_app_login', { code: world.identities.vouch(wechat) })
  // Only a WeChat shown to be theirs within the last ten minutes can be bound, so the login comes
  // first.
  await asks('app_api.bind_open_id', { openid: wechat })

  await asks('pond.lottery', { id: 1 })
  await asks('fission.activity', { is_open: 1, invite_user_id: other.id })
  await asks('blind_box.anchor_submit', { code: world.anchors.codeOf(world.accounts.all[0]).code })

  const region = { province_id: 2, city_id: 3, district_id: 4, type: 0 }
  const address = await asks('user.address', { name: nickname, mobile, detail, ...region })
  await asks('question.update_hash_key', { hash_key: words.seed })
  await asks('question.submit', { category_id: 1, content: words.feedback, mobile, img_url: avatar })
  await asks('vexo_shopping_market.list', { keyword: words.search, page: 1 })
  const goods = world.goods.market.goods[8]
  // Called twice: a refund is asked for on the first order and cancelled, and the second is left
  // without a claim.
  const order = () =>
    world.sales.order(person, {
      seller: 'market',
      pieces: [{ goods, style: goods.styles[0], count: 1 }],
      address,
      remark,
      purses: ['beans', 'cash'],
    })
  const { id: order_id } = order()
  time.now += 10 * MINUTE
  const wish = { order_id, refund_way: 1, refund_type: 2, apply_refund_reason: words.complaint, refund_img: avatar }
  await asks('vexo_shopping_market.refund_apply', wish)
  // An open claim would keep the person from leaving.
  await asks('vexo_shopping_market.refund_cancel', { order_id, refund_id: world.claims.of(person)[0].id })
  order()

  // The first piece is sent home further down, the second goes to the other person.
  const [piece, gift] = [0, 1].map(() => {
    const series = world.lottery.boxes.seriesOf(1)
    const prize = series.prizes.find(({ tier }) => tier === 'SP')!
    world.lottery.bag.put({ person, series, won: [{ prize, num: 1 }], at: time.now })
    return { series: series.id, goods: prize.id, num: 1 }
  })
  /** A piece that counts for so much. */
  const spend = (worth: number) => {
    // Rounded up so that the piece never falls short: for 1000 the value is 3334, and 0.3 of that
    // is 1000.2.
    const prize = { id: 199_999, tier: 'SP', name: '大赏', cover: '', value: Math.ceil(worth / 0.3), count: 1 }
    world.lottery.bag.put({ person, series: world.series[0], won: [{ prize, num: 1 }], at: time.now })
    return { uuids: btoa(JSON.stringify([world.lottery.bag.lying(person.id).at(-1)!.id])) }
  }
  const [{ id: sku, price }] = world.goods.partner.goods[0].styles
  const to = { consignee_name: nickname, consignee_mobile: mobile, consignee_address: `上海市徐汇区${detail}` }
  await asks('blind_box.advance_exchange', { ...spend(price), advance_id: sku, ...to })
  await asks('blind_box.advance_exchange', { ...spend(1000), advance_id: 50_001, username: nickname, account: mobile })

  const pack_order = JSON.stringify([{ series_id: piece.series, goods_id: piece.goods, num: 1 }])
  const quote = await ask('blind_box.pack_order', { pack_order }, { as: person })
  const { token: quoted, express_price } = quote
  const form = { pack_order, address: JSON.stringify(quote.address), token: quoted, express_price, order_no: '', remark }
  // Sends back the token, price and address just as the quote gave them.
  await asks('blind_box.complete_order', { ...form, postage_coupon_id: 0 })
  expect((await ask('app_api.log_out', {}, { as: person })).msg).toContain('还未发出')
  time.now += 60 * MINUTE
  // Without this hour nothing would be sent yet, and the removal at the end would be refused like
  // the one just tried.
  world.agenda.catchUp()
  world.lottery.transfers.send(person, other, [gift])
  // One trade in each direction. The other person's purse must end as it began, whatever the
  // removal does with these.
  await asks('integral_mall.buy_balance', { user_id: other.id, integral: 100, balance: 1 })
  await ask('integral_mall.buy_balance', { user_id: person.id, integral: 300, balance: 1 }, { as: other })
  const draw = { type: 2, series_id: 3, box_id: 1, num: 1, use_pulse: 1, pay_type: 'bag' }
  await asks('order.create_order', draw)
  // Only this second order is paid. The first stays unpaid, so the box gains a single draw, which
  // the test counts.
  const { order_no } = await asks('order.create_order', draw)
  await asks('order.pay', { order_no, pay_type: 'bag' })
  await asks('new_integral.qaActivity_start', { id: 1 })
  await asks('user.apply', {})

  // Only the disguised texts are returned; the plain ones belong to this call and can be collected
  // after it.
  const traces = Object.fromEntries(Object.entries({ ...words, token, avatar }).map(([name, word]) => [name, disguise(word)]))
  await asks('app_api.send_code', { mobile })
  await asks('set_up.log_off', { mobile, code: '123456' })
  return traces
}

// Each obstacle is cleared before the next is set up, because the check stops at the first it
// finds: an open claim comes before an order, and an order before a cash-out.
test('nobody goes while something is to come to them, and a deposit stays when its owner goes', async () => {
  const { world, time, ask, me, other: owner } = openShop()
  const { accounts, addresses, bank, cashOuts, claims, goods, sales } = world
  const address = addresses.defaultOf(me.id)
  // This is no mere question: as soon as nothing stands in the way, the account is gone. So every
  // call but the last must be refused.
  const leave = async (as = me): Promise<string> => (await ask('app_api.log_out', {}, { as })).msg
  const wait = (minutes: number) => {
    time.now += minutes * MINUTE
    world.agenda.catchUp()
  }
  // Buys the least that can be bought and pays the first bill at once. For goods with a deposit
  // that leaves the rest unpaid. Passing a store replaces the address.
  const order = (wanted: Goods, how: Partial<Wish> = { address }) => {
    const pieces = [{ goods: wanted, style: wanted.styles[0], count: wanted.least }]
    const made = sales.order(me, { seller: 'market', pieces, outside: true, ...how })
    bank.pay(sales.bill(made))
    return made
  }
  // One with a pre-sale that takes a deposit and is running now, one without any pre-sale.
  const [ahead, plain] = [true, false].map((isAhead) =>
    goods.market.goods.find(({ preSale }) =>
      isAhead ? preSale?.deposit && preSale.from < time.now && preSale.to > time.now : !preSale,
    )!,
  )
  expect(await leave(owner)).toBe('您是店铺唯一的管理员，不能注销账号')

  const sent = order(plain)
  expect(await leave()).toBe(`您购买的“${plain.name}”还未发出，请在发货后再注销账号`)
  wait(60)
  expect(sent.state).toBe('sent')
  const claim = claims.ask(sent, sent.lines, { kind: 'return', reason: '不喜欢' })
  expect(await leave()).toContain('售后申请还未处理完')
  claims.withdraw(claim)
  const fetched = order(plain, { store: stores[0] })
  expect(await leave()).toContain('还未取货')
  world.parcels.handOver(fetched)
  const paidOut = cashOuts.ask(me, 'blind_box', 100, { way: 'alipay', name: me.nickname, number: me.mobile })
  // Agreeing is not enough: a cash-out holds its owner back until it is paid.
  cashOuts.agree(paidOut)
  expect(await leave()).toContain('退豆还未到账')
  cashOuts.pay(paidOut)
  const { stock } = ahead.styles[0]
  const begun = order(ahead)
  // Stock is read before the order and the bank's takings after the deposit. If both are unchanged
  // at the end, the goods went back on sale and the deposit was not paid back.
  const taken = bank.taken()
  const rest = paymentOf(begun)
  expect(await leave()).toBe('注销成功')
  expect([begun.state, bank.taken(), ahead.styles[0].stock, rest.state]).toEqual(['closed', taken, stock, 'dropped'])
  expect(accounts.byId(me.id)).toBeUndefined()
})

test('nothing is left of somebody who has left, and others have lost nothing', { timeout: 60_000 }, async () => {
  const shop = openShop()
  const { world, other, ask, time } = shop
  // The purse is copied, since the original may change along the way.
  const [purse, people] = [{ ...other.purse }, world.accounts.all.length]
  const box = world.lottery.boxes.boxOf(3, 1)
  const draws = world.lottery.draws.ofBox(box).length
  const traces = await liveAndLeave(shop)
  // A month passes first, so that what is kept only for a while has run out before the search.
  time.now += 30 * 24 * 60 * MINUTE
  world.agenda.catchUp()
  // Has to come before the texts are revealed below, which puts them back into memory.
  expect(await remembered(traces)).toEqual([])
  expect([other.purse, world.accounts.all.length]).toEqual([purse, people])
  const [mobile, password, code] = [traces.mobile, traces.password, traces.wechat].map(reveal)
  expect((await ask('app_api.username_login', { mobile, password })).code).toBe(1)
  expect((await ask('user.user_info', {}, { as: { ...other, token: reveal(traces.token) } })).code).toBe(-1)
  // Their draws count as before, without their name.
  const record = world.lottery.draws.ofBox(box).at(-1)!
  expect([world.lottery.draws.ofBox(box).length, record.person.nickname]).toEqual([draws + 1, '已注销用户'])
  const { data: board } = await ask('blind_box.tt_ranking', { status: 3, date_start: '2020-01-01' })
  expect(board.list.map(({ nickname }: { nickname: string }) => nickname)).not.toContain('已注销用户')
  const { data } = await ask('app_api.wx_app_login', { code: world.identities.vouch(code) }, { as: { ...other, token: '' } })
  // The WeChat is free again and gets a new account, which stands last. Its number is therefore
  // compared with the one before it.
  expect(data.user_id).toBeGreaterThan(world.accounts.all.at(-2)!.id)
})
