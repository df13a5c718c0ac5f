/*
 * Drives the shop front from its opening on the flash sales through categories, price limits and
 * materials to the other shops. What counts in most tests is the sequence of questions to
 * advance_list, which askedFor reduces to list, category and price. The tests at the end cover
 * shops that are switched on or off and answers that come late or not at all.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit, type VisitOptions } from '../../../../tests/visit'

const FRONT = '/plugins/shop_market/index/index'
/**
 * An empty page is enough here, since the tests only check that it is reached.
 */
const MARKET = emptyPage('/plugins/jingdong/vexo_shopping_market/vexo_shopping_market')

const atFront = (query = '', options: VisitOptions = {}) => visit(`${FRONT}${query}`, { as: 'collector', ...options })
const askedFor = (phone: Awaited<ReturnType<typeof atFront>>) =>
  phone.asked('disassemble_cards.advance_list').map(({ flag, cats_id, price, maxPrice }) => ({ flag, cats_id, price, maxPrice }))

test('it opens on the flash sales, and each category brings its own goods', async () => {
  const phone = await atFront()
  await phone.sees('已抢')
  // Opening asks twice: for the flash sales and for the list below them.
  expect(askedFor(phone)).toMatchObject([{ flag: '2' }, { flag: '3' }])
  await phone.tap('收藏卡牌')
  await phone.sees('该分类每日限购5件商品')
  await phone.tap('卡包')
  // Two questions from opening and one for each tap: a category asks for its own goods only, not
  // for the flash sales again.
  await phone.until(() => askedFor(phone).length === 4)
  expect(askedFor(phone).slice(2)).toMatchObject([
    { flag: '1', cats_id: '4' },
    { flag: '1', cats_id: '214' },
  ])
})

test('prices and their order go with every later list, until they are reset', async () => {
  const phone = await atFront('?classifyId=2')
  await phone.sees('系列手办')
  await phone.tap('价格区间')
  await phone.tap('300+')
  await phone.tap(/^价格$/)
  await phone.tap(/^价格$/)
  await phone.tap('毛绒玩偶')
  await phone.tap('价格区间')
  await phone.tap('重置')
  // Six lists: the opening one, 300+, two taps on the price for ascending and then descending, the
  // other category, and the reset. The fifth repeats the limits of the fourth, which shows that
  // they outlive a change of category.
  await phone.until(() => askedFor(phone).length === 6)
  expect(askedFor(phone).map(({ price, maxPrice }) => [maxPrice, price])).toEqual([
    [undefined, undefined],
    ['-1', undefined],
    ['-1', 'asc'],
    ['-1', 'desc'],
    ['-1', 'desc'],
    [undefined, undefined],
  ])
})

test('what is chosen for materials leads to them, and back to its category', async () => {
  const phone = await atFront('?classifyId=2')
  await phone.tapOn('.goods-tile__open')
  await phone.sees('参考价: ￥')
  // Counted from 0, so this is the second button in the dialog.
  await phone.tapOn('.advanced-card-dialog li button', 1)
  await phone.tap('去进阶')
  await phone.arrives('plugins/blind_box/advanced/advanced')
  await phone.sees('选择进阶材料')
  await phone.back()
  await phone.arrives(FRONT)
  // The dialog for the chosen goods must not still be open on return.
  await phone.misses('参考价')
})

test("the partner's goods have a page of their own", async () => {
  const phone = await atFront('?classifyId=8002')
  await phone.tapOn('.goods-tile__open')
  await phone.arrives('plugins/jingdong/goodsDetail/goodsDetail')
  await phone.sees('进阶')
})

test('other shops open where they are switched on, one of them only after a login', async () => {
  const phone = await atFront('', {
    as: undefined,
    pages: [MARKET],
    // 京东 is switched off and only gives a message to confirm; the other two are open.
    world: ({ settings }) => {
      settings.funcSetting = [
        { name: 'jd', appStatus: 0 },
        { name: 'vexoShopping', appStatus: 1 },
        { name: 'tianmaoAdvance', appStatus: 1 },
      ]
    },
  })
  await phone.tap('京东')
  await phone.tap('确定')
  await phone.tap('天猫')
  await phone.sees('立即登录')
  // The login lies over the front and is no page of its own, so going back only takes it away and
  // 市场 can be tapped next.
  expect(phone.stack()).toHaveLength(1)
  await phone.back()
  await phone.tap('市场')
  await phone.arrives('plugins/jingdong/vexo_shopping_market/vexo_shopping_market')
})

test('another shop opens as soon as it is known to be open, though the first word of it got lost', async () => {
  // Starts on another page, so that the failure and the hold are set up before the front is
  // opened.
  const phone = await visit('/pages/order-submit/map', { pages: [MARKET] })
  phone.behaves('new_integral.config', 'lost', 1)
  const answer = phone.holds('new_integral.config')
  void phone.page().$pages.open(FRONT)
  await phone.tap('市场')
  // While the answer is held back, the shop must not be called closed; the tap waits and is
  // carried out once answer() lets the word through.
  expect(phone.text()).not.toContain('暂未开启')
  answer()
  await phone.arrives('plugins/jingdong/vexo_shopping_market/vexo_shopping_market')
})

test('categories that did not come can be asked for again', async () => {
  const phone = await atFront('', { behaves: { 'newHome.advance_config': 'unreachable' } })
  await phone.sees('加载失败，点击重试')
  expect(phone.text()).not.toContain('加载中')
  phone.recovers('newHome.advance_config')
  await phone.tap('加载失败，点击重试')
  await phone.sees('已抢')
})
