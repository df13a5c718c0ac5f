import { usePageVisibility } from '@vant/use'
import { createApp, type App as VueApp } from 'vue'
import App from './App.vue'
import { exchangeDialogButtons } from './core/dialogs'
import { installProperties } from './core/properties'
import { NO_ANSWER } from '@/core/asking/request'
import { registerComponents } from './components'
import { entryRoute, globalStyle } from './entry-route'
import { phone } from './kit'
import { browserAddressBar, type AddressBar } from './kit/address-bar'
import { onQuit } from './kit/device'
import { isDrawnPhone, keepEdges } from './kit/identity'
import { forgetAnswers } from './kit/net'
import { startPages, type Route } from './kit/pages'
import { bringBackPictures } from './kit/pictures'
import { vuexStore } from './store'
import './styles/base.css'

/** Something went wrong that no page foresaw, as a rule an answer that is not what it should be. The person learns of it. */
function tellTrouble(app: VueApp): void {
  const tell = () => phone.feedback.showToast({ title: NO_ANSWER.msg })
  app.config.errorHandler = (error) => {
    console.error(error)
    tell()
  }
  // Whoever cancels something rejects with a record; only a fault is an error.
  const onRejection = ({ reason }: PromiseRejectionEvent) => reason instanceof TypeError && tell()
  addEventListener('unhandledrejection', onRejection)
  app.onUnmount(() => removeEventListener('unhandledrejection', onRejection))
}

/** Registers the components and services that every page may use, then opens the app in `element`. */
export async function startApp(
  element: HTMLElement,
  bar: AddressBar = browserAddressBar(),
  routes: () => Promise<readonly Route[]> = async () => (await import('./routes')).routes,
): Promise<VueApp> {
  // Vant remembers the first part that asks for this, with the whole page around it; here there is none yet.
  usePageVisibility()
  const app = createApp(App)
  tellTrouble(app)
  registerComponents(app)
  app.use(vuexStore)
  installProperties(app)
  const me = phone.device.systemInfo()
  if (me.platform === 'android') exchangeDialogButtons()
  keepEdges(me)

  bringBackPictures(element)

  onQuit(() => {
    // A browser goes on to where the person was before.
    if (!isDrawnPhone) return bar.leave()
    app.unmount()
    bar.close()
    void import('./phone-desktop').then(({ showDesktop }) => showDesktop(element))
  })
  await startPages({ entry: entryRoute, routes, globalStyle, bar, quit: () => phone.device.quit() })
  app.mount(element)
  forgetAnswers()
  return app
}
