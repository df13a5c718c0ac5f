import { reactive } from 'vue'
import { SECOND, timeParts, type TimeParts } from '@/domain/dates'
import { isTimeKnown, serverNow } from '@/kit/clock'
import { onPage } from '@/kit/page-hooks'
import { useLife } from './life'
import { useShown } from './shown'

export interface Countdown extends TimeParts {
  running: boolean
  /** Counts down to a fixed moment, in milliseconds since 1970. */
  start(end: number, onZero?: () => void): void
  /**
   * The same for what happens then, a little later perhaps: asks whether it has, less and less often, until it is stopped or
   * counts to another moment.
   */
  waitFor(end: number, ask: () => unknown): void
  stop(): void
}

const FIRST_PAUSE = SECOND
const LONGEST_PAUSE = 30 * SECOND

/** The time left until a fixed end, worked out anew at each tick. It rests while the page is covered. */
export function useCountdown({ days = false } = {}): Countdown {
  const life = useLife()
  const shown = useShown()
  let end = 0
  let onZero: (() => void) | undefined
  /** Of what is waited for: when to ask about it next, and how long to rest then. */
  let wanted: { ask: () => unknown; next: number; pause: number } | undefined
  let stopTicking = () => {}

  const tick = () => {
    const left = Math.max(0, Math.ceil((end - serverNow()) / SECOND))
    Object.assign(countdown, timeParts(left, { days }))
    if (left > 0 || !countdown.running || !isTimeKnown()) return
    if (wanted) return askAgain(wanted)
    countdown.stop()
    onZero?.()
  }
  const askAgain = (about: NonNullable<typeof wanted>) => {
    if (serverNow() < about.next || !shown.isShown()) return
    about.next = serverNow() + about.pause
    about.pause = Math.min(2 * about.pause, LONGEST_PAUSE)
    about.ask()
  }
  const resume = () => {
    stopTicking()
    if (shown.isShown()) stopTicking = life.every(SECOND, tick)
    // The first tick may be the last one, and begin anew.
    tick()
  }
  const countdown: Countdown = reactive({
    ...timeParts(0, { days }),
    running: false,
    start(moment: number, atZero?: () => void) {
      wanted = undefined
      end = moment
      onZero = atZero
      countdown.running = true
      resume()
    },
    waitFor(moment: number, ask: () => unknown) {
      if (countdown.running && wanted && moment === end) return void (wanted.ask = ask)
      end = moment
      wanted = { ask, next: 0, pause: FIRST_PAUSE }
      countdown.running = true
      resume()
    },
    stop() {
      countdown.running = false
      stopTicking()
    },
  })
  onPage('hide', () => stopTicking())
  onPage('show', () => {
    if (countdown.running) resume()
  })
  return countdown
}
