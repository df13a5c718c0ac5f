/*
 * Drives the payment page of an order, from the choice of a way to pay until money is taken or the
 * attempt ends. ordered() places and bills a fresh order; opened() builds on it by calling the
 * app's own pay() and collecting in heard how that promise ends. Tests act on two sides: through
 * phone they tap and type, through phone.world they pay at the bank or cancel the order behind the
 * page's back. Those that use ordered() alone open the page themselves, so no caller waits for the
 * result.
 */
import { expect, test, vi } from 'vitest'
import type { PaymentEnd } from '@/core/payment-page'
import { phone as device } from '@/kit'
import { store } from '@/store'
import type { Order } from '../../../../service/world/sales/order'
import { emptyPage, visit, type Visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/pages/balance/order_pay/order_pay'
const CENTRE = '/centre'
const CARD_PAGE = '/plugins/benefitCenter/cardsPay/cardsPay'
const WALLET = '/pages/balance/balance'

/** Somebody who has ordered something, on a page that leads to its payment. */
async function ordered(from = CENTRE, options: VisitOptions = {}) {
  // The options are spread last, so a test can replace the person or the pages given here, not
  // just add to them.
  const phone = await visit(from, { as: 'collector', pages: [emptyPage(CENTRE), emptyPage(CARD_PAGE)], ...options })
  const { world } = phone
  const [me] = world.accounts.all
  const [goods] = world.goods.market.goods
  const pieces = [{ goods, style: goods.styles[0], count: 1 }]
  const address = world.addresses.defaultOf(me.id)
  const order: Order = world.sales.order(me, { seller: 'market', pieces, address, outside: true })
  world.sales.bill(order)
  // Prices are held in hundredths: 12900 becomes ￥129.00, the form in which the page shows the
  // sum.
  const amount = `￥${(order.payments[0].price.money / 100).toFixed(2)}`
  return { phone, order, amount, pay_id: order.no }
}

/** Pays for somebody who waits for it, and tells what they hear. */
async function opened(options?: VisitOptions) {
  const shopping = await ordered(CENTRE, options)
  const { phone, pay_id, amount } = shopping
  const heard: (PaymentEnd | 'paid')[] = []
  // Not awaited, because the promise settles only when the payment ends, and that takes the taps
  // of the test that called. Both endings are pushed into heard, so a rejection is handled here
  // too.
  void phone
    .page()
    .$payment.pay(pay_id)
    .then(
      () => heard.push('paid'),
      (end: PaymentEnd) => heard.push(end),
    )
  await phone.sees(amount)
  // heard is still empty at this point and is filled later through the same array, which is why
  // tests wait for its length before they read it.
  return { ...shopping, heard }
}

async function choose(phone: Visit, way: string) {
  await phone.tap(way)
  await phone.tap('去支付')
}

/**
 * Waits until the frame is in the document and gives the element back, so it serves both as a
 * pause and as a way to read its address.
 */
const frame = (phone: Visit) => phone.until(() => phone.element.querySelector<HTMLIFrameElement>('.web-view'))

/** What the web page does when one of its buttons is tapped; the page itself is not ours to touch. */
async function tapOnWebPage(phone: Visit, choice: string) {
  // The choice is appended with &, which relies on the frame's address already having a query. The
  // request goes straight to the service, so the app has to find out by itself what came of it.
  const { src } = await frame(phone)
  await phone.service.fetch(new Request(`${src}&pay=${choice}`, { method: 'POST' }))
}

/**
 * The code decides what the bank does: 123456 pays, 111111 pays without an answer, 654321 is a
 * wrong code and 000000 meets too small a balance.
 */
async function enterCode(phone: Visit, code: string) {
  await phone.sees('请输入验证码')
  await phone.type('6位数字', code)
  await phone.tap('确认支付')
}

// Each row holds a name for the title, the label of the way to pay and the step that confirms it.
// The rows without an answer expect the same end as the others, so the page must not depend on
// that answer to learn of the payment.
test.each([
  ['WeChat', '微信支付', (phone: Visit) => phone.tap('确认付款')],
  ['WeChat, which never answers', '微信支付', (phone: Visit) => phone.tap('付款后无回应')],
  ['a web page', '支付宝支付', (phone: Visit) => tapOnWebPage(phone, 'pay')],
  ['a bank card', '招商银行(0826)', (phone: Visit) => enterCode(phone, '123456')],
  ['a bank card whose bank never answers', '招商银行(0826)', (phone: Visit) => enterCode(phone, '111111')],
])('an order is paid by %s, and whoever waits for it goes on', async (_, way, confirm) => {
  const { phone, order, heard } = await opened()
  await choose(phone, way)
  await confirm(phone)
  await phone.arrives(CENTRE)
  await phone.until(() => heard.length)
  expect([heard, order.state]).toEqual([['paid'], 'paid'])
  // The sum is compared exactly, so an order that was charged twice would fail here as well.
  expect(phone.world.bank.taken()).toBe(order.payments[0].price.money)
})

test('what is cancelled, refused or mistyped costs nothing, and can be paid in another way', async () => {
  const { phone, order, heard } = await opened()
  // Nothing is chosen yet, so this tap brings up a request to choose first, which has to be closed
  // before going on.
  await phone.tap('去支付')
  await phone.sees('请选择支付方式')
  await phone.tap('确定')
  await choose(phone, '微信支付')
  await phone.tap('取消付款')
  await phone.sees('取消支付')

  await choose(phone, '支付宝支付')
  await tapOnWebPage(phone, 'fail')
  await phone.back()
  // The web page must be gone before the next choice, or the taps would meet a screen that is
  // still closing.
  await phone.until(() => !phone.element.querySelector('.web-view'))

  await choose(phone, '招商银行(0826)')
  await phone.sees('的验证码已发送')
  await enterCode(phone, '654321')
  await phone.sees('验证码错误')
  await enterCode(phone, '000000')
  await phone.sees('余额不足')
  // Checked after all the failed attempts together: none of them may have moved the order or any
  // money.
  expect([order.state, phone.world.bank.taken()]).toEqual(['unpaid', 0])
  await phone.tap('关闭')
  await phone.back()
  await phone.arrives(CENTRE)
  // Leaving without having paid rejects the promise once, with an empty message. The earlier
  // failures must not have ended it, or heard would hold more entries.
  expect(heard).toEqual([{ errMsg: '' }])
})

test('a code that the servers took without an answer pays once, and the screen knows', async () => {
  const { phone, order } = await opened()
  await choose(phone, '招商银行(0826)')
  phone.timeFlies()
  // The servers handle the confirmation but its answer never arrives, so the page has to learn of
  // the payment in another way before it can go back.
  phone.behaves('new_recharge.quick_pay_confirm', 'lost')
  await enterCode(phone, '123456')
  await phone.arrives(CENTRE)
  expect(order.state).toBe('paid')
})

// The second row does nothing at all: there the page must notice the payment without any further
// tap.
test.each([
  ['when they want to pay anew', (phone: Visit) => choose(phone, '微信支付')],
  ['by themselves', () => {}],
])('who has paid on the web page and closes it before anybody knows hears of it %s', async (_, then) => {
  const { phone, order } = await opened()
  await choose(phone, '支付宝支付')
  await frame(phone)
  await phone.back()
  // The bank is paid only after the page has let go of the order number, so the payment falls in
  // the time when the web page is already closed.
  await phone.until(() => !phone.page().bill.payment.state.order_no)
  phone.world.bank.pay(`out_trade_no=${order.no}`)
  await then(phone)
  await phone.arrives(CENTRE)
  // One request for payment data in total means that choosing WeChat found the earlier payment
  // first and did not start a second one.
  expect(phone.asked('new_recharge.pay_data')).toHaveLength(1)
})

test('an order that closes meanwhile takes no money, also from whoever pays late', async () => {
  const { phone, order, heard } = await opened()
  await choose(phone, '支付宝支付')
  await frame(phone)
  phone.world.sales.cancel(order)
  await phone.arrives(CENTRE)
  expect(heard).toEqual([{ errMsg: '订单已关闭' }])
  // The bank is paid after the cancellation, and still the sum taken has to stay at 0.
  phone.world.bank.pay(`out_trade_no=${order.no}`)
  expect(phone.world.bank.taken()).toBe(0)
})

test('a way to pay that the shop gives up meanwhile goes from the page, and the last one with a word', async () => {
  const { phone } = await opened()
  const { app } = phone.world.payAccounts.option
  // Changed only after the page has loaded, so the page still offers WeChat and learns from the
  // attempt that it is gone.
  app.app_wx_pay_ids = []
  await choose(phone, '微信支付')
  await phone.misses('微信支付')
  // Both remaining ways are emptied at once, so the attempt with Alipay leaves nothing to offer
  // and the page has to say so.
  Object.assign(app, { app_ali_pay_ids: [], app_quick_pay_ids: [] })
  await choose(phone, '支付宝支付')
  await phone.sees('暂无可用的支付方式')
  expect(phone.world.bank.taken()).toBe(0)
})

test('nobody sees or pays the orders of others', async () => {
  const { phone, pay_id } = await ordered()
  const stranger = phone.world.accounts.all[1]
  // From here on the app acts for the second account, while the order still belongs to the first.
  phone.page().$storage.setStorageSync('_USER_ACCESS_TOKEN', stranger.token)
  await phone.page().$pages.open(PAGE, { pay_id })
  await phone.sees('订单不存在')
})

test('who pays without being waited for sees the wallet; member cards return to their page, except from WeChat', async () => {
  const bank = (phone: Visit) => enterCode(phone, '123456')
  const web = (phone: Visit) => tapOnWebPage(phone, 'pay')
  // Each row gives the origin, the way to pay, the step that confirms it, the page where the
  // person ends up, and the isPayStatus expected there. Only the web page sets that to 1; after a
  // bank card it stays undefined.
  const ways: [string, string, (phone: Visit) => Promise<unknown>, string, unknown][] = [
    ['', '招商银行(0826)', bank, WALLET, undefined],
    ['cardsPay', '招商银行(0826)', bank, CARD_PAGE, undefined],
    ['cardsPay', '支付宝支付', web, CARD_PAGE, 1],
    ['cardsPay', '微信支付', (phone) => phone.tap('确认付款'), WALLET, undefined],
  ]
  for (const [fromType, way, confirm, end, told] of ways) {
    // Each round visits anew with an order of its own, so a payment in one row cannot affect the
    // next. Code 0 from the stock check lets the payment go on; the next test answers 1 to stop
    // it.
    const { phone, pay_id } = await ordered(CARD_PAGE, { behaves: { 'question.checkMonthlyStock': { code: 0 } } })
    await phone.page().$pages.open(PAGE, { pay_id, fromType })
    await choose(phone, way)
    await confirm(phone)
    await phone.arrives(end)
    if (end === CARD_PAGE) expect(phone.page().isPayStatus).toBe(told)
  }
})

test('a card that is sold out is not paid', async () => {
  const { phone, pay_id } = await ordered(CARD_PAGE, { behaves: { 'question.checkMonthlyStock': { code: 1, msg: '已售罄' } } })
  await phone.page().$pages.open(PAGE, { pay_id, fromType: 'cardsPay' })
  await choose(phone, '微信支付')
  await phone.sees('已售罄')
  // The stock check has to come before the request for payment data; zero requests prove that the
  // refusal stopped the payment in time.
  expect(phone.asked('new_recharge.pay_data')).toHaveLength(0)
})

test('a card that was bound meanwhile can pay', async () => {
  const { phone } = await opened()
  await phone.tap('添加银行卡支付')
  await phone.arrives('/plugins/bindBank/bindBank')
  const [me] = phone.world.accounts.all
  // The spy is in place before its argument is evaluated, but it calls through until
  // mockReturnValue runs. The spread therefore yields the real cards, and later calls give those
  // plus card 5.
  vi.spyOn(phone.world.bankCards, 'of').mockReturnValue([
    ...phone.world.bankCards.of(me),
    { id: 5, person: me, bank: '交通银行', tail: '0001' },
  ])
  await phone.back()
  await phone.sees('交通银行(0001)')
})

test('of two cards of one bank that end alike, the chosen one pays', async () => {
  const { phone } = await opened({
    world({ bankCards, accounts }) {
      const [me] = accounts.all
      const [card] = bankCards.of(me)
      // The copy differs from the first card in its id alone, so both carry the same label and
      // only the id can tell which one pays.
      vi.spyOn(bankCards, 'of').mockReturnValue([card, { ...card, id: 5 }])
    },
  })
  // Looks the buttons up anew on each call, so the checks below see the page as it is after it has
  // been redrawn.
  const radios = () => [...phone.element.querySelectorAll<HTMLElement>('.quick-methods [role=radio]')]
  await phone.until(() => radios().length === 2)
  radios()[1].click()
  await phone.until(() => radios()[1].ariaChecked === 'true')
  expect(radios()[0].ariaChecked).toBe('false')
  await phone.tap('去支付')
  await phone.sees('请输入验证码')
  // Matching an array also compares its length, so there must be exactly one request, and it must
  // carry the id of the second card.
  expect(phone.asked('new_recharge.pay_data')).toMatchObject([{ bank_card_id: '5' }])
})

test('an order that closes while the code is typed is not offered for payment any longer', async () => {
  // The page is opened directly, so there is no caller to return to: it stays on the screen and
  // has to show itself that the order is closed.
  const { phone, order, pay_id } = await ordered()
  await phone.page().$pages.open(PAGE, { pay_id })
  await choose(phone, '招商银行(0826)')
  await phone.sees('请输入验证码')
  phone.world.sales.cancel(order)
  await enterCode(phone, '123456')
  await phone.tap('确定')
  await phone.misses('去支付')
  await phone.sees('订单已关闭')
})

test('whoever was waited for before the app started anew comes to what is paid', async () => {
  const { phone } = await opened()
  // Takes away the callback that opened() left in the store, as a new start of the app would. The
  // payment then has no one to report to and must lead to the orders instead.
  store.commit('payment/resolve', null)
  await choose(phone, '微信支付')
  await phone.tap('确认付款')
  await phone.arrives('/pages/order/index/index')
  await phone.sees('支付成功')
  // The stack holds a single page, so going back cannot lead to the finished payment again.
  expect(device.pages.stack().map(({ options }) => options.status)).toEqual(['2'])
})

test('an order that closes while another app has the person is told once they are back', async () => {
  const { phone, order, heard } = await opened()
  // A promise that never settles stands for the other app still having the person, so the page can
  // learn of the cancellation only by asking the servers.
  vi.spyOn(device.cashier!, 'requestPayment').mockReturnValue(new Promise<never>(() => {}))
  await choose(phone, '微信支付')
  const results = () => phone.asked('payment.quick_pay_result').length
  await phone.until(results)
  phone.world.sales.cancel(order)
  const before = results()
  // Two more questions are awaited because the first of them was certainly sent after the
  // cancellation. The page has then had its chance to speak, and heard must still be empty.
  await phone.until(() => results() > before + 1)
  expect(heard).toEqual([])
  // This event tells the page that the person is looking at it again; only now may the closed
  // order be reported.
  document.dispatchEvent(new Event('visibilitychange'))
  await phone.until(() => heard.length)
  expect(heard).toEqual([{ errMsg: '订单已关闭' }])
})

test('who paid before the phone ended the app is told so, and not asked again', async () => {
  const { phone, order } = await opened()
  await choose(phone, '微信支付')
  await phone.sees('确认付款')
  // Paid at the bank while the confirmation is still open, so the app is restarted without having
  // seen any result.
  phone.world.bank.pay(`out_trade_no=${order.no}`)
  await phone.restart(`${PAGE}?pay_id=${order.no}`)
  await phone.arrives(WALLET)
  await phone.sees('支付成功')
  // The count spans the restart: the one request is the one from before it, so the reopened page
  // found the payment without starting another.
  expect(phone.asked('new_recharge.pay_data')).toHaveLength(1)
})

test('who pays an order that was cancelled on another phone meanwhile hears that the money goes back', async () => {
  const { phone, order, heard } = await opened()
  await choose(phone, '微信支付')
  await phone.sees('确认付款')
  phone.world.sales.cancel(order)
  const results = () => phone.asked('payment.quick_pay_result').length
  const before = results()
  // Lets the page ask twice after the cancellation, so that it may know of the closed order before
  // the person confirms. It must still wait for WeChat, because money can yet arrive.
  await phone.until(() => results() > before + 1)
  await phone.tap('确认付款')
  await phone.until(() => heard.length)
  expect(heard).toEqual([{ errMsg: '订单已关闭，款项已原路退回' }])
})
