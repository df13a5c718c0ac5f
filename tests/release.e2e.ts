/*
 * Runs the built release in a real Chromium, the way it would lie on its hosts. One local server
 * gives out the files with their policy; another plays the API and image hosts, passing requests
 * on to the service of the built app. Browser, servers and a copy of the release are set up once
 * for the whole run. On top of them the tests draw with and without a native shell, lose a script,
 * pretend to be an old phone, and at last lay a second release over the first.
 */
import { once } from 'node:events'
import { cp, mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { createServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { builtApp, serveBuiltApp } from '../scripts/built-app.js'
import { installedChromium } from '../scripts/ready.js'
import type { Shared, Shell } from '../src/kit/shell'

const API = 'http://api.example.com'
const IMAGES = 'http://img.example.com'
/**
 * These are built into the app. The last test builds again with the same values but one, so that
 * the two releases differ in little.
 */
const settings = {
  VITE_API_ROOT: `${API}/web/index.php?_mall_id=1`,
  VITE_API_ROOT_NEW: `${API}/api/`,
  VITE_IMAGE_HOST: `${IMAGES}/img/`,
  VITE_PARTNER_IMAGE_HOST: `${IMAGES}/img/`,
  VITE_PRIVACY_PAGE: `${API}/site/privacy.html`,
  VITE_USER_AGREEMENT: `${API}/site/agreement.html`,
  VITE_WALLET_PAGE: `${API}/site/wallet.html`,
  VITE_DOWNLOAD_PAGE: `${API}/site/download.html`,
  VITE_APP_STORE_URL: `${API}/site/app`,
  VITE_PARTNER_SHOP_LOGIN: `${API}/site/partner/api/login/thirdLogin`,
  VITE_ALI_AUTH: `${API}/web`,
  VITE_OWN_DOMAIN: 'www.example.com',
  VITE_WECHAT_APP_ID: 'wx0123456789abcdef',
  VITE_ALI_AUTH_APPID: '2021001234567890',
}

/** What RELEASING.md asks of the servers. */
const ASKED_HEADERS =
  'Content-Type, X-App-Platform, X-App-Version, X-Device, X-Access-Token, X-Attempt, X-Attempt-Age, X-Recall, X-Peek, X-Total, X-Parts'
/**
 * The app is on another origin than the API, so the browser wants these before it sends such
 * headers. Without Expose-Headers, scripts could not read Date.
 */
const welcome = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': ASKED_HEADERS,
  'Access-Control-Expose-Headers': 'Date',
}

/** And of the app's own host, whichever release lies there. */
const POLICY = [
  "default-src 'none'; base-uri 'none'; frame-ancestors 'self'; form-action 'self' https:; frame-src 'self' https:",
  "script-src 'self' 'unsafe-inline'; style-src 'self' 'unsafe-inline'; font-src 'self' data:",
  `img-src 'self' data: blob: ${IMAGES}; media-src 'self' blob: ${IMAGES}`,
  `connect-src 'self' data: blob: ${API} ${IMAGES}`,
].join('; ')

/**
 * The release as it was built, with its service behind it. The tests serve a copy, so this folder
 * stays as it is.
 */
let shop: Awaited<ReturnType<typeof serveBuiltApp>>
/** What lies on the app's own host: this release, and whatever was left of others. */
let site: string
let files: Server
let servers: Server
let browser: Browser
let address: string
/** The hosts that were asked, and whether they were told who somebody is. */
const asked = new Map<string, boolean>()

async function listen(answer: RequestListener): Promise<Server> {
  const server = createServer(answer)
  // Port 0 lets the system choose a free one, which is known once the server listens.
  await once(server.listen(0, 'localhost'), 'listening')
  return server
}
const portOf = (server: Server) => (server.address() as AddressInfo).port

const types: Record<string, string> = { js: 'text/javascript', css: 'text/css', html: 'text/html' }

/** Nothing but the files of the release. */
const giveFile: RequestListener = async ({ url = '' }, response) => {
  // The query is cut off first, so "/?draw" becomes "/" and then "/index.html".
  const path = url.split('?')[0].replace(/\/$/, '/index.html')
  // A missing file gives undefined and so a 404, as a plain host would answer, rather than some
  // page in its place.
  const file = await readFile(join(site, path)).catch(() => undefined)
  if (!file) return void response.writeHead(404).end()
  const type = types[path.split('.').at(-1)!] ?? 'text/plain'
  response.writeHead(200, { 'Content-Type': type, 'Content-Security-Policy': POLICY }).end(file)
}

/** The local service as servers at addresses of their own, which they write out in their answers. */
const serve: RequestListener = async (request, response) => {
  const { method, url = '', headers } = request
  // The browser's preflight is answered here and goes no further. It also stays out of the notes
  // on who was asked.
  if (method === 'OPTIONS') return void response.writeHead(204, welcome).end()
  const host = headers.host!
  // Once a host has been sent a token its entry stays true, however many requests without one
  // follow.
  asked.set(host, asked.get(host) || 'x-access-token' in headers)
  const sent = await buffer(request)
  // Of the request's headers just its content type and the app's own go on; Host, for one, belongs
  // to this server and not to the service.
  const told = Object.entries(headers).filter(([name]) => /^(content-type|x-)/.test(name)) as [string, string][]
  const answer = await fetch(new URL(url, shop.url), {
    method,
    headers: told,
    body: method === 'POST' ? sent : undefined,
  })
  const type = answer.headers.get('Content-Type') ?? ''
  let body = Buffer.from(await answer.arrayBuffer())
  if (type.includes('json')) body = Buffer.from(body.toString().replaceAll('"/img/', `"${IMAGES}/img/`))
  // Pictures can be shown, but not drawn anew.
  const more = `http://${host}` === API ? welcome : {}
  // Few headers are passed on. fetch has already undone any compression, so the service's
  // Content-Encoding and length need not fit this body.
  response.writeHead(answer.status, { 'Content-Type': type, Date: answer.headers.get('Date') ?? '', ...more }).end(body)
}

beforeAll(async () => {
  shop = await serveBuiltApp(settings)
  // A folder of its own, since the last test writes another release into it.
  site = await mkdtemp(join(tmpdir(), 'release-'))
  await cp(shop.folder, site, { recursive: true })
  ;[files, servers] = await Promise.all([listen(giveFile), listen(serve)])
  address = `http://localhost:${portOf(files)}/`
  browser = await chromium.launch({
    executablePath: installedChromium(),
    args: [`--host-resolver-rules=MAP *.example.com localhost:${portOf(servers)}`],
  })
})
afterAll(async () => {
  // Closed first, so that no page goes on asking servers that are about to stop.
  await browser.close()
  files.close()
  servers.close()
  shop.close()
  await rm(site, { recursive: true })
})

/** A phone on which somebody logs in and asks for one draw, paid with money alone. */
async function draw(options: BrowserContextOptions = {}, shell?: () => void): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, ...options })
  context.setDefaultTimeout(10_000)
  // Runs before the app's own scripts in every document of this context, so the app finds the
  // value at its start.
  await context.addInitScript(() => localStorage.setItem('vexo:newcomer_tips', 'false'))
  if (shell) await context.addInitScript(shell)
  const page = await context.newPage()
  await page.goto(`${address}#/pages/user-center/password-login/index`)
  await page.getByPlaceholder('请输入手机号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('vexo123')
  await page.getByLabel('同意协议').click()
  await page.getByRole('button', { name: '立即登录' }).click()
  // Login goes on after the click. Leaving too early could open the lottery for somebody not yet
  // logged in.
  await expect.poll(() => page.url(), { timeout: 10_000 }).not.toContain('login')
  // With nothing but the hash changed, the document would stay. The added "?draw" makes the
  // browser load it anew, so the app starts afresh and has to find the login again.
  await page.goto(`${address}?draw#/plugins/blind_box/lottery/lottery?series_id=1&box_id=1`)
  await page.getByText('岚×1').first().click()
  await page.getByText('积分：').click()
  // Points would lower the sum; without them the whole price goes through the cashier.
  await page.getByText('不使用积分').click()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByLabel('同意协议').last().click()
  await page.getByRole('button', { name: '立即支付' }).click()
  return page
}

/** Written from `src/kit/shell.ts` alone. What it was told stands in `toldToShell`. */
function bringShell() {
  const told = { messagesFor: '', shared: [] as Shared[], hasQuit: false }
  async function ask<T>(service: string, body: object = {}): Promise<T> {
    const answer = await fetch(`http://api.example.com/phone/${service}`, { method: 'POST', body: JSON.stringify(body) })
    return answer.json()
  }
  const shell: Shell = {
    identity: {
      platform: 'android',
      deviceBrand: 'Pixel',
      system: 'Android 16',
      version: '5.1.33',
      statusBarHeight: 30,
      safeAreaBottom: 0,
    },
    cashier: { requestPayment: ({ provider, orderInfo }) => ask('pay', { provider, order: orderInfo }) },
    logins: {
      providers: async () => ['weixin'],
      authorize: async (provider) => (await ask<{ code: string }>('account', { provider, fresh: true })).code,
      async identify({ url }) {
        // The address of the page is itself a parameter of the given address, so it is unpacked
        // first. With user_id=12 in the inner one, "12" is sent to the service.
        const page = new URL(new URL(url).searchParams.get('url')!)
        const user_id = /user_id=(\d+)/.exec(page.href)?.[1]
        return (await ask<{ code: string }>('identity', { user_id })).code
      },
    },
    device: { quit: () => void (told.hasQuit = true) },
    push: { bindAlias: (userId) => void (told.messagesFor = userId) },
    sharing: {
      async share(content) {
        told.shared.push(content)
        // The first share is broken off as if the person had cancelled, the later ones go through.
        // It is noted before that, so both are counted.
        if (told.shared.length === 1) throw { errMsg: 'share:fail cancel' }
      },
    },
  }
  // The app looks for the shell under vexoPhone; toldToShell lets the tests read what it was told.
  Object.assign(globalThis, { vexoPhone: shell, toldToShell: told })
  // Nobody uses the value in the page, but the test below takes the type of its notes from here.
  return told
}

test("a native shell's cashier takes the money for a draw", async () => {
  const page = await draw({}, bringShell)
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await page.getByText('恭喜获得').waitFor()
  // Just these two hosts may have been asked, and the one for images must not have been told who
  // somebody is.
  expect(Object.fromEntries(asked)).toEqual({ 'api.example.com': true, 'img.example.com': false })
  await page.context().close()
})

test('somebody new logs in through a shell, proves who they are, draws, pays, shares and logs out', async () => {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, hasTouch: true })
  context.setDefaultTimeout(10_000)
  await context.addInitScript(() => localStorage.setItem('vexo:newcomer_tips', 'false'))
  await context.addInitScript(bringShell)
  const page = await context.newPage()
  // Covered pages stay in the document, below the one in front.
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).last().click()
  const agree = () => page.getByLabel('同意协议').last().click()
  // The notes live in the document. They can be read as long as it stays, and begin anew with each
  // real load.
  const told = (): Promise<ReturnType<typeof bringShell>> => page.evaluate(() => (globalThis as any).toldToShell)

  await page.goto(`${address}#/pages/user-center/one-login/index`)
  await agree()
  await tap('微信号登录')
  await tap('允许')
  await page.getByPlaceholder('输入手机号').fill('13912345678')
  await tap('获取验证码')
  await page.getByPlaceholder('输入验证码').fill('123456')
  await tap('确认')
  await page.getByText('新人见面礼').waitFor()
  await tap('关闭')
  // After the login the shell must have been given a user id, made of digits.
  expect((await told()).messagesFor).toMatch(/^\d+$/)

  await page.goto(`${address}?draw#/plugins/blind_box/lottery/lottery?series_id=1&box_id=1`)
  await page.getByText('岚×1').first().click()
  await agree()
  await tap('立即支付')
  await tap('支付')
  // Paying is held up for somebody who has not proved who they are, so the order is paid in a
  // second attempt further down.
  await tap('去认证')
  await page.getByPlaceholder('请输入真实姓名').fill('南小新')
  await page.getByPlaceholder('请输入身份证号').fill('11010119900307123X')
  await agree()
  await tap('同意授权并提交')
  await page.getByText('实名认证完成，去消费').waitFor()
  await tap('确定')
  await tap('立即支付')
  await tap('支付')
  await page.getByText('恭喜获得').waitFor()
  await tap('收下')

  const messages = page.getByRole('alert')
  for (const times of [1, 2]) {
    // A message from before must be gone, or it would be taken for one about sharing.
    await messages.waitFor({ state: 'detached' })
    await tap('分享')
    // The first round is the cancelled share, the second one succeeds. Neither may leave an alert,
    // which is checked after the loop.
    await expect.poll(async () => (await told()).shared.length).toBe(times)
  }
  expect(await messages.count()).toBe(0)
  expect((await told()).shared[0].href).toContain(`${address}#/plugins/blind_box/lottery/lottery?series_id=1`)

  // Set from inside, the hash changes the page of the app without loading the document again.
  await page.evaluate(() => (location.hash = '#/plugins/set_up/index'))
  await tap('退出登录')
  await tap('确定')
  await expect.poll(async () => (await told()).messagesFor).toBe('')

  // Another query again loads the document, so hasQuit starts as false.
  await page.goto(`${address}?home`)
  await page.getByRole('button', { name: '抽赏' }).last().click()
  await page.waitForURL(/pages\/index\/index/)
  // The app may answer a step back without loading anything, so nothing more than the change of
  // address is awaited.
  await page.goBack({ waitUntil: 'commit' })
  await expect.poll(async () => (await told()).hasQuit).toBe(true)
  await context.close()
})

test('an old version in an iPhone shell leads to the store, also where the shell opens nothing itself', async () => {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  await page.addInitScript(() => {
    const identity = { platform: 'ios', deviceBrand: 'Apple', system: 'iOS 18.2', version: '5.1.0', statusBarHeight: 44 } as const
    // An identity is all that this shell has. The app must therefore find its own way to the
    // store.
    Object.assign(globalThis, { vexoPhone: { identity: { ...identity, safeAreaBottom: 34 } } satisfies Shell })
  })
  await page.goto(address)
  await page.getByText('当前App有版本更新').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  // The document itself has to go there, as no shell takes the address.
  await page.waitForURL(settings.VITE_APP_STORE_URL)
  await page.close()
})

test('a browser has the newest version, also with a phone drawn around the app', async () => {
  const page = await browser.newPage({ viewport: { width: 1280, height: 950 } })
  // Would be newer than any version the app could have here, so a browser that asked would be
  // offered an update.
  const answer = { json: { code: 0, data: { version: '9.0.0' } }, headers: welcome }
  let offers = 0
  await page.route(/integral.*version/, (route) => route.fulfill(answer).then(() => offers++))
  await page.goto(address)
  // On a wide screen the app runs in a frame inside the drawn phone, so its texts have to be
  // looked for there.
  await page.frameLocator('iframe').getByText('云朵兔').first().waitFor()
  // That something doesn't happen can't be waited for; a second gives a late question its chance.
  await page.waitForTimeout(1000)
  expect(offers).toBe(0)
  await page.close()
})

test('without a shell people read that paying needs the app, and share a link', async () => {
  // Names a phone, so that the app is shown as on one, although no shell is there.
  const userAgent = 'Mozilla/5.0 (Linux; Android 14; K) AppleWebKit/537.36 Chrome/140.0.0.0 Mobile Safari/537.36'
  const page = await draw({ userAgent, permissions: ['clipboard-read', 'clipboard-write'] })
  await page.getByRole('alertdialog').getByText('请在vexo购App中付款').waitFor()
  await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).click()
  await page.goBack({ waitUntil: 'commit' })
  await page.getByRole('button', { name: '分享' }).first().click()
  await page.getByText('复制链接').click()
  await page.getByText('链接已复制').waitFor()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(
    `${address}#/plugins/blind_box/lottery/lottery?series_id=1`,
  )
  // The bar belongs to a phone's shell; a browser brings its own.
  expect(await page.locator('.status-bar').count()).toBe(0)
  await page.context().close()
})

test('where the first script does not come, the document says so, and asks for it again', async () => {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  // Fails just once, so that the tap on the message below gets the script.
  await page.route('**/assets/index-*.js', (route) => route.abort(), { times: 1 })
  await page.goto(address)
  await page.getByText('请检查网络后点这里重试').click()
  await page.getByText('云朵兔').first().waitFor()

  // One that the browser brings along, and that nobody here needs.
  await page.evaluate(
    () =>
      new Promise((lost) => {
        // The release has no such file, so the server answers 404 and onerror ends the wait. The
        // goods must still be there afterwards: a foreign script that fails is no reason to show
        // the message from above.
        const script = Object.assign(document.createElement('script'), { src: 'bridge.js', onerror: lost })
        document.head.append(script)
      }),
  )
  expect(await page.getByText('云朵兔').count()).toBeGreaterThan(0)
  await page.close()
})

test('the same policy lets in the scripts of phones without import maps', async () => {
  const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
  // Put in place before the page's first script, which then takes this browser for one without
  // import maps.
  await page.addInitScript(() => (HTMLScriptElement.supports = () => false))
  // Waiting begins before the page is opened, or the answer could be missed. The pattern fits
  // index-a-b.js but not index-a.js, the usual first script.
  const entry = page.waitForResponse(/\/index-\w+-\w+\.js$/)
  await page.goto(address)
  expect((await entry).status()).toBe(200)
  await page.getByText('云朵兔').first().waitFor()
  await page.close()
})

test('a release holds one page, and the licences of what it is made of', async () => {
  const names = await readdir(shop.folder)
  expect(names.sort()).toEqual(['assets', 'importmap.json', 'index.html', 'licences.md'])
  expect((await readdir(join(shop.folder, 'assets'))).filter((name) => name.endsWith('.map'))).toEqual([])
  // Source maps lie in a folder beside the release, so that they can be kept without being served.
  expect((await readdir(`${shop.folder}-maps`)).length).toBeGreaterThan(100)
})

test(
  'the next release opens with the same headers, and whoever has the last one open goes on',
  { timeout: 240_000 },
  async () => {
    const open = async () => {
      const page = await browser.newPage({ viewport: { width: 375, height: 812 } })
      await page.goto(address)
      await page.getByText('云朵兔').first().waitFor()
      return page
    }
    const before = await readFile(join(site, 'index.html'), 'utf8')
    // Has to be open before the files change, as it stands for somebody in the middle of a visit.
    const last = await open()
    // The "./" leads to the same pictures, yet it changes the text of the built code. So the
    // second release differs from the first without behaving differently.
    const next = await builtApp({ ...process.env, ...settings, VITE_IMAGE_HOST: `${IMAGES}/img/./` })
    // What hasn't changed stays with the phones. Names with a "-" belong to the copies for old ones, and to the first script.
    const kept = await readdir(join(site, 'assets'))
    const fetched = (await readdir(join(next, 'app/assets'))).filter((name) => !name.includes('-') && !kept.includes(name))
    // One changed setting may renew the few files that contain it, but not the names of those that
    // don't.
    expect(fetched.length).toBeLessThan(5)
    // Copied over the old files without clearing them: the page still open may yet ask for code
    // under the old names.
    await cp(join(next, 'app'), site, { recursive: true })
    expect(await readFile(join(site, 'index.html'), 'utf8')).not.toBe(before)
    const fresh = await open()
    for (const page of [last, fresh]) {
      // Neither page has shown the login so far. The older one has to get its code from what was
      // left of its own release.
      await page.evaluate(() => (location.hash = '#/pages/user-center/password-login/index'))
      await page.getByPlaceholder('请输入手机号').waitFor()
      await page.close()
    }
  },
)
