import { nextTick } from 'vue'

const CHOSEN = '[aria-selected=true], [aria-current=true]'

const middleOf = (element: Element): number => {
  const { left, width } = element.getBoundingClientRect()
  return left + width / 2
}

/** Moves a strip of tabs sideways until the chosen one is in its middle, as soon as it is there. The page stays where it is. */
export async function centreChosen(strip: () => unknown): Promise<void> {
  await nextTick()
  const element = strip() as Element | undefined
  const chosen = element?.querySelector(CHOSEN)
  if (element && chosen) element.scrollBy({ left: middleOf(chosen) - middleOf(element), behavior: 'smooth' })
}
