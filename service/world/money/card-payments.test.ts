import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'
import { districts } from '../parcels/districts'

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
    expect((await confirm(await begin(), code)).code).toBe(answered)
    expect(await result()).toBe(203)
  }
  const second = await begin()
  shop.time.now += 10_000
  expect(await result()).toBe(0)
  expect(await confirm(second, '123456')).toMatchObject({ code: 1 })
  expect(shop.world.bank.taken()).toBe(1250)
})

test('a code is good for the last message alone, for ten minutes, and not for guessing', async () => {
  const old = await begin()
  const late = await begin()
  expect(await confirm(old, '123456')).toMatchObject({ code: 1 })
  shop.time.now += 11 * 60_000
  expect(await confirm(late, '123456')).toMatchObject({ code: 1 })
  const guessed = await begin()
  for (let guess = 1; guess < 6; guess++) expect(await confirm(guessed, `98765${guess}`)).toMatchObject({ msg: '验证码错误' })
  expect(await confirm(guessed, '123456')).toMatchObject({ code: 1 })
  expect(await result()).toBe(203)
})

test('cards that end alike are two cards', () => {
  const { world, me } = shop
  const [home] = districts
  const bind = (number: string) => {
    const owner = {
      name: me.realName,
      idNumber: me.cardNo,
      mobile: me.mobile,
      province: Number(home.id),
      city: Number(home.list![0].id),
    }
    world.bankCards.bind(me, { ...owner, validFrom: '20200101', number })
  }
  bind('6217000010001234')
  bind('6217000020001234')
  expect(() => bind('6217000010001234')).toThrow('该银行卡已绑定')
  expect(world.bankCards.of(me).filter(({ tail }) => tail === '1234')).toHaveLength(2)
})

test('nobody pays with the card of another, nor learns of their order', async () => {
  const { ask, other } = shop
  const data = { id: 'N1', pay_type: 'quick_pay', bank_card_id: card }
  for (const name of ['new_recharge.pay_data', 'new_recharge.get_payments'] as const)
    expect(await ask(name, data, { as: other })).toMatchObject({ code: 1, data: null })
  shop.world.bank.bill({ number: 'N2', subject: '礼盒', cents: 100, person: other, onPaid: () => {} })
  expect(await ask('new_recharge.pay_data', { ...data, id: 'N2' }, { as: other })).toMatchObject({ msg: '请选择银行卡' })
})

test('ways to pay are offered, and taken, only while the merchant has bound a channel to them', async () => {
  const { ask, world, me, other: owner } = shop
  const offered = async (data: object = {}) =>
    (await ask('new_recharge.get_payments', data)).data.list.map(({ key }: { key: string }) => key)
  const bind = async (channels: Record<string, number[]>) => {
    const { option } = (await ask('app_admin.pay_type_setting_edit', {}, { as: owner, method: 'GET' })).data
    const app = Object.fromEntries(Object.entries(channels).map(([key, target_pay_id]) => [key, [{ target_pay_id }]]))
    await ask('app_admin.pay_type_setting_edit', { ...option, app }, { as: owner, method: 'POST' })
  }
  expect([await offered(), await offered({ id: 'N1' })]).toEqual([['app_alipay'], ['app_wechat', 'app_alipay', 'quick_pay']])
  await bind({ app_ali_pay_ids: [], app_wx_pay_ids: [2] })
  expect([await offered(), await offered({ id: 'N1' })]).toEqual([[], ['app_wechat']])
  for (const pay_type of ['app_alipay', 'quick_pay'])
    expect(await ask('new_recharge.pay_data', { id: 'N1', pay_type, bank_card_id: card })).toMatchObject({
      msg: expect.stringContaining('已停用'),
    })
  expect(await ask('new_recharge.pay_data', { id: 'N1', pay_type: 'app_wechat' })).toMatchObject({ code: 0 })

  // Nothing is ordered where only Alipay could pay it.
  const [{ id: goods_id, styles }] = world.goods.mall.goods
  const goods = [{ goods_id, rule_id: styles[0].id, num: 1 }]
  const { no: order_no } = world.sales.order(me, {
    seller: 'tmall',
    pieces: [{ goods: world.goods.mall.goods[0], style: styles[0], count: 1 }],
    outside: true,
  })
  const [stock, orders] = [styles[0].stock, world.sales.of(me).length]
  const address_id = world.addresses.defaultOf(me.id)!.id
  const tries = [
    await ask('vexo_shopping_market.create', { address_id, goods }),
    await ask('newHome.createOrder', { order_no, pay_type: 2, use_integral: 2, use_balance: 2 }),
  ]
  expect(tries).toMatchObject([{ msg: '请选择支付方式' }, { msg: '请选择支付方式' }])
  expect([styles[0].stock, world.sales.of(me).length]).toEqual([stock, orders])

  await bind({ app_ali_pay_ids: [12] })
  expect([await offered(), await offered({ id: 'N1' })]).toEqual([['app_alipay'], ['app_alipay']])
  expect(world.bank.taken()).toBe(0)
})
