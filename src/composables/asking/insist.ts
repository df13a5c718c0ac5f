import type { Life } from '@/composables/page/life'
import { insist as insistAnyway } from '@/core/asking/insist'

/** Insists on an answer for as long as the page lives. */
export const insist = <T>(life: Life, ask: () => Promise<T>): Promise<T> => insistAnyway(ask, life.keep)
