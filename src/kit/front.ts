import { visibleWindow } from './outer-window'
import { pages } from './pages'
import { perRun } from './run'
import { topPage } from './stack'
import { taps } from './taps'

/** What can be in front of somebody: a page, or what lies over it. */
const SCENE = '[role$=dialog], .page'
const LAYERS = '[role$=dialog]:not([inert], [style*="display: none"], [class*="-leave-"])'
/** What stays within reach: the way back, a tap beside a layer, and what is told in passing. */
const ALWAYS = '.title-bar, .van-overlay, .layer:not(.layer--dim)'
const CONTROL = 'a, button, input, textarea, [tabindex]'

const APP = document.title

const run = perRun(() => ({
  front: undefined as HTMLElement | undefined,
  /** Whatever has come up, on any page. */
  layers: [] as HTMLElement[],
  /** Somebody goes from one thing to the next by keys, and wants to see where they are. */
  byTab: !taps.last,
  /** What can't be reached as long as something lies over it. */
  sealed: [] as HTMLElement[],
  /** Where somebody was in each scene. */
  spots: new WeakMap<Element, HTMLElement>(),
}))

function noteSpot(target: EventTarget | null | undefined): void {
  const spot = (target as Element | null)?.closest?.<HTMLElement>(CONTROL)
  const scene = spot?.closest(SCENE)
  if (scene && scene === (run.front ?? scene)) run.spots.set(scene, spot!)
}

/** What a page was waiting for may come while something lies over it. */
const latecomers = new MutationObserver(() => bringToFront())

/** Everything beside it and beside what it stands in. */
function seal(front: HTMLElement): void {
  for (let part = front; part.parentElement && !part.matches('.phone-screen'); part = part.parentElement) {
    latecomers.observe(part.parentElement, { childList: true })
    for (const other of part.parentElement.children as HTMLCollectionOf<HTMLElement>)
      if (other !== part && !other.inert && !other.matches(ALWAYS)) {
        other.inert = true
        run.sealed.push(other)
      }
  }
}

function height(layer: HTMLElement): number {
  return parseInt(getComputedStyle(layer.closest('.layer') ?? layer).zIndex) || 0
}

/** Moves nothing, and no phone raises its keyboard for it. */
function focus(element?: HTMLElement | null): boolean {
  if (!element || (element.matches(':read-write') && matchMedia('(pointer: coarse)').matches)) return false
  if (!element.matches(CONTROL)) element.tabIndex = -1
  element.focus({ preventScroll: true })
  if (element !== document.activeElement) return false
  // Browsers take whoever has typed on a phone for somebody who uses nothing but keys, and draw a frame.
  if (!run.byTab) {
    element.style.outline = 'none'
    element.addEventListener('blur', () => (element.style.outline = ''), { once: true })
  }
  return true
}

/** After the page on top, for tabs and the browser's history. */
export function nameWindow(): void {
  visibleWindow().document.title = [topPage()?.window.navigationBarTitleText, APP].filter(Boolean).join(' - ')
}

/**
 * A page or a layer has come up or gone. Whoever can't see it, or uses no pointer, is where it begins, can't get to what it covers,
 * and is back where they were once it has gone.
 */
export function bringToFront(): void {
  const page = [...document.querySelectorAll<HTMLElement>('.phone-screen > .page')].at(-1)
  if (!page) return
  if (!run.front) noteSpot(taps.last?.control.isConnected ? taps.last.control : document.activeElement)
  for (const element of run.sealed) element.inert = false
  run.sealed = []
  latecomers.disconnect()

  const isOver = (layer: HTMLElement) => page.contains(layer) || !layer.closest('.page')
  const layers = [...document.querySelectorAll<HTMLElement>(`.phone-screen ${LAYERS}`)]
  // One that comes up again begins anew.
  for (const layer of run.layers) if (!layers.includes(layer)) run.spots.delete(layer)
  run.layers = layers
  const open = layers.filter(isOver)
  const overPages = open.filter((layer) => !layer.closest('.page'))
  // The one that is seen, whichever came up last.
  const front = (overPages.length ? overPages : open).sort((one, other) => height(one) - height(other)).at(-1) ?? page
  if (front.hasAttribute('aria-modal')) seal(front)
  if (front === run.front) return
  run.front = front
  // A tap beside a layer leaves the focus on all that lies below.
  const active = document.activeElement
  if ((active?.closest(SCENE) === front && !active.matches('.page__scroller')) || focus(run.spots.get(front))) return
  focus(front === page ? (page.querySelector('h1') ?? page.querySelector<HTMLElement>('.page__scroller')) : front)
}

addEventListener('focusin', ({ target }) => noteSpot(target))
addEventListener('click', ({ target }) => noteSpot(target), { capture: true })
addEventListener('pointerdown', () => (run.byTab = false), { capture: true })
addEventListener('keydown', ({ key, isComposing }) => {
  run.byTab ||= key === 'Tab'
  if (key === 'Escape' && !isComposing && run.front?.matches('[role$=dialog]')) pages.pressBack()
})
