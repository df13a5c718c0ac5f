import { shallowReactive, type Component, type ComponentPublicInstance } from 'vue'
import type { Query } from './query'
import { perRun } from './run'

export interface WindowStyle {
  navigationBarTitleText: string
  navigationBarTextStyle: 'black' | 'white'
  navigationBarBackgroundColor: string
  backgroundColor: string
  bounce: 'none'
  /** "custom": no title bar, the page draws its own head. */
  navigationStyle?: 'custom' | 'default'
  enablePullDownRefresh?: boolean
  /** How far from its end, in px, a page is told that it has reached its bottom. */
  onReachBottomDistance?: number
  disableScroll?: boolean
  animationType?: 'fade-in'
  animationDuration?: number
}

export type PageEvent = 'show' | 'hide' | 'unload' | 'reachBottom' | 'scroll'

/** One open page. The same route can stand in the stack several times. */
export interface Page {
  readonly id: number
  /** The route's path without the leading "/". */
  readonly route: string
  readonly options: Query
  /** The address it was opened with. */
  readonly address: string
  /** Its window settings; the page may change them while it is open. */
  readonly window: WindowStyle
  /** Empty while the page waits below the top after a reload; it is built when it comes up. */
  screen?: Component
  /** The page's component: other pages may read and set its fields. */
  vm?: ComponentPublicInstance & Record<string, any>
  scroller?: HTMLElement
  readonly listeners: Map<PageEvent, Set<(detail?: any) => void>>
}

export const open = perRun(() => shallowReactive({ pages: [] as Page[] }))

export const topPage = (): Page | undefined => open.pages.at(-1)

export function listen(page: Page, event: PageEvent, listener: (detail?: any) => void): () => void {
  const listeners = page.listeners.get(event) ?? new Set()
  page.listeners.set(event, listeners.add(listener))
  return () => listeners.delete(listener)
}

/** What the page host has built for the page. */
export function attach(page: Page, built: Partial<Pick<Page, 'vm' | 'scroller'>>): void {
  Object.assign(page, built)
}

/** Calls the page's own hook, then whatever its components listen for. */
export function tell(page: Page, hook: string, event?: PageEvent, detail?: unknown): unknown {
  const answer = callHook(page.vm, hook, detail)
  if (event) for (const listener of [...(page.listeners.get(event) ?? [])]) listener(detail)
  return answer
}

export function callHook(vm: Page['vm'], hook: string, detail?: unknown): unknown {
  try {
    return (vm?.$options as Record<string, any> | undefined)?.[hook]?.call(vm, detail)
  } catch (error) {
    console.error(error)
    return undefined
  }
}
