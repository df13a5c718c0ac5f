import { underWay } from '@/core/asking/request'
import { onPage } from '@/kit/page-hooks'
import { useLife } from './life'

/**
 * Runs whenever the person comes back from another page, not when this one opens. Whoever has left that page before it
 * was known what came of a tap there sees it here: then it runs once more.
 */
export function onReturn(work: () => unknown): void {
  const life = useLife({ until: 'hide' })
  let isCovered = false
  onPage('hide', () => {
    isCovered = true
  })
  onPage('show', () => {
    if (isCovered) {
      work()
      const outcome = underWay()
      if (outcome) void life.keep(outcome).then(work)
    }
    isCovered = false
  })
}
