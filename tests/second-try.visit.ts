/*
 * Checks that a failed request can be made good, against the service that `visit` sets up. The
 * pages in the table start with one endpoint unreachable, offer a retry, and show their content
 * after recovery and a tap. The last test loses an answer after the service has already acted on
 * the request.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '@/domain/endpoints'
import { visit } from './visit'

const PACKAGES = '/plugins/blind_box/buy-blind-box/buy-blind-box?params=%7B%22series_id%22%3A1%2C%22play_id%22%3A1%7D'

test.each<[page: string, endpoint: EndpointName, then: string]>([
  ['/pages/address/address', 'user.address', '林小满'],
  ['/pages/binding/binding', 'user.user_info', '已绑定手机'],
  ['/pages/order-submit/map', 'order.delivery', '公里内可以配送'],
  ['/pages/order-submit/store-pick', 'order.store_list', '人民广场旗舰店'],
  ['/plugins/blind_box/lottery-box/lottery-box?series_id=2', 'blind_box.boxes_range', '201～'],
  ['/plugins/blind_box/real-name/index', 'user.user_info', '真实姓名'],
  [PACKAGES, 'order.package', '请选择购买盲盒个数'],
  ['/plugins/blind_box/disassemble-cards/disassemble-cards?series_id=5', 'blind_box.boxes', '单价:'],
  ['/plugins/blind_box/disassemble-cards/cards-bag/index?series_id=5', 'disassemble_cards.listCardAwardPool', '中奖范围'],
  ['/plugins/blind_box/cards-guzi-list/cards-guzi-list?play_id=14', 'question.infiniteNum', '月球邮差'],
  ['/plugins/jingdong/jdAdvanced/jdAdvanced?sku_id=100002000', 'jd.avdance_stuff', '价值 '],
])('%s says that it has nothing to show yet, and asks again at a tap', async (page, endpoint, then) => {
  const phone = await visit(page, { as: 'collector', behaves: { [endpoint]: 'unreachable' } })
  await phone.sees('加载失败，点击重试')
  expect(phone.text()).not.toContain(then)
  // Has to come before the tap: the endpoint stays unreachable until told otherwise, and the retry
  // would fail again.
  phone.recovers(endpoint)
  await phone.tap('加载失败，点击重试')
  await phone.sees(then)
})

test('what is shown gives way to what has become of it, though the first answer gets lost', async () => {
  const phone = await visit('/plugins/set_up/avatarPendant/avatarPendant', { as: 'collector' })
  await phone.sees('立即使用')
  // Set only once the page shows its content, or loading it could use up the single loss.
  phone.behaves('user.userhead_frame_list', 'lost', 1)
  await phone.tap('立即使用')
  await phone.sees('使用中')
})
