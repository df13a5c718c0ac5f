import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import App from '@/App.vue'
import { registerComponents } from '@/components'
import { installProperties } from '@/core/properties'
import { entryRoute, globalStyle } from '@/entry'
import { phone } from '@/kit'
import { memoryAddressBar } from '@/kit/address-bar'
import { startPages } from '@/kit/pages'
import { vuexStore } from '@/store'

/** What the build knows of the page that the app opens on. */
export interface FirstPage {
  path: string
  /** The addresses that it asks at once. */
  requests: string[]
}

/** With the colours of the theme, and the page as it stands before any answer has come. */
export interface DrawnPage extends FirstPage {
  theme: Record<string, string>
  frame: string
}

/** Draws the entry page when the app is built, and notes what it asks for. */
export async function drawFirstPage(): Promise<Omit<DrawnPage, 'theme'>> {
  const requests = new Set<string>()
  phone.net.send = ({ url, method = 'GET' }) => {
    if (method === 'GET') requests.add(url)
    return new Promise(() => {})
  }
  phone.feedback.showLoading = () => () => {}

  const app = createSSRApp(App)
  registerComponents(app)
  app.use(vuexStore)
  installProperties(app)
  const bar = memoryAddressBar('')
  await startPages({ entry: entryRoute, routes: async () => [entryRoute], globalStyle, bar, quit() {} })
  const drawn = await renderToString(app)
  return { path: entryRoute.path, requests: [...requests], frame: drawn.replace(/<!--.*?-->/g, '') }
}
