import { insist as insistAnyway } from '@/core/insist'
import type { Life } from './life'

/** Insists on an answer for as long as the page lives. */
export const insist = <T>(life: Life, ask: () => Promise<T>): Promise<T> => insistAnyway(ask, life.keep)
