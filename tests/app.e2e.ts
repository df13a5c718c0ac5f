import { chromium, type Browser, type FrameLocator, type Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { serveBuiltApp } from '../scripts/built-app.js'
import { installedChromium } from '../scripts/ready.js'

const HOME = '/pages/home/index'
const article = (name: string) => `/pages/web/web?url=${encodeURIComponent(`https://outside.example/${name}?a=1&b=${name}`)}`

let app: Awaited<ReturnType<typeof serveBuiltApp>>
let browser: Browser
let page: Page
/** Where the app runs: in the window, or on a wide one in the phone drawn there. */
let phone: Page | FrameLocator

beforeAll(async () => {
  ;[app, browser] = await Promise.all([serveBuiltApp(), chromium.launch({ executablePath: installedChromium() })])
})
afterEach(() => page.close())
afterAll(async () => {
  await browser.close()
  await app.close()
})

/** Opens the built app as a person does: in a window of its own, with a page before it. */
async function enter(address = '', { width = 375, height = 812 } = {}) {
  page = await browser.newPage({ viewport: { width, height } })
  page.setDefaultTimeout(5000)
  await page.route('https://outside.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<h1>outside</h1><a href="?next">next</a>` }),
  )
  await page.goto(`${app.url}img/empty/box.png`, { waitUntil: 'commit' })
  await page.goto(`${app.url}${address && `#${address}`}`, { waitUntil: 'commit' })
  phone = width > 500 ? page.frameLocator('.phone-frame iframe') : page
  await phone.locator('.page').first().waitFor()
}

type Step = 'open' | 'redirect' | 'relaunch' | 'back'

/** What the app's own buttons do, several in a row without waiting. */
const steps = (...all: [Step, (string | number)?][]) =>
  phone.locator('body').evaluate((body, list) => {
    const { __vue_app__ } = body.querySelector('#app') as unknown as { __vue_app__: import('vue').App }
    const { $pages } = __vue_app__.config.globalProperties
    for (const [step, target] of list) void $pages[step](target as never)
  }, all)

const opened = () =>
  phone
    .locator('body')
    .evaluate(() => [...document.querySelectorAll('.page')].map((element) => `/${(element as HTMLElement).dataset.route}`))

/** The pages that stand open, bottom first, and the address that the window shows. */
const stands = (stack: string[]) =>
  expect
    .poll(async () => ({ stack: await opened(), address: decodeURI(new URL(page.url()).hash.slice(1)) }))
    .toEqual({ stack: stack.map((address) => address.split('?')[0]), address: decodeURI(stack.at(-1) as string) })

test.each([
  ['phone', {}],
  ['wide window with its phone', { width: 1280, height: 950 }],
])('%s: back, forward, a typed address and a reload lead where a person expects', async (_, size) => {
  await enter('', size)

  await stands([HOME])
  const scroller = phone.locator('.page__scroller').first()
  await phone.getByText('云朵兔').first().waitFor()
  await scroller.evaluate((element) => element.scrollTo(0, 600))

  await steps(['open', article('one')])
  await stands([HOME, article('one')])
  await page.goBack({ waitUntil: 'commit' })
  await stands([HOME])
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(600)
  await page.goForward({ waitUntil: 'commit' })
  await stands([HOME, article('one')])

  await page.evaluate((hash) => (location.hash = hash), article('two'))
  await stands([HOME, article('one'), article('two')])
  await page.reload({ waitUntil: 'commit' })
  await stands([HOME, article('one'), article('two')])
  await phone.getByLabel('返回').last().click()
  await stands([HOME, article('one')])
  await page.goBack({ waitUntil: 'commit' })
  await stands([HOME])
  await phone.getByText('云朵兔').first().waitFor()

  await page.evaluate((hash) => (location.hash = hash), '/pages/card/index/index')
  await phone.getByText('页面不存在').waitFor()
  await stands([HOME])
  await page.goBack({ waitUntil: 'commit' })
  await expect.poll(() => page.url()).toContain('/img/')
})
