/*
 * Plays the advancement of bag pieces into goods, red packets and parcels on a simulated phone
 * with a world of its own behind it. Some tests feed the page invented materials through canned
 * answers, to fix the sums exactly; others fill the bag of the world's first person and check what
 * is left in it afterwards. The usual path is to choose pieces, press the go button, confirm, and
 * read the result, with refusals, lost answers and leaving the page tried along the way.
 */
import { expect, test, vi } from 'vitest'
import { timeOf } from '@/domain/dates'
import { visit, type Visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/plugins/blind_box/advanced/advanced'
const CARD = '/plugins/blind_box/advanced/advancedCard'
/**
 * The target of the tests that open PAGE; it must exist among the world's advancements, as its
 * worth and name are read from there.
 */
const GOODS = 30_001

/**
 * Builds one row of the materials answer. The piece ids are derived from the row's id, so
 * material(2, '25', 5) owns 2000 to 2004 and rows do not share a piece while they hold fewer than
 * a thousand. A use_num above zero arrives on the page as an existing choice.
 */
const material = (id: number, cost_price: string, num: number, use_num = 0) => ({
  id,
  goods_name: `赏品${id}`,
  cover_pic: '/img/figure/1.png',
  num,
  cost_price,
  use_num,
  uuids: Array.from({ length: num }, (_, index) => id * 1000 + index),
})

/** These materials for a target of 100, whatever lies in the bag. */
const offers = (all_bags: object[], advance_total = '100.00'): VisitOptions['behaves'] => ({
  'disassemble_cards.get_advance_bag': { data: { all_bags, total: '0.00', advance_total } },
})

const bagOf = (phone: Visit) => phone.world.lottery.bag.lying(phone.world.accounts.all[0].id)
/**
 * Undoes the encoding of the last exchange request: base64 around a JSON array of piece ids. It
 * fails if nothing has been sent yet.
 */
const piecesSent = (phone: Visit): number[] => JSON.parse(atob(phone.asked('blind_box.advance_exchange').at(-1)!.uuids))

/** A bag with two prizes, either of them enough for the goods. */
const putTwo: VisitOptions['world'] = ({ accounts, advancements, lottery, now }) => {
  const [person] = accounts.all
  const prize = { ...lottery.series[0].prizes[0], id: 199_999, name: '大赏' }
  // Rounded up so that 0.3 of the value is at least the target's worth plus 100. That spare amount
  // lets the price rise by 50 in a later test without making one prize too little.
  prize.value = Math.ceil((advancements.find(GOODS).worth + 100) / 0.3)
  // Whatever the person had before would appear among the materials and upset the counts.
  lottery.bag.forget(person)
  for (const id of [199_998, 199_999])
    lottery.bag.put({
      at: now(),
      person,
      series: lottery.series[0],
      won: [{ prize: { ...prize, id, name: `大赏${id}` }, num: 1 }],
    })
}

/**
 * Needs a prize that is not chosen yet, since a tap on a chosen one takes it out again instead of
 * asking for a number.
 */
async function take(phone: Visit, name: string, num: number | string) {
  await phone.tap(name)
  await phone.type('选中该赏数量', String(num))
  await phone.tap('确认')
}

// Two pieces at 0.10 make 0.20%. Five at 25 would be 125, so four are the most, which is exactly
// 100. Three at 33.27 stop at 99.81, just short, and one more at 1 gives 100.81.
test('pieces are added in cents until they reach the target, and pass it by less than one', async () => {
  const behaves = offers([
    material(1, '0.10', 3, 2),
    material(2, '25', 5),
    material(3, '33.27', 3),
    material(4, '9', 1),
    material(5, '1', 9),
  ])
  const phone = await visit(`${PAGE}?catsId=${GOODS}`, { as: 'collector', behaves })
  await phone.sees('进阶进度 0.20%')
  await phone.sees('已选择2个')
  expect(phone.element.querySelectorAll('.advancement-panel__none')).toHaveLength(3)

  // Takes out the two pieces that came chosen, so that the sums below start from nothing.
  await phone.tap('赏品1')
  await take(phone, '赏品2', 5)
  await phone.sees('进阶进度已超过100%，最多选择4个')
  await phone.type('选中该赏数量', '1.5')
  await phone.tap('确认')
  await phone.sees('请输入正整数')
  await phone.tap('取消')
  await take(phone, '赏品3', 3)
  await phone.sees('99.81%')
  await phone.tapOn('.advancement-panel__go')
  await phone.sees('材料不足,请抽赏')
  await take(phone, '赏品5', 1)
  await phone.sees('100.81%')
  // The target is already passed, so no further piece may be added, not even one.
  await phone.tap('赏品4')
  await phone.sees('最多选择0个')
  await phone.tapOn('.advancement-panel__go')
  // Three pieces of 赏品3 and one of 赏品5.
  await phone.sees('是否确定消耗4个进阶材料')
})

// A target of 0 would be reached by any sum, so the two chosen pieces must still count as too
// little.
test('while the target is unknown nothing can be spent', async () => {
  const phone = await visit(`${PAGE}?catsId=${GOODS}`, { as: 'collector', behaves: offers([material(1, '10', 2, 2)], '0') })
  await phone.sees('已选择2个')
  await phone.tapOn('.advancement-panel__go')
  await phone.sees('材料不足,请抽赏')
})

// Pairs a page with one of the requests it depends on. That request is answered with code 0 first,
// and the tap on the retry line must load the page once the request works again.
test.each([
  [`${PAGE}?catsId=${GOODS}`, 'blind_box.advance_detail'],
  [`${PAGE}?catsId=${GOODS}`, 'disassemble_cards.get_advance_bag'],
  ['/plugins/blind_box/collection/collection?series_id=28', 'blind_box.get_ip'],
  ['/plugins/blind_box/collection/collection?series_id=28', 'blind_box.my_gather_list'],
  ['/plugins/blind_box/advanced_recording/advanced_recording', 'newHome.advance_exchange_log'],
] as const)('%s without %s can ask again', async (page, name) => {
  const phone = await visit(page, { as: 'collector', behaves: { [name]: { code: 0 } } })
  await phone.sees('加载失败')
  phone.recovers(name)
  await phone.tap('加载失败，点击重试')
  await phone.misses('加载失败')
})

test('prizes become one good, which then lies in the bag', async () => {
  const phone = await visit(`${PAGE}?catsId=${GOODS}`, { as: 'collector' })
  const before = bagOf(phone)
  const target = phone.world.advancements.find(GOODS)
  await phone.sees('数量×')
  // The dearest stand at the end.
  const { advancement } = phone.page().target
  // Starting with the dearest keeps the number of pieces small, and the loop stops as soon as the
  // target is reached, so nothing is spent beyond need.
  for (const entry of [...advancement.materials].reverse()) {
    if (advancement.isReached) break
    advancement.choose(entry, 1)
  }
  // Noted before the exchange, because the choice is gone afterwards while the request and the bag
  // are still to be compared with it.
  const spent: number[] = advancement.choice().pieces
  await phone.sees(`已选择${spent.length}个`)
  await phone.tapOn('.advancement-panel__go')
  // The page is left between the request and its answer, and the result must be shown
  // nevertheless.
  const answer = phone.holds('blind_box.advance_exchange')
  await phone.tap('确定进阶')
  await phone.until(() => phone.asked('blind_box.advance_exchange').length === 1)
  await phone.back()
  answer()
  await phone.sees(`${target.name} x 1 消耗的材料 x ${spent.length}`)
  expect(piecesSent(phone)).toEqual(spent)
  // The spent pieces are gone and the one good made from them has been added.
  expect(bagOf(phone)).toHaveLength(before.length - spent.length + 1)
  await phone.tap('去赏袋看看')
  await phone.tap(/进阶好物/)
  await phone.sees(target.name)

  void phone.page().$pages.open('/plugins/blind_box/advanced_recording/advanced_recording')
  await phone.sees(`${target.name} 已获得 x 1`)
  await phone.tap('卡券')
  // The goods just made belong to the other kind of record, so the list of cards stays empty.
  await phone.sees('暂无任何记录')
})

test('a red packet goes to an account, one at a time', async () => {
  const behaves = {
    ...offers([material(1, '20', 9), material(2, '160', 1)], '50'),
    'blind_box.advance_exchange': { data: { num: 1 } },
  }
  // The ids in the address choose the variant; detailId comes back as the string '502' in the
  // request checked below.
  const phone = await visit(`${CARD}?audioType=6&advancedId=50001&detailId=502`, { as: 'collector', behaves })
  await phone.sees('支付宝红包 50元')
  expect(phone.text()).not.toContain('使用说明')
  await phone.tap('赏品2')
  await phone.tapOn('.advancement-panel__go')
  // 160 for a target of 50 is more than 1.99 times as much, so it would pay for several packets.
  // Three pieces at 20 make 60, which passes.
  await phone.sees('支付宝红包每次最多进阶一个，请更换进阶材料')
  await phone.tap('赏品2')
  await take(phone, '赏品1', 3)
  await phone.tapOn('.advancement-panel__go')
  await phone.type('请输支付宝账户', '13800000001')
  await phone.tap('确定')
  await phone.sees('请输入姓名')
  // The form closes on a missing name and has to be opened again; the account typed before is
  // kept, as the request at the end shows.
  await phone.tapOn('.advancement-panel__go')
  await phone.type('请输入姓名', '林小满')
  await phone.tap('确定')
  await phone.misses('充值账户')
  // Pressed again right after the form has closed, to see whether a confirmation from the first
  // round still turns up.
  await phone.tapOn('.advancement-panel__go')
  await phone.sees('充值账户')
  // Waits in real time, since a confirmation that opens late would otherwise be missed by the
  // check that follows.
  await new Promise((done) => setTimeout(done, 900))
  expect(phone.text()).not.toContain('是否确定消耗')
  await phone.tap('确定')
  await phone.tap('确定进阶')
  await phone.sees('消耗的材料 x 3')
  // Comparing the whole list also proves that a single request was sent.
  expect(phone.asked('blind_box.advance_exchange')).toEqual([
    expect.objectContaining({ username: '林小满', account: '13800000001', detail_id: '502' }),
  ])
  await phone.tap('收下')
  await phone.tap('记录')
  await phone.until(() => phone.asked('newHome.advance_exchange_log').at(-1)?.type === '2')
})

test('whoever has had all of today hears so at the first tap, and goes on at midnight', async () => {
  // Just the date is faked, so timers keep running and the waiting inside the phone still works.
  vi.useFakeTimers({ toFake: ['Date'], now: timeOf(2026, 10, 15, 23, 59) })
  const phone = await visit(`${CARD}?audioType=6&advancedId=50001&detailId=501`, {
    as: 'collector',
    world({ accounts, advancements, lottery, now }) {
      const [person] = accounts.all
      const [series] = lottery.series
      const prize = { ...series.prizes[0], id: 199_999, name: '小赏', value: 4000 }
      lottery.bag.forget(person)
      lottery.bag.put({ at: now(), person, series, won: [{ prize, num: 4 }] })
      const account = { username: '林小满', account: '13800000001' }
      // Four pieces lie in the bag; three are advanced here and use up today's three, while the
      // first is left for the test to choose.
      for (const { id } of lottery.bag.lying(person.id).slice(1))
        advancements.advance(person, advancements.find(50_001, 501), [id], { account })
    },
  })
  await phone.sees('今日可进阶0/3件')
  await phone.tap('小赏')
  await phone.tapOn('.advancement-panel__go')
  await phone.sees('今日进阶次数已用完，请明天再来')
  // Two minutes later it is another day. The count must renew itself without a reload, and the
  // piece chosen yesterday must still be chosen.
  vi.setSystemTime(timeOf(2026, 10, 16, 0, 1))
  await phone.sees('今日可进阶3/3件')
  await phone.sees('已选择1个')
  await phone.tapOn('.advancement-panel__go')
  await phone.sees('充值账户')
})

// 250 for a target of 100 is 250.00% and pays for two whole goods, hence the quantity 2 in the
// order.
test("a partner's goods are sent to an address", async () => {
  const phone = await visit('/pages/order-submit/map', { as: 'collector' })
  const [goods] = phone.world.goods.partner.goods
  const [style] = goods.styles
  phone.behaves('disassemble_cards.get_advance_bag', { data: { all_bags: [material(1, '250', 1, 1)], advance_total: '100' } })
  phone.behaves('blind_box.advance_exchange', { data: { num: 2 } })
  // A partner's goods are named by the id of a style instead of an advancement and a variant.
  void phone.page().$pages.open(CARD, { type: 'jd', sku_id: style.id })
  await phone.sees('250.00%')
  expect(phone.text()).not.toContain('使用说明')
  await phone.tapOn('.advancement-panel__go')
  await phone.tap('确定进阶')
  await phone.sees(/数量 2 收货人 林小满.*运费 ￥/)
  await phone.tap('确认进阶')
  await phone.sees('消耗的材料 x 1')
  expect(phone.asked('blind_box.advance_exchange')[0]).toMatchObject({ consignee_name: '林小满', remark: 'dddd' })
})

test('several goods are named before they are made, and go where their owner wanted them', async () => {
  const phone = await visit('/pages/order-submit/map', {
    as: 'collector',
    world({ accounts, books, goods, lottery, now }) {
      const [person] = accounts.all
      const [{ price }] = goods.partner.goods[0].styles
      // One prize whose value times 0.3 covers two of the goods with 100 to spare, so that a
      // single piece yields a quantity of two.
      const prize = { ...lottery.series[0].prizes[0], id: 199_999, name: '大赏', value: Math.ceil((price * 2 + 100) / 0.3) }
      lottery.bag.forget(person)
      lottery.bag.put({ at: now(), person, series: lottery.series[0], won: [{ prize, num: 1 }] })
      books.open(person, { beans: 9000 })
    },
  })
  const [{ id: sku_id }] = phone.world.goods.partner.goods[0].styles
  void phone.page().$pages.open(CARD, { type: 'jd', sku_id })
  await phone.tap('大赏')
  await phone.tapOn('.advancement-panel__go')
  await phone.sees(/进阶2件商品.*确认收货后/)
  await phone.tap('确定进阶')
  // The address chosen here must reach the order that is opened from the result, and there it can
  // still be changed for another.
  await phone.tap(/^送至/)
  await phone.tap('杭州市')
  await phone.sees(/数量 2.*送至.*杭州市.*运费 ￥/)
  await phone.tap('确认进阶')
  await phone.tap('查看订单')
  await phone.tapOn('.jd-car-goods [role=checkbox]')
  await phone.tap(/^去发货/)
  await phone.sees(/收货地址：.*杭州市/)
  await phone.tap(/^收件人/)
  await phone.tap('徐汇区')
  await phone.sees(/收货地址：.*徐汇区/)
})

test('who is refused sees what there is now, and can go on with it', async () => {
  const phone = await visit(`${PAGE}?catsId=${GOODS}&classifyId=3`, {
    as: 'collector',
    world: putTwo,
  })
  const [gone] = bagOf(phone)
  await phone.tap('大赏199998')
  // The piece leaves the bag behind the page's back, after it was chosen, so the exchange is
  // refused. The new materials no longer contain it, and the choice falls to 0.
  phone.world.lottery.bag.take([gone], 'sent')
  await phone.tapOn('.advancement-panel__go')
  await phone.tap('确定进阶')
  await phone.sees('赏品数量已变化')
  await phone.sees('已选择0个')
  await phone.misses('大赏199998')

  await phone.tap('大赏199999')
  const style = phone.world.goods.byStyle(phone.world.advancements.find(GOODS).id)!.style
  // Raised after the page has read the old price. The chosen prize still covers the new one, so
  // the choice survives the refusal and a second try succeeds.
  style.price += 50
  await phone.tapOn('.advancement-panel__go')
  await phone.tap('确定进阶')
  await phone.sees('价格已变化')
  await phone.sees('已选择1个')
  await phone.tapOn('.advancement-panel__go')
  await phone.tap('确定进阶')
  await phone.sees('消耗的材料 x 1')
  await phone.tapOn('.lottery-result-modal')

  await phone.tap('记录')
  await phone.sees('已获得 x 1')
  await phone.back()
  await phone.tap('返回')
  await phone.arrives('/plugins/shop_market/index/index')
  // The classifyId from the address has travelled along to the market, where it selects the
  // category.
  expect(phone.page().front.state.firstId).toBe('3')
})

// The world carries out the exchange although its answer never arrives. Repeating it with the same
// piece brings the first result; with another piece the person is told of the earlier success, and
// that piece is not spent.
test.each([
  ['the same again brings what it brought', '大赏199998', '消耗的材料 x 1'],
  ['whoever takes other pieces hears of it before these are spent, too', '大赏199999', '您之前提交的进阶已成功'],
])('an advancement whose answer got lost happens once: %s', async (_, then, told) => {
  const phone = await visit(`${PAGE}?catsId=${GOODS}`, { as: 'collector', world: putTwo })
  await phone.tap('大赏199998')
  phone.timeFlies()
  phone.behaves('blind_box.advance_exchange', 'lost')
  await phone.tapOn('.advancement-panel__go')
  await phone.tap('确定进阶')
  await phone.sees('进阶结果确认中')
  phone.recovers('blind_box.advance_exchange')
  // Takes the first prize out before choosing the other, so that the second request carries
  // different pieces.
  if (then !== '大赏199998') {
    await phone.tap('大赏199998')
    await phone.tap(then)
  }
  await phone.tapOn('.advancement-panel__go')
  await phone.tap('确定进阶')
  await phone.sees(told)
  // Of the two prizes one must remain in both cases; none would mean that the exchange ran twice.
  expect(bagOf(phone).filter(({ prize }) => prize.name.startsWith('大赏'))).toHaveLength(1)
})

test('whoever is asked to log in reads the notes afterwards', async () => {
  // Opened without an account, so the question about logging in comes first and the notes must
  // wait until it is answered.
  const phone = await visit(`${CARD}?advancedId=50002&detailId=511`)
  await phone.tap('取消')
  await phone.sees('进阶手册')
})
