import { codes, type ApiResponse } from '@/domain/api-response'
import { expecting } from '@/kit/blank-pages'
import { rest } from '@/kit/code'
import { perRun } from '@/kit/run'
import { topPage, untilInFront } from '@/kit/stack'
import { isLost, request, type RequestOptions } from './request'

const FIRST_PAUSE = 300
const SLOWER = 2
const LONGEST_PAUSE = 30_000
/** A page whose answer is asked for again that soon may be blank until then. */
const SOON = 1000

/**
 * Asks until the answer is there: again after every one that gets lost, ever more slowly, while the page that wants it is in front.
 * Rejects only with a refusal, which is an answer too.
 */
export async function untilThere<T>(ask: () => Promise<T>, page = topPage()): Promise<T> {
  for (let pause = FIRST_PAUSE; ; pause = Math.min(SLOWER * pause, LONGEST_PAUSE)) {
    try {
      return await ask()
    } catch (failure) {
      if (!isLost(failure)) throw failure
    }
    await (pause < SOON ? expecting(rest(pause)) : rest(pause))
    await untilInFront(page)
  }
}

/** By page and question. */
const run = perRun(() => ({ wanted: new Map<string, Promise<ApiResponse>>() }))

/**
 * For what a page shows without being asked to: its answer comes, however late, and a lost one is never taken for none.
 * Lists and records that say "加载失败，点击重试" in their place need no more than `request`.
 * What begins with an answer or a timer may begin on a covered page: there it is `life.need`.
 */
export function need<T, Beside, Sent extends object, Data extends object>(
  options: RequestOptions<T, Beside, Sent, Data>,
  page = topPage(),
): Promise<ApiResponse<T, Beside>> {
  const name = `${page?.id} ${JSON.stringify(options)}`
  // Whoever has asked the same before, and has no answer yet, waits for this newer one.
  run.wanted.delete(name)
  const wanted: Promise<ApiResponse<T, Beside>> = untilThere(() => {
    const newer = run.wanted.get(name)
    return newer && newer !== wanted ? (newer as typeof wanted) : request<T, Beside, Sent, Data>(options)
  }, page).finally(() => {
    if (run.wanted.get(name) === wanted) run.wanted.delete(name)
  })
  run.wanted.set(name, wanted)
  return wanted
}

/** The data of such an answer; nothing when the servers refuse it, so that the page stays as it is. */
export async function needData<T, Beside, Sent extends object, Data extends object>(
  options: RequestOptions<T, Beside, Sent, Data>,
): Promise<T | undefined> {
  const { code, data } = await need<T, Beside, Sent, Data>(options)
  return code === codes.ok ? data : undefined
}
