/*
 * Mounts the attribute sheet of a goods and drives it as a person would, by tapping visible texts
 * and waiting for others to appear. Most tests go through `choose`, which loads a goods from the
 * simulated backend, opens the sheet and records what it hands back in `told`. Expected prices,
 * stocks and names are read from `phone.world`, the same data the backend answers from, so they
 * follow the fixture. Two tests place their own component instead, because they feed the sheet
 * goods of another shape.
 */
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import type { GoodsDetail, Sku } from '@/domain/goods/goods'
import { place, type VisitOptions } from '../../../../tests/visit'
import AppAttr from './app-attr.vue'
import UAttr from './u-attr.vue'

const TEA_PARTY = 5001
const NO_ATTRIBUTES = 5003
const ON_SALE_SOON = 5012
const CHEAPER_FOR_MEMBERS = 5002

/** A goods page in small: it loads a goods and opens the sheet. */
async function choose(id: number, props: Record<string, unknown> = {}, options: VisitOptions = { as: 'collector' }) {
  // Calls of `rightFunc` land here as name and payload. The array is returned with the phone, so a
  // test reads it after its taps.
  const told: [string, any][] = []
  const page = defineComponent({
    data: () => ({ goods: {} as Partial<GoodsDetail>, open: false, checked: undefined as Sku | undefined }),
    async created() {
      const { data } = await this.$request({ url: this.$api.goods.detail, data: { id } })
      this.goods = data.goods
      this.open = true
    },
    // The page keeps `open` and `checked` itself and feeds both back, so the sheet is fully
    // controlled: without these handlers a choice or a close would never reach its props. `props`
    // is spread last and can therefore replace any of the values above.
    render() {
      return h(UAttr, {
        goods: this.goods,
        value: this.open,
        checked: this.checked,
        'onUpdate:value': (open: boolean) => (this.open = open),
        onCheck: ({ item }: { item?: Sku }) => (this.checked = item),
        onRightFunc: (entry: unknown) => told.push(['rightFunc', entry]),
        ...props,
      })
    },
  })
  const phone = await place(page, {}, options)
  // The goods arrive through a request, so the sheet opens some time after mounting. Waiting for
  // the stock text keeps the first tap of a test from coming too early.
  await phone.sees('库存')
  return { ...phone, told }
}

test('picture, price and stock follow the choice, and the whole choice is ordered', async () => {
  const phone = await choose(TEA_PARTY, { rightFunc: true })
  const { styles, attrGroups } = phone.world.goods.byId(TEA_PARTY)!
  const [figures, sets] = attrGroups
  await phone.picture('attr')
  // Nothing is chosen yet, so this tap must only ask for a style. Were it to order anyway, its
  // entry would come first in `told` and fail the match below.
  await phone.tap('立即购买')
  await phone.sees('请选择款式')

  await phone.tap(figures.attr_list[1].attr_name)
  await phone.tap(sets.attr_list[1].attr_name)
  // `choice` holds zero-based positions, one for each group. The second value of both groups was
  // tapped, hence '1,1', while their `attr_id` values count from one and come out as [2, 2].
  const style = styles.find(({ choice }) => choice.join() === '1,1')!
  await phone.sees(`库存：${style.stock}`)
  // Prices in the world are in cents and are shown with two decimals, so 1990 would read 19.90.
  await phone.sees((style.price / 100).toFixed(2))
  await phone.tap('增加数量')
  await phone.picture('attr-chosen')
  await phone.tap('立即购买')
  const [[, entry]] = phone.told
  // The quantity starts at 1 and was raised once, which makes `num` 2.
  expect(entry).toMatchObject({ mch_id: 0, goods_list: [{ id: TEA_PARTY, num: 2, goods_attr_id: style.id }] })
  expect(entry.goods_list[0].attr.map(({ attr_id }: any) => attr_id)).toEqual([2, 2])
})

test('a sold-out value cannot be chosen until the other choice is taken back', async () => {
  const phone = await choose(TEA_PARTY)
  const [figures, sets] = phone.world.goods.byId(TEA_PARTY)!.attrGroups
  const [last, whole] = [figures.attr_list.at(-1)!.attr_name, sets.attr_list.at(-1)!.attr_name]
  // Compares the whole trimmed text of the checked radios, so a name that is merely part of
  // another does not count.
  const isChosen = (name: string) =>
    [...phone.element.querySelectorAll('[role=radio][aria-checked=true]')].some((value) => value.textContent?.trim() === name)
  await phone.tap(whole)
  await phone.tap(last)
  // The last values of both groups have no stock together. With one of them chosen, tapping the
  // other gives this message and leaves it unchecked.
  await phone.sees('该规格暂时缺货')
  expect(isChosen(last)).toBe(false)
  // A second tap on a chosen value takes it back. With that group open again, the value refused
  // before can be chosen.
  await phone.tap(whole)
  await phone.tap(last)
  await phone.until(() => isChosen(last))
})

test('the cart takes what is in stock, once for each tap that was answered', async () => {
  const phone = await choose(NO_ATTRIBUTES)
  // The first request to add is lost, yet the one tap below must end with a count of exactly 1.
  phone.behaves('vexo_shopping_market.add', 'lost', 1)
  await phone.tap('加入购物车')
  await phone.sees('已加入购物车')
  await phone.misses('库存')
  expect(phone.world.carts.of(phone.world.accounts.all[0].id)).toMatchObject([{ goods: { id: NO_ATTRIBUTES }, count: 1 }])
})

test('before a sale opens there is a reminder in place of the purchase', async () => {
  const settings = { is_remind_sell_time: 1 }
  const phone = await choose(
    ON_SALE_SOON,
    {},
    { as: 'collector', world: ({ settings: { mallSetting } }) => void Object.assign(mallSetting, settings) },
  )
  await phone.sees('即将开售，记得设置提醒')
  // Matches 00 : 29 : 50 to 00 : 29 : 59, which leaves ten seconds for the page to load while the
  // countdown runs.
  await phone.sees(/00 : 29 : 5/)
  await phone.picture('attr-soon')
  expect(phone.text()).not.toContain('立即购买')
  await phone.tap('提醒我')
  await phone.tap('允许')
  await phone.sees('订阅成功')
  expect(phone.world.goods.reminders).toHaveLength(1)

  // The same goods under the sign of the points mall shows its own button text, with neither the
  // reminder nor the cart.
  const points = await choose(ON_SALE_SOON, { sign: 'integral_mall', is_show_left: false, rightText: '立即兑换' })
  await points.sees('立即兑换')
  expect(points.text()).not.toMatch(/即将开售|加入购物车/)
})

test('lists hand over the groups apart from the goods and get the chosen combination itself', async () => {
  const group = { attr_group_id: 1, attr_group_name: '颜色', attr_list: [{ attr_id: 1, attr_name: '奶白', pic_url: '' }] }
  const sku = {
    id: 9,
    price: '19.90',
    stock: 0,
    attr_list: [{ attr_group_id: 1, attr_group_name: '颜色', attr_id: 1, attr_name: '奶白' }],
  }
  const phone = await place(AppAttr, { goods: { id: 1, attr: [sku] }, attrGroupList: [group], show: true, cartShow: false })
  // The only group has a single value, so the combination is settled without a tap and is reported
  // at once.
  expect(phone.events).toEqual([['attrtap', sku]])
  await phone.tap('立即购买')
  // The combination can be chosen although its stock is 0; it is the purchase that gets refused.
  await phone.sees('库存不足')
  expect(phone.text()).not.toContain('加入购物车')
  await phone.tap('关闭')
  expect(phone.events.at(-1)).toEqual(['update:show', false])
})

test.each([
  ['of its page', 'goods.detail'],
  ['of a list', 'goods.attr'],
] as const)('“会员价” stands beside nothing but what members pay, in the sheet %s', async (_, source) => {
  const member = (cents: number) => `￥${(cents / 100).toFixed(2)}`
  const page = defineComponent({
    data: () => ({ goods: {} as Partial<GoodsDetail>, open: true }),
    async created() {
      const data = { id: CHEAPER_FOR_MEMBERS }
      const { attr, detail } = this.$api.goods
      // The two endpoints differ in shape: `goods.attr` answers with the goods itself as `data`,
      // `goods.detail` puts it under `data.goods`.
      this.goods =
        source === 'goods.attr'
          ? (await this.$request({ url: attr, data })).data
          : (await this.$request({ url: detail, data })).data.goods
    },
    render() {
      return h(UAttr, { goods: this.goods, value: this.open })
    },
  })
  const phone = await place(page, {}, { as: 'collector' })
  await phone.sees('库存')
  const { price, memberPrice } = phone.world.goods.byId(CHEAPER_FOR_MEMBERS)!
  // Guards the fixture: with equal prices, the text required below and the text forbidden at the
  // end would be the same.
  expect(memberPrice).toBeLessThan(price)
  await phone.sees(member(memberPrice))
  await phone.sees('会员价')
  expect(phone.text()).not.toContain(member(price))
})
