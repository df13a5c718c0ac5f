import { reactive } from 'vue'
import { SECOND, timeParts, type TimeParts } from '@/domain/dates'
import { serverNow } from '@/kit/clock'
import { onPage } from '@/kit/page-hooks'
import { useLife } from './life'
import { useShown } from './shown'

export interface Countdown extends TimeParts {
  running: boolean
  /** Counts down to a fixed moment, in milliseconds since 1970. */
  start(end: number, onZero?: () => void): void
  stop(): void
}

/** The time left until a fixed end, worked out anew at each tick. It rests while the page is covered. */
export function useCountdown({ days = false } = {}): Countdown {
  const life = useLife()
  const shown = useShown()
  let end = 0
  let onZero: (() => void) | undefined
  let stopTicking = () => {}

  const tick = () => {
    const left = Math.max(0, Math.ceil((end - serverNow()) / SECOND))
    Object.assign(countdown, timeParts(left, { days }))
    if (left > 0 || !countdown.running) return
    countdown.stop()
    onZero?.()
  }
  const resume = () => {
    stopTicking()
    tick()
    if (countdown.running && shown.isShown()) stopTicking = life.every(SECOND, tick)
  }
  const countdown: Countdown = reactive({
    ...timeParts(0, { days }),
    running: false,
    start(moment: number, atZero?: () => void) {
      end = moment
      onZero = atZero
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
