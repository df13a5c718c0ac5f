import type { Engine } from '.'

const PATIENCE = 15_000
const LOOK_AGAIN = 100

interface Place {
  x: number
  y: number
}

/** Runs in the page: where a finger goes for what carries this name. Whatever lies over the page comes later in it. */
function placeOf(name: string): Place | undefined {
  // A page that has just come up takes no taps yet.
  if (document.querySelector('.phone-screen--resting')) return undefined
  const nameOf = (element: HTMLElement) =>
    (element.getAttribute('aria-label') || element.innerText || (element as HTMLInputElement).placeholder || '')
      .replace(/\s+/g, ' ')
      .trim()
  const all = document.querySelectorAll<HTMLElement>(
    'button, a, [role=button], [role=tab], [role=option], label, input, textarea',
  )
  const named = [...all].filter((element) => !element.closest('[inert]') && nameOf(element).includes(name)).reverse()
  // A busy machine may show the same picture for long of what is still on its way.
  const moving = document.getAnimations().filter(({ playState }) => playState === 'running')
  const moves = (element: Element) => moving.some(({ effect }) => (effect as KeyframeEffect).target?.contains(element))
  for (const element of [...named.filter((one) => nameOf(one) === name), ...named]) {
    element.scrollIntoView({ block: 'center', behavior: 'instant' })
    const { x, y, width, height } = element.getBoundingClientRect()
    const middle = { x: x + width / 2, y: y + height / 2 }
    const hit = document.elementFromPoint(middle.x, middle.y)
    if (hit && (element.contains(hit) || hit.contains(element))) return moves(element) ? undefined : middle
  }
  return undefined
}

/** A phone with the built app, in whatever browser: what somebody does there, and what they see. */
export function phoneWith(engine: Engine, app: string) {
  const text = () => engine.run(() => document.body.innerText.replace(/\s+/g, ' '))
  /** A page that is just being opened can't be asked. */
  async function until<T>(look: () => Promise<T>, complaint: string): Promise<NonNullable<T>> {
    const start = Date.now()
    for (;;) {
      const found = await look().catch(() => undefined)
      if (found) return found
      if (Date.now() - start > PATIENCE) throw new Error(`${complaint}\nThe screen says: ${await text()}`)
      await new Promise((done) => setTimeout(done, LOOK_AGAIN))
    }
  }
  let starts = 0

  const phone = {
    run: engine.run,
    until,
    /** Opens the app anew on a page. */
    async opens(address: string) {
      await engine.open(`${app}?${++starts}#${address}`)
      await phone.arrives(address)
    },
    arrives: (address: string) =>
      until(
        () =>
          engine.run(
            (path) => document.querySelector('.page:last-of-type')?.getAttribute('data-route') === path,
            address.slice(1).split('?')[0],
          ),
        `Not on ${address}`,
      ),
    sees: (what: string) => until(async () => (await text()).includes(what), `The screen does not say ${what}`),
    async taps(name: string) {
      // Nobody hits what still moves.
      let before: Place | undefined
      const resting = async () => {
        const last = before
        before = await engine.run(placeOf, name)
        return before && before.x === last?.x && before.y === last.y ? before : undefined
      }
      const { x, y } = await until(resting, `Nothing to tap: ${name}`)
      await engine.press(x, y)
    },
    async types(field: string, value: string) {
      await phone.taps(field)
      await engine.run((typed) => {
        const input = document.activeElement as HTMLInputElement
        input.value = typed
        input.dispatchEvent(new Event('input', { bubbles: true }))
        input.dispatchEvent(new Event('change', { bubbles: true }))
      }, value)
    },
  }
  return phone
}
