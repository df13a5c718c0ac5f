/*
 * Works the partner's cart through its page: ticking, counting, removing, swiping and leaving for
 * the checkout or the advancement. open puts two goods with known prices into the world. Each test
 * then compares the page with cartOf, which reads the cart that the servers hold, so a count shown
 * on the page is not yet proof that it was saved. Several tests hold answers back or let them
 * fail, to see that late or lost ones undo nothing.
 */
import { expect, test } from 'vitest'
import { token } from '@/core/logins/token'
import { emptyPage, visit, type Visit } from '../../../../tests/visit'

const CHECKOUT = emptyPage('/plugins/jingdong/goodsOrder/goodsOrder')
const ADVANCEMENT = emptyPage('/plugins/jingdong/jdAdvanced/jdAdvanced')
const KETTLE = 100_013
const LAMP = 100_017

/** A cart with one kettle at 19.90 and two lamps at 100.00. */
async function open() {
  const phone = await visit('/plugins/jingdong/shoppingCar/shoppingCar', {
    as: 'collector',
    pages: [CHECKOUT, ADVANCEMENT],
    world: ({ goods, partner, accounts }) => {
      const put = (id: number, price: number, count: number) => {
        const item = goods.partner.byId(id)!
        Object.assign(item.styles[0], { price, stock: 50 })
        partner.carts.add(accounts.all[0].id, item, item.styles[0].id, count)
      }
      put(LAMP, 10_000, 2)
      put(KETTLE, 1990, 1)
    },
  })
  await phone.sees('编辑')
  return phone
}

const cartOf = ({ world }: Visit) => world.partner.carts.of(world.accounts.all[0].id).map(({ goods, count }) => [goods.id, count])
const tick = (phone: Visit, place: number) => phone.tapOn('.cart-line .tick-box', place)

test('what is ticked is added up and goes to the checkout', async () => {
  const phone = await open()
  await phone.tap(/^去结算/)
  await phone.sees('请选择商品~')
  await tick(phone, 0)
  await phone.sees(/￥19\.90 预估运费6\.00元 去进阶 去结算\(1\)/)
  await tick(phone, 1)
  // 19.90 and two times 100.00 make 219.90 for three pieces. With two goods ticked, the way to the
  // advancement is gone.
  await phone.sees(/￥219\.90 包邮 去结算\(3\)/)
  // While freight is being asked for, dots take the place of the old answer. The lamps are ticked
  // again before anything is let go, so the answer for 19.90 alone must not end up beside 219.90.
  const arrive = phone.holds('question.jdFreightCalculation')
  await tick(phone, 1)
  await phone.sees(/￥19\.90 预估运费… 去进阶 去结算\(1\)/)
  await tick(phone, 1)
  arrive()
  await phone.sees(/￥219\.90 包邮 去结算\(3\)/)
  await phone.tap(/^去结算/)
  await phone.arrives(CHECKOUT.path)
  const bought = JSON.parse(phone.page().$storage.getStorageSync('buy-data'))
  expect(bought).toMatchObject([
    { sku_id: KETTLE * 1000, sku_num: 1, sellPrice: '19.90', isSelected: true },
    { sku_id: LAMP * 1000, sku_num: 2 },
  ])
  expect(phone.page().$pages.stack().at(-1).options).toEqual({ buy_type: 'car' })
})

test('freight is not called free before anybody has told what it costs', async () => {
  const phone = await open()
  phone.behaves('question.jdFreightCalculation', 'unreachable')
  await tick(phone, 0)
  await phone.sees(/￥19\.90/)
  await phone.settles()
  // An answer that failed must not be taken for a freight of nothing.
  expect(phone.text()).not.toContain('包邮')
})

test('a cart that comes late undoes nothing that was done until then', async () => {
  const phone = await open()
  // This answer belongs to the load that coming back starts, and is held while the cart is
  // changed.
  const release = phone.holds('jd.cart_detail', 1)
  await phone.page().$pages.open(CHECKOUT.path)
  await phone.back()
  await phone.until(() => phone.asked('jd.cart_detail').length === 2)
  await tick(phone, 1)
  await phone.tap('增加数量')
  // The count has reached the servers, so it is no longer unsaved when the held cart arrives. load
  // must still prefer it, which is what the newer map in cart.ts is for.
  await phone.until(() => cartOf(phone)[0][1] === 2)
  const { cancle, goodsCarList } = phone.page()
  // The line is handed over before the cart is replaced. Removal still finds it afterwards because
  // remove compares ids, not objects.
  void cancle(goodsCarList[0])
  await phone.sees('此操作会删除该商品')
  release()
  await phone.settles()
  // Two lamps at 100.00: the tick that was set during the wait is still there.
  await phone.sees(/￥200\.00/)
  expect(phone.page().goodsCarList[0].sku_num).toBe(2)
  await phone.tap('确定')
  await phone.until(() => cartOf(phone).length === 1)
})

test('a single goods can be had for prizes, in the count that it has now', async () => {
  const phone = await open()
  await tick(phone, 0)
  await phone.tap('增加数量')
  await phone.tap('去进阶')
  await phone.tap('确定')
  await phone.arrives(ADVANCEMENT.path)
  expect(phone.page().$pages.stack().at(-1).options).toEqual({ type: 'car', sku_id: String(KETTLE * 1000), sku_num: '2' })
})

test('counts hold at once; a save that was refused goes out with the next, the newest last', async () => {
  const phone = await open()
  await phone.tap('减少数量')
  await phone.sees('该商品不能再减少了哟~')
  // Only one save fails. Its count stays unsaved and goes out along with the next change.
  phone.behaves('jd.car_edit', 'unreachable', 1)
  await phone.tap('增加数量')
  const release = phone.holds('jd.car_edit', 1)
  await phone.tap('增加数量')
  // The save before is still held, so 7 just waits among the unsaved counts. Once released,
  // sendAll sees that it differs from what was sent and goes round again.
  await phone.type('数量', '7')
  release()
  await phone.until(() => cartOf(phone)[0][1] === 7)
  // So long a number still passes as an integer, and inputNum sets no upper bound; the servers'
  // cart ends at 99,999.
  await phone.type('数量', '9'.repeat(23))
  await phone.until(() => cartOf(phone)[0][1] === 99_999)
  await phone.type('数量', '1.5')
  await phone.sees('该商品不能再减少了哟~')
  // 1.5 is no whole count, so inputNum falls back to the least, here 1.
  await phone.until(() => cartOf(phone)[0][1] === 1)
  expect(cartOf(phone)[1]).toEqual([LAMP, 2])
})

test('a count that the login was too old for takes nothing out of the cart', async () => {
  const phone = await open()
  const { accounts } = phone.world
  const [person] = accounts.all
  // Leaving and coming back makes the page load its cart again.
  const lookElsewhere = async () => {
    await phone.page().$pages.open(CHECKOUT.path)
    await phone.back()
  }
  accounts.logOut(person.token)
  await phone.tap('增加数量')
  await phone.until(() => !token.get())
  await lookElsewhere()
  await phone.misses('编辑')
  token.set(person.token)
  await lookElsewhere()
  await phone.sees('编辑')
  await phone.settles()
  // Saving sends the whole cart. Had sendAll gone on after the lines went with the login, it would
  // have sent an empty one, and both goods would be lost.
  expect(cartOf(phone)).toHaveLength(2)
})

test('no count is less than the goods are sold in, and what can’t be ordered stops nobody', async () => {
  const phone = await open()
  const [kettle, lamp] = [KETTLE, LAMP].map((id) => phone.world.goods.partner.byId(id)!)
  kettle.least = 3
  lamp.styles[0].stock = 1
  // The world was changed behind the page's back, so the page has to start anew to learn of it.
  await phone.restart()
  await phone.sees('该商品3件起购')
  await phone.sees('库存不足')
  await phone.tap('全选')
  await phone.tap(/^去结算/)
  // Both goods have a trouble, so ticking everything ticks nothing.
  await phone.sees('请选择商品~')
  await phone.type('数量', '2')
  await phone.sees('该商品起购件数不低于3~')
  // The typed 2 is raised to 3, and the answer to the save takes the trouble away without a
  // reload.
  await phone.misses('该商品3件起购')
  await phone.until(() => cartOf(phone)[0][1] === 3)
  await phone.tap('全选')
  // Three kettles and no lamps: two are wanted with one in stock, so that line stays out.
  await phone.tap('去结算(3)')
  await phone.arrives(CHECKOUT.path)
})

test('lines go only when the servers agree', async () => {
  const phone = await open()
  await phone.tap('编辑')
  await phone.tap('全选')
  phone.refuses('jd.car_edit', '稍后再来')
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.sees('稍后再来')
  // A refused removal leaves the lines in place, and the same ones can be deleted once the servers
  // agree.
  expect(phone.element.querySelectorAll('.cart-line')).toHaveLength(2)
  phone.recovers('jd.car_edit')
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.sees('暂无数据')
  expect(cartOf(phone)).toEqual([])
})

// Start, end and whether the buttons open. 300 to 200 is enough, and 300 to 270 is too short; 150
// to 40 goes further than either but begins too far left.
test.each([
  ['from the right to the left', 300, 200, true],
  ['from the left edge', 150, 40, false],
  ['not far enough', 300, 270, false],
])('a swipe %s', async (_, from, to, opens) => {
  const phone = await open()
  const target = phone.element.querySelector('.cart-line__face') as HTMLElement
  const touch = (type: string, clientX: number) => {
    // A lifted finger is no longer among the touches, so the end of the gesture carries an empty
    // list.
    const touches = type === 'touchend' ? [] : [new Touch({ identifier: 1, target, clientX, clientY: 200 })]
    target.dispatchEvent(new TouchEvent(type, { touches, bubbles: true }))
  }
  touch('touchstart', from)
  touch('touchmove', to)
  touch('touchend', to)
  if (!opens) return void (await phone.misses('删除'))
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.until(() => cartOf(phone).length === 1)
})
