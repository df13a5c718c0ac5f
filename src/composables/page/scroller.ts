const SCROLLS = /auto|scroll/

/** What moves an element: its page, or a column that scrolls by itself. */
export function scrollerOf(element: HTMLElement | null | undefined): HTMLElement | undefined {
  let column = element?.parentElement
  while (column && !SCROLLS.test(getComputedStyle(column).overflowY)) column = column.parentElement
  return column ?? undefined
}
