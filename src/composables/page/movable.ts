import type { Directive } from 'vue'

/** Less than this is the trembling of a finger, in pixels. */
const STILL = 6

const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), Math.max(least, most))

/**
 * `v-movable`: people may drag it out of their way, to any place on the page; a tap stays a tap.
 * Its style says in `touch-action` which ways of dragging are not the page's own.
 */
export const movable: Directive<HTMLElement> = {
  mounted(element) {
    /** How far it is from where it belongs, and where the finger holds it. */
    let away = { x: 0, y: 0 }
    let held: { x: number; y: number } | undefined
    let dragged = false

    element.addEventListener('pointerdown', ({ clientX, clientY }) => {
      held = { x: clientX - away.x, y: clientY - away.y }
      dragged = false
    })
    element.addEventListener('pointermove', ({ clientX, clientY, pointerId }) => {
      if (!held) return
      const to = { x: clientX - held.x, y: clientY - held.y }
      if (!dragged) {
        if (Math.hypot(to.x - away.x, to.y - away.y) < STILL) return
        dragged = true
        element.setPointerCapture(pointerId)
      }
      const own = element.getBoundingClientRect()
      const page = (element.closest('.page') ?? document.documentElement).getBoundingClientRect()
      away = {
        x: within(to.x, page.left - own.left + away.x, page.right - own.right + away.x),
        y: within(to.y, page.top - own.top + away.y, page.bottom - own.bottom + away.y),
      }
      element.style.translate = `${away.x}px ${away.y}px`
    })
    for (const end of ['pointerup', 'pointercancel'] as const) element.addEventListener(end, () => (held = undefined))
    element.addEventListener(
      'click',
      (event) => {
        if (dragged) event.stopImmediatePropagation()
        dragged = false
      },
      { capture: true },
    )
  },
}
