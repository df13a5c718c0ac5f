import { phone } from '@/kit'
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
 */
export const showLoading = ({ title, text, type = '' }: LoadingOptions = {}): void =>
  store.commit('loading/show', { type, text: text ?? title ?? '', page: phone.pages.stack().at(-1)?.id })
export const hideLoading = (): void => store.commit('loading/hide')
