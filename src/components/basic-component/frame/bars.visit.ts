import { expect, test } from 'vitest'
import { phone as device } from '@/kit'
import { place } from '../../../../tests/visit'
import AppTabNav from '../lists/app-tab-nav.vue'
import AppQuickNavigation from './app-quick-navigation.vue'
import HeadNavBox from './head-nav-box.vue'

test('a tab is known by its id, whether the servers write it as a number or a text', async () => {
  const tabList = [
    { id: 1, name: '全部' },
    { id: 2, name: '待付款' },
  ]
  const phone = await place(AppTabNav, { tabList, activeItem: '2' })
  expect(phone.element.querySelector('[aria-selected=true]')?.textContent?.trim()).toBe('待付款')
  const ids: unknown[] = []
  // A data attribute is text in the DOM, while the second argument keeps the type from the list;
  // hence '1' and 1 for the same tab.
  phone.props.onClick = (event: MouseEvent, id: number) => ids.push((event.currentTarget as HTMLElement).dataset.id, id)
  await phone.tap('全部')
  expect(ids).toEqual(['1', 1])
})

test('the head of an advancement leads back to the category where the goods were chosen', async () => {
  const category = { firstClassifyId: '3', state: '1', cardsType: '2' }
  const phone = await place(HeadNavBox, { titleName: '进阶', classifyId: 3, ...category })
  const calls: unknown[] = []
  const { back, relaunch } = device.pages
  // The page functions are swapped for ones that write down their calls, so that no page is really
  // left.
  Object.assign(device.pages, {
    back: () => calls.push('back'),
    relaunch: async (...target: unknown[]) => calls.push(target),
  })
  await phone.tap('返回')
  // 3 matches `firstClassifyId` '3' although one is a number, so the first tap just goes back. 7
  // is another category, so the second tap relaunches the shop page with it.
  phone.props.classifyId = 7
  await phone.tap('返回')
  // Put back before the check, since a failing `expect` would skip whatever comes after it.
  Object.assign(device.pages, { back, relaunch })
  expect(calls).toEqual([
    'back',
    ['/plugins/shop_market/index/index', { classifyId: 7, state: '1', isClassifyId: '', cardsType: '2' }],
  ])
})

test('quick links unfold, and are gone when the mall has switched them off', async () => {
  const phone = await place(AppQuickNavigation)
  // The folded link is already in the DOM but not visible, so its mere presence would prove
  // nothing.
  await phone.until(() => phone.element.querySelector('[aria-label=电话]')?.checkVisibility() === false)
  await phone.tap('快捷导航')
  await phone.tap('电话')
  await phone.sees('呼叫 400-800-2026')

  const off = await place(
    AppQuickNavigation,
    {},
    { world: ({ settings }) => void (settings.mallSetting.quick_navigation!.navSwitch = 0) },
  )
  await new Promise((done) => setTimeout(done, 100))
  expect(off.element.querySelector('.app-quick-navigation')).toBeNull()
})
