import { reactive } from 'vue'
import { perRun } from './run'

/** People tap twice where once is enough: the second tap comes within this time. */
export const SAME_TAP = 400

export const taps = perRun(() => reactive({ resting: false, timer: undefined as ReturnType<typeof setTimeout> | undefined }))

/**
 * A page or a layer has come up, again or anew, or is on its way out: for the length of a double tap no tap reaches
 * anything, so that the second one does not hit what lies there now. `PageStack` draws the shield.
 */
export function restTaps(): void {
  clearTimeout(taps.timer)
  taps.resting = true
  taps.timer = setTimeout(() => (taps.resting = false), SAME_TAP)
}
