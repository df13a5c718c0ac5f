import { onBeforeUnmount } from 'vue'
import { request, type RequestOptions } from '@/core/asking/request'
import { need, untilThere } from '@/core/asking/until-there'
import type { ApiResponse } from '@/domain/api-response'
import { expecting } from '@/kit/blank-pages'
import { onPage, usePage } from '@/kit/page-hooks'
import { untilInFront } from '@/kit/stack'

export interface Life {
  /** Runs once, later. Gives the way to stop it. */
  after(ms: number, work: () => void): () => void
  /** Runs again and again. */
  every(ms: number, work: () => void): () => void
  /** Something else to end with the page: a socket, a listener. */
  own(stop: () => void): () => void
  /** The same promise, which never settles once this life has ended: what waits for it goes no further. */
  keep<T>(promise: Promise<T>): Promise<T>
  /** What the page shows without being asked to: asked for until it is there, whichever page is in front when that begins. */
  need<T, Beside, Sent extends object, Data extends object>(
    options: RequestOptions<T, Beside, Sent, Data>,
  ): Promise<ApiResponse<T, Beside>>
  /** The same for what the page is about: until it is there, its place says that it is coming. */
  content: Life['need']
  /** The same for any way of asking. */
  untilThere<T>(ask: () => Promise<T>): Promise<T>
  /** Waits until the page is the one that the person sees. */
  inFront(): Promise<void>
  /**
   * Leads on from the page, once its last words have been read; not from another one that was opened meanwhile.
   * Until then nothing on it can be tapped: what it was for is done.
   */
  lead(ms: number, on: () => void): void
  /** Ends everything now. */
  end(): void
}

export interface LifeOptions {
  until?: 'hide' | 'unload'
}

/** Timers, sockets and late answers end with the component and its page; with `until: 'hide'` also when the page is covered. */
export function useLife({ until = 'unload' }: LifeOptions = {}): Life {
  const page = usePage()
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

  const after: Life['after'] = (ms, work) => {
    const timer = setTimeout(() => {
      stop()
      work()
    }, ms)
    const stop = own(() => clearTimeout(timer))
    return stop
  }
  const keep: Life['keep'] = (promise) =>
    new Promise((resolve, reject) => {
      let isWanted = true
      const stop = own(() => (isWanted = false))
      const ifWanted =
        <Value>(settle: (value: Value) => void) =>
        (value: Value) => {
          if (!isWanted) return
          stop()
          settle(value)
        }
      promise.then(ifWanted(resolve), ifWanted(reject))
    })
  const inFront = () => keep(untilInFront(page))

  return {
    after,
    every(ms, work) {
      const timer = setInterval(work, ms)
      return own(() => clearInterval(timer))
    },
    own,
    keep,
    need: (options) => keep(need(options, page)),
    content: (options) => keep(untilThere(() => expecting(request(options), page), page)),
    untilThere: (ask) => keep(untilThere(ask, page)),
    inFront,
    lead(ms, on) {
      page.isDone = true
      after(ms, async () => {
        await inFront()
        page.isDone = false
        on()
      })
    },
    end,
  }
}
