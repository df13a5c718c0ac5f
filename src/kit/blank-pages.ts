import { layers } from './feedback'
import { perRun } from './run'
import { topPage, type Page } from './stack'

const LOOK_AGAIN = 100
/** Who gets their answers at once shall see nothing flash. */
const SOON = 600
const NOTHING_CAME = '加载失败'

interface Wait {
  since: number
  /** It is what this page is about. */
  page?: Page
}

const run = perRun(() => ({ underWay: new Map<Promise<unknown>, Wait>(), watched: new Set<Page>() }))

const pause = (ms: number) => new Promise((over) => setTimeout(over, ms))

/**
 * For as long as an answer is on its way, a page may be blank, and says so. Of what a page is about, its own content, it also says so
 * beside whatever else it shows.
 */
export async function expecting<T>(answer: Promise<T>, page?: Page): Promise<T> {
  // An answer that outlives the run it was for is none of the next one's.
  const { underWay } = run
  underWay.set(answer, { since: Date.now(), page })
  if (page) void tellOfWaiting(page)
  return answer.finally(() => underWay.delete(answer))
}

/** The page's list says it in its own place. */
const saysSo = (scroller: HTMLElement) => {
  const { top, bottom } = scroller.getBoundingClientRect()
  return [...scroller.querySelectorAll('[role=status]')].some((sign) => {
    const place = sign.getBoundingClientRect()
    return place.height > 0 && place.top < bottom && place.bottom > top
  })
}

/** A page that may have nothing to show says so with `data-may-be-blank`. */
function isBlank({ scroller }: Page): boolean {
  const content = scroller?.firstElementChild as HTMLElement | null | undefined
  return !content?.innerText.trim() && !scroller?.querySelector('img, input, canvas, iframe, [data-may-be-blank]')
}

/** Whether the page has to say that something is coming: what it is about, or anything at all. */
function isWaiting(page: Page): boolean {
  // What was asked before is for another page.
  const waits = [...run.underWay.values()].filter(
    ({ since }) => since >= page.openedAt && (page.isWaiting || Date.now() - since >= SOON),
  )
  if (!waits.length || !page.scroller || page !== topPage() || layers.loading || saysSo(page.scroller)) return false
  return waits.some((wait) => wait.page === page) || isBlank(page)
}

/** However a page is written, while its content is still to come it says so. */
export async function tellOfWaiting(page: Page): Promise<void> {
  const { watched, underWay } = run
  if (watched.has(page)) return
  watched.add(page)
  do {
    await pause(LOOK_AGAIN)
    page.isWaiting = isWaiting(page)
  } while (page.scroller && underWay.size > 0)
  page.isWaiting = false
  watched.delete(page)
}

/** A page stays no blank: it can be opened again when nothing comes any more. */
export async function offerWhenBlank(page: Page): Promise<void> {
  // A dialog may say why the page is blank, and what follows.
  const mayFill = () => run.underWay.size > 0 || page !== topPage() || layers.dialogs.length > 0
  do await pause(SOON)
  while (page.scroller && isBlank(page) && mayFill())
  if (page.scroller && page.screen && isBlank(page)) Object.assign(page, { screen: undefined, failed: NOTHING_CAME })
}
