export interface EndOptions {
  /** How near to the end, in px. */
  distance: () => number
  sideways?: boolean
}

/**
 * Tells that the person has come near the end of something scrolled. It tells again only once they have moved, or got
 * further than before because rows came: a list that only loads, fails or ends below them asks for nothing.
 * Gives the way to look again when rows have come: few of them may leave nothing to scroll.
 */
export function watchEnd(scroller: HTMLElement, { distance, sideways = false }: EndOptions, atEnd: () => void): () => void {
  let toldAt = -Infinity
  const look = () => {
    const { scrollTop, scrollLeft, scrollHeight, scrollWidth, clientHeight, clientWidth } = scroller
    const [at, end] = sideways ? [scrollLeft, scrollWidth - clientWidth] : [scrollTop, scrollHeight - clientHeight]
    if (end - at > distance() || at <= toldAt + distance()) return
    toldAt = at
    atEnd()
  }
  const forget = () => void (toldAt = -Infinity)
  for (const move of ['pointerdown', 'wheel', 'keydown']) scroller.addEventListener(move, forget, { passive: true })
  scroller.addEventListener('scroll', () => (scroller.scrollTop || scroller.scrollLeft) && look(), { passive: true })
  return () => {
    forget()
    look()
  }
}
