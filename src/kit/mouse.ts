/*
 * What a finger does by swiping, a mouse does by dragging: whatever can be swiped hears of it as of a finger, and a row of more than
 * fits follows it.
 */

/** A click moves a little, too. */
const CLICK = 8

interface Drag {
  target: Element
  x: number
  y: number
  /** The row under the mouse, and how far it was scrolled. */
  row?: Element
  left: number
  /** It has moved something. */
  taken: boolean
}

let drag: Drag | undefined

function rowAround(element: Element | null): Element | undefined {
  if (!element || element.matches('input, textarea')) return undefined
  const isRow = element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)
  return isRow ? element : rowAround(element.parentElement)
}

/** Gives whether a part that can be swiped has taken it. */
function tell(type: string, { target }: Drag, event: PointerEvent): boolean {
  const { clientX, clientY, pageX, pageY, screenX, screenY } = event
  const touch = { identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY }
  const touches = type === 'touchstart' || type === 'touchmove' ? [touch] : []
  const told = new Event(type, { bubbles: true, cancelable: true, composed: true })
  return !target.dispatchEvent(Object.assign(told, { touches, targetTouches: touches, changedTouches: [touch] }))
}

const hear = (type: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel', act: (event: PointerEvent) => void) =>
  addEventListener(type, (event) => event.pointerType === 'mouse' && act(event), { capture: true })

hear('pointerdown', (event) => {
  if (event.button) return
  const target = event.target as Element
  const row = rowAround(target)
  drag = { target, x: event.clientX, y: event.clientY, row, left: row?.scrollLeft ?? 0, taken: false }
  tell('touchstart', drag, event)
})
hear('pointermove', (event) => {
  if (!drag || !event.buttons) return
  const isTaken = tell('touchmove', drag, event)
  if (Math.hypot(event.clientX - drag.x, event.clientY - drag.y) < CLICK) return
  if (!isTaken) drag.row?.scrollTo({ left: drag.left + drag.x - event.clientX, behavior: 'instant' })
  drag.taken ||= isTaken || (drag.row?.scrollLeft ?? 0) !== drag.left
})
for (const [heard, told] of [
  ['pointerup', 'touchend'],
  ['pointercancel', 'touchcancel'],
] as const)
  hear(heard, (event) => {
    if (!drag) return
    const ended = drag
    drag = undefined
    tell(told, ended, event)
    // What has moved something taps nothing.
    if (!ended.taken) return
    const stop = (click: Event) => {
      click.stopPropagation()
      click.preventDefault()
    }
    addEventListener('click', stop, { capture: true, once: true })
    setTimeout(() => removeEventListener('click', stop, { capture: true }))
  })

// Pictures don't come off the page.
addEventListener('dragstart', (event) => event.preventDefault())

export {}
