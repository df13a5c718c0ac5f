/*
 * Shows the reward log first empty and then with three prepared rows, one for each way a reward
 * can go: ordered online, expired, or fetched from a contact. The rows come from a prescribed
 * answer, and the last step checks what the order page is given.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/plugins/fission/log/log'
const entry = { activity_name: '红包墙', time: '2026-10-01', name: '公仔', status: 'goods', reward_log_id: 5, id: 1, attr: [] }

test('what is open is ordered or fetched, and what is too late says so', async () => {
  const phone = await visit(PAGE, { as: 'collector' })
  await phone.sees('暂无记录')
  // The rows differ in `reward_log_id` (5, 6, 7), so the order below can be traced to the first
  // one.
  const list = [
    { ...entry, type: 0, exchange_type: 'online', attr_id: 7 },
    { ...entry, type: 2, end_at: '2026-09-30', reward_log_id: 6 },
    { ...entry, type: 0, exchange_type: 'offline', status: 'cash', real_reward: '8.88', reward_log_id: 7 },
  ]
  phone.behaves('fission.log', { data: { contact: { name: 'vexo_desk', qrcode: '/img/contact/x.png' }, list } })
  await phone.tap('商品')
  await phone.tap('已过期')
  await phone.sees('该奖品已超出兑换期限，无法领取 兑换期限:2026-09-30')
  await phone.tap('我知道了')
  await phone.tapOn('td button', 2)
  await phone.sees('领取8.88元现金红包')
  await phone.tap('复制微信号')
  await phone.sees('复制成功')
  await phone.tap('关闭')
  await phone.tap('未领取')
  await phone.arrives('/pages/order-submit/order-submit')
  // The order travels as JSON text in the page options. Its `goods_attr_id` 7 is the `attr_id` of
  // the online row.
  const { mch_list, plugin } = phone.page().$pages.stack().at(-1).options
  expect(JSON.parse(mch_list)[0]).toEqual({
    mch_id: 0,
    reward_log_id: 5,
    goods_list: [{ id: 1, attr: [], num: 1, cat_id: 0, goods_attr_id: 7 }],
  })
  expect(plugin).toBe('fission')
})
