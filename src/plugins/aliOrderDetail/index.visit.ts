/*
 * Places the voucher component on its own and checks what it tells about a prize exchanged for a
 * red packet: amount, validity, receiver and arrival time. The first half uses the world's answer,
 * the second an answer written here.
 */
import { expect, test } from 'vitest'
import AlipayVouchers from '@/components/page-component/order/alipay-vouchers.vue'
import { place } from '../../../tests/visit'

test('prizes that became a red packet are found among the vouchers, with who got it', async () => {
  const phone = await place(
    AlipayVouchers,
    {},
    {
      as: 'collector',
      layout: true,
      world({ accounts, advancements, lottery, now }) {
        const [person] = accounts.all
        const series = lottery.boxes.seriesOf(1)
        // The prize is a copy with its own id and value, put straight into the bag without a draw.
        const won = [{ prize: { ...series.prizes[0], id: 199_999, value: 3500 }, num: 1 }]
        lottery.bag.put({ at: now(), person, series, won })
        // The entry just put in is the last one lying in the bag; its id is what advance takes.
        const { id } = lottery.bag.lying(person.id).at(-1)!
        const account = { username: '林小满', account: '13800000001' }
        advancements.advance(person, advancements.find(50_001, 501), [id], { account })
      },
    },
  )
  await phone.tap(/^订单 JJ/)
  await phone.sees('支付宝红包 10元 有效期30天')
  await phone.sees('姓名：林小满 支付宝账户：13800000001')
  await phone.sees('24小时内到账')

  phone.behaves('new_order.getAlipayDetail', {
    data: {
      card_data: '红包',
      config: {
        alipay_user_dtbankcust_channelvoucherconfig_query_response: {
          coupon_effect_time: {
            coupon_available_period_type: 'ABSOLUTELY',
            coupon_absolutely_begin_time: '2026-01-01',
            coupon_absolutely_end_time: '2026-02-01',
          },
        },
      },
    },
  })
  // The component is already placed, so it has to load again to show the changed answer.
  phone.page().load()
  await phone.sees('有效期2026-01-01-2026-02-01')
  expect(phone.text()).not.toContain('24小时内到账')
})
