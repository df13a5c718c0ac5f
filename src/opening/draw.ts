import { createSSRApp, type Component } from 'vue'
import { renderToString } from 'vue/server-renderer'
import App from '@/App.vue'
import { registerComponents } from '@/components'
import { installProperties } from '@/core/properties'
import { entryRoute, globalStyle } from '@/entry-route'
import { phone } from '@/kit'
import { memoryAddressBar } from '@/kit/address-bar'
import { startPages } from '@/kit/pages'
import { startRun } from '@/kit/run'
import { attach, callHook, fire, topPage } from '@/kit/stack'
import { routes } from '@/routes'
import { vuexStore } from '@/store'

/** A page as it stands before any answer has come. */
export interface DrawnPage {
  path: string
  html: string
  /** The addresses that it asks at once. */
  requests: string[]
}

/** Where people most often open the app, the entry page first. */
const firstPages = [entryRoute.path, '/pages/index/index']

async function draw(path: string): Promise<DrawnPage> {
  startRun()
  const requests = new Set<string>()
  phone.net.send = ({ url, method = 'GET' }) => {
    if (method === 'GET') requests.add(url)
    return new Promise(() => {})
  }
  phone.feedback.showLoading = () => () => {}

  const app = createSSRApp(App)
  app.mixin({
    /** On a screen the kit calls the hooks of a page. */
    created() {
      const page = topPage()
      if (!page || this.$options.name !== (page.screen as Component | undefined)?.name) return
      attach(page, { vm: this })
      callHook(page, 'onLoad', page.options)
      fire(page, 'show')
    },
  })
  registerComponents(app)
  app.use(vuexStore)
  installProperties(app)
  await startPages({ entry: entryRoute, routes: async () => routes, globalStyle, bar: memoryAddressBar(path), quit() {} })
  const faults: unknown[] = []
  app.config.errorHandler = (fault) => void faults.push(fault)
  const html = await renderToString(app)
  // No document brings the picture of a failure.
  if (faults.length || topPage()?.failed) throw faults[0] ?? new Error(`${path} does not open`)
  return { path, html: html.replace(/<!--.*?-->/g, ''), requests: [...requests] }
}

/** Draws these pages when the app is built, and notes what they ask for. */
export async function drawFirstPages(): Promise<DrawnPage[]> {
  const drawn: DrawnPage[] = []
  for (const path of firstPages) drawn.push(await draw(path))
  return drawn
}
