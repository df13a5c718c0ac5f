/*
 * Checks how the checkout displays its lines and the member card. The first two tests hand
 * `AppSubmitGoods` the same goods, once as an ordinary line and once inside packages, and compare
 * the complete text. The last one sets the pictures and the plugin configuration in the simulated
 * backend.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import AppSubmitGoods from './app-submit-goods.vue'
import AppVipCard from './app-vip-card.vue'

const goods = {
  name: '云朵兔',
  num: 2,
  cover_pic: '/img/figure/1.png',
  total_original_price: '40.00',
  total_price: '30.00',
  attr_list: [{ attr_group_name: '款式', attr_name: '草莓' }],
}

test('goods are told with their options, their price and what changes it', async () => {
  // Numbers get a sign and two decimals, so -5 reads -¥5.00, 5 reads +¥5.00 and 0 has no sign. A
  // text is shown as it is.
  const discounts = [
    { name: '满减', value: -5 },
    { name: '包装', value: 5 },
    { name: '会员', value: 0 },
    { name: '赠品', value: '一张贴纸' },
  ]
  // The picture of the chosen option takes precedence over `cover_pic`, and the other currency is
  // put before the price.
  const line = { ...goods, goods_attr: { pic_url: '/img/figure/2.png' }, custom_currency: ['580积分'], discounts }
  const phone = await place(AppSubmitGoods, { list: { goods_list: [line] }, theme: 'taste-red-gift' })
  await phone.sees('云朵兔 款式：草莓 580积分+￥40.00 ×2 满减 -¥5.00 包装 +¥5.00 会员 ¥0.00 赠品 一张贴纸')
  expect(phone.element.querySelector('img')?.src).toContain('figure/2')
})

test('goods of a fixed package have no price of their own', async () => {
  const composition_list = [1, 2].map((type) => ({ type, goods_list: [goods], total_price: '30.00', composition_price: '10.00' }))
  const phone = await place(AppSubmitGoods, { list: { composition_list }, plugin: 'composition' })
  // Type 1 shows one price for the package and what it saves, with none beside the goods. Type 2
  // shows ￥30.00 beside the goods as well and no saving.
  await phone.sees(/草莓 ×2 固定套餐 ?￥30\.00 已省 ￥10\.00 云朵兔 款式：草莓 ￥30\.00 ×2 搭配套餐 ?￥30\.00/)
})

test('the member card shows the picture of the mall in place of the built-in one, and nothing without a picture', async () => {
  const buy_bg = 'statics/img/app/vip_card/buy_bg.png'
  const plugin = { vip_card: { permission: 1, setting: { form: { buy_bg } } } }
  const phone = await place(
    AppVipCard,
    {},
    {
      as: 'collector',
      behaves: { 'index.config': { data: { plugin } } },
      world: ({ settings }) => (settings.commonImg.vip_card = { buy_bg: '/img/banner/card.png' }),
    },
  )
  await phone.until(() =>
    phone.element.querySelector<HTMLImageElement>('.app-vip-card img')?.src.endsWith('/img/banner/card.png'),
  )
  const plain = await place(AppVipCard, {}, { as: 'collector' })
  // Until the configuration has been asked for, the card would be missing in any case and its
  // absence would prove nothing.
  await plain.until(() => plain.asked('index.config').length)
  expect(plain.element.querySelector('.app-vip-card')).toBeNull()
})
