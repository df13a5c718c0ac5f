import { reactive } from 'vue'
import { useLife } from './life'

/** What comes later than this may push the rest down, in ms. */
const SETTLED_AFTER = 1500

/**
 * Holds back what stands below several parts of a page until each of them has come, or failed: it doesn't jump then.
 * Every part says so with `arrived()`.
 */
export function useArrivals(parts: number) {
  let missing = parts
  const above = reactive({
    complete: false,
    arrived(): void {
      if (--missing <= 0) above.complete = true
    },
  })
  useLife().after(SETTLED_AFTER, () => (above.complete = true))
  return above
}
