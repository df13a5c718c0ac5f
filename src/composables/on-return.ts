import { onPage } from '@/kit/page-hooks'

/** Runs whenever the person comes back from another page, not when this one opens. */
export function onReturn(work: () => unknown): void {
  let isCovered = false
  onPage('hide', () => {
    isCovered = true
  })
  onPage('show', () => {
    if (isCovered) work()
    isCovered = false
  })
}
