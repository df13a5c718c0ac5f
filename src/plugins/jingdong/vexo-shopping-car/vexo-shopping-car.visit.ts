/*
 * Drives the market's cart page in a simulated phone against a simulated world of goods, carts and
 * accounts. `open` fills the first account's cart before the page is shown, and each test then
 * taps and reads the page while it may change the same world directly, as another phone would.
 * That gives two sources to compare: what the page shows, and what the world holds. The checkout
 * is an empty page, so tests of ordering end by reading the parameters that it was opened with.
 */
import { expect, test } from 'vitest'
import { readParams } from '@/domain/params'
import { emptyPage, visit, type Visit } from '../../../../tests/visit'

const CHECKOUT = emptyPage('/plugins/jingdong/vexo-shopping-order/vexo-shopping-order')
const FIRST = 10_001

/** So many goods in the cart, the first of them at 1.15, two pieces of each. */
async function open(lines = 2) {
  const phone = await visit('/plugins/jingdong/vexo-shopping-car/vexo-shopping-car', {
    as: 'collector',
    pages: [CHECKOUT],
    world: ({ goods, carts, accounts }) => {
      // Counts down so that `FIRST` is added last: the tests expect it at place 0, in the world's
      // cart as well as on the page.
      for (let place = lines - 1; place >= 0; place--) {
        const item = goods.market.byId(FIRST + place)!
        Object.assign(item, { limit: 0 })
        // Prices are in cents, so two pieces come to 2.30 and five to 5.75. The stock of 9 is what
        // makes a count of 50 too many.
        Object.assign(item.styles[0], { price: 115, stock: 9 })
        carts.add(accounts.all[0].id, item, item.styles[0].id, 2)
      }
    },
  })
  // Nothing can be ticked before the lines are drawn, so every test starts from a filled list.
  await phone.until(() => phone.element.querySelector('.cart-line'))
  return phone
}

const me = ({ world }: Visit) => world.accounts.all[0].id
/**
 * Reads the counts from the world, whereas `shownCount` reads the first field on the page;
 * comparing both shows whether they agree.
 */
const counts = (phone: Visit) => phone.world.carts.of(me(phone)).map(({ count }) => count)
const tick = (phone: Visit, place: number) => phone.tapOn('.cart-line .tick-box', place)
const shownCount = (phone: Visit) => phone.element.querySelector<HTMLInputElement>('.count-field input')?.value

test('a count is what the servers say, whoever changed it', async () => {
  const phone = await open()
  await tick(phone, 0)
  await phone.sees('￥2.30')
  // Another phone has just taken two more.
  phone.world.carts.of(me(phone))[0].count = 4
  // The page still believes in 2 pieces here. The result has to be 4 + 1 = 5, not 3, and five
  // pieces at 1.15 make 5.75.
  await phone.tap('增加数量')
  await phone.sees('￥5.75')
  expect(shownCount(phone)).toBe('5')

  await phone.type('数量', '50')
  await phone.sees('库存不足')
  // The refused 50 must not stay in the field: it falls back to the last count that held.
  await phone.until(() => shownCount(phone) === '5')
  await phone.type('数量', '0')
  // Zero doesn't remove the line; it ends as 1 in the world and on the page alike.
  await phone.until(() => counts(phone)[0] === 1 && shownCount(phone) === '1')
  await phone.sees('该商品不得小于1件')

  // It was taken out there meanwhile.
  phone.world.carts.remove(me(phone), ({ goods }) => goods.id === FIRST)
  await phone.tap('增加数量')
  await phone.sees('该商品已不在购物车')
  await phone.until(() => phone.element.querySelectorAll('.cart-line').length === 1)
  // The line that vanished was the ticked one, so its price has to leave the total with it.
  await phone.sees('￥0.00')
})

test('the ticked lines go to the checkout whole', async () => {
  const phone = await open()
  // The label carries the number of pieces once something is ticked, hence the pattern instead of
  // a fixed text.
  await phone.tap(/^去结算/)
  await phone.sees('请选择商品~')
  await tick(phone, 0)
  await tick(phone, 1)
  // Ticking every line singly has to mark the whole cart too, without a tap on that box.
  expect(phone.element.querySelector('[aria-label=全选]')?.getAttribute('aria-checked')).toBe('true')
  await phone.tap('去结算(4)')
  await phone.arrives(CHECKOUT.path)
  const { arr } = readParams(phone.page().$pages.stack().at(-1).options.params)
  // `rule_id` is the id of the chosen style, here 10_001 * 1000 = 10_001_000.
  expect(arr).toMatchObject([
    { goods_id: FIRST, goods_num: 2, rule_id: FIRST * 1000 },
    { goods_id: FIRST + 1, goods_num: 2 },
  ])
})

test('what is fetched in a store is ordered in the mall’s cart', async () => {
  const phone = await open()
  const { carts, goods } = phone.world
  const fetched = goods.mall.goods.find(({ delivery, stock }) => delivery === 'offline' && stock)!
  carts.add(me(phone), fetched, fetched.styles[0].id, 1)
  // The third line was put into the world behind the page's back, so the page has to start anew to
  // show it.
  await phone.restart()
  await phone.until(() => phone.element.querySelectorAll('.cart-line').length === 3)
  await phone.tap('全选')
  await phone.tap(/^去结算/)
  await phone.sees(`${fetched.name}：同城配送`)
  await phone.tap('先结算其他')
  await phone.arrives(CHECKOUT.path)
  // Three lines were ticked, but only the two that are delivered go along.
  expect(readParams(phone.page().$pages.stack().at(-1).options.params).arr).toHaveLength(2)
  await phone.back()
  await phone.until(() => phone.element.querySelectorAll('.cart-line').length === 3)
  const lines = [...phone.element.querySelectorAll('.cart-line')]
  // The line is looked up by its name, so the test doesn't depend on where the cart places it.
  await tick(
    phone,
    lines.findIndex(({ textContent }) => textContent.includes(fetched.name)),
  )
  await phone.tap(/^去结算/)
  await phone.tap('去商城购物车')
  await phone.arrives('/pages/cart/cart')
  await phone.sees(fetched.name)
})

test('everything marked means the whole cart, until a further page arrives', async () => {
  // Fourteen lines are more than the list loads at first; the rest come with scrolling.
  const phone = await open(14)
  const mark = () => phone.element.querySelector('[aria-label=全选]')?.getAttribute('aria-checked')
  await phone.tap('全选')
  expect(mark()).toBe('true')
  await phone.scrollDown()
  const lines = () => phone.page().cart.list.rows
  await phone.until(() => lines().length === 14)
  // The lines that have just arrived are not ticked, so the mark can't stay although nobody has
  // unticked anything.
  await phone.until(() => mark() === 'false')

  await phone.tap('全选')
  await phone.tap('编辑')
  // With everything marked, removal goes through this one call. Its refusal has to leave all 14
  // rows in place.
  phone.refuses('vexo_shopping_market.rmAll', '稍后再来')
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.sees('稍后再来')
  expect(lines()).toHaveLength(14)
  phone.recovers('vexo_shopping_market.rmAll')
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.sees('购物车已清空')
  await phone.sees('暂无数据')
  expect(counts(phone)).toEqual([])
})

test('what can’t be ordered is neither ticked nor counted, and stops nobody; it can still be removed', async () => {
  const phone = await open(3)
  const [gone, scarce] = [FIRST, FIRST + 1].map((id) => phone.world.goods.market.byId(id)!)
  phone.world.goods.withdraw(gone)
  // Two pieces are in the cart, so a stock of 1 makes this line impossible to order as it stands.
  scarce.styles[0].stock = 1
  await phone.restart()
  await phone.sees('该商品已删除或已下架')
  await phone.tap('全选')
  // Of three lines with two pieces each, one is withdrawn and one is short of stock, which leaves
  // 2 pieces to count.
  await phone.sees('去结算(2)')
  // One fewer of what has become scarce can be had.
  await phone.tapOn('[aria-label=减少数量]', 1)
  await phone.misses('库存不足')
  await tick(phone, 1)
  // One piece of the scarce goods and two of the third make 3.
  await phone.tap('去结算(3)')
  await phone.arrives(CHECKOUT.path)
  const { arr } = readParams(phone.page().$pages.stack().at(-1).options.params)
  expect(arr.map(({ goods_id }: { goods_id: number }) => goods_id)).toEqual([FIRST + 1, FIRST + 2])

  await phone.back()
  await phone.tap('编辑')
  // While editing, the withdrawn line can be ticked, since here a tick chooses what to remove.
  await tick(phone, 0)
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.misses(gone.name)
  expect(counts(phone)).toEqual([1, 2])
})

test('goods with a deposit are named, and ordered apart from the others', async () => {
  const phone = await open()
  const ahead = phone.world.goods.market.goods.find(({ preSale }) => preSale?.deposit && preSale.from < Date.now())!
  // Without an end the sale can't run out, whatever the clock says during the test.
  Object.assign(ahead.preSale!, { to: Infinity })
  phone.world.carts.add(me(phone), ahead, ahead.styles[0].id, 1)
  await phone.restart()
  await phone.sees(ahead.name)
  await phone.tap('全选')
  // The goods with a deposit still counts in the label, 2 + 2 + 1 = 5; it is set apart only when
  // somebody goes to the checkout.
  await phone.tap('去结算(5)')
  await phone.sees(`${ahead.name}：定金预售商品请单独下单`)
  await phone.tap('先结算其他')
  await phone.arrives(CHECKOUT.path)
  const { arr } = readParams(phone.page().$pages.stack().at(-1).options.params)
  expect(arr).toHaveLength(2)
})
