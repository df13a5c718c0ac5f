import type { Cashier } from './cashier'
import type { Device } from './device'
import type { Logins } from './logins'
import type { Sharing } from './sharing'

/** What other apps on the phone do for this one. */
export interface OtherApps {
  /** Missing where no app can be asked for money. */
  cashier?: Cashier
  logins: Logins
  sharing: Sharing
  device: Pick<Device, 'call' | 'openMap' | 'choosePlace' | 'openStore'>
}
