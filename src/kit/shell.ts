import type { Cashier } from './cashier'
import type { Device } from './device'
import type { Files } from './files'
import type { Identity } from './identity'
import type { Logins } from './logins'
import type { Push } from './push'
import type { Sharing } from './sharing'

/**
 * What a native shell hands over as `globalThis.vexoPhone`, before the app's document begins. Each part takes the place of what a
 * browser has; of `device` and `files` a shell brings those that it does better. What is left out stays with the browser, where
 * nobody can pay or log in through another app.
 */
export interface Shell {
  /** Which phone this is, and which version of the app its store has installed. */
  identity: Omit<Identity, 'deviceId'> & Partial<Identity>
  cashier?: Cashier
  /** The carrier's login, WeChat's and Apple's, and Alipay's word for who somebody is. */
  logins?: Logins
  push?: Push
  sharing?: Sharing
  device?: Partial<Omit<Device, 'systemInfo'>>
  files?: Partial<Files>
}

export const shell = (globalThis as { vexoPhone?: Shell }).vexoPhone
