import './styles/phone-frame.css'

type Platform = 'ios' | 'android'

/** The phone with its rim, and the switch below it. */
const PHONE_HEIGHT = 836
const BELOW = 76
const SMALLEST = 0.6

const names: Record<Platform, string> = { ios: 'iPhone', android: 'Android' }

/** Draws a phone on a wide window and runs the app inside it; address and history stay those of the window. */
export function showPhoneFrame(): void {
  const frame = document.createElement('div')
  frame.className = 'phone-frame'

  const queryFor = (platform: Platform) => {
    const query = new URLSearchParams(location.search)
    query.set('platform', platform)
    return `?${query}`
  }
  const show = (platform: Platform) => {
    // A new screen each time: sending the old one elsewhere would leave a step in the window's history.
    const screen = Object.assign(document.createElement('iframe'), {
      title: 'vexo购',
      allow: 'clipboard-write; autoplay',
      src: location.origin + location.pathname + queryFor(platform),
    })
    frame.replaceChildren(screen)
    for (const button of switches.children)
      button.setAttribute('aria-pressed', String((button as HTMLElement).dataset.platform === platform))
  }

  /** Stands in the address, also of the pages that were opened before. */
  let chosen = location.search
  const keepChoice = () => chosen && history.replaceState(history.state, '', chosen + location.hash)
  addEventListener('popstate', keepChoice)

  const switches = document.createElement('nav')
  for (const platform of Object.keys(names) as Platform[]) {
    const button = document.createElement('button')
    button.textContent = names[platform]
    button.dataset.platform = platform
    button.onclick = () => {
      chosen = queryFor(platform)
      keepChoice()
      show(platform)
    }
    switches.append(button)
  }

  const fit = () => {
    const scale = Math.min(1, Math.max(SMALLEST, (innerHeight - BELOW) / PHONE_HEIGHT))
    frame.style.setProperty('--scale', String(scale))
  }
  fit()
  addEventListener('resize', fit)

  show(new URLSearchParams(location.search).get('platform') === 'android' ? 'android' : 'ios')
  document.body.replaceChildren(frame, switches)
}
