import { perRun } from './run'
import { storage } from './storage'

const DEVICE_ID = 'device_id'

const models = {
  ios: { deviceBrand: 'Apple', model: 'iPhone X', system: 'iOS 18.2', statusBarHeight: 44, safeAreaBottom: 34 },
  android: { deviceBrand: 'Pixel', model: 'Pixel 8', system: 'Android 15', statusBarHeight: 24, safeAreaBottom: 0 },
}

const session = perRun(() => ({ deviceId: '' }))

function deviceId() {
  session.deviceId ||= storage.get<string>(DEVICE_ID) || crypto.randomUUID?.() || String(Math.random()).slice(2)
  storage.set(DEVICE_ID, session.deviceId)
  return session.deviceId
}

/** Which phone this is. */
export function identity() {
  const platform: keyof typeof models = new URLSearchParams(location.search).get('platform') === 'android' ? 'android' : 'ios'
  return { platform, deviceId: deviceId(), ...models[platform] }
}

/** Tells the styles what the phone keeps for itself at its edges. Some have a deeper notch, or a bar for gestures. */
export function keepEdges({ statusBarHeight, safeAreaBottom }: { statusBarHeight: number; safeAreaBottom: number }): void {
  document.documentElement.style.setProperty('--status-bar', `max(${statusBarHeight}px, env(safe-area-inset-top, 0px))`)
  document.documentElement.style.setProperty('--safe-bottom', `max(${safeAreaBottom}px, env(safe-area-inset-bottom, 0px))`)
}
