import { feedback } from './feedback'
import { identity, type Identity } from './identity'
import type { OtherApps } from './other-apps'
import { perRun } from './run'
import { phoneWidth } from './sizes'

export interface SystemInfo extends Identity {
  windowWidth: number
  windowHeight: number
  screenWidth: number
  screenHeight: number
}

export interface Launch {
  /** How long the person was away, in ms, where the app was open before. */
  away?: number
  scene?: number
  query: Record<string, string>
  referrerInfo?: { extraData?: { status?: string } }
}

export interface Position {
  latitude: number
  longitude: number
}

export interface Place extends Position {
  name: string
  address: string
}

export interface Device {
  systemInfo(): SystemInfo
  /** "none" when offline. */
  networkType(): string
  /** Gives the way to stop listening. */
  onNetworkChange(listener: (connected: boolean) => void): () => void
  copy(text: string): Promise<void>
  /** `denied` hears that the person doesn't let the app dial. */
  call(number: string, denied?: () => void): void
  openMap(place: Position & Partial<Place>): void
  /** Where the phone is. Rejects when it doesn't know, or the person doesn't want to tell. */
  position(): Promise<Position>
  /** A place that the person finds on the phone's map; rejects when they choose none. */
  choosePlace(): Promise<Place>
  /** How the app was opened this time. */
  launch(): Launch
  /** The person brings the app back to the foreground, perhaps out of another app. */
  onForeground(listener: (launch: Launch) => void): () => void
  /** Another app on the phone hands the person back, perhaps with word of a payment. */
  comeBack(launch: Launch): void
  /** Some phones want people to agree to an app's privacy contract before it learns anything of them. */
  wantsConsent(): boolean
  openStore(url: string): Promise<void>
  openNetworkSettings(): Promise<void>
  quit(): void
}

const POSITION_TIMEOUT = 5000

const session = perRun(() => ({
  closed: undefined as (() => void) | undefined,
  returns: new Set<(launch: Launch) => void>(),
}))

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
    new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, { timeout: POSITION_TIMEOUT }),
    ),
  launch() {
    const query = Object.fromEntries(new URLSearchParams(location.search))
    delete query.platform
    return { query }
  },
  onForeground(listener) {
    session.returns.add(listener)
    let leftAt = Date.now()
    const stop = hear(document, ['visibilitychange'], () => {
      if (document.visibilityState === 'visible') listener({ query: {}, away: Date.now() - leftAt })
      else leftAt = Date.now()
    })
    return () => {
      stop()
      session.returns.delete(listener)
    }
  },
  comeBack: (launch) => session.returns.forEach((listener) => listener(launch)),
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
