import { browserApps } from './browser-apps'
import { device, type Device } from './device'
import { drawnApps } from './drawn-apps'
import { feedback, type Feedback } from './feedback'
import { files, type Files } from './files'
import { net, type Net } from './net'
import { throughShell, type Sharing } from './other-apps'
import { pages, type Pages } from './pages'
import { push } from './push'
import { shell, type Cashier, type Logins, type Push } from './shell'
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
  cashier: shell?.cashier ?? others.cashier,
  feedback,
  logins: { ...others.logins, ...shell?.logins },
  net,
  pages,
  push: shell?.push ?? push,
  sharing: { ...others.sharing, ...(shell?.sharing && throughShell(shell.sharing)) },
  sound,
  storage,
  device: Object.assign(device, others.device, shell?.device),
  files: Object.assign(files, shell?.files),
}
