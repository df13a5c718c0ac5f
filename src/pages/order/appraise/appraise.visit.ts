/*
 * Grades the goods of a received order and reads what was sent and what the world keeps of it. The
 * order is brought to its received state in the world before the page opens, since the visit goes
 * straight to it by its id.
 */
import { expect, test } from 'vitest'
import type { Order } from '../../../../service/world/sales/order'
import { buy } from '../../../../tests/buy'
import { visit } from '../../../../tests/visit'

const PAGE = '/pages/order/appraise/appraise'
const FIRST_ORDER = 800_001

test('buyers grade each goods that came, with pictures that stay with it, once', async () => {
  let order!: Order
  const phone = await visit(`${PAGE}?id=${FIRST_ORDER}`, {
    as: 'collector',
    world(world) {
      order = buy(world, { kinds: 3 })
      // The third line is refunded, which leaves two goods to grade.
      world.sales.refund(order, order.lines.slice(2))
      order.state = 'sent'
      world.parcels.receive(order)
    },
  })
  const [first, second] = order.lines
  await phone.sees(second.name)
  phone.hasPhotos(100)
  await phone.tapOn('.app-upload-image__add', 1)
  await phone.until(() => phone.world.uploads.size)
  // The buttons of all goods are counted through, three for each: 0 to 2 belong to the first, 3 to
  // 5 to the second. Button 5 is thus the second's last, sent as level 1, while the untouched
  // first keeps 3.
  await phone.tapOn('.appraisal__grades button', 5)
  await phone.tapOn('.appraisal__nameless', 0)
  await phone.type('评价内容', '很喜欢')

  // After a refusal the same form is sent again, so text, picture and grades must have stayed.
  phone.refuses('order.appraise', '评价内容包含违规信息')
  await phone.tap('提交')
  await phone.sees('评价内容包含违规信息')
  await phone.tap('确定')
  phone.recovers('order.appraise')
  await phone.tap('提交')
  await phone.arrives('/pages/order/appraise-finish/index')
  await phone.sees('您或许喜欢')
  const said = JSON.parse(phone.asked('order.appraise').at(-1)!.appraiseData)
  expect(said).toMatchObject([
    { id: first.id, content: '很喜欢', pic_list: [], grade_level: 3, is_anonymous: true },
    { id: second.id, pic_list: [expect.stringContaining('/img/upload/')], grade_level: 1, is_anonymous: false },
  ])
  expect(said[1].grade.map(({ active }: { active: boolean }) => active)).toEqual([false, false, true])
  expect(phone.world.comments.ofGoods(first.goods.id)[0]).toMatchObject({ text: '很喜欢', nickname: '匿名用户' })
})

test('what can not be loaded is told, and the page goes', async () => {
  const phone = await visit('/pages/order/refund/index', { as: 'collector' })
  // Opened over another page, so that there is one to return to when the order does not exist.
  await phone.page().$pages.open(PAGE, { id: 1 })
  await phone.sees('订单不存在')
  await phone.arrives('/pages/order/refund/index')
})
