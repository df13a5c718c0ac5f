import { afterEach, test } from 'vitest'
import { page } from 'vitest/browser'
import { store } from '@/store'
import { visit } from './visit'

/** What a keyboard leaves of the screen. */
const raiseKeyboard = () => page.viewport(375, 400)
afterEach(() => page.viewport(375, 812))

test.each([
  ['/plugins/blind_box/buy-blind-box/buy-blind-box?series_id=1', 'collector'],
  ['/pages/app_admin/setting/setting', 'owner'],
] as const)('above a keyboard whoever types on %s sees what they type', async (address, as) => {
  const phone = await visit(address, { as })
  const field = await phone.until(() => phone.element.querySelector<HTMLInputElement>('.page input:not([type=checkbox])'))
  field.focus()
  await raiseKeyboard()
  // As browsers do then.
  field.scrollIntoView({ block: 'nearest' })
  const isSeen = () => {
    const { x, y, width, height } = field.getBoundingClientRect()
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
