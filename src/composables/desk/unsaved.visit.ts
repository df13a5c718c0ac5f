/*
 * Checks that desk pages with a form ask before a change is lost, and let people go without a
 * question when nothing was changed. One test runs through a table of pages, each with its query
 * and, for some, a way to change the form: it leaves the page untouched, then opens it again,
 * changes it and leaves. The other test leaves the settings by the tabs below them instead of the
 * way back.
 */
import { expect, test } from 'vitest'
import { buy } from '../../../tests/buy'
import { visit, type Visit } from '../../../tests/visit'

const DESK = '/pages/app_admin/lottery-manage/setting/index'
const EDITOR = '/pages/app_admin/lottery-manage/edit-detail/index'
const ASKS = '修改还没有保存，是否离开？'
const FORMS = '.goods-attr, .desk-form, .edit-kinds, .pay-setting, .region-detail'

const turns = (phone: Visit) => phone.tapOn('[role=switch]')
const order = { id: 800_001 }

test.each<[page: string, query: object, change?: (phone: Visit) => Promise<unknown>]>([
  ['/pages/app_admin/open-time/open-time', {}, turns],
  ['/pages/app_admin/payment-code/payment-code', {}],
  ['/pages/app_admin/setting/setting', {}, turns],
  ['/pages/app_admin/add-goods/add-goods', {}, turns],
  ['/pages/app_admin/add-goods/add-goods', { id: 5001 }, turns],
  [EDITOR, { id: 1 }, turns],
  [
    EDITOR,
    { type: 'stock', series_id: 1, box_id: 10_001 },
    async (phone) => {
      await phone.tap('编辑')
      await phone.type('总库存', '1')
    },
  ],
  ['/pages/goods-edit/cat-edit/cat-edit', {}, turns],
  ['/pages/app_admin/goods-attr/goods-attr', {}, (phone) => phone.tap('增加规格')],
  ['/pages/app_admin/change-add/change-add', order, (phone) => phone.type('联系电话', '13900000009')],
  ['/pages/app_admin/send/send', order, (phone) => phone.tapOn('.order-line')],
  ['/pages/app_admin/setting/pay/index', {}, (phone) => phone.tap('移除微信商户 主店')],
  [
    '/pages/app_admin/region-detail/region-detail',
    { id: 800_002 },
    async (phone) => {
      await phone.tap('修改申请信息')
      await phone.tap('区/县代理')
      await phone.tapOn('.van-picker-column__item', 1)
      await phone.tap('确定')
    },
  ],
])('%s %o is left with a question once something was changed', async (page, query, change) => {
  const phone = await visit(DESK, { as: 'owner', world: (world) => void buy(world) })
  const open = async () => {
    await phone.page().$pages.open(page, query)
    await phone.until(() => phone.element.querySelector(FORMS))
    // useUnsaved counts a form as changed until its settle has run, so going back too early would
    // bring up the question on an untouched page.
    await phone.settles()
  }
  await open()
  await phone.back()
  await phone.arrives(DESK)
  if (!change) return

  await open()
  await change(phone)
  await phone.back()
  await phone.sees(ASKS)
  await phone.tap('取消')
  await phone.arrives(page)
  // The refusal has kept the change, so this second way back has to ask again.
  await phone.back()
  await phone.tap('离开')
  await phone.arrives(DESK)
  expect(phone.text()).not.toContain(ASKS)
})

test('the bar below the settings leads elsewhere, and loads them anew, only after the same question', async () => {
  const SETTING = '/pages/app_admin/setting/setting'
  const phone = await visit(SETTING, { as: 'owner' })
  const name = () => phone.element.querySelector<HTMLInputElement>('[aria-label="商城名称"]')?.value
  await phone.type('商城名称', '小镇玩具店')
  // The second tab is that of the page itself: it would load the form anew and lose the typed
  // name.
  for (const tab of ['订单', '设置']) {
    await phone.tap(tab)
    await phone.sees(ASKS)
    await phone.tap('取消')
    expect([phone.route(), name()]).toEqual([SETTING.slice(1), '小镇玩具店'])
  }
  await phone.tap('设置')
  await phone.tap('离开')
  // The route stays the same here, so only the name shows that the form was loaded anew. After
  // that nothing is unsaved, and the next tab leads away unasked.
  await phone.until(() => name() !== '小镇玩具店')
  await phone.tap('订单')
  await phone.arrives('/pages/app_admin/order/order')
})
