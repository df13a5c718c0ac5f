import type { Route, WindowStyle } from '@/kit/pages'

/** Every route's window starts from these values. */
export const globalStyle: WindowStyle = {
  navigationBarTextStyle: 'black',
  navigationBarTitleText: '',
  navigationBarBackgroundColor: '#F8F8F8',
  backgroundColor: '#F8F8F8',
  bounce: 'none',
}

/** The page that the app opens on. It stands apart from the other routes, which it need not wait for. */
export const entryRoute: Route = {
  path: '/pages/home/index',
  meta: { isQuit: true },
  window: { navigationStyle: 'custom' },
  load: async () => (await import('./pages/home/index.vue')).default,
}
