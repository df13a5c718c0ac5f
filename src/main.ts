import { entryRoute } from './entry'
import { siteinfo } from './siteinfo'

const PHONE_WIDTH = 500
const NOT_HERE = '请在浏览器中直接打开vexo购'
const NOT_REACHED = '没有打开，请检查网络后点这里重试'

/** Makes a window that has become wide or narrow the other kind. A phone that is only turned stays as it is. */
function followWidth() {
  const narrow = matchMedia(`(max-width: ${PHONE_WIDTH}px)`)
  narrow.addEventListener('change', () => {
    if (narrow.matches || matchMedia('(pointer: fine)').matches) location.reload()
  })
}

function isOurs(other: Window): boolean {
  try {
    return Boolean(other.document)
  } catch {
    return false
  }
}

/** Whether a web page that the app shows has led back to the app, which would then act there for whoever is logged in. */
function standsInItself(): boolean {
  if (window.frameElement?.closest('.phone-frame')) return false
  for (let outer: Window = window; outer !== outer.parent; outer = outer.parent) if (isOurs(outer.parent)) return true
  return false
}

/** A wide window shows a phone; the app inside it sees nothing but that phone. */
async function start(element: HTMLElement) {
  if (standsInItself())
    return element.replaceChildren(Object.assign(document.createElement('p'), { className: 'splash', textContent: NOT_HERE }))
  if (window.parent === window) followWidth()
  if (window.innerWidth > PHONE_WIDTH && window.parent === window) return (await import('./phone-frame')).showPhoneFrame()
  // A mouse swipes, turns wheels and clears fields like a finger.
  if (!('ontouchstart' in window)) void import('@vant/touch-emulator')
  // The entry page's code travels beside the app's own.
  if (!location.hash) void entryRoute.load?.()
  await (await import('./start')).startApp(element)
}

const element = document.getElementById('app') as HTMLElement
start(element).catch((error) => {
  console.error(error)
  const retry = Object.assign(document.createElement('button'), { className: 'splash', textContent: NOT_REACHED })
  retry.onclick = () => location.reload()
  element.replaceChildren(retry)
})

if (import.meta.env.DEV) console.info(`vexo购 ${siteinfo.version}`)
