/*
 * Follows prizes from the bag through the packing page to a shipment, and compares what the page
 * says with what the world really holds. The pack helper brings a phone to the packing page with
 * two prizes and known postage; each test then disturbs one step, such as the payment, the
 * address, the coupon or an answer. The recurring rule is that one application ships once and is
 * paid once, even when its result arrives late or not at all. Amounts in the world are in
 * hundredths of the yuan shown on the page.
 */
import { expect, test, vi } from 'vitest'
import { codes } from '@/domain/api-response'
import { cashier } from '@/kit/cashier'
import { visit, type Visit, type VisitOptions } from '../../../../tests/visit'

const BAG = 'plugins/blind_box/bag/bag'
const SHIPPING = 'plugins/blind_box/packing-boxes/packing-boxes'
/**
 * Shown on the page as 12.00元.
 */
const POSTAGE = 1200

/** A bag with one piece each of two cheap prizes, both of them to be shipped, and so much money. */
async function pack({ balance = 0, behaves }: { balance?: number } & Pick<VisitOptions, 'behaves'> = {}) {
  const phone = await visit(`/${BAG}`, {
    as: 'collector',
    behaves,
    // Prepares the account before the page opens. The bag is emptied first, so the two pieces put
    // in are the only ones and the counts below hold. Without a balance given, the postage has to
    // be paid by Alipay.
    world({ accounts, books, lottery, now }) {
      const [person] = accounts.all
      books.open(person, { cash: balance })
      lottery.bag.forget(person)
      const series = lottery.boxes.seriesOf(1)
      // The first two prizes of tier D, so the pieces are of different prizes.
      const [one, other] = series.prizes.filter(({ tier }) => tier === 'D')
      const won = [
        { prize: one, num: 1 },
        { prize: other, num: 1 },
      ]
      lottery.bag.put({ id: 1, at: now(), person, series, won })
    },
  })
  await phone.tap('共计 2 个赏品')
  await phone.tap('全选')
  await phone.tap('发货')
  await phone.sees('已选 2 个')
  await phone.tap('去发货')
  // Waits for the postage, since confirming before it is known is refused.
  await phone.sees('12.00元')
  return phone
}

const me = (phone: Visit) => phone.world.accounts.all[0]
/**
 * Read from the world and not from the page, so it shows what really happened even where the page
 * cannot know.
 */
const state = (phone: Visit) => ({
  lying: phone.world.lottery.bag.lying(me(phone).id).length,
  shipments: phone.world.lottery.shipments.of(me(phone)).length,
  balance: me(phone).purse.cash,
})
const untouched = { lying: 2, shipments: 0, balance: 0 }

test('the balance pays, two taps ship once, and nobody leaves in the middle', async () => {
  const phone = await pack({ balance: 5000 })
  expect(phone.text()).not.toContain('支付宝')
  // Holding the answer keeps the request under way while the second confirmation and the step back
  // are tried.
  const answer = phone.holds('blind_box.complete_order')
  const { shipment } = phone.page()
  // Called directly and without waiting, so the second call comes while the first is still
  // running.
  void shipment.confirm()
  void shipment.confirm()
  await phone.until(() => phone.asked('blind_box.complete_order').length)
  await phone.back()
  expect(phone.route()).toBe(SHIPPING)
  answer()
  await phone.arrives(BAG)
  await phone.sees('申请成功')
  await phone.misses('已选')
  expect(phone.asked('blind_box.complete_order')).toHaveLength(1)
  // 5000 less one postage of 1200 leaves 3800; a second shipment would show in all three values.
  expect(state(phone)).toEqual({ lying: 0, shipments: 1, balance: 5000 - POSTAGE })
})

test('a cancelled payment ships nothing; the next one pays the same order, however late Alipay answers', async () => {
  const phone = await pack()
  await phone.tap('确认发货')
  await phone.tap('取消付款')
  await phone.misses('支付中')
  expect(state(phone)).toEqual(untouched)
  await phone.tap('确认发货')
  // The money is paid but the cashier stays silent, so the page has to learn of it by asking about
  // the order.
  await phone.tap('付款后无回应')
  await phone.arrives(BAG)
  await phone.sees('申请成功')
  expect(state(phone)).toEqual({ lying: 0, shipments: 1, balance: 0 })
  const orders = phone.asked('blind_box.express_info').map(({ order_no }) => order_no)
  // Both attempts asked about one and the same order number. A new order for the second attempt
  // could have let both be paid.
  expect(new Set(orders).size).toBe(1)
  // The bag, too, looks for what became of the order; that is known by now.
  await new Promise((done) => setTimeout(done, 500))
  // Requests without an order number turn into an empty list, which flatMap drops. What remains is
  // the single completion of the paid order.
  const finished = phone.asked('blind_box.complete_order').flatMap(({ order_no }) => order_no || [])
  expect(finished).toEqual([orders[0]])
})

test('a way to pay that the merchant has stopped meanwhile is no longer offered', async () => {
  const phone = await pack()
  await phone.sees('支付宝支付')
  // Emptied after the page has already offered Alipay, so only confirming can reveal it.
  phone.world.payAccounts.option.app.app_ali_pay_ids = []
  await phone.tap('确认发货')
  await phone.sees('商家暂未开通现金支付')
  expect(phone.text()).toContain('还需支付')
  expect(state(phone)).toEqual(untouched)
})

test('who goes back before the payment is known finds the prizes on their way', async () => {
  const phone = await pack()
  let answer = () => {}
  // The bank has the money at once, but the cashier reports it only when answer is called at the
  // end of the test.
  vi.spyOn(cashier, 'requestPayment').mockImplementationOnce(async ({ orderInfo }) => {
    phone.world.bank.pay(String(orderInfo))
    await new Promise<void>((late) => (answer = late))
    return { errMsg: 'requestPayment:ok' }
  })
  phone.behaves('blind_box.express_info', 'unreachable')
  await phone.tap('确认发货')
  // A second question shows that the page keeps asking while nobody answers. Only then does the
  // connection return.
  await phone.until(() => phone.asked('blind_box.express_info').length > 1)
  phone.recovers('blind_box.express_info')
  await phone.back()
  await phone.arrives(BAG)
  await phone.sees('申请成功')
  // The cashier's late report must not announce or ship anything a second time.
  answer()
  await phone.misses('申请成功')
  expect(phone.text()).not.toMatch(/已选|支付中/)
  expect(state(phone)).toEqual({ lying: 0, shipments: 1, balance: 0 })
})

test('a piece that was used elsewhere leaves the pack order, and only that', async () => {
  const phone = await pack()
  const { bag } = phone.world.lottery
  // One of the two pieces is spent elsewhere; the other has to stay chosen when the bag takes over
  // again.
  bag.take(bag.lying(me(phone).id).slice(0, 1), 'spent')
  await phone.tap('返回')
  await phone.sees('部分赏品已不能发货，已移出打包箱')
  await phone.sees('已选 1 个 共计 1 个赏品')
})

// An unreachable request never gets to the world, so nothing has changed. A lost one is carried
// out and only its answer is missing, so the prizes have left and the balance is 3800.
test.each([
  { how: 'unreachable', then: { lying: 2, shipments: 0, balance: 5000 } },
  { how: 'lost', then: { lying: 0, shipments: 1, balance: 5000 - POSTAGE } },
] as const)('a request that nobody answers ends in the truth, and is made once: $how', async ({ how, then }) => {
  const phone = await pack({ balance: 5000 })
  phone.timeFlies()
  phone.behaves('blind_box.complete_order', how)
  await phone.tap('确认发货')
  await phone.sees('发货申请结果确认中')
  await phone.tap('确定')
  expect(state(phone)).toEqual(then)
  // Still no answer. In the lost case the shipment exists already, so trying again must not add
  // another.
  await phone.tap('确认发货')
  await phone.sees('网络开了会儿小差')
  expect(state(phone)).toEqual(then)
  phone.behaves('blind_box.complete_order', 'lost', 1)
  // A new remark must not turn the repetition into a second application: both cases end with
  // exactly one shipment and one postage.
  await phone.type('备注', '请放丰巢')
  await phone.tap('确认发货')
  await phone.arrives(BAG)
  await phone.sees('申请成功')
  await phone.misses('已选')
  expect(state(phone)).toEqual({ lying: 0, shipments: 1, balance: 5000 - POSTAGE })
})

test('who has more of a prize and goes back after a lost answer ships one of it, and hears so', async () => {
  const phone = await pack({ balance: 5000 })
  const { bag, boxes } = phone.world.lottery
  const won = bag.lying(me(phone).id).map(({ prize }) => ({ prize, num: 1 }))
  // A second piece of each prize makes four. The same prizes are then still in the bag after the
  // shipment, so their presence does not prove that nothing was sent.
  bag.put({ at: Date.now(), person: me(phone), series: boxes.seriesOf(1), won })
  phone.timeFlies()
  phone.behaves('blind_box.complete_order', 'lost')
  await phone.tap('确认发货')
  await phone.sees('发货申请结果确认中')
  phone.recovers('blind_box.complete_order')
  await phone.tap('确定')
  await phone.back()
  await phone.arrives(BAG)
  await phone.sees('您之前提交的发货申请已成功')
  await phone.misses('已选')
  // Two of the four have left for one postage; sending the application again as a new one would
  // have emptied the bag.
  expect(state(phone)).toEqual({ lying: 2, shipments: 1, balance: 5000 - POSTAGE })
})

test('who lost an answer that nobody knows any more hears so, before the same can leave once more', async () => {
  const phone = await pack({ balance: 5000 })
  phone.timeFlies()
  phone.behaves('blind_box.complete_order', 'lost')
  await phone.tap('确认发货')
  await phone.sees('发货申请结果确认中')
  // Counts only requests that carry a pack order, which are those that could ship. Asking what
  // became of an earlier one does not add to it.
  const sent = () => phone.asked('blind_box.complete_order').filter((data) => data?.pack_order).length
  const before = sent()
  phone.behaves('blind_box.complete_order', { code: codes.forgotten, msg: '之前提交的结果已无法确认' })
  await phone.tap('确定')
  await phone.tap('确认发货')
  await phone.sees('之前提交的结果已无法确认')
  // The first confirmation after the loss only brings the message; nothing is sent for shipping
  // along with it.
  expect(sent()).toBe(before)
})

test('who chooses another address while the payment is unknown learns where the prizes went', async () => {
  const phone = await pack()
  // The cashier reports a failure and not a cancellation, and the order cannot be looked up
  // either, so the payment stays open.
  vi.spyOn(cashier, 'requestPayment').mockRejectedValueOnce({ errMsg: 'requestPayment:fail' })
  phone.behaves('blind_box.express_info', 'unreachable')
  await phone.tap('确认发货')
  // The order is taken from the call to the cashier, so that the bank can be paid for it later.
  const order = await phone.until(() => vi.mocked(cashier.requestPayment).mock.lastCall?.[0].orderInfo)
  await phone.back()
  await phone.tap('去发货')
  await phone.tap('徐汇区')
  await phone.tap('杭州市')
  await phone.sees('西湖区')
  // The old order is paid only after the new address was chosen. Its prizes go to 徐汇区, and the
  // page has to name that address instead of reporting success for the new one.
  phone.world.bank.pay(order)
  const asked = phone.asked('blind_box.complete_order').length
  phone.recovers('blind_box.express_info')
  await phone.tap('确认发货')
  await phone.sees(/之前的申请已发货.*徐汇区/)
  expect(phone.text()).not.toContain('申请成功')
  expect(phone.asked('blind_box.complete_order')).toHaveLength(asked)
  await phone.tap('确定')
  await phone.arrives(BAG)
  expect(state(phone)).toEqual({ lying: 0, shipments: 1, balance: 0 })
})

test('who paid the postage and lost the app is told at the next start that the prizes have left', async () => {
  const phone = await pack()
  phone.behaves('blind_box.express_info', 'unreachable')
  await phone.tap('确认发货')
  await phone.tap('付款后无回应')
  // The restart has to wait for the shipment: it is meant to fall between the prizes leaving and
  // the page hearing of it.
  await phone.until(() => state(phone).shipments)
  await phone.restart('/pages/home/index')
  await phone.sees('您之前提交的发货申请已成功')
  await phone.tap('查看')
  await phone.arrives('/pages/order/index/index')
})

test('an address that was changed or deleted in the picker no longer stands on the page', async () => {
  const phone = await pack({ balance: 5000 })
  const { addresses } = phone.world
  const own = addresses.defaultOf(me(phone).id)!
  await phone.tap('徐汇区')
  await phone.sees('手动添加')
  // Overwrites the chosen address under its old id. The id alone shows no difference, so the page
  // must take over the new content, and with it the postage of 20.00.
  addresses.save(me(phone).id, own.id, { ...addresses.get(me(phone).id, 1), id: own.id, is_default: 1 } as never)
  await phone.back()
  await phone.sees(/呼伦贝尔市.*运费 20.00元/)
  await phone.tap('呼伦贝尔市')
  await phone.sees('手动添加')
  // With the address gone, confirming asks for another one and sends no request.
  addresses.remove(me(phone).id, own.id)
  await phone.back()
  await phone.sees('请选择收货地址')
  await phone.tap('确认发货')
  await phone.sees('请选择收货地址')
  expect(phone.asked('blind_box.complete_order')).toHaveLength(0)
})

test('what was chosen to leave goes where it was chosen to go, also when the phone has ended the app in between', async () => {
  const phone = await pack({ balance: 5000 })
  await phone.tap(/^移除/)
  await phone.sees('已选赏品：1件')
  await phone.tap('徐汇区')
  await phone.sees('手动添加')
  // Done while the picker is open, so the choice has to reach a packing page that has not simply
  // been waiting behind it.
  phone.page().$pages.renew()
  await phone.tap('杭州市')
  await phone.sees('12.00元')
  // Starts again at the address of the top page. The remaining piece and the chosen city must both
  // survive that.
  await phone.restart(phone.page().$pages.stack().at(-1).address)
  await phone.sees('12.00元')
  await phone.tap('确认发货')
  await phone.until(() => state(phone).shipments)
  expect(phone.world.lottery.shipments.of(me(phone))[0].address?.city).toBe('杭州市')
  // The piece that was removed from the pack order stays in the bag.
  expect(state(phone).lying).toBe(1)
})

test('every change asks for the postage anew, and nothing ships before the answer', async () => {
  const phone = await pack({ balance: 5000 })
  // With the new postage held back, the old amount no longer counts and confirming is refused.
  const answer = phone.holds('blind_box.pack_order')
  await phone.tap(/^移除/)
  await phone.sees('已选赏品：1件')
  await phone.tap('确认发货')
  await phone.sees('运费信息错误，请重试')
  answer()
  await phone.sees('12.00元')

  phone.refuses('blind_box.pack_order', '该地区暂不支持发货')
  await phone.tap('徐汇区')
  await phone.tap('呼伦贝尔市')
  await phone.arrives(SHIPPING)
  await phone.sees('该地区暂不支持发货')
  // An address that was refused is not kept as the chosen one, so the page asks for one again.
  await phone.tap('确认发货')
  await phone.sees('请选择收货地址')
  phone.recovers('blind_box.pack_order')
  await phone.tap('请选择收货地址')
  await phone.tap('呼伦贝尔市')
  await phone.sees('运费 20.00元')
  expect(phone.asked('blind_box.complete_order')).toHaveLength(0)

  // Removing the last piece leaves nothing to pack, and the page goes back to the bag.
  await phone.tap(/^移除/)
  await phone.arrives(BAG)
  await phone.misses('已选')
})

test('the postage comes from where the page says, or is asked for anew where too little is left', async () => {
  const phone = await pack({ balance: 5000 })
  // The balance vanishes after the page has said that it would pay. The way to pay then changes on
  // the page, and the cashier must not open until the user confirms again.
  phone.world.books.open(me(phone), { cash: 0 })
  await phone.tap('确认发货')
  await phone.sees('价格已变化，请重新确认')
  await phone.sees('支付宝')
  expect(phone.text()).not.toContain('确认付款')
  expect(state(phone)).toEqual({ ...untouched, balance: 0 })
  // What comes in meanwhile stays where it is.
  phone.world.books.open(me(phone), { cash: 5000 })
  await phone.tap('确认发货')
  await phone.tap('确认付款')
  await phone.arrives(BAG)
  // The page had said Alipay by then, so the 5000 that came in later are not touched.
  expect(state(phone).balance).toBe(5000)
})

test('a balance that did not come is not taken for none', async () => {
  // Without an answer the balance is unknown and shown as two dashes. Reading it as zero would ask
  // somebody with 50.00 to pay in cash.
  const phone = await pack({ balance: 5000, behaves: { 'question.wallets': 'unreachable' } })
  await phone.sees('账户岚豆:--')
  await phone.tap('确认发货')
  await phone.sees('网络开了会儿小差')
  expect(state(phone)).toEqual({ ...untouched, balance: 5000 })
  phone.recovers('question.wallets')
  await phone.sees('账户岚豆:50.00元 12.00元')
})

test('a coupon pays the postage until another address is looked for', async () => {
  const phone = await pack({ balance: 5000 })
  await phone.tap(/^优惠券/)
  await phone.tapOn('.postage-coupons label')
  await phone.sees(/优惠券Id:\d+\(免邮\).* 运费 0.00元/)
  // Merely opening the picker takes the coupon off, even if the user comes back without choosing.
  await phone.tap('徐汇区')
  await phone.sees('手动添加')
  await phone.back()
  await phone.sees('运费 12.00元')
  // Three postage requests: at first without a coupon, then with it, and again without it after
  // the picker.
  expect(phone.asked('blind_box.pack_order').map(({ postage_coupon_id }) => Number(postage_coupon_id) > 0)).toEqual([
    false,
    true,
    false,
  ])
})

test('a coupon that was given away meanwhile is taken off, and the postage is known again', async () => {
  const phone = await pack({ balance: 5000 })
  await phone.tap(/^优惠券/)
  await phone.tapOn('.postage-coupons label')
  await phone.sees(/优惠券Id:\d+\(免邮\)/)
  const { coupons, accounts } = phone.world
  // The page still holds the coupon when it confirms. That attempt ships nothing and puts the full
  // 12.00 back.
  coupons.forget(accounts.all[0])
  await phone.tap('确认发货')
  await phone.sees(/优惠券 请选择.* 运费 12.00元/)
  expect(state(phone)).toEqual({ ...untouched, balance: 5000 })
})

// Either no answer at all, or one whose code reports a failure; the page treats both alike.
test.each([['unreachable'], [{ code: 0 }]] as const)('postage that did not come is asked for again: %s', async (how) => {
  const phone = await pack()
  phone.behaves('blind_box.pack_order', how)
  await phone.tap('快递配送')
  await phone.sees('请稍后重试 重试')
  // The address is still chosen, so the failure must not look like a missing one.
  expect(phone.text()).not.toContain('请选择收货地址')
  phone.recovers('blind_box.pack_order')
  // This tap only fetches the postage again; shipping needs another confirmation.
  await phone.tap('确认发货')
  await phone.sees('运费 12.00元')
  expect(state(phone)).toEqual(untouched)
})

test('a request that nobody answered is not sent again for whoever logs in next', async () => {
  const phone = await pack({ balance: 5000 })
  phone.timeFlies()
  phone.behaves('blind_box.complete_order', 'lost')
  await phone.tap('确认发货')
  await phone.sees('发货申请结果确认中')
  await phone.tap('确定')
  const sent = phone.asked('blind_box.complete_order').length
  // A different account takes over while the first one's application is still unresolved.
  phone.page().$user.loginByToken(phone.world.accounts.all[1].token)
  await phone.back()
  await phone.sees('暂无数据')
  // Looks for open applications explicitly. The count must stay as it was, or the first person's
  // request would go out in the name of the second.
  await phone.page().shipping.lookBack()
  expect(phone.asked('blind_box.complete_order')).toHaveLength(sent)
})
