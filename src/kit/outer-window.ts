/** Also one that is held sideways or unfolded: there the app stands in a column, see `base.css`. */
const PHONE = '(max-width: 500px), (pointer: coarse)'

/** A window that is the phone itself; that of a computer draws a phone, with the app in a window of its own. */
export const isPhone = () => matchMedia(PHONE).matches || window.parent !== window

/** In the phone frame the address that a person sees, and the buttons they press, are those of the window around it. */
export const visibleWindow = () => (window.frameElement ? window.parent : window)

function isOurs(other: Window): boolean {
  try {
    return Boolean(other.document)
  } catch {
    return false
  }
}

/** Whether a web page that the app shows has led back to the app, which would then act there for whoever is logged in. */
export function standsInItself(): boolean {
  if (window.frameElement?.closest('.phone-frame')) return false
  for (let outer: Window = window; outer !== outer.parent; outer = outer.parent) if (isOurs(outer.parent)) return true
  return false
}

/** Makes a window that has become wide or narrow the other kind. */
export function followWidth(): void {
  if (window.parent === window) matchMedia(PHONE).addEventListener('change', () => location.reload())
}
