import type { Cashier } from './cashier'
import { mayNeed } from './code'
import { device, type Device } from './device'
import { feedback, type Feedback } from './feedback'
import { files, type Files } from './files'
import type { Logins } from './logins'
import { net, type Net } from './net'
import { onDemand } from './on-demand'
import { pages, type Pages } from './pages'
import { push, type Push } from './push'
import type { Sharing } from './sharing'
import { sound, type Sound } from './sound'
import { storage, type Storage } from './storage'

/** Everything a phone gives an app. A native shell brings its own with `Object.assign(phone, { ... })`. */
export interface Phone {
  cashier: Cashier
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

// Where other apps of the phone answer.
mayNeed(() => import('./PhoneSheet.vue'))

export const phone: Phone = {
  cashier: onDemand<Cashier>(async () => (await import('./cashier')).cashier, { requestPayment: true }),
  device,
  feedback,
  files,
  logins: onDemand<Logins>(async () => (await import('./logins')).logins, {
    preLogin: true,
    oneTap: true,
    closeAuthView: true,
    phoneNumber: true,
    providers: true,
    authorize: true,
    identify: true,
  }),
  net,
  pages,
  push,
  sharing: onDemand<Sharing>(async () => (await import('./sharing')).sharing, { services: true, share: true, sharePage: true }),
  sound,
  storage,
}
