import { store } from '@/store'

export interface LoadingOptions {
  title?: string
  text?: string
  /** "global" covers the page. */
  type?: string
}

/** The app's own loading layer, drawn by the page shell. */
export const showLoading = ({ title, text, type = '' }: LoadingOptions = {}): void =>
  store.commit('loading/show', { type, text: text ?? title ?? '' })
export const hideLoading = (): void => store.commit('loading/hide')
