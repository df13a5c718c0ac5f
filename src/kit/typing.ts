/**
 * Words that are still being composed reach nobody who listens to their field. Some phones leave them so when something else is
 * tapped: they have to be in before the tap does its work.
 */
export function finishWords(screen: HTMLElement): void {
  let field: HTMLElement | undefined
  screen.addEventListener('compositionstart', ({ target }) => (field = target as HTMLElement))
  screen.addEventListener('compositionend', () => (field = undefined))
  screen.addEventListener('click', ({ target }) => field?.contains(target as Node) || field?.blur(), { capture: true })
}
