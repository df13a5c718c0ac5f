import { onPage } from '@/kit/page-hooks'

/** Whether the page is in front, and a wait until it is. */
export function useShown() {
  let covered = false
  let waiting: (() => void)[] = []
  onPage('hide', () => {
    covered = true
  })
  onPage('show', () => {
    covered = false
    for (const goOn of waiting.splice(0)) goOn()
  })
  onPage('unload', () => {
    waiting = []
  })
  return {
    isShown: () => !covered,
    untilShown: () => new Promise<void>((resolve) => (covered ? waiting.push(resolve) : resolve())),
  }
}
