/*
 * Opens pages of the app, works them by keys and taps, and checks where the focus lands, what
 * turns inert and where the focus goes back to. Each test visits as the collector, puts the focus
 * on a control, lets something come up over it and closes that again. Layers and pages come up
 * some time after the key or tap, so nearly every check on the focus waits in `until`.
 */
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { phone as device } from '@/kit'
import { askPhone } from '@/kit/phone-sheet'
import { visit, type Visit } from '../../tests/visit'

/**
 * Read anew at each call, so a condition given to `until` follows the focus as it moves.
 */
const focused = () => document.activeElement as HTMLElement
const keys = (...names: string[]) => userEvent.keyboard(names.map((name) => `{${name}}`).join(''))
/**
 * The whole visible text has to match: a button that says more than the name isn't found.
 */
const button = (phone: Visit, name: string) =>
  phone.until(() => [...phone.element.querySelectorAll('button')].find(({ innerText }) => innerText === name), `No ${name}`)

test('whatever comes up has the focus, nothing below it can be reached, and its end leads back', async () => {
  const phone = await visit('/pages/goods/goods?id=5002', { as: 'collector' })
  const buy = await button(phone, '立即购买')
  // Enter presses whatever has the focus. This is also the spot that the page remembers and gives
  // the focus back to.
  buy.focus()
  await keys('Enter')
  const sheet = await phone.until(() => focused().matches('[role=dialog]') && focused(), 'The sheet has no focus')
  expect(buy.closest('[inert]')).toBeTruthy()

  // A question over the sheet, and one more.
  const answers = [device.feedback.showModal({ content: '一' }), device.feedback.showModal({ content: '二' })]
  // Both are asked before either is answered. Turn 0 expects the question that begins with 一, turn
  // 1 the one with 二, and each Escape may end just one of them.
  for (const [place, answer] of answers.entries()) {
    await phone.until(() => focused().matches('[role=alertdialog]') && focused().innerText.startsWith('一二'[place]))
    expect(sheet.closest('[inert]')).toBeTruthy()
    await keys('Escape')
    expect(await answer).toMatchObject({ left: true })
  }
  await phone.until(() => focused() === sheet)
  // Tab leaves a remembered spot inside the sheet. Only because of it does the later check prove
  // that a sheet which comes up again has forgotten where somebody was.
  await keys('Tab', 'Escape')
  await phone.until(() => focused() === buy)
  expect(buy.closest('[inert]')).toBeNull()
  // It begins anew when it comes up again.
  await keys('Enter')
  await phone.until(() => focused() === sheet)
  await keys('Escape')
  await phone.until(() => focused() === buy)
  // It closes what lies over the page, and leaves no page.
  await keys('Escape')
  expect(phone.route()).toBe('pages/goods/goods')
})

test('what is seen over the others can be tapped, whichever came up last, and what comes later stays out of reach', async () => {
  const phone = await visit('/pages/goods/goods?id=5002', { as: 'collector' })
  await phone.sees('立即购买')
  // Not awaited yet: the answer comes only with the tap on 付款 further down, after the question has
  // come up too.
  const paid = askPhone({ app: '支付宝', title: '付款', choices: [{ label: '付款', value: 'yes', kind: 'main' }] })
  await phone.until(() => focused().innerText.includes('付款'))
  const asked = device.feedback.showModal({ content: '没有网络' })
  // The question came up later, yet the payment sheet lies higher and keeps the focus, so the
  // question is sealed with the rest.
  await phone.until(() => phone.element.querySelector('.dialog')?.closest('[inert]'), 'The question is reached first')
  // Stands beside the page while a layer covers it, as something does that a page was waiting for.
  // It has to turn inert without any further layer coming up.
  const late = phone.element.querySelector('.page')!.parentElement!.appendChild(document.createElement('button'))
  await phone.until(() => late.inert)
  late.remove()
  await phone.tap('付款')
  expect(await paid).toBe('yes')
  await phone.until(() => focused().innerText.includes('没有网络'))
  await phone.tap('确定')
  expect(await asked).toMatchObject({ confirm: true })
})

test('a new page begins at its title, and going back at what led there', async () => {
  const phone = await visit('/pages/user-center/settings/settings', { as: 'collector' })
  const way = await phone.until(() => phone.element.querySelector<HTMLElement>('.page__content button'))
  way.focus()
  await device.pages.open('/pages/address/address')
  await phone.until(() => focused().innerText === '收货地址', `Focused: ${focused().outerHTML}`)
  // The window's title holds the app's own name after that of the page, so only a part is
  // compared.
  expect(window.parent.document.title).toContain('收货地址')
  await phone.back()
  await phone.until(() => focused() === way)
})

test('enlarged pictures turn and close by keys', async () => {
  const phone = await visit('/pages/goods/goods?id=5002', { as: 'collector' })
  const picture = await phone.until(() => phone.element.querySelector<HTMLElement>('[aria-label="查看第1张图"]'))
  picture.focus()
  await keys('Enter')
  // Any number of pictures will do, as long as there is a second one to turn to.
  await phone.sees(/1 \/ \d/)
  await phone.until(() => focused().matches('.van-image-preview'))
  await keys('ArrowRight')
  await phone.sees(/2 \/ \d/)
  await keys('Escape')
  await phone.until(() => focused() === picture)
  await phone.misses(/\d \/ \d/)
})

test('wheels turn by keys, and say what is chosen', async () => {
  const phone = await visit('/pages/address/address-edit', { as: 'collector' })
  const place = await phone.until(() => phone.element.querySelector<HTMLElement>('.app-area-picker > button'))
  place.focus()
  await keys('Enter')
  await phone.until(() => focused().matches('[role=dialog]'))
  const chosen = () => [...phone.element.querySelectorAll<HTMLElement>('[aria-selected=true]')].map(({ innerText }) => innerText)
  const [first] = chosen()
  // Other controls of the sheet may come before the wheels, so Tab goes on until an option has the
  // focus.
  while (focused().role !== 'option') await keys('Tab')
  await keys('ArrowDown')
  // The arrow has to change the choice and take the focus along to the newly chosen option.
  await phone.until(() => chosen()[0] !== first && focused().innerText === chosen()[0], `Chosen: ${chosen()}`)
  expect(chosen()).toHaveLength(3)
})
