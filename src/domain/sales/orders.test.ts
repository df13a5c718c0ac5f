/*
 * Runs the rules for the mall's own orders and for market orders against small hand-made orders,
 * with no server or page involved. The builders fill in a plain unpaid or neutral order, and each
 * case overrides just the fields it is about. Since these rules test their conditions in a fixed
 * sequence, many cases set two conflicting flags to pin down which one wins.
 */
import { expect, test } from 'vitest'
import { marketActions, payLabel, tellsPreSale, type MarketProgress } from './market-order'
import { buyerActions, claimable, sellerActions, stageOf, trackingPage, type OrderPackage, type OwnOrder } from './own-order'

/**
 * With `expressRelation` empty no picture is found, so `cover_pic` ends up empty in the link. The
 * "&", the space and the Chinese name need escaping.
 */
const parcel = {
  id: 7,
  send_type: 1,
  express: 'A&B',
  express_no: 'N 1',
  customer_name: '林',
  expressRelation: [],
} as unknown as OrderPackage
/**
 * `more` is spread last and shallowly, so a given `action_status` replaces the whole object.
 */
const own = (more: Partial<OwnOrder>): OwnOrder => ({
  id: 1,
  order_no: 'SC1',
  sign: 'goods',
  status: 1,
  status_text: '',
  pay_type: 1,
  send_type: 0,
  detail: [],
  action_status: { is_show_comment: 0 },
  is_pay: 0,
  is_send: 0,
  is_confirm: 0,
  is_sale: 0,
  cancel_status: 0,
  detailExpress: [],
  ...more,
})
const ofMarket = (more: Partial<MarketProgress>): MarketProgress => ({
  status: 0,
  pay_status: 0,
  refund_status: 1,
  showRefund: 0,
  is_pre: 0,
  is_deposit: undefined,
  pre_paid: undefined,
  parcel_num: 0,
  ...more,
})
const sent = { is_pay: 1, is_send: 1 }

// Paid at the door, `is_pay` stays 0: `stageOf` gives "unpaid" although the goods have left, so
// nothing is claimable, while `buyerActions` still offers the receipt.
test.each<[string, Partial<OwnOrder>, string, string | undefined]>([
  ['unpaid', {}, 'cancel pay', undefined],
  ['unpaid, and given up', { status: 0, cancel_status: 1 }, '', undefined],
  ['paid', { is_pay: '1' }, '', 'order'],
  ['partly sent', { is_pay: 1, detailExpress: [parcel] }, '', 'line'],
  ['sent', { ...sent, detailExpress: [parcel] }, 'logistics confirm', 'line'],
  ['sent in a way of its own', { ...sent, detailExpress: [{ ...parcel, send_type: 2 }] }, 'confirm', 'line'],
  ['received', { ...sent, is_confirm: 1, action_status: { is_show_comment: 1 } }, 'appraise', 'line'],
  ['received long ago', { ...sent, is_confirm: 1, is_sale: 1 }, '', undefined],
  ['paid at the door', { pay_type: 2, is_send: 1 }, 'logistics confirm', undefined],
  ['of the community', { ...sent, sign: 'community', action_status: { is_show_comment: '1' } }, 'appraise', 'line'],
  ['prizes', { ...sent, sign: 'blind_box' }, 'logistics confirm', undefined],
])('what a buyer can do with an order: %s', (_, more, actions, claims) => {
  // Joining the actions checks their order too, which is the order of the buttons.
  expect(buyerActions(own(more)).join(' ')).toBe(actions)
  expect(claimable(own(more))).toBe(claims)
})

test('the shop and its buyers read the same state', () => {
  const wanted = { is_pay: 0, cancel_status: 2 }
  // A wanted cancellation is tested before the payment, so this unpaid order is "returning" and
  // not "unpaid".
  expect([stageOf(wanted), sellerActions(wanted)]).toEqual(['returning', ['agree']])
  expect(stageOf({ ...wanted, is_sale: 1 })).toBe('over')
  expect(stageOf({ is_pay: 1, detailExpress: [parcel] })).toBe('partly')
  // Without a `cancel_status` the order must count as 0, not cancelled, or the first list would be
  // empty.
  expect([sellerActions({ is_pay: 1 }), sellerActions(sent)]).toEqual([['cancel', 'address', 'send'], []])
})

test('one parcel is followed at once, several stand in a list', () => {
  const track = (more: Partial<OwnOrder>) => trackingPage(own({ ...sent, ...more }))
  expect(track({ detailExpress: [parcel] })).toBe(
    '/pages/order/express-detail/express-detail?express=A%26B&customer_name=%E6%9E%97&express_no=N%201&cover_pic=',
  )
  // Without packages the link is built from the order's own fields.
  expect(track({ express: 'C', express_no: '2' })).toContain('express=C&customer_name=&express_no=2')
  const list = '/pages/order/express-list/express-list?order_id=1'
  expect(track({ detailExpress: [parcel, parcel] })).toBe(list)
  expect(track({ detailExpress: [parcel], send_type: 2 })).toBe(list)
  // A single parcel still leads to the list while `is_send` is 0, as the rest of the order hasn't
  // left.
  expect(track({ detailExpress: [parcel], is_send: 0 })).toBe(list)
  expect(track({ is_send: 0 })).toBeUndefined()
})

test.each<[string, Partial<MarketProgress>, string, string?]>([
  ['unpaid', { status: 2 }, 'cancel pay', '继续付款'],
  ['unpaid, before it is there', { status: 2, is_pre: 1, is_deposit: 2 }, 'pay', '继续付款'],
  ['without its deposit', { status: 2, is_pre: 1, pay_status: 1, pre_paid: 2 }, 'pay', '付定金'],
  ['without its rest', { status: '2', is_pre: '1', pay_status: '5', pre_paid: '1' }, 'pay', '付尾款'],
  ['whose rest failed', { status: 2, is_pre: 1, pay_status: 9, pre_paid: 1 }, 'pay', '付尾款'],
  ['whose deposit failed', { status: 2, is_pre: 1, pay_status: 9, pre_paid: 2 }, 'pay', '付定金'],
  ['sold out after the deposit', { status: 2, is_pre: 1, pay_status: 7, pre_paid: 1 }, 'pay', ''],
  ['paid', { status: 3, showRefund: 1 }, 'claim'],
  ['sent', { status: 4, showRefund: 1 }, 'claim track receive'],
  ['on its way back', { status: 4, showRefund: 1, refund_status: 2 }, 'track'],
  ['received', { status: 6, showRefund: 1 }, 'track'],
])('what can be done with an order of the market: %s', (_, more, actions, label) => {
  const order = ofMarket(more)
  expect(marketActions(order).join(' ')).toBe(actions)
  // Compared with undefined because '' is a real expectation: pay status 7 after a paid deposit
  // matches neither the rest nor the deposit.
  if (label !== undefined) expect(payLabel(order)).toBe(label)
})

test('words about the advance sale stand where a deposit was paid', () => {
  // 7 drops out, the only one of these states that `tellsPreSale` doesn't list.
  const told = [5, 6, 7, 8, 9].filter((pay_status) => tellsPreSale(ofMarket({ is_pre: 1, pay_status, pre_paid: 1 })))
  expect(told).toEqual([5, 6, 8, 9])
  expect(tellsPreSale(ofMarket({ is_pre: 1, pay_status: 6, pre_paid: 2 }))).toBe(false)
})
