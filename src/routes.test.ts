/*
 * Holds the route table against the page files on disk and against the source text of the app and
 * its service. One glob yields file names only, from which missing routes show; another loads
 * sources as raw strings, which regular expressions search for links to pages and for addresses
 * that lead nowhere. What is known to have no link or no page stands in sorted lists, compared
 * exactly, so a list must change together with the code. The last cases look at windows after
 * merging.
 */
import { expect, test } from 'vitest'
import { globalStyle } from './entry-route'
import { routes } from './routes'

/**
 * The route's own window is spread last and so wins over the global style. A path without a route
 * yields the global style alone.
 */
const windowOf = (path: string) => ({ ...globalStyle, ...routes.find((route) => route.path === path)?.window })

test('every screen has its route, and every page its screen', () => {
  const paths = routes.map((route) => route.path)
  expect(new Set(paths).size).toBe(paths.length)
  const files = Object.keys(import.meta.glob(['./pages/**/[a-z]*.vue', './plugins/**/[a-z]*.vue']))
  // Cuts the leading dot and ".vue": "./pages/web/web.vue" becomes "/pages/web/web".
  expect(files.map((file) => file.slice(1, -4)).filter((path) => !paths.includes(path))).toEqual([])
  expect(routes.filter((route) => route.meta.isQuit).map((route) => route.path)).toEqual(['/pages/home/index'])
})

/**
 * The route table is left out because it writes full paths itself, which would count as links to
 * those pages.
 */
const sources = import.meta.glob<string>(
  ['./**/*.{ts,vue}', '../service/**/*.ts', '!../service/endpoints/app_admin/**', '!./routes.ts', '!../**/*.{test,visit}.ts'],
  {
    query: '?raw',
    import: 'default',
    eager: true,
  },
)

/** Frames and places without anything of their own: they show what a link, a shell or another page hands them. */
const wayless = [
  '/app-upgrade/popup',
  '/pages/balance/pay-view',
  '/pages/order-submit/vip-card',
  '/pages/user-center/message-detail/message-detail',
  '/pages/web/pay',
  '/plugins/blind_box/lottery-result/lottery-result',
  '/plugins/home/index/index',
  '/plugins/invite_new/activity-rule/index',
  '/plugins/outWeb/index',
]

test('every page has a way to it: a link in the app, or an entry that the service sends', () => {
  const isNamed = (path: string) => {
    // Keeps the last two parts, or three around an "index" folder: "/plugins/home/index/index"
    // gives "home/index/index", since "index/index" would fit many pages.
    const [end] = /[^/]+\/(?:index\/)?[^/]+$/.exec(path) ?? []
    // Some pages open their neighbours by a part of the path.
    const link = new RegExp(`(?:${end}|open\\(.*[.}]/${path.split('/').at(-1)})(?![\\w/-])`)
    return Object.entries(sources).some(([file, text]) => file !== `.${path}.vue` && link.test(text))
  }
  const alone = routes.map(({ path }) => path).filter((path) => !isNamed(path))
  // Fails both when a page loses its last link and when a listed one gains a link.
  expect(alone.toSorted()).toEqual(wayless)
})

/** They belong to packages that the app comes without, or to a mini program. */
const elsewhere = [
  '/pages/live/index',
  '/plugins/community/order-detail/order-detail',
  '/plugins/market/index/index',
  '/plugins/market/resell/index',
  '/plugins/vip_card/index/index',
]

test('every address that is written somewhere leads to a page', () => {
  const paths = routes.map(({ path }) => path)
  // An address may stop at a folder: "/pages/order" is known through "/pages/order/index/index".
  const isKnown = (address: string) => paths.some((path) => path === address || path.startsWith(`${address}/`))
  // The lookbehind passes over import paths such as "./pages/" or "@/pages/"; the lookahead drops
  // file names and addresses that go on with a computed part.
  const written = Object.values(sources).flatMap((text) =>
    [...text.matchAll(/(?<![\w.@$}*)-])\/?((?:pages|plugins)\/[\w/-]+)(?![\w/-]*[.*$])/g)].map(([, path]) => `/${path}`),
  )
  expect([...new Set(written.filter((path) => !isKnown(path)))].toSorted()).toEqual(elsewhere)
})

test.each([
  [
    '/pages/rules/index',
    { navigationBarTitleText: '规则', navigationBarTextStyle: 'black', navigationBarBackgroundColor: '#F8F8F8' },
  ],
  ['/pages/web/web', { navigationBarTitleText: '', backgroundColor: '#F8F8F8' }],
  [
    '/plugins/home/home-second-more/home-second-more',
    { navigationBarBackgroundColor: '#ff0000', navigationBarTextStyle: 'white' },
  ],
  ['/plugins/blind_box/index/index', { navigationStyle: 'custom', onReachBottomDistance: 80 }],
  ['/plugins/blind_box/new-product/new-product-forecast', { enablePullDownRefresh: true }],
])('the window of %s', (path, window) => expect(windowOf(path)).toMatchObject(window))
