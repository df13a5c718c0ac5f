import type { App } from 'vue'
import { api } from '@/core/asking/api'
import { hideLoading, showLoading } from '@/core/asking/loading'
import { qs } from '@/core/asking/qs'
import { request } from '@/core/asking/request'
import { appLogin } from '@/core/logins/app-login'
import { token } from '@/core/logins/token'
import { user } from '@/core/logins/user'
import { phone } from '@/kit'
import { onDemand } from '@/kit/on-demand'
import { appIdentity } from '@/siteinfo'
import { store } from '@/store'
import { services } from '@/store/services'
import { constants, event } from './event'
import { commonLoad, popupAd, push, SocketClient, validation } from './in-stock'
import { jump } from './jump'
import { mallConfig } from './mall-config'
import { paymentPage } from './payment-page'
import { platDiff } from './plat-diff'
import { shareAppMessage } from './share'
import { storage } from './storage'
import { tips } from './tips'
import { utils } from './utils'

const reminders = onDemand<Pick<typeof import('./subscribe'), 'subscribe' | 'goodsRemind'>>(() => import('./subscribe'), {
  subscribe: true,
  goodsRemind: true,
})

/**
 * The services that every page and component reaches through `$` names, in the order they are installed.
 * Those out of `in-stock/`, `$const` and `$lazyLoadingData` are there for pages to count on; none needs them at present.
 */
const properties = {
  $store: store,
  $platform: 'app',
  $api: api,
  $request: request,
  $ws: SocketClient,
  $storage: storage,
  $user: user,
  $mallConfig: mallConfig,
  $utils: utils,
  $const: constants,
  $event: event,
  $payment: paymentPage,
  $showLoading: showLoading,
  $hideLoading: hideLoading,
  $platDiff: platDiff,
  $lazyLoadingData: () => {},
  $jump: jump,
  $popupAd: popupAd,
  $subscribe: reminders.subscribe,
  /** How the app was opened; the app's own hooks record it. */
  $appScene: 1001,
  $validation: validation,
  $tips: tips,
  $commonLoad: commonLoad,
  $shareAppMessage: shareAppMessage,
  $goodsRemind: reminders.goodsRemind,
  $qs: qs,
  $sysAppid: { sysAppid: appIdentity.appid },
  $appLogin: appLogin,
  $push: push,
}

export type AppProperties = typeof properties

export function installProperties(app: App): void {
  Object.assign(services, { token, user, mallConfig })
  Object.assign(app.config.globalProperties, properties, { $pages: phone.pages })
}

declare module 'vue' {
  interface ComponentCustomProperties extends AppProperties {
    /** The page stack: how pages reach each other. */
    $pages: typeof phone.pages
  }
}
