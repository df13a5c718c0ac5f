/*
 * Trades prize pieces for a partner's goods on the advancement page and checks both what was asked
 * of the servers and what the world holds afterwards. atGoods fills a world with known sums, opens
 * the page and hands back the phone with its person and sku. The tests then tap through the
 * dialogs from there. A refusal has to be set before the tap that meets it.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit } from '../../../../tests/visit'

const PAGE = '/plugins/jingdong/jdAdvanced/jdAdvanced'
const RECORDS = '/plugins/jingdong/recordingList/recordingList'
const ORDERS = emptyPage('/plugins/jingdong/advancedCar/advancedCar')

/** A goods of the partner for 100 yuan, and three pieces that count 40 each. */
async function atGoods(query = '', least = 1) {
  let sku = 0
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    pages: [ORDERS],
    world({ accounts: { all }, books, goods, lottery, partner }) {
      const found = goods.partner.goods.find(({ limit, styles }) => !limit && styles[0].stock > 5)!
      found.least = least
      const [style] = found.styles
      style.price = 10_000
      sku = style.id
      partner.carts.add(all[0].id, found, sku, 2)
      const [series] = lottery.series
      // Pieces count for 0.3 of their value: Math.ceil(4000 / 0.3) is 13,334, which makes 40.00
      // each. Three come to 120.00 against a price of 100.00, hence the 120.00% that the tests
      // wait for.
      const prize = { ...series.prizes[0], id: 199_999, name: '四十岚豆', value: Math.ceil(4000 / 0.3) }
      lottery.bag.forget(all[0])
      lottery.bag.put({ at: 0, person: all[0], series, won: [{ prize, num: 3 }] })
      books.open(all[0], { beans: 0 })
    },
  })
  // Opening isn't awaited; the wait for the price below tells when the page is ready.
  void phone.page().$pages.open(`${PAGE}?sku_id=${sku}${query}`)
  await phone.sees('价值100.00岚豆')
  return { ...phone, me: phone.world.accounts.all[0], sku }
}

test('pieces become goods of the partner, which wait among the orders; what is over comes after they have been received', async () => {
  const phone = await atGoods('&type=car&sku_num=2')
  await phone.tap('四十岚豆')
  await phone.tap('确认')
  await phone.sees('120.00%')
  await phone.tap(/^进阶$/)
  await phone.sees('确认收货后”以岚豆的形式发放')
  await phone.tap('确定进阶')
  await phone.sees('消耗的材料 x 3')
  expect(phone.asked('jd.save_advance')).toMatchObject([{ type: 'car', sku_num: '2' }])
  // Two were in the cart and one was had for the pieces, so one stays.
  expect(phone.world.partner.carts.of(phone.me.id)).toMatchObject([{ count: 1 }])
  expect([phone.me.purse.beans, phone.world.lottery.bag.lying(phone.me.id).length]).toEqual([0, 0])
  expect(phone.world.sales.of(phone.me, 'partner')).toMatchObject([{ state: 'paid', address: undefined }])

  void phone.page().$pages.open(RECORDS)
  await phone.sees(/已获得 x 1 进阶材料： 四十岚豆 数量 x 3/)
  await phone.tap('上一个月')
  await phone.sees('暂无任何记录')
  await phone.back()
  await phone.tap('查看订单')
  await phone.arrives(ORDERS.path)
})

test('a single piece can be had of what is sold in pairs, and none that can’t be ordered stays in the cart', async () => {
  const phone = await atGoods('&type=car&sku_num=2', 2)
  await phone.tap('四十岚豆')
  await phone.tap('确认')
  await phone.tap(/^进阶$/)
  await phone.tap('确定进阶')
  await phone.sees('消耗的材料 x 3')
  // With pairs as the least, the one left over from two could not be ordered, so the line goes
  // altogether.
  expect(phone.world.partner.carts.of(phone.me.id)).toEqual([])
  expect(phone.world.sales.of(phone.me, 'partner')).toMatchObject([{ lines: [{ count: 1 }] }])
})

test('a refused advancement leaves the choice as it was', async () => {
  const phone = await atGoods()
  await phone.tap('四十岚豆')
  await phone.tap('确认')
  phone.refuses('jd.save_advance', '该商品暂时缺货')
  await phone.tap(/^进阶$/)
  await phone.tap('确定进阶')
  await phone.sees('该商品暂时缺货')
  await phone.sees('120.00%')
  // Without a type in the query, none may be sent along.
  expect(phone.asked('jd.save_advance')[0].type).toBeUndefined()
})
