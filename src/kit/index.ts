import { browserApps } from './browser-apps'
import type { Cashier } from './cashier'
import { device, type Device } from './device'
import { drawnApps } from './drawn-apps'
import { feedback, type Feedback } from './feedback'
import { files, type Files } from './files'
import type { Logins } from './logins'
import { net, type Net } from './net'
import { pages, type Pages } from './pages'
import { push, type Push } from './push'
import type { Sharing } from './sharing'
import { shell } from './shell'
import { sound, type Sound } from './sound'
import { storage, type Storage } from './storage'

/** Everything a phone gives an app. A native shell brings its own, see `shell.ts`. */
export interface Phone {
  /** Missing where no other app can be asked for money: a browser without a shell. */
  cashier?: Cashier
  device: Device
  feedback: Feedback
  files: Files
  logins: Logins
  net: Net
  pages: Pages
  push: Push
  sharing: Sharing
  sound: Sound
  storage: Storage
}

// What is built for servers of its own ships no drawn apps.
const others = import.meta.env.VITE_API_ROOT ? browserApps : drawnApps()

/** What a native shell brings comes first. */
export const phone: Phone = {
  cashier: others.cashier,
  feedback,
  logins: others.logins,
  net,
  pages,
  push,
  sharing: others.sharing,
  sound,
  storage,
  ...shell,
  device: Object.assign(device, others.device, shell?.device),
  files: Object.assign(files, shell?.files),
}
