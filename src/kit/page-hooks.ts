import { inject, onBeforeUnmount, watch, type InjectionKey } from 'vue'
import type { Query } from './query'
import { listen, type Page, type PageEvent } from './stack'
import { restTaps } from './taps'

declare module '@vue/runtime-core' {
  /** The hooks of a page; the kit calls them on the component that a route opens. */
  interface ComponentCustomOptions {
    /** Before the first display, with the decoded query and what the opener handed over. */
    onLoad?(query: Query, handed?: any): void
    onShow?(): void
    onHide?(): void
    onUnload?(): void
    onReachBottom?(): void
    onPullDownRefresh?(): void | Promise<unknown>
    onPageScroll?(position: { scrollTop: number }): void
    /** The person wants to go back; true keeps the page open. A page that closes itself is not asked. */
    onBackPress?(): boolean | void
    onShareAppMessage?(options?: { from?: string }): unknown
  }
}

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that a component stands in. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() is for components inside a page')
  return page
}

export function onPage(event: PageEvent, listener: (detail?: any) => void): void {
  onBeforeUnmount(listen(usePage(), event, listener))
}

/**
 * While it is open, a back press closes this layer and not the page below it. One that says false goes with the page.
 * Neither the layer as it comes and goes nor what lies below takes the second tap of a double tap.
 * Gives what a tap beside the layer does.
 */
export function useLayer(isOpen: () => boolean, close: () => boolean | void): () => void {
  const layers = inject(pageKey, undefined)?.layers
  const leave = () => {
    if (layers?.delete(close)) restTaps()
  }
  watch(
    isOpen,
    (open) => {
      if (!open) return leave()
      layers?.add(close)
      restTaps()
    },
    { immediate: true },
  )
  onBeforeUnmount(leave)
  return close
}
