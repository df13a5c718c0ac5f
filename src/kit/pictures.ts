import { rest } from './code'

const FIRST_PAUSE = 2000
const LONGEST_PAUSE = 30_000

/** How long each lost picture rests before it is asked for once more. */
const pauses = new WeakMap<HTMLImageElement, number>()

async function askAgain(picture: HTMLImageElement): Promise<void> {
  const { src } = picture
  const pause = pauses.get(picture) ?? FIRST_PAUSE
  pauses.set(picture, Math.min(2 * pause, LONGEST_PAUSE))
  await rest(pause)
  if (picture.isConnected && picture.src === src && 'missing' in picture.dataset) picture.src = src
}

/** Marks pictures that did not come, so that their place stays empty, and asks for them until they do: no browser does by itself. */
export function bringBackPictures(element: HTMLElement): void {
  const hear = ({ target, type }: Event) => {
    if (!(target instanceof HTMLImageElement)) return
    target.toggleAttribute('data-missing', type === 'error')
    if (type === 'error') void askAgain(target)
  }
  for (const outcome of ['load', 'error']) element.addEventListener(outcome, hear, true)
}
