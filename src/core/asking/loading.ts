import { phone } from '@/kit'
import { LONGEST_WAIT } from '@/kit/feedback'
import { store } from '@/store'

export interface LoadingOptions {
  title?: string
  text?: string
  /** "global" covers the page. */
  type?: string
}

/**
 * The app's own loading layer, drawn by the shell of the page that asked for it.
 * Most waits raise the phone's mask instead: `phone.feedback.showLoading`, which is `$tips.showLoading`.
 * Whoever shows it hides it, however their work ends (`.finally(hideLoading)`); it goes at the latest when its page is left
 * or no answer can come any more.
 */
export function showLoading({ title, text, type = '' }: LoadingOptions = {}): void {
  clearTimeout(longestWait)
  longestWait = setTimeout(hideLoading, LONGEST_WAIT)
  store.commit('loading/show', { type, text: text ?? title ?? '', page: phone.pages.stack().at(-1)?.id })
}
let longestWait: ReturnType<typeof setTimeout> | undefined

export function hideLoading(): void {
  clearTimeout(longestWait)
  store.commit('loading/hide')
}
