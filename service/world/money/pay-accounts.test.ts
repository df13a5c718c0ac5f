/*
 * Checks that the merchant's channel settings decide both which ways to pay are listed and which
 * are accepted. `offered` reads the list, with or without a bill, and `bind` changes the settings
 * as the owner; the test goes from the first settings to WeChat alone, then to Alipay alone, and
 * tries to pay and to order in between.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

test('ways to pay are offered, and taken, only while the merchant has bound a channel to them', async () => {
  const { ask, world, me, other: owner } = openShop()
  world.bank.bill({ number: 'N1', subject: '礼盒', cents: 1250, person: me, onPaid: () => {} })
  const [{ id: card }] = world.bankCards.of(me)
  const offered = async (data: object = {}) =>
    (await ask('new_recharge.get_payments', data)).data.list.map(({ key }: { key: string }) => key)
  const bind = async (channels: Record<string, number[]>) => {
    // The settings are read first and sent back with `app` replaced as a whole, so a way that
    // `channels` leaves out ends up with no channel. `[2]` becomes `[{ target_pay_id: 2 }]`, and
    // an empty list stays empty.
    const { option } = (await ask('app_admin.pay_type_setting_edit', {}, { as: owner, method: 'GET' })).data
    const app = Object.fromEntries(Object.entries(channels).map(([key, target_pay_id]) => [key, [{ target_pay_id }]]))
    await ask('app_admin.pay_type_setting_edit', { ...option, app }, { as: owner, method: 'POST' })
  }
  expect([await offered(), await offered({ id: 'N1' })]).toEqual([['app_alipay'], ['app_wechat', 'app_alipay', 'quick_pay']])
  // The list without a bill held nothing but Alipay, so it becomes empty here; `quick_pay` goes
  // because its channels aren't named.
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
  // Counted after `sales.order` has made its own order, so that a difference could only come from
  // the two tries.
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
  // Payment data for WeChat was handed out above, but that alone moves no money.
  expect(world.bank.taken()).toBe(0)
})
