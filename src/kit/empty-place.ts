/** What fills its place without a word. */
const PICTURES = 'img, input, textarea, canvas, iframe, video, [data-may-be-blank]'
/** Buttons that float beside the content are no wider than that part of the page. */
const FLOATING = 0.35
/** A picture that is no wider belongs to words, or stands alone in an empty place. */
const ICON = 0.1

const hasWords = (element: Element) =>
  [...element.childNodes].some((node) => node.nodeType === Node.TEXT_NODE && Boolean(node.nodeValue?.trim()))

/** Where something can be read or looked at, from top to bottom. */
function* filled(element: Element, width: number): Generator<DOMRect> {
  for (const child of element.children) {
    const { position, display, visibility, opacity } = getComputedStyle(child)
    if (display === 'none' || opacity === '0') continue
    const place = child.getBoundingClientRect()
    const floats = position === 'fixed' && place.width < FLOATING * width
    const isPicture = child.matches(PICTURES)
    if (floats || (isPicture && place.width < ICON * width)) continue
    if ((isPicture || hasWords(child)) && visibility === 'visible') yield place
    else yield* filled(child, width)
  }
}

/**
 * The middle of the lowest place in sight, in px from its upper edge, that has nothing to read or to look at and is at least so high,
 * as a share of the whole: what is still to come mostly stands below the rest.
 */
export function emptyPlace(scroller: HTMLElement, share: number): number | undefined {
  const { top, height, width } = scroller.getBoundingClientRect()
  const places = [...filled(scroller, width)].map((place) => ({ from: place.top - top, to: place.bottom - top }))
  let middle: number | undefined
  let end = 0
  for (const { from, to } of [...places.sort((one, other) => one.from - other.from), { from: height, to: height }]) {
    const next = Math.min(from, height)
    if (next - end >= share * height) middle = (end + next) / 2
    end = Math.max(end, to)
  }
  return middle
}
