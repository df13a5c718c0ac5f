import { markRaw, reactive } from 'vue'
import { onNewRun, perRun } from './run'

/** People tap twice where once is enough: the second tap comes within this time, ... */
export const SAME_TAP = 400
/** ... and this near, in px. */
const SAME_PLACE = 24

const CONTROL = 'button, a, label, [role]'

interface Tap {
  control: Element
  x: number
  y: number
  /** When the finger was there, as events tell it: a busy phone hears of a tap much later. */
  at: number
}

export const taps = perRun(() =>
  reactive({
    resting: false,
    last: undefined as Tap | undefined,
    /** The last one that has brought something about, and since when. */
    done: undefined as Tap | undefined,
  }),
)

let timer: ReturnType<typeof setTimeout> | undefined
onNewRun(() => clearTimeout(timer))

/**
 * A page or a layer has come up, again or anew, or is on its way out: for the length of a double tap no tap reaches
 * anything, so that the second one does not hit what lies there now. `PageStack` draws the shield.
 */
export function restTaps(): void {
  clearTimeout(timer)
  taps.resting = true
  timer = setTimeout(() => (taps.resting = false), SAME_TAP)
}

export function noteTap(target: Element, { x, y, timeStamp: at }: Pick<MouseEvent, 'x' | 'y' | 'timeStamp'>): void {
  taps.last = markRaw({ control: target.closest(CONTROL) ?? target, x, y, at })
}

/** Whatever the last tap sets off: to be called once it is done. Then a second one repeats and undoes nothing. */
export function followTap(): () => void {
  const { last } = taps
  return () => {
    if (last) taps.done = markRaw({ ...last, at: performance.now() })
  }
}

/** A finger that scrolls has moved on by then; one that taps still rests. */
const REST = 40

/** The finger that has just come down is likely to tap: what the tap will need can begin before it is up again. */
export function whenFingerRests(act: () => void): void {
  const ends = ['pointerup', 'pointercancel']
  const stop = () => {
    cancelAnimationFrame(frame)
    for (const end of ends) removeEventListener(end, stop, true)
  }
  const down = performance.now()
  const look = () => {
    if (performance.now() - down < REST) return void (frame = requestAnimationFrame(look))
    stop()
    act()
  }
  // Browsers put timers off while a finger is down, but no frames.
  let frame = requestAnimationFrame(look)
  for (const end of ends) addEventListener(end, stop, true)
}

/** How far the phone's clock was ahead of the window's own, which nobody sets. */
const clockAhead = () => Date.now() - performance.timeOrigin - performance.now()
let mostAhead = clockAhead()
document.addEventListener('visibilitychange', () => (mostAhead = Math.max(mostAhead, clockAhead())))

/**
 * Vue keeps a tap from whatever listens only since then, by the phone's clock: once that is set back, buttons would be dead until
 * it is as late again. They hear of a tap at the latest time that the phone has shown.
 */
function dateTap(event: MouseEvent & { _vts?: number }): void {
  const setBack = mostAhead - clockAhead()
  if (setBack > SAME_TAP) event._vts = Date.now() + setBack
}

/**
 * A list may move when somebody taps it: the second tap of a double tap counts only on what the first one hit, and there
 * only until the first one has done its work.
 */
export function stopSecondTap(event: MouseEvent): void {
  dateTap(event)
  // A key or a script clicks without a place.
  if (!event.detail) return
  const target = event.target as Element
  const isAgain = ({ at, x, y }: Tap) => event.timeStamp - at < SAME_TAP && Math.hypot(event.x - x, event.y - y) < SAME_PLACE
  // A tap on a label goes on to its field.
  const hits = ({ control }: Tap) => control.contains(target) || (control as HTMLLabelElement).control === target
  const { last, done } = taps
  const isMisled = last && isAgain(last) && !hits(last)
  const isLate = done && isAgain(done) && (hits(done) || !done.control.isConnected)
  if (!isMisled && !isLate) return noteTap(target, event)
  event.stopPropagation()
  event.preventDefault()
}
