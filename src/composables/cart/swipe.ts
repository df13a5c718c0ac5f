import { reactive } from 'vue'

/** How far a line opens, in units of 1/750 of the phone's width, and how much further with each movement. */
const OPEN = 105
const STEP = 20
/** In px: swipes begin in the right part of the screen and lead to the left. */
const FIRST_START = 200
const LEAST = 45

export interface Swipe {
  /** The line that is open or being opened. */
  id: string
  range: number
  start(id: string, event: TouchEvent): void
  move(event: TouchEvent): void
  end(): void
  close(): void
}

/** Uncovers what lies behind a line of a list, one line at a time. */
export function useSwipe(): Swipe {
  let from = 0
  let at = 0
  const swipe: Swipe = reactive({
    id: '',
    range: 0,
    start(id: string, { touches }: TouchEvent) {
      swipe.range = at = 0
      if (touches.length === 1) from = touches[0].clientX
      swipe.id = id
    },
    move({ touches }: TouchEvent) {
      if (swipe.range === OPEN || from < FIRST_START || touches.length > 1) return
      at = from - touches[0].clientX >= LEAST ? touches[0].clientX : 0
      if (at) swipe.range = Math.min(OPEN, swipe.range + STEP)
    },
    end() {
      if (at > LEAST) swipe.range = OPEN
      at = 0
    },
    close() {
      swipe.range = 0
    },
  })
  return swipe
}
