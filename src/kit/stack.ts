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
  /** Nobody leaves the page by a swipe from the screen's edge. */
  disableSwipeBack?: boolean
  animationType?: 'fade-in'
  animationDuration?: number
}

/** What happens to a page, and the page's own hook for it. */
const hooks = {
  show: 'onShow',
  hide: 'onHide',
  unload: 'onUnload',
  reachBottom: 'onReachBottom',
  scroll: 'onPageScroll',
} as const

export type PageEvent = keyof typeof hooks

/** One open page. The same route can stand in the stack several times. */
export interface Page {
  readonly id: number
  /** The route's path without the leading "/". */
  readonly route: string
  options: Query
  /** Where it begins anew: what it was opened with, and what the person has chosen on it since. */
  address: string
  readonly openedAt: number
  /** What its opener handed over in memory; a reload forgets it. */
  readonly handed?: unknown
  /** Its window settings; the page may change them while it is open. */
  readonly window: WindowStyle
  /** Absent while its code is on the way, and below the top after a reload until the page comes up. */
  screen?: Component
  /** Why there is nothing to show, in words for the person. */
  failed?: string
  /** It says that its content is on the way. */
  isWaiting?: boolean
  /** What it was for is done: it takes no taps any more and is about to lead on. The way back stays open. */
  isDone?: boolean
  /** The page's component. What other pages may tell it stands in `composables/page/tell-page.ts`. */
  vm?: ComponentPublicInstance & Record<string, any>
  scroller?: HTMLElement
  readonly listeners: Map<PageEvent, Set<(detail?: any) => void>>
  /** How to close what lies over the page, in the order in which it was opened; false: it only goes with the page. */
  readonly layers: Set<() => boolean | void>
}

export const open = perRun(() => shallowReactive({ pages: [] as Page[] }))

export const topPage = (): Page | undefined => open.pages.at(-1)

export function listen(page: Page, event: PageEvent, listener: (detail?: any) => void): () => void {
  const listeners = page.listeners.get(event) ?? new Set()
  page.listeners.set(event, listeners.add(listener))
  return () => listeners.delete(listener)
}

/** Waits until the page is the one that the person sees; for ever once it has gone. */
export const untilInFront = (page?: Page): Promise<void> =>
  new Promise((resolve) => {
    if (!page || page === topPage()) return resolve()
    const stop = listen(page, 'show', () => {
      stop()
      resolve()
    })
  })

/** What the page host has built for the page. */
export function attach(page: Page, built: Partial<Pick<Page, 'vm' | 'scroller'>>): void {
  Object.assign(page, built)
}

/** Calls the page's own hook, then whatever its components listen for. */
export function fire(page: Page, event: PageEvent, detail?: unknown): void {
  callHook(page, hooks[event], detail)
  for (const listener of [...(page.listeners.get(event) ?? [])]) listener(detail)
}

/** A hook that fails must not stop the page stack. */
export function callHook({ vm }: Page, hook: string, ...details: unknown[]): unknown {
  try {
    return (vm?.$options as Record<string, any> | undefined)?.[hook]?.apply(vm, details)
  } catch (error) {
    console.error(error)
    return undefined
  }
}
