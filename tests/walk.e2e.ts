/*
 * Serves the built app, opens it in a phone-sized Chromium window and relaunches it at each listed
 * address in turn, without reloading the document. Server and browser start once before the test
 * and close after it. A function run inside the window logs in, visits the addresses and hands
 * back the elements nobody defined, while uncaught page errors gather on the test's side.
 */
import { chromium, type Browser } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { serveBuiltApp } from '../scripts/built-app.js'
import { installedChromium } from '../scripts/ready.js'
import { allPages, QUERY } from './all-pages'

let app: Awaited<ReturnType<typeof serveBuiltApp>>
let browser: Browser
beforeAll(async () => {
  ;[app, browser] = await Promise.all([serveBuiltApp(), chromium.launch({ executablePath: installedChromium() })])
})
afterAll(async () => {
  await browser.close()
  await app.close()
})

/** Whichever page somebody comes from, the next one has all its parts: one whose code isn't there yet would be an unknown element. */
test('all pages in one window', { timeout: 240_000 }, async () => {
  const window = await browser.newPage({ viewport: { width: 375, height: 812 }, hasTouch: true, isMobile: true })
  const faults: string[] = []
  // Listens before the first navigation, so that errors thrown while the app starts count too.
  window.on('pageerror', ({ message }) => faults.push(message))
  await window.goto(app.url)
  // Vue sets `data-v-app` when it mounts; before that `walk` would find no `__vue_app__` to work
  // with.
  await window.locator('[data-v-app] .page').waitFor()
  // Playwright sends this function to the window as source text, so it can't reach anything
  // declared outside it: addresses come in as an argument, and only types may be imported.
  const walk = async (addresses: string[]) => {
    const { __vue_app__ } = document.querySelector('#app') as unknown as { __vue_app__: import('vue').App }
    const { $pages, $request, $api, $user } = __vue_app__.config.globalProperties
    const data = { mobile: '13800000003', username: '13800000003', password: 'vexo123' }
    const answer = await $request({ url: $api.app_api.username_login, method: 'POST', data: data as never })
    $user.loginByToken(answer.data.access_token)
    const missing: string[] = []
    for (const address of addresses) {
      await $pages.relaunch(address)
      let last = 0
      // Until nothing more is added.
      for (let looks = 0; looks < 20; looks++) {
        await new Promise((done) => setTimeout(done, 60))
        const now = document.querySelectorAll('.page *').length
        // Two looks in a row must agree on more than 8 elements: counts of 5, 5, 40, 40 stop at
        // the fourth. A page that never agrees is examined anyway after 20 looks, about 1.2 s.
        if (now === last && now > 8) break
        last = now
      }
      // Names without a hyphen count as defined, whatever they are.
      for (const element of document.querySelectorAll('.phone-screen *'))
        if (element instanceof HTMLUnknownElement || element.matches(':not(:defined)'))
          missing.push(`${address}: ${element.localName}`)
    }
    return missing
  }
  expect(
    await window.evaluate(
      walk,
      allPages.map((path) => `${path}?${QUERY}`),
    ),
  ).toEqual([])
  expect(faults).toEqual([])
  await window.close()
})
