/*
 * Checks that the app stays usable with a raised keyboard, and with keys instead of a finger. The
 * first tests shrink the viewport and ask whether the field or dialog can still be reached. The
 * last walks by Tab through login, payment and prize, reading the focused element as its label or
 * text.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { store } from '@/store'
import { visit, type Visit } from './visit'

/** What a keyboard leaves of the screen. */
const raiseKeyboard = () => page.viewport(375, 400)
// The viewport outlives a test, so without this the next one would begin with a screen 400 high.
afterEach(() => page.viewport(375, 812))

test.each([
  ['/plugins/blind_box/buy-blind-box/buy-blind-box?series_id=1', 'collector'],
  ['/pages/app_admin/setting/setting', 'owner'],
] as const)('above a keyboard whoever types on %s sees what they type', async (address, as) => {
  const phone = await visit(address, { as })
  // A checkbox takes no typing, so it does not count as a field here.
  const field = await phone.until(() => phone.element.querySelector<HTMLInputElement>('.page input:not([type=checkbox])'))
  field.focus()
  await raiseKeyboard()
  // As browsers do then.
  field.scrollIntoView({ block: 'nearest' })
  const isSeen = () => {
    const { x, y, width, height } = field.getBoundingClientRect()
    // The topmost element at the middle of the field must be the field itself. A bar lying over it
    // would be returned instead, although the field is within the viewport.
    return document.elementFromPoint(x + width / 2, y + height / 2) === field
  }
  await phone.until(isSeen, 'The field is covered')
})

test('above a keyboard a dialog can still be answered', async () => {
  const phone = await visit('/plugins/blind_box/bag/bag', { as: 'collector' })
  await phone.sees('共计')
  await raiseKeyboard()
  store.commit('user/showRealNameModal', true)
  await phone.tap('切换账号')
  await phone.arrives('/plugins/set_up/select-login/index')
})

const heard = (element = document.activeElement) =>
  (element?.getAttribute('aria-label') || (element as HTMLElement | null)?.innerText || '').replace(/\s+/g, ' ').trim()

/** Whoever has nothing but keys goes from one thing to the next until they hear what they want. */
async function press(phone: Visit, name: string, key = 'Enter') {
  const stops: string[] = []
  // Names are compared from their beginning, so 支付 does not stop at 立即支付. What is heard is
  // trimmed, so the blank in "岚×1 " asks for more text behind it and rules out 岚×10. A focused
  // dialog or disabled button may carry the right name, but a key would do nothing there.
  while (!heard().startsWith(name) || document.activeElement?.matches('[role$=dialog], :disabled')) {
    // Tab goes round in circles when the name is not there, so the search ends after some 150
    // stops and tells what it met.
    if (stops.length > 150) throw new Error(`Nobody gets to ${name}, but to ${[...new Set(stops)].join(' | ')}`)
    await userEvent.keyboard('{Tab}')
    stops.push(heard().slice(0, 30))
  }
  await userEvent.keyboard(`{${key}}`)
  await phone.settles()
}
/** What has come up has the focus, and says what it is. */
const hears = (phone: Visit, name: string) => phone.until(() => heard().startsWith(name), `${name} isn't heard, but ${heard()}`)

test('with keys alone somebody logs in, draws, and is back at the button that began it', async () => {
  const phone = await visit('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1', {
    world: ({ accounts, books }) => void books.open(accounts.all[0], { points: 0 }),
  })
  await phone.sees('岚×1')
  await press(phone, '岚×1 ')
  await hears(phone, '登录')
  await press(phone, '立即登录')
  await press(phone, '同意协议')
  await press(phone, '本机号码登录')
  await hears(phone, '本机号码')
  await press(phone, '本机号码一键登录')
  await phone.arrives('/plugins/blind_box/lottery/lottery')
  await press(phone, '岚×1 ')
  await press(phone, '同意协议')
  await press(phone, '立即支付')
  await press(phone, '支付')
  await press(phone, '确认付款')
  await hears(phone, '恭喜获得')
  await press(phone, '收下')
  await hears(phone, '岚×1 ')
  // Focus has to be back on a button that can be used, not in a part still inert behind a dialog.
  expect(document.activeElement?.closest('[inert]')).toBeNull()
})
