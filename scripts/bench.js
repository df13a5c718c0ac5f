import { readdir } from 'node:fs/promises'
import { chromium as findChromium, ready } from './ready.js'

// Prints one line for each figure that the measures in bench/ give; words after the command choose some of them.
await ready()
const executablePath = await findChromium()
const [{ chromium }, { serveBuiltApp }] = await Promise.all([import('playwright'), import('./built-app.js')])

const app = await serveBuiltApp()
const browser = await chromium.launch({ executablePath, args: ['--js-flags=--expose-gc'] })

/** A phone of its own for each measure. */
async function newPhone() {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, hasTouch: true, isMobile: true })
  const page = await context.newPage()
  return {
    page,
    devtools: await context.newCDPSession(page),
    /** Opens the app at an address and waits until nothing more loads. */
    async open(address = '') {
      await page.goto(`${app.url}${address && `#${address}`}`)
      await page.locator('[data-v-app] .page__content').first().waitFor()
      await page.waitForLoadState('networkidle')
    },
    /** As the collector, on the page that is open. */
    logIn: () =>
      page.evaluate(async () => {
        const { $user, $request, $api } = document.querySelector('#app').__vue_app__.config.globalProperties
        const data = { mobile: '13800000001', username: '13800000001', password: 'vexo123' }
        const answer = await $request({ url: $api.app_api.username_login, method: 'POST', data })
        $user.loginByToken(answer.data.access_token)
      }),
  }
}

const chosen = process.argv.slice(2)
const files = (await readdir(new URL('../bench/', import.meta.url))).filter(
  (file) => !chosen.length || chosen.some((word) => file.includes(word)),
)

try {
  // The service starts with its first request; no measure waits for that.
  await (await newPhone()).open()
  for (const file of files.sort()) {
    const { default: measure } = await import(`../bench/${file}`)
    for (const { name, value, unit = '', goal } of await measure(newPhone, app)) {
      const figure = `${+value.toFixed(1)} ${unit}`.trim()
      console.log(`${name.padEnd(64)} ${figure.padStart(10)}   goal ${goal}${value > goal ? ', missed' : ''}`)
    }
  }
} finally {
  await browser.close()
  await app.close()
}
