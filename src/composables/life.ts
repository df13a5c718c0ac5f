import { onBeforeUnmount } from 'vue'
import { onPage } from '@/kit/page-hooks'

export interface Life {
  /** Runs once, later. Gives the way to stop it. */
  after(ms: number, work: () => void): () => void
  /** Runs again and again. */
  every(ms: number, work: () => void): () => void
  /** Something else to end with the page: a socket, a listener. */
  own(stop: () => void): () => void
  /** The same promise, which never settles once the page has gone: what waits for it goes no further. */
  keep<T>(promise: Promise<T>): Promise<T>
  /** Ends everything now. */
  end(): void
}

/** Timers, sockets and late answers end with the component and its page; with `until: 'hide'` also when the page is covered. */
export function useLife({ until = 'unload' }: { until?: 'hide' | 'unload' } = {}): Life {
  const stops = new Set<() => void>()
  let gone = false

  const own = (stop: () => void) => {
    const once = () => {
      if (stops.delete(once)) stop()
    }
    if (gone) stop()
    else stops.add(once)
    return once
  }
  const end = () => {
    for (const stop of [...stops]) stop()
  }
  const leave = () => {
    gone = true
    end()
  }
  if (until === 'hide') onPage('hide', end)
  onPage('unload', leave)
  onBeforeUnmount(leave)

  return {
    after(ms, work) {
      const timer = setTimeout(() => {
        stop()
        work()
      }, ms)
      const stop = own(() => clearTimeout(timer))
      return stop
    },
    every(ms, work) {
      const timer = setInterval(work, ms)
      return own(() => clearInterval(timer))
    },
    own,
    keep: (promise) =>
      new Promise((resolve, reject) => {
        promise.then(
          (value) => void (gone || resolve(value)),
          (failure) => void (gone || reject(failure)),
        )
      }),
    end,
  }
}
