/*
 * Takes one new customer through a shop of its own, from paid draws to experience, level and
 * benefits. The first level is reached by way of the endpoints; after that the books are moved by
 * hand, which sets off the same listener. The steps share one person and build on each other, so
 * their order matters.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'
import { boards } from './messages'

test('draws earn experience; a level that is reached brings its benefits and word of them, once', async () => {
  const { world, ask } = openShop()
  const person = world.accounts.register({ nickname: '新朋友', mobile: '13900000008', realName: '新', purse: { cash: 500_000 } })
  // Nothing but levels fills this purse.
  person.preferences.is_auto_pond = 1
  const draw = async (num: number) => {
    const form = { type: 2, series_id: 3, box_id: 1, num, use_pulse: 2, pay_type: 'market' }
    const { data } = await ask('order.create_order', form, { as: person })
    await ask('order.pay', { order_no: data.order_no, pay_type: 'market' }, { as: person })
  }
  const coupons = () => world.coupons.of(person.id).filter(({ kind }) => kind.name === '包裹免邮券').length
  const told = () => world.messages.of(person, boards.activity).map(({ text }) => text)

  await draw(10)
  expect((await ask('ep.ep_log', { type: 1, page: 1 }, { as: person })).data.list).toMatchObject([
    { type: 1, amount: 390, old_amount: 390 },
  ])
  // Ten draws gave 390 experience, 39 each, which is short of V1; three more make 507 and pass it.
  expect([person.level, coupons()]).toEqual(['V0', 0])
  await draw(3)
  expect([person.level, coupons(), told()]).toEqual(['V1', 1, ['恭喜您升级为V1会员，等级福利已到账：优惠券x1']])
  expect((await ask('member.index', {}, { as: person })).data).toMatchObject({
    mall_member: { level: 1 },
    user_info: { ep: 507 },
  })

  // Whoever falls below a level and comes back has had its benefits.
  const back = { person, kind: 'refund', title: '退款', experience: -20_000 } as const
  // The fall leaves the highest level reached at 1, so the way back up brings nothing anew.
  world.books.move(back)
  expect(person.level).toBe('V0')
  const promised = (await ask('member.index', {}, { as: person })).data.next_list.slice(0, 2)
  // V1 is shown without a gift, as its coupon has come already, while V2 still has its 200 points.
  expect(promised.map(({ gift }: { gift: string }) => gift)).toEqual(['', '积分x200'])
  world.books.move({ ...back, experience: 20_000 })
  expect([person.level, coupons()]).toEqual(['V1', 1])

  // Two levels at once bring the benefits of both, among them a frame.
  world.books.move({ ...back, kind: 'purchase', experience: 800_000 })
  // V2 brings 200 points, V3 another 300 and the frame.
  expect([person.level, person.purse.points, world.frames.of(person).length]).toEqual(['V3', 500, 1])
})
