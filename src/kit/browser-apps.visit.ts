/*
 * Puts a rejecting `navigator.share` under the browser's sharing and checks that both errors end
 * as a cancel, without the dialog that offers the link.
 */
import { afterEach, expect, test } from 'vitest'
import { visit } from '../../tests/visit'
import { browserApps } from './browser-apps'

// Otherwise the rejecting stub would stay on `navigator` for later tests.
afterEach(() => void Reflect.deleteProperty(navigator, 'share'))

test.each([
  ['closes the sheet', 'AbortError'],
  ['taps again while it is open', 'InvalidStateError'],
])("whoever %s of the phone's own ways to share is offered no other one", async (_, name) => {
  const phone = await visit('/pages/customer/index')
  Object.assign(navigator, { share: () => Promise.reject(new DOMException('', name)) })
  await expect(browserApps.sharing.share({ title: '云端下午茶' })).rejects.toEqual({ errMsg: 'share:fail cancel' })
  expect(phone.text()).not.toContain('复制链接')
})
