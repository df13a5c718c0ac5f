/*
 * Runs the built app in Chromium and checks what depends on a real browser: history and address,
 * gestures, window sizes, logins, lost networks and the weight of what is sent. One server and one
 * browser serve the whole run, while `page` is new for each test. `enter` opens the app and points
 * `phone` at the place where it runs, so it comes before `steps`, `opened` and `stands`, which
 * look there. Tests that need another kind of phone or several windows open their own and close
 * them at the end.
 */
import { chromium, type Browser, type BrowserContext, type FrameLocator, type Page, type Route } from 'playwright'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { serveBuiltApp } from '../scripts/built-app.js'
import { installedChromium } from '../scripts/ready.js'

const HOME = '/pages/home/index'
/** Where the person was before they came to the app. */
const ELSEWHERE = 'img/empty/box.png'
/**
 * The outside address is encoded as a whole, so its own `?` and `&` stay inside the `url`
 * parameter instead of adding parameters to the app's page.
 */
const [one, two, three] = ['one', 'two', 'three'].map(
  (name) => `/pages/web/web?url=${encodeURIComponent(`https://outside.example/${name}?a=1&b=${name}`)}`,
)

let app: Awaited<ReturnType<typeof serveBuiltApp>>
let browser: Browser
let page: Page
/**
 * Filled by `page` during a test and emptied after it; windows that a test opens by itself don't
 * report here.
 */
const errors: string[] = []
/**
 * Handed to `expect.poll` by name as well, because the page's default timeout governs Playwright's
 * own waits and not those of Vitest.
 */
const TIMEOUT = 10_000
/** The document brings a picture of the entry page before the app itself is there. */
const RUNNING = '[data-v-app] .page'
/** Where the app runs: in the window, or on a wide one in the phone drawn there. */
let phone: Page | FrameLocator

beforeAll(async () => {
  ;[app, browser] = await Promise.all([serveBuiltApp(), chromium.launch({ executablePath: installedChromium() })])
})
/** Each test has a phone that nobody has used. */
beforeEach(async () => {
  page = await browser.newPage()
  page.setDefaultTimeout(TIMEOUT)
  page.on('pageerror', (error) => errors.push(error.message))
  // Outside pages are answered here, so no test depends on a foreign server. The link leads to the
  // same page with `?next`, which navigates inside the frame.
  await page.route('https://outside.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<h1>outside</h1><a href="?next">next</a>` }),
  )
})
afterEach(async () => {
  await page.close()
  // `splice(0)` empties the list while handing it over, so an error fails the test it belongs to
  // and not the next one as well.
  expect(errors.splice(0)).toEqual([])
})
afterAll(async () => {
  await browser.close()
  await app.close()
})

/** Opens the built app as a person does who comes from elsewhere. */
async function enter(address = '', { width = 375, height = 812 } = {}) {
  // Puts an entry before the app into the history, which `leaves` expects to get back to. It also
  // makes a second `enter` in one test a full start, since a change of the hash alone would load
  // nothing.
  await page.goto(app.url + ELSEWHERE, { waitUntil: 'commit' })
  // Comes before the app is opened, so that it starts at once in the size it is tested in.
  await page.setViewportSize({ width, height })
  await page.goto(`${app.url}${address && `#${address}`}`, { waitUntil: 'commit' })
  // On a wide window the app runs in a frame, and locators of the window itself don't see into it.
  phone = width > 500 ? page.frameLocator('.phone-frame iframe') : page
  await phone.locator(RUNNING).first().waitFor()
}

/**
 * Waits just until the navigation has taken place, not until everything is loaded; the checks that
 * follow poll for the rest.
 */
const back = () => page.goBack({ waitUntil: 'commit' })
const reload = () => page.reload({ waitUntil: 'commit' })
/**
 * Changes the hash without loading the document again, as an address typed into the running app
 * does.
 */
const type = (address: string) => page.evaluate((hash) => void (location.hash = hash), address)
/**
 * A single step back has to lead out of the app, so this also proves that no surplus entries are
 * left in the history.
 */
const leaves = async () => {
  await back()
  await expect.poll(() => page.url(), { timeout: TIMEOUT }).toBe(app.url + ELSEWHERE)
}

type Step = 'open' | 'redirect' | 'relaunch' | 'back'

/** What the app's own buttons do, several in a row without waiting. */
const steps = (...all: [Step, (string | number)?][]) =>
  phone.locator('body').evaluate((body, list) => {
    // Vue leaves the app on the element it is mounted to, and that is the way to the navigation
    // the app's buttons use.
    const { __vue_app__ } = body.querySelector('#app') as unknown as { __vue_app__: import('vue').App }
    const { $pages } = __vue_app__.config.globalProperties
    // Nothing is awaited, so the next step starts while the one before may still be under way.
    for (const [step, target] of list) void $pages[step](target as never)
  }, all)

/**
 * Reads the open pages in the order of the document. The routes carry no query, which is why
 * `stands` cuts it off before comparing.
 */
const opened = () =>
  phone
    .locator('body')
    .evaluate(() => [...document.querySelectorAll('.page')].map((element) => `/${(element as HTMLElement).dataset.route}`))

/** The pages that stand open, bottom first, and the address that the window shows. */
const stands = (stack: string[]) =>
  expect
    .poll(async () => ({ stack: await opened(), address: decodeURI(new URL(page.url()).hash.slice(1)) }), { timeout: TIMEOUT })
    .toEqual({ stack: stack.map((address) => address.split('?')[0]), address: decodeURI(stack.at(-1) as string) })

test.each([
  ['phone', {}],
  ['wide window with its phone', { width: 1280, height: 950 }],
])('%s: back, forward, a typed address and a reload lead where a person expects', async (_, size) => {
  await enter('', size)

  await stands([HOME])
  const scroller = phone.locator('.page__scroller').first()
  // Without the goods the page may be too short to be scrolled down to 600.
  await phone.getByText('云朵兔').first().waitFor()
  await scroller.evaluate((element) => element.scrollTo(0, 600))

  await steps(['open', one])
  await stands([HOME, one])
  await back()
  await stands([HOME])
  // The page below was kept as it was, its position included, and not built anew.
  expect(await scroller.evaluate((element) => element.scrollTop)).toBe(600)
  await page.goForward({ waitUntil: 'commit' })
  await stands([HOME, one])

  await type(two)
  await stands([HOME, one, two])
  await reload()
  await stands([HOME, one, two])
  // Pages underneath stay in the document with their own back buttons; the last belongs to the top
  // one.
  await phone.getByLabel('返回').last().click()
  await stands([HOME, one])
  await back()
  await stands([HOME])
  // After the reload the home has to fill itself again, so an entry in the stack alone would not
  // be enough.
  await phone.getByText('云朵兔').first().waitFor()

  // An unknown address brings a notice but no page, and the single step back in `leaves` shows
  // that it leaves no entry behind.
  await type('/pages/card/index/index')
  await phone.getByText('页面不存在').waitFor()
  await stands([HOME])
  await leaves()
})

// Each row starts from `one`. Two quick backs, for example, go from one, two, three down to one.
// After a relaunch nothing lies below the new page, so back leads to the home.
test.each<[string, Parameters<typeof steps>, string[]]>([
  ['two quick backs', [['open', two], ['open', three], ['back'], ['back']], [one]],
  ['back and on to another page', [['open', two], ['back'], ['open', three]], [one, three]],
  [
    'back over several pages',
    [
      ['open', two],
      ['open', three],
      ['back', 2],
    ],
    [one],
  ],
  [
    'another page in place of the top one',
    [
      ['open', two],
      ['redirect', three],
    ],
    [one, three],
  ],
  [
    'a new start',
    [
      ['open', two],
      ['open', three],
      ['relaunch', two],
    ],
    [two],
  ],
  ['back from a new start', [['open', two], ['relaunch', three], ['back']], [HOME]],
])('%s: history and address follow', async (_, hurried, stack) => {
  await enter(one)
  await steps(...hurried)
  await stands(stack)
  // The stack has to survive a reload, which shows that it isn't kept in the memory of the page
  // alone.
  await reload()
  await stands(stack)
  // No row ends with more than two pages, so one step back leaves the bottom one.
  if (stack.length > 1) {
    await back()
    await stands(stack.slice(0, 1))
  }
  await leaves()
})

test('back on a page that was opened first closes what lies over it, and then leaves', async () => {
  await enter('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1')
  await phone.getByText('跳过教程').click()
  await phone.getByText('规则').first().click()
  const sheet = phone.locator('.bottom-sheet')
  await sheet.waitFor()
  await back()
  await sheet.waitFor({ state: 'hidden' })
  // The first step back was used up by the sheet; the page is still open and needs a second one to
  // leave.
  expect(await opened()).toEqual(['/plugins/blind_box/lottery/lottery'])
  await leaves()
})

test('back closes a sheet also for whoever has used nothing but keys, and the window is named after the page', async () => {
  await enter('/pages/goods/goods?id=5002')
  // Focus and Enter instead of a click, so no pointer is involved.
  await phone.getByRole('button', { name: '立即购买' }).focus()
  await page.keyboard.press('Enter')
  // Waits until the sheet itself has the focus, not merely until it can be seen.
  const sheet = phone.locator('.bottom-sheet:focus')
  await sheet.waitFor()
  expect(await page.title()).toBe('星际猫局 星空旅行盲盒挂件 - vexo购')
  await back()
  await sheet.waitFor({ state: 'detached' })
  expect(await opened()).toEqual(['/pages/goods/goods'])
  await leaves()
})

test('on a laptop with a screen to touch, the mouse swipes', async () => {
  const laptop = await browser.newContext({ viewport: { width: 400, height: 812 } })
  // Code that looks for `ontouchstart` now finds a touch screen although the context has only a
  // mouse. It has to be set before the page's scripts run.
  await laptop.addInitScript(() => Object.assign(window, { ontouchstart: null }))
  try {
    const page = await laptop.newPage()
    await page.goto(`${app.url}#/pages/goods/goods?id=5002`)
    const first = page.getByRole('button', { name: '查看第1张图' })
    const { x, y, width, height } = (await first.boundingBox())!
    await page.mouse.move(x + width * 0.8, y + height / 2)
    await page.mouse.down()
    // Moves from 80% to 20% of the picture's width, in several steps so that the page gets moves
    // on the way and not just the end point.
    await page.mouse.move(x + width * 0.2, y + height / 2, { steps: 5 })
    await page.mouse.up()
    await page.getByText('2/4').waitFor()
    // It has been no tap.
    expect(await page.locator('.van-image-preview').count()).toBe(0)
    // A plain click must still open the preview, so the swipe before may not have left clicks
    // switched off.
    await page.getByRole('button', { name: '查看第2张图' }).click()
    await page.locator('.van-image-preview').click()
    await page.locator('.van-image-preview').waitFor({ state: 'detached' })

    // The `?rows` makes it another document; with nothing but a new hash the app would keep
    // running.
    await page.goto(`${app.url}?rows#/pages/index/index`)
    const row = page.locator('.recommend-strip')
    await row.locator('img').nth(3).waitFor()
    await page.getByLabel('关闭').click()
    // The screen has to be out of its resting state before the row is dragged.
    await page.locator('.phone-screen:not(.phone-screen--resting)').waitFor()
    const place = (await row.boundingBox())!
    await page.mouse.move(place.x + 300, place.y + 40)
    await page.mouse.down()
    await page.mouse.move(place.x + 100, place.y + 40, { steps: 5 })
    await page.mouse.up()
    // From 300 to 100 are 200 pixels, and the row has to follow the mouse one to one.
    expect(await row.evaluate(({ scrollLeft }) => scrollLeft)).toBe(200)
    // Letting go over an item must not count as a click that opens it.
    expect(page.url()).toContain('#/pages/index/index')
  } finally {
    await laptop.close()
  }
})

test('on the drawn iPhone a swipe from the left edge goes back', async () => {
  const notices = '/pages/article/article-list/article-list'
  await enter('', { width: 1280, height: 950 })
  await steps(['open', notices])
  await stands([HOME, notices])
  // The mouse is moved in coordinates of the window, so the place of the frame has to be added.
  const { x, y } = (await page.locator('.phone-frame iframe').boundingBox())!
  const swipe = async (to: number) => {
    // Starts 8 pixels from the edge. The path later sinks by 5 pixels, as a finger's does, and
    // still has to count as sideways.
    await page.mouse.move(x + 8, y + 400)
    await page.mouse.down()
    await page.mouse.move(x + to, y + 405, { steps: 8 })
    await page.mouse.up()
  }
  // 52 pixels of way are too few and the page stays; the 212 of the second swipe are enough.
  await swipe(60)
  await stands([HOME, notices])
  await swipe(220)
  await stands([HOME])
})

test.each([300, 700])('an address typed %d ms after the app began to start is the one that opens', async (moment) => {
  // Slows the scripts down so that the app is still starting when the new address is typed.
  await page.route('**/assets/*.js', async (route) => {
    await new Promise((slow) => setTimeout(slow, 150))
    await route.continue()
  })
  await page.goto(app.url + ELSEWHERE, { waitUntil: 'commit' })
  await page.setViewportSize({ width: 375, height: 812 })
  await page.goto(`${app.url}#${one}`, { waitUntil: 'commit' })
  await page.waitForTimeout(moment)
  await type(two)
  const shown = () => page.locator('.web-view').last().getAttribute('src')
  await expect.poll(shown, { timeout: TIMEOUT }).toContain('/two')
  // The page's parameter is encoded, so the slash shows up as `%2F` in the window's address.
  expect(page.url()).toContain(encodeURIComponent('/two'))
})

test('links followed inside an outside page do not get in the way of the app', async () => {
  await enter(one)
  await steps(['open', two])
  const outside = phone.frameLocator('.web-view').last()
  // Following links in a frame adds to the history of the whole window, so the app's back button
  // can't simply go one entry back.
  await outside.getByText('next').click()
  await outside.getByText('next').click()
  await phone.getByLabel('返回').last().click()
  await stands([one])
  await leaves()
})

test('an outside page that leads to our own address gets no app that acts for the person', async () => {
  // The outside address redirects to the app, which would then run inside its own web view.
  await page.route('https://trick.example/**', (route) => route.fulfill({ status: 302, headers: { location: app.url } }))
  await enter(`/pages/web/web?url=${encodeURIComponent('https://trick.example/')}`)
  const inside = phone.frameLocator('.web-view')
  await inside.getByText('请在浏览器中直接打开vexo购').waitFor()
  // The notice alone isn't enough: no page of the app may be there beside it.
  expect(await inside.locator('.page').count()).toBe(0)
})

test("an address of ours never shows somebody else's page in the phone", async () => {
  await page.goto(app.url + ELSEWHERE, { waitUntil: 'commit' })
  await page.setViewportSize({ width: 1280, height: 950 })
  // `app.url` ends with a slash, so the path begins with two. Taken over as a relative address,
  // `//outside.example/` would name another host.
  await page.goto(`${app.url}/outside.example/`, { waitUntil: 'commit' })
  const src = await page.locator('.phone-frame iframe').getAttribute('src')
  // Resolves the source as the browser does, so a source that begins with two slashes would show
  // up as a foreign origin.
  expect(new URL(src!, app.url).origin).toBe(new URL(app.url).origin)
})

test('switching the phone keeps the pages, and the app sees the other phone', async () => {
  await enter(one, { width: 1280, height: 950 })
  await steps(['open', two])
  await page.getByText('Android').click()
  await stands([one, two])
  const statusBar = () => phone.locator('.status-bar').evaluate((element) => element.clientHeight)
  // 24 is the height of the Android status bar, measured inside the app, so it shows that the app
  // itself knows of the switch.
  await expect.poll(statusBar, { timeout: TIMEOUT }).toBe(24)
  await reload()
  await expect.poll(statusBar, { timeout: TIMEOUT }).toBe(24)
  await back()
  await stands([one])
  // The choice has to hold on the earlier page too, although that one was opened before the
  // switch.
  await reload()
  await expect.poll(statusBar, { timeout: TIMEOUT }).toBe(24)
})

test('a low window shows the whole phone, a window made narrow becomes the phone', async () => {
  await enter(one, { width: 1366, height: 650 })
  const frame = await page.locator('.phone-frame').boundingBox()
  expect(frame?.y).toBeGreaterThanOrEqual(0)
  expect(frame!.y + frame!.height).toBeLessThan(650)
  // The frame is drawn smaller to fit the 650 pixels, but inside it the app still measures a full
  // phone.
  expect(await phone.locator('body').evaluate(() => [innerWidth, innerHeight])).toEqual([375, 812])
  await page.setViewportSize({ width: 375, height: 812 })
  // `enter` pointed `phone` at the frame; in the narrow window the app is looked for in the window
  // itself.
  phone = page
  await stands([one])
})

test('a phone shows the app however it is held, unfolded or zoomed in, with what was typed before', async () => {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, hasTouch: true, isMobile: true })
  const held = await context.newPage()
  held.setDefaultTimeout(TIMEOUT)
  await held.goto(`${app.url}#/pages/search/search`)
  const field = held.getByRole('searchbox').or(held.getByRole('textbox')).first()
  await field.fill('云朵兔')
  const letters = () => field.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize))
  const upright = await letters()
  // A phone on its side, a wider one and an unfolded one, one after the other without a reload, so
  // the typed text has to survive.
  for (const [width, height] of [
    [812, 375],
    [717, 512],
    [884, 1104],
  ]) {
    await held.setViewportSize({ width, height })
    const column = (await held.locator('.phone-screen').boundingBox())!
    expect(column.width).toBeLessThanOrEqual(500)
    // The column stands in the middle: one of 500 in a window of 812 would begin at 156.
    expect(column.x).toBeCloseTo((width - column.width) / 2, 0)
    // Letters grow with the column and not with the window: at a width of 500 they are 500 / 375,
    // or a third, larger than upright.
    expect(await letters()).toBeCloseTo((upright * column.width) / 375, 0)
    expect(await field.inputValue()).toBe('云朵兔')
  }
  await held.reload()
  await held.locator(RUNNING).first().waitFor()
  // The window is 884 wide by now, yet on a real phone no second phone may be drawn around the
  // app.
  expect(await held.locator('.phone-frame').count()).toBe(0)
  // Half the size of the first window, as when zoomed in twofold. The letters may shrink a little
  // but not by half, or zooming would gain nothing.
  await held.setViewportSize({ width: 188, height: 406 })
  expect(await letters()).toBeGreaterThan(upright * 0.7)
  await context.close()
})

test('a login lasts until the person ends it, however often the app starts', async () => {
  await enter('/pages/user-center/one-login/index')
  await phone.getByLabel('同意协议').click()
  await phone.getByText('本机号码登录').click()
  await phone.getByText('本机号码一键登录').click()
  await expect.poll(() => page.url(), { timeout: TIMEOUT }).toContain('/pages/index/index')
  // Passes through another document on the way, so the app starts anew and has to find the login
  // again.
  await enter('/pages/user-center/user-center')
  await phone.getByText('盲盒收藏家').first().waitFor()
  await page.evaluate(() => localStorage.clear())
  await reload()
  await phone.locator(RUNNING).first().waitFor()
  expect(await phone.getByText('盲盒收藏家').count()).toBe(0)
})

/** A new window, logged in, and how its buttons are tapped. */
async function logIn(context: BrowserContext) {
  const window = await context.newPage()
  window.setDefaultTimeout(TIMEOUT)
  // Takes the last button of that name, because pages below the top one stay in the document.
  const tap = (name: string) => window.getByRole('button', { name }).last().click()
  await window.goto(`${app.url}#/pages/user-center/one-login/index`)
  await window.getByLabel('同意协议').click()
  await tap('本机号码登录')
  await tap('本机号码一键登录')
  await expect.poll(() => window.url(), { timeout: TIMEOUT }).toContain('/pages/index/index')
  return [window, tap] as const
}

test('what is drawn in one window is told there, also after a reload, and by another one once that is closed', async () => {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  // Set on the context, so it holds for both windows and is there before their scripts run.
  await context.addInitScript(() => localStorage.setItem('vexo:newcomer_tips', 'false'))
  const [drawing, tap] = await logIn(context)
  const other = await context.newPage()
  other.setDefaultTimeout(TIMEOUT)
  const news = other.getByText('您之前购买的盲盒已有结果')
  /** Whoever has begun something hears what came of it when they come to a page. */
  const goesOn = async (id: number) => {
    await other.goto(`${app.url}?${id}#/pages/article/article-list/article-list`)
    // Waits until the requests are over; a count of 0 taken earlier would prove nothing.
    await other.waitForLoadState('networkidle')
  }
  const isDrawn = new Promise<void>((drawn) => {
    // The request does reach the server, so the draw takes place, but its answer is never passed
    // on to the window.
    const neverAnswers = (route: Route) => route.fetch().then(() => drawn())
    void context.route(/order\/pay/, neverAnswers, { times: 1 })
  })
  await drawing.goto(`${app.url}?draw#/plugins/blind_box/lottery/lottery?series_id=1&box_id=1`)
  await drawing.getByText('岚×1').first().click()
  await drawing.getByLabel('同意协议').last().click()
  await tap('立即兑换')
  await isDrawn
  // The window that draws is still open and waiting, so the other one has to keep quiet.
  await goesOn(1)
  expect(await news.count()).toBe(0)

  // After the reload the same window finds the result by itself, and the other still has nothing
  // to tell.
  await drawing.reload()
  await drawing.getByText('恭喜获得').waitFor()
  await goesOn(2)
  expect(await news.count()).toBe(0)

  await drawing.close()
  await goesOn(3)
  await news.waitFor()
  await context.close()
})

test('a phone in New York whose clock is three hours behind buys what is on sale in the shop', async () => {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, timezoneId: 'America/New_York' })
  await context.addInitScript(() => {
    const { now } = Date
    // Keeps the real clock and takes off 3 * 3,600,000 = 10,800,000 ms. It is installed before
    // `logIn` opens the window, so the login already runs with the wrong time.
    Date.now = () => now() - 3 * 3_600_000
  })
  const [buyer, tap] = await logIn(context)
  await buyer.evaluate(() => void (location.hash = '/plugins/flashSale/index/index'))
  await buyer.getByText('距结束').first().click()
  await tap('去抢购')
  await tap('确认订单')
  await tap('确定')
  await expect.poll(() => buyer.url(), { timeout: TIMEOUT }).toContain('/pages/order/index/index')
  await context.close()
})

test('a phone that is too old for the app reads so, and asks for nothing', async () => {
  const old = await browser.newPage({ viewport: { width: 375, height: 812 }, isMobile: true, hasTouch: true })
  // Answers no to whatever the app asks about CSS, which makes a current browser pass for an old
  // one.
  await old.addInitScript(() => (CSS.supports = () => false))
  const asked: string[] = []
  old.on('request', (request) => asked.push(request.resourceType()))
  await old.goto(app.url, { waitUntil: 'networkidle' })
  // The `s` flag lets the dot run across line breaks, since the versions may stand in a later line
  // than the opening words.
  expect(await old.locator('body').innerText()).toMatch(/^手机系统版本太低.*iOS 16 或 Chrome 105/s)
  expect(asked).not.toContain('fetch')
  await old.close()
})

test('our own looks stand above those of the parts that we build with', async () => {
  await enter('/pages/index/index')
  const dialog = phone.locator('.dialog-frame').first()
  // Vant would move it.
  expect(await dialog.evaluate((element) => getComputedStyle(element).transform)).toBe('none')
})

test('the entry page is light enough for a phone on the move', async () => {
  // A window with a mouse also fetches what turns that into a finger.
  const mobile = await browser.newPage({ viewport: { width: 375, height: 812 }, isMobile: true, hasTouch: true })
  await mobile.goto(app.url)
  await mobile.locator('.recommend-item').first().waitFor()
  await mobile.waitForLoadState('networkidle')
  const weight = await app.scriptWeight(mobile)
  await mobile.close()
  // A measurement that caught no scripts at all would otherwise pass as light.
  expect(weight).toBeGreaterThan(0)
  expect(weight).toBeLessThan(90_000)
})

test('the document is light too, and not sent again unchanged', async () => {
  const { headers } = await fetch(app.url)
  expect(headers.get('content-encoding')).toBe('gzip')
  // With gzip the length is that of the compressed bytes, so the limit is for what travels and not
  // for the text itself.
  expect(Number(headers.get('content-length'))).toBeLessThan(25_000)
  // Sends the tag of the first answer back; 304 means that the document is not sent again.
  const again = await fetch(app.url, { headers: { 'If-None-Match': headers.get('etag')! } })
  expect(again.status).toBe(304)
})

test.each([
  ['the login it had', 'first', 1],
  ['another login', 'second', 2],
])(
  'the entry page stands before its code has come; an app that starts with %s asks only for what is not there',
  async (_, login, times) => {
    // The token is stored as JSON, hence the quotation marks inside the string.
    const logInAs = (token: string) =>
      page.evaluate((stored) => localStorage.setItem('vexo:_USER_ACCESS_TOKEN', stored), `"${token}"`)
    await enter(one)
    await logInAs('first')
    let arrive = () => {}
    // The executor runs at once, so `arrive` is the real function before anything can call it.
    const arrival = new Promise<void>((resolve) => (arrive = resolve))
    // Holds the scripts back until `arrive`, so what happens before that is the work of the
    // document alone.
    await page.route('**/assets/*.js', async (route) => {
      await arrival
      await route.continue()
    })
    const asked: string[] = []
    page.on('request', (request) => {
      // Notes under which login the goods were asked for, not merely how often.
      if (request.url().includes('vexo_shopping_market/cate')) asked.push(request.headers()['x-access-token'])
    })
    await page.goto(app.url + ELSEWHERE, { waitUntil: 'commit' })
    await page.goto(app.url, { waitUntil: 'commit' })
    await phone.getByText('请输入商品名').waitFor()
    await expect.poll(() => asked).toEqual(['first'])
    expect(await phone.locator(RUNNING).count()).toBe(0)

    // Changes the login between the early request and the start of the app, the moment in which an
    // answer can get out of date.
    await logInAs(login)
    arrive()
    await phone.getByText('云朵兔').first().waitFor()
    // With the same login the early answer is used and one request is enough; another login has to
    // ask again, which makes it first and second.
    expect(asked).toEqual(['first', login].slice(0, times))
  },
)

test('pages that could not be fetched open once the network is back', async () => {
  const offline = (is: boolean) => page.context().setOffline(is)
  await enter()
  await offline(true)
  await steps(['open', two])
  await phone.getByText('请检查网络').waitFor()
  // The page that failed has not entered the stack or the address, so it can simply be opened
  // again.
  await stands([HOME])
  await offline(false)
  await steps(['open', two])
  await phone.locator('.web-view').waitFor()
  await stands([HOME, two])

  await offline(true)
  // Here the failed page offers a retry in its own place, and after it the page stands on top of
  // the others.
  await steps(['open', '/pages/disabled/disabled'])
  await phone.getByText('页面没有打开').waitFor()
  await offline(false)
  const retry = phone.getByText('重试', { exact: true })
  await retry.click()
  await retry.waitFor({ state: 'detached' })
  await stands([HOME, two, '/pages/disabled/disabled'])
})

test('pictures that got lost come by themselves', async () => {
  await enter(one)
  const pictures = `${app.url}img/**`
  await page.route(pictures, (route) => route.abort())
  // The home is opened only now, over an outside page, so its pictures are first asked for while
  // they can't be had.
  await steps(['open', HOME])
  const picture = phone.locator('.app-image').first()
  await expect.poll(() => picture.getAttribute('class'), { timeout: TIMEOUT }).toContain('broken')
  await page.unroute(pictures)
  // Nobody taps or reloads in between: the pictures have to try again by themselves.
  await expect.poll(() => picture.getAttribute('class'), { timeout: TIMEOUT }).toContain('shown')
})

/** A draw page that nobody has touched yet: only its own code is here. */
async function enterDraw() {
  const draw = '/plugins/blind_box/lottery/lottery?series_id=1&box_id=1'
  await page.goto(app.url + ELSEWHERE)
  // Storage belongs to the origin, so a document from there has to be open, and the tips must be
  // off before the app starts.
  await page.evaluate(() => localStorage.setItem('vexo:newcomer_tips', 'false'))
  await enter(draw)
  await phone.getByText('岚×1').first().waitFor()
  return draw
}

test('what a tap opens comes with the network, however early the tap was', async () => {
  await enterDraw()
  await page.context().setOffline(true)
  await phone.getByText('岚×1').first().click()
  // Who has just heard that the network is gone isn't told again.
  await phone.getByText(/请检查网络|网络开了会儿小差/).waitFor()
  await page.context().setOffline(false)
  // Nobody is logged in, so the tap, once its code is there, ends at the login prompt. It isn't
  // repeated here.
  await phone.getByText('立即登录').waitFor()
})

test('when a new release has taken the code away, the app says so, and starts anew on the same page', async () => {
  const draw = await enterDraw()
  // Whatever the page itself still fetches would be missed before anybody taps.
  await page.waitForLoadState('networkidle')
  // Answers 404 for the built files, as a server does that no longer has the old ones; the page
  // already open keeps running.
  await page.route('**/assets/*', (route) => route.fulfill({ status: 404 }))
  await phone.getByText('分享').first().click()
  const start = phone.getByText('重新打开', { exact: true })
  await start.waitFor()
  // Has to come before the tap on the button, or the new start would miss its files as well.
  await page.unroute('**/assets/*')
  await start.click()
  await start.waitFor({ state: 'detached' })
  await stands([draw])
  // The same tap that failed before now has to work, which shows that the new start brought the
  // code.
  await phone.getByText('分享').first().click()
  await phone.getByText('发送给朋友').waitFor()
})
