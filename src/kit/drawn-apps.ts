/*
 * Builds the drawn phone's other apps from four `onDemand` groups, each given a function that
 * imports its module and the names of the methods it offers.
 */
import { mayNeed } from './code'
import { onDemand } from './on-demand'
import type { OtherApps, Sharing } from './other-apps'
import type { Cashier, Logins } from './shell'

/** Sheets in which the person decides what another app does. */
export function drawnApps(): OtherApps {
  // This only puts the sheet's loader into `wantedSoon`, so that it can be fetched before a tap
  // needs it; nothing is imported here yet.
  mayNeed(() => import('./PhoneSheet.vue'))
  return {
    cashier: onDemand<Cashier>(async () => (await import('./cashier')).cashier, { requestPayment: true }),
    logins: onDemand<Required<Logins>>(async () => (await import('./logins')).logins, {
      preLogin: true,
      oneTap: true,
      closeAuthView: true,
      phoneNumber: true,
      providers: true,
      authorize: true,
      identify: true,
    }),
    sharing: onDemand<Sharing>(async () => (await import('./sharing')).sharing, { openMiniProgram: true, share: true }),
    device: onDemand<OtherApps['device']>(async () => (await import('./drawn-device')).device, {
      call: true,
      openMap: true,
      choosePlace: true,
      openStore: true,
    }),
  }
}
