/*
 * Takes goods through an exchange, from the request in the list over the form to its withdrawal,
 * and checks how the list is narrowed to an order or to one of its goods. arrived buys two goods
 * an hour before the present and opens the list for them. The clock is part of what is tested:
 * pick-up hours depend on the time of day, so each test starts at the same moment and may move it
 * on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { timeOf } from '@/domain/dates'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const LIST = '/plugins/jingdong/requestExchange/requestExchange'
const FORM = '/plugins/jingdong/completeRequest/completeRequest'
const HOUR = 3_600_000
/**
 * At 16:00 the morning pick-up of this day is over, and the next day already belongs to another
 * year.
 */
const NEW_YEARS_EVE = timeOf(2026, 12, 31, 16)

// Only Date is faked. Real timers go on running, so whatever waits for the page still comes to an
// end.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: NEW_YEARS_EVE }))

/** The page, for what has arrived from an order of two goods. */
async function arrived(params: (order: Order) => object = () => ({}), storage = {}) {
  let order!: Order
  const phone = await visit('/pages/order/refund/index', {
    as: 'collector',
    storage,
    world(world) {
      // The order is made by the agenda at its own time in the past; catchUp runs that entry, and
      // only then is the variable set.
      world.agenda.at(world.now() - HOUR, () => void (order = buy(world, { from: 'partner', kinds: 2 })))
      world.agenda.catchUp()
    },
  })
  // The parameters come from a function because the order's number is not known before the visit
  // has built the world.
  await phone.page().$pages.open(LIST, { params: params(order) })
  await phone.arrives(LIST)
  return { phone, order }
}

test('a goods is fetched and replaced: the form asks for everything, and the list goes on from there', async () => {
  const { phone, order } = await arrived()
  const goods = order.lines[0]
  await phone.tap('申请售后')
  await phone.tapsAgain()
  await phone.arrives(FORM)
  // A second tap on the button must not open a second form. FORM has a leading slash that the
  // routes in the stack lack, hence endsWith.
  expect(phone.stack().filter((route) => FORM.endsWith(route))).toHaveLength(1)
  // Submits the form as it stands and waits for the complaint. Called after each step, it also
  // fixes the order in which the fields are checked.
  const missing = async (what: string) => {
    await phone.tap('提交')
    await phone.sees(what)
  }
  await missing('请选择换货原因')
  await phone.tap('换货原因')
  await phone.tap('商品质量/故障')
  await phone.tap('确认')
  // Confirming this first choice alone still counts as no reason; the other one gets as far as the
  // missing details.
  await missing('请选择换货原因')
  await phone.tap('换货原因')
  await phone.tap('商品与页面描述不符')
  await phone.tap('确认')
  await missing('换货原因详情不可为空')
  await phone.type('请输入原因', '颜色不对')
  await missing('请上传换货商品的图片')
  phone.hasPhotos(100)
  await phone.tap('添加图片')
  await missing('请选择上门取件时间')

  await phone.tap('请选择上门取件时间')
  await phone.tap('上午')
  // Hours can't be chosen before a day, because which of them are left depends on it.
  await phone.sees('请先选择上门取件日期')
  await phone.tap('12月31日')
  await phone.misses('上午')
  await phone.tap('1月1日')
  await phone.tap('上午')
  await phone.tap('确定')
  await phone.tap('提交')
  await phone.tap('确定')
  await phone.tapsAgain()
  await phone.arrives(LIST)
  await phone.sees('待审核')
  const [sent, ...more] = phone.asked('jd.after_sales_lunch')
  // One goods is named by the order's number, a dash and its own id. The blanks within the reason
  // and the date are part of what is sent.
  expect(sent).toMatchObject({
    child_order_sn: `${order.no}-${goods.id}`,
    reason: '商品与页面描述不符  ',
    pick_up_date: '2027-  01-01周五  9:00--15:00',
    'question_img[0]': expect.stringContaining('/img/upload/'),
    phone: '13800000001',
  })
  // The repeated tap on the confirmation must not have sent a second request.
  expect(more).toEqual([])

  await phone.tap('申请售后')
  await phone.sees('待审核')
  expect(phone.route()).toBe(LIST.slice(1))
  await phone.tap('取消售后')
  await phone.tap('确定')
  await phone.sees('售后申请已取消')
  await phone.sees('暂无数据')
})

test('a courier can be asked for whenever the form is filled in, not for hours that are over', async () => {
  vi.setSystemTime(timeOf(2026, 12, 31, 14))
  const { phone } = await arrived()
  await phone.tap('申请售后')
  await phone.tap('请选择上门取件时间')
  await phone.tap('12月31日')
  await phone.tap('上午')
  await phone.tapOn('[aria-label="关闭"]')
  // The morning lasts until 15:00. It was chosen at 14:00, but at 16:00 it is neither offered nor
  // still chosen, so confirming asks for a time again.
  vi.setSystemTime(NEW_YEARS_EVE)
  await phone.tap('请选择上门取件时间')
  await phone.sees('下午')
  await phone.misses('上午')
  await phone.tap('确定')
  await phone.sees('请先选择上门取件时间')
})

test('who asks too early still sees the order that they asked about', async () => {
  const { phone, order } = await arrived(({ no }) => ({ order_sn: no }), { switchExchange: true })
  phone.refuses('jd.query_afs_enable', '商品还在运送途中，送达后可申请换货')
  const lists = phone.asked('jd.after_sales_list').length
  await phone.tap('申请售后')
  await phone.sees('商品还在运送途中')
  // The refusal has to make the list load again; the count taken before the tap tells this request
  // from earlier ones.
  await phone.until(() => phone.asked('jd.after_sales_list').length > lists)
  expect(phone.asked('jd.after_sales_list').at(-1)).toMatchObject({ order_sn: order.no })
})

test('the list is about an order, about one of its goods, or about everything', async () => {
  const last = (phone: Awaited<ReturnType<typeof arrived>>['phone']) => phone.asked('jd.after_sales_list').at(-1)
  const whole = await arrived(({ no }) => ({ order_sn: no }), { switchExchange: true })
  await whole.phone.sees(whole.order.lines[1].name)
  expect(last(whole.phone)).toMatchObject({ status: '1', order_sn: whole.order.no })
  await whole.phone.tap('处理中')
  await whole.phone.sees('暂无数据')
  // Only the first tab keeps to the order; the others ask about everything.
  expect(last(whole.phone)).toMatchObject({ status: '2', order_sn: '' })
  await whole.phone.tap('搜索')
  await whole.phone.sees('请输入订单号')

  const single = await arrived(({ no }) => ({ child_order_sn: `${no}-2` }))
  await single.phone.sees(single.order.lines[1].name)
  await single.phone.misses(single.order.lines[0].name)
  await single.phone.misses('搜索')
  await single.phone.tap('处理完成')
  await single.phone.sees('搜索')
  await single.phone.tap('售后申请')
  await single.phone.sees(single.order.lines[1].name)
  // Coming back to the first tab restores the single goods, though the tab in between had dropped
  // it.
  expect(last(single.phone)).toMatchObject({ child_order_sn: `${single.order.no}-2` })
})
