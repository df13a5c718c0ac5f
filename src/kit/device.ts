import { feedback } from './feedback'
import { identity, type Identity } from './identity'
import type { OtherApps } from './other-apps'
import { perRun } from './run'
import type { ShellDevice } from './shell'
import { phoneWidth } from './sizes'

export interface SystemInfo extends Identity {
  windowWidth: number
  windowHeight: number
  screenWidth: number
  screenHeight: number
}

/** What a shell may bring, and what the app knows by itself. */
export interface Device extends ShellDevice {
  systemInfo(): SystemInfo
}

const POSITION_TIMEOUT = 5000

const session = perRun(() => ({ closed: undefined as (() => void) | undefined }))

let size: Pick<SystemInfo, 'windowWidth' | 'windowHeight' | 'screenWidth' | 'screenHeight'> | undefined

/** Remembered until it changes: a browser that is asked lays the whole page out first. */
function screenSize() {
  if (size) return size
  addEventListener('resize', () => (size = undefined), { once: true })
  const width = phoneWidth()
  size = { windowWidth: width, windowHeight: innerHeight, screenWidth: width, screenHeight: innerHeight }
  return size
}

function hear(target: EventTarget, names: string[], listener: () => void): () => void {
  for (const name of names) target.addEventListener(name, listener)
  return () => names.forEach((name) => target.removeEventListener(name, listener))
}

/** What the app does when the phone closes it. */
export const onQuit = (listener: () => void) => {
  session.closed = listener
}

/** What it takes another app for, `other-apps` has. */
export const device: Omit<Device, keyof OtherApps['device']> = {
  systemInfo: () => ({ ...identity(), ...screenSize() }),
  networkType: () => (navigator.onLine ? 'wifi' : 'none'),
  onNetworkChange: (listener) => hear(window, ['online', 'offline'], () => listener(navigator.onLine)),
  async copy(text) {
    try {
      await navigator.clipboard.writeText(text)
    } catch {
      const field = Object.assign(document.createElement('textarea'), { value: text })
      document.body.append(field)
      field.select()
      document.execCommand('copy')
      field.remove()
    }
  },
  position: () =>
    new Promise((resolve, reject) => {
      // A browser's own time begins with the answer to its question, which somebody may leave open.
      setTimeout(reject, POSITION_TIMEOUT)
      navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject)
    }),
  launch() {
    const query = Object.fromEntries(new URLSearchParams(location.search))
    delete query.platform
    return { query }
  },
  onForeground(listener) {
    let leftAt = Date.now()
    return hear(document, ['visibilitychange'], () => {
      if (document.visibilityState === 'visible') listener({ query: {}, away: Date.now() - leftAt })
      else leftAt = Date.now()
    })
  },
  wantsConsent: () => false,
  async openNetworkSettings() {
    // Not a sheet: its code could not be fetched without a network.
    await feedback.showModal({
      title: '设置',
      content: '请打开手机的无线局域网或蜂窝数据',
      showCancel: false,
      confirmText: '返回',
    })
  },
  quit: () => session.closed?.(),
}
