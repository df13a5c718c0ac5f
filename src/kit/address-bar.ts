import { perRun } from './run'

/** Keeps the open pages in the browser's address and history: one entry for each page. */
export interface AddressBar {
  /** The addresses of the pages that were open, bottom first; at least one. */
  read(): string[]
  push(stack: string[]): void
  replace(stack: string[]): void
  /** Goes back (or forward, with a negative number) without telling `onMove`. */
  back(steps: number): void
  /** The person used the browser's own buttons, or typed an address (then `typed` holds it). */
  onMove(listener: (stack: string[], typed?: string) => void): void
  close(): void
}

const hashAddress = () => {
  const hash = location.hash.slice(1)
  return hash.startsWith('/') ? hash : ''
}

/** A traversal that the browser could not do answers nothing; the next step must not wait for it. */
const LOST_TRAVERSAL = 500

export function browserAddressBar(): AddressBar {
  let turn = Promise.resolve()
  let arrived: (() => void) | undefined
  let moved: (stack: string[], typed?: string) => void = () => {}

  const inTurn = (work: () => void | Promise<void>) => {
    turn = turn.then(work)
  }
  const write = (stack: string[], how: 'pushState' | 'replaceState') => {
    history[how]({ stack }, '', `#${stack.at(-1)}`)
    if (window.parent !== window) window.parent.postMessage({ phoneAddress: stack.at(-1) }, location.origin)
  }
  const onPopState = (event: PopStateEvent) => {
    const stack = (event.state as { stack?: string[] } | null)?.stack
    if (arrived) return arrived()
    if (stack) moved(stack)
    else if (hashAddress()) moved([], hashAddress())
  }
  window.addEventListener('popstate', onPopState)

  return {
    read: () => {
      const stack = (history.state as { stack?: string[] } | null)?.stack
      return stack?.at(-1) === hashAddress() && stack ? stack : [hashAddress()]
    },
    push: (stack) => inTurn(() => write(stack, 'pushState')),
    replace: (stack) => inTurn(() => write(stack, 'replaceState')),
    back: (steps) =>
      inTurn(
        () =>
          new Promise((resolve) => {
            const done = () => {
              clearTimeout(timer)
              arrived = undefined
              resolve()
            }
            const timer = setTimeout(done, LOST_TRAVERSAL)
            arrived = done
            history.go(-steps)
          }),
      ),
    onMove: (listener) => {
      moved = listener
    },
    close: () => window.removeEventListener('popstate', onPopState),
  }
}

/** For pages that stand in no browser window of their own. */
export function memoryAddressBar(first: string): AddressBar & { stack: string[] } {
  const bar = perRun(() => ({ stack: [first] }))
  return {
    get stack() {
      return bar.stack
    },
    read: () => bar.stack,
    push: (stack) => void (bar.stack = stack),
    replace: (stack) => void (bar.stack = stack),
    back: (steps) => void (bar.stack = bar.stack.slice(0, bar.stack.length - steps)),
    onMove: () => {},
    close: () => {},
  }
}
