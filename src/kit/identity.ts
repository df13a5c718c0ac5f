import { appIdentity } from '../siteinfo'
import { perRun } from './run'
import { shell, type ShellIdentity } from './shell'
import { storage } from './storage'

export interface Identity extends ShellIdentity {
  deviceId: string
}

const DEVICE_ID = 'device_id'

/** The phones that we draw. */
const models = {
  ios: { deviceBrand: 'Apple', system: 'iOS 18.2', statusBarHeight: 44, safeAreaBottom: 34 },
  android: { deviceBrand: 'Pixel', system: 'Android 15', statusBarHeight: 24, safeAreaBottom: 0 },
}

const isLocalShop = !import.meta.env.VITE_API_ROOT
/** In the local shop, and on a wide window. */
const isDrawn = isLocalShop || Boolean(window.frameElement)
/** Whether the phone around the app is drawn, with its strip of time and battery. */
export const isDrawnPhone = isDrawn && !shell

const session = perRun(() => ({ deviceId: '' }))

function deviceId() {
  session.deviceId ||= storage.get<string>(DEVICE_ID) || crypto.randomUUID?.() || String(Math.random()).slice(2)
  storage.set(DEVICE_ID, session.deviceId)
  return session.deviceId
}

/** Which phone this is. */
export function identity(): Identity {
  const own = { deviceId: deviceId() }
  if (shell) return { ...own, ...shell.identity }
  const { userAgent } = navigator
  const chosen = isDrawn && new URLSearchParams(location.search).get('platform')
  const platform = /android|harmony/i.test(chosen || userAgent) ? 'android' : 'ios'
  // What no store has installed can't be too old.
  const version = isLocalShop ? appIdentity.runtimeVersion : undefined
  if (isDrawn) return { ...own, platform, version, ...models[platform] }
  const deviceBrand = platform === 'ios' ? 'Apple' : 'Android'
  // iPhones write "OS 18_2".
  const system = (/(Android|OS) [\d._]+/.exec(userAgent)?.[0] ?? '').replace('OS', 'iOS').replaceAll('_', '.')
  return { ...own, platform, deviceBrand, system, statusBarHeight: 0, safeAreaBottom: 0 }
}

/** Tells the styles what the phone keeps for itself at its edges. Some have a deeper notch, or a bar for gestures. */
export function keepEdges({ statusBarHeight, safeAreaBottom }: { statusBarHeight: number; safeAreaBottom: number }): void {
  document.documentElement.style.setProperty('--status-bar', `max(${statusBarHeight}px, env(safe-area-inset-top, 0px))`)
  document.documentElement.style.setProperty('--safe-bottom', `max(${safeAreaBottom}px, env(safe-area-inset-bottom, 0px))`)
}
