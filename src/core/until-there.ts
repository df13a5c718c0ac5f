import type { ApiResponse } from '@/domain/api-response'
import { listen, open, topPage, type Page } from '@/kit/stack'
import { perRun } from '@/kit/run'
import { isLost, request, type RequestOptions } from './request'

const FIRST_PAUSE = 300
const SLOWER = 2
const LONGEST_PAUSE = 8000

/** Waits until the page is in front again; for ever once it has gone. */
const untilInFront = (page?: Page) =>
  new Promise<void>((resolve) => {
    if (!page || page === topPage()) return resolve()
    if (!open.pages.includes(page)) return
    const stop = listen(page, 'show', () => {
      stop()
      resolve()
    })
  })

/**
 * Asks until the answer is there: again after every one that gets lost, ever more slowly, while the page that wants it is in front.
 * Rejects only with a refusal, which is an answer too.
 */
export async function untilThere<T>(ask: () => Promise<T>): Promise<T> {
  const page = topPage()
  for (let pause = FIRST_PAUSE; ; pause = Math.min(SLOWER * pause, LONGEST_PAUSE)) {
    try {
      return await ask()
    } catch (failure) {
      if (!isLost(failure)) throw failure
    }
    await new Promise((over) => setTimeout(over, pause))
    await untilInFront(page)
  }
}

/** By page and question. */
const run = perRun(() => ({ wanted: new Map<string, Promise<ApiResponse>>() }))

/**
 * For what a page shows without being asked to: its answer comes, however late, and a lost one is never taken for none.
 * Lists and records that say "加载失败，点击重试" in their place need no more than `request`.
 */
export function need<T = any>(options: RequestOptions<T>): Promise<ApiResponse<T>> {
  const name = `${topPage()?.id} ${JSON.stringify(options)}`
  // Whoever has asked the same before, and has no answer yet, waits for this newer one.
  run.wanted.delete(name)
  const wanted: Promise<ApiResponse<T>> = untilThere(() => {
    const newer = run.wanted.get(name)
    return newer && newer !== wanted ? newer : request<T>(options)
  }).finally(() => {
    if (run.wanted.get(name) === wanted) run.wanted.delete(name)
  })
  run.wanted.set(name, wanted)
  return wanted
}
