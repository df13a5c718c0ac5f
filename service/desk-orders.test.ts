/*
 * Checks what the shop's own desk can do with orders: find them, show their prices, cancel them
 * and decide on claims. Requests go through the owner, while purchases and claims are made for the
 * buyer directly in the world. Each test starts with a fresh shop, and wait moves its clock and
 * runs what has come due.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../src/domain/endpoints'
import { buy } from '../tests/buy'
import { openShop, type Shop } from './test-shop'

/**
 * The bindings are replaced before each test, and the helpers below read them when called, so they
 * reach the current shop.
 */
let { world, time, me, other: owner, ask }: Shop = openShop()
beforeEach(() => {
  ;({ world, time, me, other: owner, ask } = openShop())
  // The gift for a first purchase stays with whoever got it.
  buy(world)
})

const desk = (name: EndpointName, data: object = {}, method?: string) => ask(name, data, { as: owner, method })
const shown = async (id: number) => (await desk('app_admin.order_detail', { id })).data.order
/**
 * Spreading the purse copies its numbers, so a result kept from before a purchase does not change
 * along with the purse.
 */
const assets = () => ({ ...me.purse, taken: world.bank.taken() })

function wait(minutes: number): void {
  time.now += minutes * 60_000
  world.agenda.catchUp()
}

test('the shop finds orders by their state, their buyer, a goods and a day', async () => {
  const unpaid = buy(world, { unpaid: true })
  const paid = buy(world, { kinds: 2 })
  const numbers = async (filter: object) =>
    (await desk('app_admin.order_list', filter)).data.list.map(({ id }: { id: number }) => id)
  expect((await numbers({})).slice(0, 2)).toEqual([paid.id, unpaid.id])
  expect(await numbers({ num: '0' })).toContain(unpaid.id)
  expect(await numbers({ num: '0' })).not.toContain(paid.id)
  expect(await numbers({ keyword: paid.no })).toEqual([paid.id])
  expect(await numbers({ keyword: paid.lines[1].name })).toContain(paid.id)
  expect(await numbers({ date_start: '2026-10-02' })).toEqual([])
  expect(await numbers({ date_start: '2026-10-01', date_end: '2026-10-01', num: '1' })).toContain(paid.id)
})

test('the lines of a price add up to what was paid', async () => {
  const { list } = (await desk('app_admin.order_list')).data
  for (const { id } of list) {
    const order = await shown(id)
    const off = order.plugin_data.discount_list.reduce((sum: number, { value }: { value: number }) => sum + value, 0)
    // For example, goods of 100.00 with 8.00 freight, a 5.00 coupon and 3.00 of other discounts
    // come to 100.00. The sum uses fractions, so it is compared closely rather than exactly.
    const total =
      Number(order.total_goods_original_price) + Number(order.express_price) - Number(order.coupon_discount_price) - off
    expect(total, order.order_no).toBeCloseTo(Number(order.total_pay_price))
  }
})

test.each(['unpaid', 'paid', 'wanted back'])('an order is given up once and brings everything back: %s', async (how) => {
  const before = assets()
  const order = buy(world, { unpaid: how === 'unpaid', kinds: 2 })
  if (how === 'wanted back') await ask('order.cancel', { id: order.id, cause: '不想要了', mobile: me.mobile })
  // In the third case the buyer has already asked to cancel, and the shop's cancelling must still
  // pay back once. The second attempt is answered with code 1 and moves no money.
  expect(await desk('app_admin.order_cancel', { id: order.id })).toMatchObject({ code: 0 })
  expect(assets()).toEqual(before)
  expect(await desk('app_admin.order_cancel', { id: order.id })).toMatchObject({ code: 1 })
  expect(assets()).toEqual(before)
  expect(await shown(order.id)).toMatchObject({ cancel_status: 1 })
})

test('the shop pays back less than was asked for, never more, or says why not', async () => {
  const order = buy(world, { kinds: 2 })
  wait(15)
  const claim = (line: number) =>
    world.claims.ask(order, [order.lines[line]], { kind: 'refund', reason: '少件或发错货', most: 1000 })
  const [first, second] = [claim(0), claim(1)]
  const taken = world.bank.taken()
  const decide = (id: number, form: object) => desk('app_admin.order_refund', { id, ...form })
  // The claim is for at most 1000 hundredths, so 10.01 is one too many. After 6.50 is granted the
  // claim is decided, and the same request fails.
  expect(await decide(first.id, { status: 1, refund_price: '10.01' })).toMatchObject({ code: 1 })
  expect(await decide(first.id, { status: 1, refund_price: '6.50' })).toMatchObject({ code: 0 })
  expect(await decide(first.id, { status: 1, refund_price: '6.50' })).toMatchObject({ code: 1 })
  // A refusal needs a reason, and blanks do not count as one.
  expect(await decide(second.id, { status: 2, content: ' ' })).toMatchObject({ code: 1 })
  expect(await decide(second.id, { status: 2, content: '商品完好' })).toMatchObject({ code: 0 })
  wait(15)
  expect(taken - world.bank.taken()).toBe(650)
  const { list } = (await desk('app_admin.order_list', { status: 2, num: '2' })).data
  expect(list.map((row: { refund_status_cn: string }) => row.refund_status_cn)).toEqual(['商家已拒绝', '已退款'])
})
