import { siteinfo } from './siteinfo'

const PHONE_WIDTH = 500

/** A wide window shows a phone; the app inside it sees nothing but that phone. */
if (window.innerWidth > PHONE_WIDTH && window.parent === window) {
  void import('./phone-frame').then(({ showPhoneFrame }) => showPhoneFrame())
} else {
  // A mouse swipes, turns wheels and clears fields like a finger.
  if (!('ontouchstart' in window)) void import('@vant/touch-emulator')
  void import('./start').then(({ startApp }) => startApp(document.getElementById('app') as HTMLElement))
}

if (import.meta.env.DEV) console.info(`vexo购 ${siteinfo.version}`)
