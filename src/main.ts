import { followWidth, isPhone, standsInItself } from './kit/outer-window'

const NOT_HERE = '请在浏览器中直接打开vexo购'

/** Of the document. */
declare function offerNewStart(): void

/** A wide window shows a phone; the app inside it sees nothing but that phone. */
async function start(element: HTMLElement) {
  if (standsInItself())
    return element.replaceChildren(Object.assign(document.createElement('p'), { className: 'splash', textContent: NOT_HERE }))
  followWidth()
  if (!isPhone()) return (await import('./phone-frame')).showPhoneFrame()
  // A mouse swipes, turns wheels and clears fields like a finger, also where there is a screen to touch beside it.
  if (matchMedia('(any-pointer: fine)').matches) void import('./kit/mouse')
  await (await import('./start')).startApp(element)
}

// The document hides it on phones that are too old for the app, or for these scripts.
const element = document.getElementById('app')
if (element)
  start(element).catch((error) => {
    console.error(error)
    offerNewStart()
  })
