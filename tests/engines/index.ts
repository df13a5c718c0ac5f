import { chromium as playwright, type Page } from 'playwright'
import { installedChromium, oldChromium, webkitDriver } from '../../scripts/ready.js'
import { driven } from './driven'

/** What a test needs of a browser; all else happens in its page. */
export interface Engine {
  open(url: string): Promise<unknown>
  /** Runs a function in the phone's window, where it knows nothing but what it is given. */
  run<T, Given extends unknown[]>(job: (...given: Given) => T, ...given: Given): Promise<T>
  /** Taps at this place, in px. */
  press(x: number, y: number): Promise<void>
  close(): Promise<void>
}

async function chromium(executablePath: string, prepare?: (page: Page) => Promise<void>): Promise<Engine> {
  // The old one looks for a graphics chip again and again, and stands still meanwhile.
  const browser = await playwright.launch({ executablePath, args: ['--disable-gpu'] })
  const page = await browser.newPage({ viewport: { width: 375, height: 812 }, hasTouch: true, isMobile: true })
  await prepare?.(page)
  return {
    open: (url) => page.goto(url, { waitUntil: 'commit' }),
    run: (job, ...given) => page.evaluate(`(${job})(...${JSON.stringify(given)})`),
    press: (x, y) => page.touchscreen.tap(x, y),
    close: () => browser.close(),
  }
}

/** Phones before iOS 16.4 know no import maps. Chromium does, so it is kept from reading ours. */
async function forgetImportMaps(page: Page) {
  await page.addInitScript(() => (HTMLScriptElement.supports = (type) => type !== 'importmap'))
  await page.route(/\/\?\d+$/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replace('type="importmap"', 'type="unknown"') })
  })
}

/** The browsers of people's phones, with how each is started where this machine has it. */
export const engines: [name: string, path: string | undefined, start: (path: string) => Promise<Engine | undefined>][] = [
  ['Chromium', installedChromium(), chromium],
  ['Chromium of October 2022, without import maps', oldChromium(), (path) => chromium(path, forgetImportMaps)],
  ['WebKit', webkitDriver(), driven],
]
