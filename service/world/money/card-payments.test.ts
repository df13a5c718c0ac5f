/*
 * Runs card payments through the shop's requests: `begin` has a code sent for bill N1, `confirm`
 * hands a code back with its serial, and `result` asks whether the bill is paid, with 0 for yes
 * and 203 for not yet. Each test starts from a new shop with one unpaid bill of 1250 cents.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'

let shop: Shop
let card: number
beforeEach(() => {
  shop = openShop()
  const { world, me } = shop
  world.bank.bill({ number: 'N1', subject: '礼盒', cents: 1250, person: me, onPaid: () => {} })
  card = world.bankCards.of(me)[0].id
})

const begin = async () =>
  (await shop.ask('new_recharge.pay_data', { id: 'N1', pay_type: 'quick_pay', bank_card_id: card })).data.req_seq_id as string
const confirm = (req_seq_id: string, sms_code: string) =>
  shop.ask('new_recharge.quick_pay_confirm', { pay_id: 'N1', req_seq_id, sms_code })
const result = async () => (await shop.ask('payment.quick_pay_result', { pay_id: 'N1' })).code

test('the bank may refuse, or pay after a while; a paid bill is never paid again', async () => {
  for (const [code, answered] of [
    ['000000', 1],
    ['222222', 203],
  ] as const) {
    // Each round needs its own `begin`, since a known code uses up its message even when the bank
    // refuses.
    expect((await confirm(await begin(), code)).code).toBe(answered)
    expect(await result()).toBe(203)
  }
  const second = await begin()
  // The late payment falls due 8 seconds after its code, so 10 are enough. `second` was begun
  // while the bill was still open and must fail now that it is paid.
  shop.time.now += 10_000
  expect(await result()).toBe(0)
  expect(await confirm(second, '123456')).toMatchObject({ code: 1 })
  expect(shop.world.bank.taken()).toBe(1250)
})

test('a code is good for the last message alone, for ten minutes, not for guessing, and for nobody who pays in another way', async () => {
  const old = await begin()
  const late = await begin()
  expect(await confirm(old, '123456')).toMatchObject({ code: 1 })
  shop.time.now += 11 * 60_000
  expect(await confirm(late, '123456')).toMatchObject({ code: 1 })
  const guessed = await begin()
  // Five wrong codes use up the tries, so the right one is refused after them.
  for (let guess = 1; guess < 6; guess++) expect(await confirm(guessed, `98765${guess}`)).toMatchObject({ msg: '验证码错误' })
  expect(await confirm(guessed, '123456')).toMatchObject({ code: 1 })
  const left = await begin()
  await shop.ask('new_recharge.pay_data', { id: 'N1', pay_type: 'app_alipay' })
  expect(await confirm(left, '123456')).toMatchObject({ code: 1 })
  expect(await result()).toBe(203)
})

test('nobody pays with the card of another, nor learns of their order', async () => {
  const { ask, other } = shop
  const data = { id: 'N1', pay_type: 'quick_pay', bank_card_id: card }
  for (const name of ['new_recharge.pay_data', 'new_recharge.get_payments'] as const)
    expect(await ask(name, data, { as: other })).toMatchObject({ code: 1, data: null })
  // The bill is checked before the card, so only a bill of their own shows that the card is
  // refused as well.
  shop.world.bank.bill({ number: 'N2', subject: '礼盒', cents: 100, person: other, onPaid: () => {} })
  expect(await ask('new_recharge.pay_data', { ...data, id: 'N2' }, { as: other })).toMatchObject({ msg: '请选择银行卡' })
})
