import { visibleWindow } from './outer-window'
import { perRun } from './run'

/** Keeps the open pages in the browser's address and history: one entry for each page. */
export interface AddressBar {
  /** The addresses of the pages that the browser remembers, bottom first; empty when there are none. */
  read(): string[]
  /** Makes the browser's history that of these pages. */
  show(stack: string[]): void
  /**
   * Hears when the person uses the browser's own buttons or types an address; an answer of false takes that back.
   * No address at all: they go back from the first page.
   */
  onMove(listener: (stack: string[]) => Promise<boolean>): void
  /** Goes on to where the person was before they came. */
  leave(): void
  close(): void
}

const DEEDS = ['pointerup', 'keydown', 'click']

/** A step that the browser could not do is never answered; what follows must not wait for it. */
const LOST_STEP = 500

const same = (one: string[], other: string[]) => one.length === other.length && one.every((url, depth) => url === other[depth])

/** What an outside web page does inside its frame counts in the browser's history too; only the newer interface passes over it. */
function go({ history, navigation }: Window, steps: number) {
  const target = navigation?.entries()[(navigation.currentEntry?.index ?? 0) + steps]
  if (!target) return history.go(steps)
  const { committed, finished } = navigation.traverseTo(target.key)
  void Promise.allSettled([committed, finished])
}

const stateOf = ({ history }: Window) => history.state as { stack?: string[]; grounded?: boolean } | null

/** "/#/" names no page: it is the app itself. */
const typedIn = ({ location }: Window) => (/^#\/\w/.test(location.hash) ? [location.hash.slice(1)] : [])

/** The addresses of the pages that a browser remembers, bottom first; empty when there are none. */
export function rememberedPages(host: Window = visibleWindow()): string[] {
  const stack = stateOf(host)?.stack
  return stack?.length ? stack : typedIn(host)
}

export function browserAddressBar(host: Window = visibleWindow()): AddressBar {
  const { history, location } = host
  const entry = () => stateOf(host)?.stack

  /** What the browser's present entry stands for, and what it shall stand for. */
  let shown = entry() ?? ['']
  let wanted = shown
  let settling = false
  /** Under the first page lies an entry without one: a back press there is heard too. */
  let grounded = stateOf(host)?.grounded ?? shown.length === 0
  let arrived: (() => void) | undefined
  let moved: (stack: string[]) => Promise<boolean> = async () => true

  const travel = (steps: number) =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(() => arrived?.(), LOST_STEP)
      arrived = () => {
        clearTimeout(timer)
        arrived = undefined
        resolve()
      }
      go(host, steps)
    })
  const write = (how: 'pushState' | 'replaceState', stack: string[]) => history[how]({ stack, grounded }, '', `#${stack.at(-1)}`)

  /** Traversals take their time, so the app may want something else when one has arrived. */
  async function settle(takenBack = 0) {
    if (settling) return
    settling = true
    if (takenBack) {
      await travel(takenBack)
      shown = entry() ?? wanted
    }
    while (!same(shown, wanted)) {
      const stack = wanted
      const steps = stack.length - shown.length
      if (steps < 0) {
        await travel(steps)
        shown = entry() ?? []
        if (shown.length !== stack.length) shown = stack.map(() => '')
      } else {
        for (let depth = shown.length + 1; depth <= stack.length; depth++) write('pushState', stack.slice(0, depth))
        if (steps === 0) write('replaceState', stack)
        shown = stack
      }
    }
    settling = false
  }

  /** Browsers pass over entries that were made before the person did anything: with a finger, a key, or whatever reads to them. */
  const layGround = () => {
    if (settling || shown.length > 1 || (grounded && shown.length)) return
    if (!grounded) history.replaceState({ stack: [] }, '')
    grounded = true
    shown = []
    void settle()
  }

  const onPopState = async () => {
    if (arrived) return arrived()
    const before = shown
    // The same address once more is no step for the browser; it only forgets what the entry stood for.
    const again = !entry() && new URL(`#${before.at(-1)}`, location.href).hash === location.hash
    const reached = (shown = entry() ?? [...(again ? before.slice(0, -1) : before), ''])
    const followed = !again && (await moved(entry() ?? [...before, ...typedIn(host)].filter(Boolean)))
    if (!followed && shown === reached) await settle(before.length - reached.length)
  }
  const close = () => {
    host.removeEventListener('popstate', onPopState)
    for (const deed of DEEDS) window.removeEventListener(deed, layGround, true)
  }
  host.addEventListener('popstate', onPopState)
  for (const deed of DEEDS) window.addEventListener(deed, layGround, true)
  if (host !== window) window.addEventListener('pagehide', (event) => event.persisted || close())

  return {
    read: () => rememberedPages(host),
    show(stack) {
      wanted = stack
      void settle()
    },
    onMove: (listener) => void (moved = listener),
    leave: () => go(host, -1),
    close,
  }
}

/** For pages that stand in no browser window of their own. */
export function memoryAddressBar(first: string): AddressBar & { stack: string[] } {
  const bar = perRun(() => ({ stack: first ? [first] : [] }))
  return {
    get stack() {
      return bar.stack
    },
    read: () => bar.stack,
    show: (stack) => void (bar.stack = stack),
    onMove: () => {},
    leave: () => {},
    close: () => {},
  }
}
