import { expect, test } from 'vitest'
import { globalStyle } from './entry-route'
import { routes } from './routes'

const windowOf = (path: string) => ({ ...globalStyle, ...routes.find((route) => route.path === path)?.window })

test('every screen has its route, and every page its screen', () => {
  const paths = routes.map((route) => route.path)
  expect(new Set(paths).size).toBe(230)
  const files = Object.keys(import.meta.glob(['./pages/**/[a-z]*.vue', './plugins/**/[a-z]*.vue']))
  expect(files.map((file) => file.slice(1, -4)).filter((path) => !paths.includes(path))).toEqual([])
  expect(routes.filter((route) => route.meta.isQuit).map((route) => route.path)).toEqual(['/pages/home/index'])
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
