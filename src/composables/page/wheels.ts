import type { Directive } from 'vue'

const OPTION = '.van-picker-column__item'
const CHOSEN = '.van-picker-column__item--selected'
/** What one notch of a mouse moves, in px, is a little more. */
const NOTCH = 60

const steps: Record<string, number> = { ArrowUp: -1, ArrowDown: 1, PageUp: -5, PageDown: 5, Home: -Infinity, End: Infinity }

/** Gives what is chosen then. */
function turn(from: Element | null | undefined, by: number): HTMLElement | undefined {
  const options = [...(from?.parentElement?.children ?? [])] as HTMLElement[]
  const next = options[Math.min(Math.max(options.indexOf(from as HTMLElement) + by, 0), options.length - 1)]
  next?.click()
  return next
}

function press(event: KeyboardEvent): void {
  const by = steps[event.key]
  const from = (event.target as Element).closest(OPTION)
  if (!by || !from) return
  event.preventDefault()
  turn(from, by)?.focus({ preventScroll: true })
}

let rolled = 0
function roll(event: WheelEvent): void {
  event.preventDefault()
  rolled += event.deltaY
  const by = Math.trunc(rolled / NOTCH)
  if (!by) return
  rolled = 0
  turn((event.target as Element).closest('.van-picker-column')?.querySelector(CHOSEN), by)
}

/** Each wheel is a list with one choice, and one stop on the way through the page. */
function describe(wheels: HTMLElement): void {
  for (const list of wheels.querySelectorAll('.van-picker-column__wrapper')) list.setAttribute('role', 'listbox')
  for (const option of wheels.querySelectorAll<HTMLElement>(OPTION)) {
    const isChosen = option.matches(CHOSEN)
    option.setAttribute('role', 'option')
    option.setAttribute('aria-selected', String(isChosen))
    option.tabIndex = isChosen ? 0 : -1
  }
}

/** The library's wheels are made for fingers: with this, keys and a mouse turn them too, and they say what is chosen. */
export const wheels: Directive<HTMLElement> = {
  mounted(element) {
    element.addEventListener('keydown', press)
    element.addEventListener('wheel', roll)
    describe(element)
  },
  updated: describe,
}
