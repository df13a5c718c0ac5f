import './styles/phone-desktop.css'
import { picture } from './siteinfo'

/** What is left when the app has been closed: the phone's desktop with the app's icon. */
export function showDesktop(element: HTMLElement): void {
  const icon = document.createElement('button')
  icon.className = 'desktop__icon'
  icon.innerHTML = '<img alt=""><span></span>'
  ;(icon.firstChild as HTMLImageElement).src = picture('ip/vexo.png')
  ;(icon.lastChild as HTMLElement).textContent = 'vexo购'
  icon.onclick = () => location.reload()
  const desktop = document.createElement('div')
  desktop.className = 'desktop'
  desktop.append(icon)
  element.replaceChildren(desktop)
}
