import { computed, type ComputedRef } from 'vue'
import { phone } from '@/kit'
import { usePage } from '@/kit/page-hooks'

/** Whether the page that a component stands in is the one the person sees. */
export function usePageOnTop(): ComputedRef<boolean> {
  const page = usePage()
  return computed(() => phone.pages.stack().at(-1) === page)
}
