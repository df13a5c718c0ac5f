import './styles/phone-frame.css'

type Platform = 'ios' | 'android'

const names: Record<Platform, string> = { ios: 'iPhone', android: 'Android' }

/** Draws a phone on a wide window and runs the app inside it. The window's address follows the app's. */
export function showPhoneFrame(): void {
  const frame = document.createElement('div')
  frame.className = 'phone-frame'
  const screen = document.createElement('iframe')
  screen.title = 'vexo购'
  screen.allow = 'clipboard-write; autoplay'

  const show = (platform: Platform) => {
    const query = new URLSearchParams(location.search)
    query.set('platform', platform)
    screen.src = `${location.pathname}?${query}${location.hash}`
    for (const button of switches.children)
      button.setAttribute('aria-pressed', String((button as HTMLElement).dataset.platform === platform))
  }

  const switches = document.createElement('nav')
  for (const platform of Object.keys(names) as Platform[]) {
    const button = document.createElement('button')
    button.textContent = names[platform]
    button.dataset.platform = platform
    button.onclick = () => show(platform)
    switches.append(button)
  }

  window.addEventListener('message', ({ source, data }) => {
    const address = (data as { phoneAddress?: unknown } | null)?.phoneAddress
    if (source === screen.contentWindow && typeof address === 'string') history.replaceState(null, '', `#${address}`)
  })
  show(new URLSearchParams(location.search).get('platform') === 'android' ? 'android' : 'ios')
  frame.append(screen)
  document.body.replaceChildren(frame, switches)
}
