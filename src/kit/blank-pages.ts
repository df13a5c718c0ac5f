import { feedback, layers } from './feedback'
import { perRun } from './run'
import { topPage, type Page } from './stack'

const LOOK_AGAIN = 600
/** Nothing should lie over what has come. */
const LOOK_OFTEN = 50
const WAITING = '加载中'
const NOTHING_CAME = '加载失败'

const run = perRun(() => ({ underWay: new Set<Promise<unknown>>() }))

/** For as long as an answer is on its way, a page may be blank. */
export async function expecting<T>(answer: Promise<T>): Promise<T> {
  // An answer that outlives the run it was for is none of the next one's.
  const { underWay } = run
  underWay.add(answer)
  return answer.finally(() => underWay.delete(answer))
}

/** A page that may have nothing to show says so with `data-may-be-blank`. */
function isBlank({ scroller }: Page): boolean {
  const content = scroller?.firstElementChild as HTMLElement | null | undefined
  return !content?.innerText.trim() && !scroller?.querySelector('img, input, canvas, iframe, [data-may-be-blank]')
}

/** However a page is written, it stays no blank: it says that something is on its way, and can be opened again when nothing comes any more. */
export async function offerWhenBlank(page: Page): Promise<void> {
  let lower: (() => void) | undefined
  for (;;) {
    await new Promise((look) => setTimeout(look, lower ? LOOK_OFTEN : LOOK_AGAIN))
    const waits = run.underWay.size > 0 && isBlank(page)
    // A dialog may say why the page is blank, and what follows.
    const isCovered = page !== topPage() || layers.dialogs.length > 0
    if (!waits || isCovered) {
      lower?.()
      lower = undefined
    } else if (!layers.loading) lower = feedback.showLoading({ title: WAITING })
    if (!page.scroller || !(waits || isCovered)) break
  }
  if (page.scroller && page.screen && isBlank(page)) Object.assign(page, { screen: undefined, failed: NOTHING_CAME })
}
