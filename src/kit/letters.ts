import { rpx } from './sizes'

const TITLE = '17px'
/** The sizes that most of the app is set in, after that of the title bar. */
const sizes = [TITLE, ...[20, 22, 24, 26, 28, 30, 32, 34, 36].map(rpx)]
const weights = ['600', '400']

const whenIdle = () =>
  new Promise<unknown>((resolve) => ('requestIdleCallback' in window ? requestIdleCallback(resolve) : setTimeout(resolve, 50)))

/**
 * The first letter of a size takes longer than all others: the phone looks for a font that has it. Done while nobody
 * waits, this doesn't stand between a tap and the next page.
 */
export async function findFonts(): Promise<void> {
  const letter = document.createElement('p')
  letter.textContent = '购'
  letter.style.cssText = 'position: fixed; contain: strict; visibility: hidden'
  letter.ariaHidden = 'true'
  document.body.append(letter)
  for (const fontSize of sizes)
    for (const fontWeight of weights) {
      await whenIdle()
      Object.assign(letter.style, { fontSize, fontWeight })
      letter.getBoundingClientRect()
    }
  letter.remove()
}
