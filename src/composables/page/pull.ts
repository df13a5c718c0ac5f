import { computed, ref } from 'vue'

/** A finger that moves less rests, in px. */
const BEGUN = 8
/** What is let go further down than this goes, in px. */
const ENOUGH = 10

/** Whether something between the finger and the sheet has been scrolled: the finger brings that back first. */
function isScrolled({ target, currentTarget }: Event): boolean {
  for (let part = target as Element | null; part; part = part.parentElement) {
    if (part.scrollTop > 0) return true
    if (part === currentTarget) break
  }
  return false
}

/** A sheet follows the finger that pulls it down, wherever that begins, and then leaves with `close`. */
export function usePull(close: () => void) {
  const pulled = ref(0)
  let start: Touch | undefined

  return {
    pullStyle: computed(() => pulled.value > 0 && { transform: `translateY(${pulled.value}px)`, transition: 'none' }),
    pulling: {
      touchstartPassive(event: TouchEvent) {
        start = event.touches.length > 1 || isScrolled(event) ? undefined : event.touches[0]
      },
      touchmove(event: TouchEvent) {
        if (!start) return
        const [{ clientX, clientY }] = event.touches
        const [aside, down] = [Math.abs(clientX - start.clientX), clientY - start.clientY]
        if (!pulled.value && Math.max(aside, Math.abs(down)) < BEGUN) return
        // Whoever moves up or sideways first wants something of the content.
        if (!pulled.value && down <= aside) return void (start = undefined)
        if (event.cancelable) event.preventDefault()
        event.stopPropagation()
        pulled.value = Math.max(1, down)
      },
      touchend() {
        const isEnough = pulled.value > ENOUGH
        pulled.value = 0
        if (isEnough) close()
      },
      touchcancel() {
        pulled.value = 0
      },
    },
  }
}
