const PHONE_WIDTH = '(max-width: 500px)'

/** A window that is the phone itself; a wider one draws a phone, with the app in a window of its own. */
export const isPhone = () => matchMedia(PHONE_WIDTH).matches || window.parent !== window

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

/** Makes a window that has become wide or narrow the other kind. A phone that is only turned stays as it is. */
export function followWidth(): void {
  if (window.parent !== window) return
  const narrow = matchMedia(PHONE_WIDTH)
  narrow.addEventListener('change', () => {
    if (narrow.matches || matchMedia('(pointer: fine)').matches) location.reload()
  })
}
