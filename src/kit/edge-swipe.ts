import { pages } from './pages'
import { topPage } from './stack'

/** Where a swipe back begins, in px from the left edge of the screen. */
const EDGE = 24
/** A finger that moves less rests, in px. */
const BEGUN = 8
/** How much of the screen it has to cross. */
const ENOUGH = 0.3

/** On an iPhone a swipe from the left edge draws the page on top away, off the one below it. */
export function goBackBySwipe(screen: HTMLElement): void {
  let page: HTMLElement | null = null
  let start = { x: 0, y: 0 }
  let moved = 0

  const draw = (distance: number) => {
    moved = distance
    if (!page) return
    page.style.transform = distance ? `translateX(${distance}px)` : ''
    const below = page.previousElementSibling as HTMLElement | null
    if (below?.matches('.page')) below.style.visibility = distance ? 'visible' : ''
  }

  screen.addEventListener(
    'touchstart',
    ({ touches: [{ clientX: x, clientY: y }] }) => {
      const open = screen.querySelectorAll<HTMLElement>('.page')
      const canSwipe = x <= EDGE && open.length > 1 && !topPage()?.window.disableSwipeBack
      page = canSwipe ? open[open.length - 1] : null
      start = { x, y }
    },
    { passive: true },
  )
  screen.addEventListener(
    'touchmove',
    (event) => {
      const [{ clientX: x, clientY: y }] = event.touches
      if (!page) return
      const [aside, down] = [x - start.x, Math.abs(y - start.y)]
      if (!moved && Math.max(aside, down) < BEGUN) return
      // Whoever moves up or down first wants to scroll.
      if (!moved && down > aside) return void (page = null)
      event.preventDefault()
      draw(Math.max(0, aside))
    },
    { passive: false },
  )
  for (const end of ['touchend', 'touchcancel'] as const)
    screen.addEventListener(end, () => {
      const isBack = end === 'touchend' && moved > screen.clientWidth * ENOUGH
      draw(0)
      page = null
      if (isBack) pages.pressBack()
    })
}
