import { expect, vi } from 'vitest'
import { page as browserPage, server } from 'vitest/browser'
import { defineComponent, h, markRaw, reactive, watch, type App, type Component } from 'vue'
import type { ApiResponse } from '@/domain/api-response'
import type { EndpointName } from '@/domain/endpoints'
import { phone } from '@/kit'
import { memoryAddressBar } from '@/kit/address-bar'
import type { SystemInfo } from '@/kit/device'
import { layers } from '@/kit/feedback'
import type { Route } from '@/kit/pages'
import { startRun } from '@/kit/run'
import { noteTap, taps } from '@/kit/taps'
import { routes } from '@/routes'
import { startApp } from '@/start'
import { createService, endpointOf, type Service } from '../service'
import { seededDice } from '../service/test-shop'
import type { World } from '../service/world'

/** The people of the seeded world, by what they are here for. */
const people = { collector: 0, newcomer: 1, owner: 2 }

export interface VisitOptions {
  /** Logged in as one of these people; without it as a stranger. */
  as?: keyof typeof people
  platform?: SystemInfo['platform']
  /** Prepares the world before the app opens. */
  world?: (world: World) => void
  /** Values the app finds in its storage. */
  storage?: Record<string, unknown>
  /** The dice, from 0 to 1; seeded by default. */
  random?: () => number
  /** Pages beside those of the route table. */
  pages?: Route[]
  /** How endpoints behave from the start; see `behaves()` for later. */
  behaves?: Partial<Record<EndpointName, Behaviour>>
  /** How far the servers' clock is ahead of the phone's, in ms. */
  ahead?: number
  /** How long answers take, in ms, as over a phone's network; otherwise they come at once. */
  delay?: number
  /** The code of all pages but the first is that long on its way. */
  codeComes?: Promise<void>
  /** The first answer of every endpoint gets lost. */
  losesFirst?: boolean
}

/**
 * How an endpoint behaves: a record to answer with, nonsense to answer with, "lost" (done, but the answer never arrives),
 * "unreachable" (nothing was done), or what becomes of its answer.
 */
type Behaviour =
  | Partial<ApiResponse<any, Record<string, any>>>
  | { nonsense: string }
  | 'lost'
  | 'unreachable'
  | ((answer: ApiResponse<any>) => ApiResponse | Promise<ApiResponse>)

interface Asked {
  name: EndpointName
  data: Record<string, any>
  headers: Headers
}

/** Visitors have been here before. */
const noTutorials = { newcomer_tips: false, newcomer_tips_infinite: false }

const LONGEST_ADDRESS = 16_000
const PATIENCE = 10_000
const LOOK_AGAIN = 15
/** How long somebody waits for what is still going on before they leave all the same. */
const CALM = 2000
/** How many times as fast the app's time can pass. */
const HASTE = 10

// Tests may stop the clock; looking at the screen goes on.
const realTimeout = globalThis.setTimeout.bind(globalThis)
const realNow = performance.now.bind(performance)
const realFetch = globalThis.fetch.bind(globalThis)
const RealWebSocket = globalThis.WebSocket
const RealUpload = globalThis.XMLHttpRequest
const pause = (ms: number) => new Promise<void>((done) => realTimeout(done, ms))

const realClear = globalThis.clearTimeout.bind(globalThis)
/** What the app was still going to do ends with its visit, and hides or changes nothing in the next one. */
const timers = new Set<number>()
for (const name of ['setTimeout', 'setInterval'] as const) {
  const real = globalThis[name].bind(globalThis) as (...args: unknown[]) => number
  const start = (...args: unknown[]) => {
    const timer = real(...args)
    timers.add(timer)
    return timer
  }
  Object.assign(globalThis, { [name]: start })
}
function endTimers(): void {
  timers.forEach(realClear)
  timers.clear()
}

/** Tries again until it gives something, and fails with the last complaint. */
async function eventually<T>(look: () => T | undefined | null | false, complaint: () => string): Promise<T> {
  const start = realNow()
  for (;;) {
    const found = look()
    if (found) return found
    if (realNow() - start > PATIENCE) throw new Error(complaint())
    await pause(LOOK_AGAIN)
  }
}

/** Made at once: whoever has chosen a picture sees it. */
function photo(height: number): Blob {
  const canvas = Object.assign(document.createElement('canvas'), { width: 40, height })
  const letters = atob(canvas.toDataURL().split(',')[1])
  return new Blob([Uint8Array.from(letters, (letter) => letter.charCodeAt(0))], { type: 'image/png' })
}

/** A socket that ends in the visit's own service. */
const socketTo = (service: Service) =>
  class extends EventTarget {
    static readonly OPEN = 1
    readyState = 0
    onopen?: (event: Event) => void
    onmessage?: (event: MessageEvent) => void
    onclose?: (event: Event) => void
    onerror?: (event: Event) => void
    connection?: ReturnType<World['live']['connect']>
    constructor() {
      super()
      queueMicrotask(() => {
        if (this.readyState === 3) return
        this.readyState = 1
        this.connection = service.world.live.connect((data) => {
          const event = new MessageEvent('message', { data })
          this.onmessage?.(event)
          this.dispatchEvent(event)
        })
        sockets.add(this)
        this.onopen?.(new Event('open'))
        this.dispatchEvent(new Event('open'))
      })
    }
    send(text: string) {
      this.connection?.receive(text)
    }
    /** Nobody is at its other end any more, and nothing says so. */
    die() {
      this.connection?.close()
      this.connection = undefined
      sockets.delete(this)
    }
    close() {
      if (this.readyState === 3) return
      this.readyState = 3
      this.connection?.close()
      sockets.delete(this)
      this.onclose?.(new Event('close'))
      this.dispatchEvent(new Event('close'))
    }
  }

const sockets = new Set<{ close(): void; die(): void }>()

/** An upload that goes where the visit's requests go; half of it has left the phone at once. */
class Upload {
  upload: { onprogress?: (event: { loaded: number; total: number }) => void } = {}
  onloadend?: () => void
  status = 0
  responseText = ''
  responseURL = ''
  private headers: Record<string, string> = {}
  open(_: string, url: string) {
    this.responseURL = new URL(url, location.href).href
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  async send(body: FormData) {
    this.upload.onprogress?.({ loaded: 1, total: 2 })
    const sent = fetch(this.responseURL, { method: 'POST', headers: this.headers, body }).catch(() => undefined)
    const answer = await Promise.race([sent, new Promise<undefined>((done) => (this.abort = () => done(undefined)))])
    this.responseText = (await answer?.text()) ?? ''
    this.status = answer?.status ?? 0
    this.onloadend?.()
  }
  abort = () => {}
}

/** From now on the phone's clock shows so much more. */
function advance(ms: number): void {
  const shown = Date.now() + ms
  let more = 0
  vi.spyOn(Date, 'now').mockImplementation(() => performance.timeOrigin + realNow() + more)
  more = shown - Date.now()
}

const TAPPABLE = 'button, a, [role=button], [role=tab], [role=menuitem], [role=option], [role=switch], label, input, textarea'

/** A layer on its way out no longer counts, nor does a page that another one is sliding over. */
const isVisible = (element: Element) =>
  element.checkVisibility({ visibilityProperty: true }) &&
  !element.closest('[class*="-leave-active"]') &&
  !element.closest('.page')?.nextElementSibling?.matches('.page')
/** What something lies over can still be read. */
const isWithinReach = (element: Element) => isVisible(element) && !element.closest('[inert]')
const clean = (text: string | null | undefined) => (text ?? '').replace(/\s+/g, ' ').trim()
const matches = (text: string, what: string | RegExp) => (typeof what === 'string' ? text.includes(what) : what.test(text))

function nameOf(element: Element): string {
  const field = element as HTMLInputElement
  return clean(
    element.getAttribute('aria-label') ||
      (element as HTMLElement).innerText ||
      field.placeholder ||
      (element.querySelector('img') as HTMLImageElement | null)?.alt,
  )
}

export type Visit = Awaited<ReturnType<typeof visit>>

let leave: (() => void) | undefined
const complaints: string[] = []

/** Opens the app at an address, in the real page stack, against a service of its own. */
export async function visit(
  address = '',
  {
    as,
    platform,
    world,
    storage = {},
    random = seededDice(),
    pages = [],
    behaves = {},
    ahead = 0,
    delay = 0,
    losesFirst,
    codeComes,
  }: VisitOptions = {},
) {
  leave?.()
  phone.storage.clear()
  const service = createService({ clock: () => Date.now() + ahead, random })
  world?.(service.world)
  if (as) phone.storage.set('_USER_ACCESS_TOKEN', service.world.accounts.all[people[as]].token)
  for (const [key, value] of Object.entries({ ...noTutorials, ...storage })) phone.storage.set(key, value)
  startRun()

  const asked: Asked[] = []
  const behaviours = new Map(
    Object.entries(behaves).map(([name, how]) => [name as EndpointName, { how: how as Behaviour, times: Infinity }]),
  )
  const held = new Map<EndpointName, { released: Promise<void>; times: number }>()

  let underWay = 0
  /** How many of them the test keeps back. */
  let kept = 0
  globalThis.fetch = (input, init) => {
    underWay++
    return answer(input, init).finally(() => underWay--)
  }
  const answer: typeof fetch = async (input, init) => {
    const request = new Request(input, init)
    const name = endpointOf(new URL(request.url))
    if (!name) return (await service.fetch(request)) ?? realFetch(input, init)
    // Servers read no longer ones.
    if (request.url.length > LONGEST_ADDRESS) return new Response('', { status: 431 })
    const data =
      request.method === 'POST'
        ? await request.clone().text().then(readBody)
        : Object.fromEntries(new URL(request.url).searchParams)
    asked.push({ name, data, headers: request.headers })
    if (delay) await pause(delay)
    const hold = held.get(name)
    if (hold && hold.times-- > 0) {
      kept++
      await hold.released
      kept--
    }
    const isFirst = losesFirst && asked.filter((request) => request.name === name).length === 1
    const behaviour = isFirst ? { how: 'lost' as const, times: 1 } : behaviours.get(name)
    if (!behaviour) return (await service.fetch(request)) as Response
    if (--behaviour.times === 0) behaviours.delete(name)
    if (behaviour.how === 'lost') await service.fetch(request)
    if (typeof behaviour.how === 'string') throw new TypeError('Failed to fetch')
    if (typeof behaviour.how === 'function')
      return Response.json(await behaviour.how(await (await service.fetch(request))!.json()))
    if ('nonsense' in behaviour.how) return new Response(behaviour.how.nonsense)
    return Response.json({ code: 0, msg: '', data: null, ...behaviour.how })
  }
  globalThis.WebSocket = socketTo(service) as unknown as typeof WebSocket
  globalThis.XMLHttpRequest = Upload as unknown as typeof XMLHttpRequest

  const original = { feedback: { ...phone.feedback }, device: { ...phone.device } }
  if (platform === 'android') {
    const info = phone.device.systemInfo()
    phone.device.systemInfo = () => ({
      ...info,
      platform,
      deviceBrand: 'Pixel',
      system: 'Android 15',
      statusBarHeight: 24,
      safeAreaBottom: 0,
    })
  }
  const errors = (['error', 'warn'] as const).map((level) =>
    vi
      .spyOn(console, level)
      .mockImplementation((...parts) => void complaints.push(parts.map((part) => String(part?.reason?.stack ?? part)).join(' '))),
  )

  // By its name a picture finds it, whatever comes and goes beside it.
  const element = Object.assign(document.createElement('div'), { id: 'visit' })
  document.body.append(element)
  const start = (at: string) => startApp(element, memoryAddressBar(at), async () => (await codeComes, [...routes, ...pages]))
  let app: App = await start(address)

  // A toast may have come and gone before a slow test looks.
  let toasts: string[] = []
  const stopListening = watch(
    () => layers.toast?.title,
    (title) => title && toasts.push(title),
    { flush: 'sync' },
  )

  leave = () => {
    leave = undefined
    stopListening()
    app.unmount()
    endTimers()
    element.remove()
    for (const socket of [...sockets]) socket.close()
    for (const spy of errors) spy.mockRestore()
    Object.assign(phone.feedback, original.feedback)
    Object.assign(phone.device, original.device)
    globalThis.fetch = realFetch
    globalThis.WebSocket = RealWebSocket
    globalThis.XMLHttpRequest = RealUpload
  }

  const screen = () => element.querySelector('.phone-screen') as HTMLElement
  const text = () =>
    clean(
      [...(screen()?.children ?? [])]
        .filter(isVisible)
        .map((layer) => (layer as HTMLElement).innerText)
        .join(' '),
    )
  const complain = (what: string) => () => `${what}\nThe screen (${route()}) says: ${text()}`
  const route = () => phone.pages.stack().at(-1)?.route ?? ''

  function find(what: string | RegExp): HTMLElement | undefined {
    const found = [...screen().querySelectorAll<HTMLElement>(TAPPABLE)]
      .filter(isWithinReach)
      .filter((candidate) => matches(nameOf(candidate), what))
    const exact = found.filter((candidate) => nameOf(candidate) === what)
    // Layers over the page come later in the document.
    return (exact.length ? exact : found).at(found.length && inLayer(found.at(-1)) ? -1 : 0)
  }
  const inLayer = (candidate?: Element) => Boolean(candidate?.closest('[role=dialog], [role=alertdialog], [role=menu]'))

  /** Scripts can scroll to what fingers can't. */
  function isCutOff(element: Element | null): boolean {
    if (!element) return false
    return (element.scrollLeft > 0 && getComputedStyle(element).overflowX === 'hidden') || isCutOff(element.parentElement)
  }

  async function tapElement(target: () => HTMLElement | undefined, what: string) {
    let why = `Nothing to tap: ${what}`
    const ready = await eventually(
      () => {
        const candidate = target()
        if (!candidate) return undefined
        // Whoever looks for something to tap takes their time.
        if (taps.resting) return void (taps.resting = false)
        candidate.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' })
        if (isCutOff(candidate)) return void (why = `${what} lies beside the screen`)
        const box = candidate.getBoundingClientRect()
        const hit = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2)
        if (hit && (candidate.contains(hit) || hit.contains(candidate))) return candidate
        why = hit ? `${what} is covered by ${hit.outerHTML.slice(0, 200)}` : `${what} is off the screen: ${JSON.stringify(box)}`
        return undefined
      },
      () => complain(why)(),
    )
    // What an earlier tap has brought about is no answer to this one.
    toasts = []
    phone.feedback.hideToast()
    const box = ready.getBoundingClientRect()
    // Vue keeps a tap from whatever has come up in this very millisecond.
    for (const seen = realNow(); realNow() - seen < 1;);
    noteTap(ready, { x: box.x + box.width / 2, y: box.y + box.height / 2, timeStamp: performance.now() })
    ready.click()
    await pause(0)
  }

  return {
    service,
    world: service.world,
    element,
    text,
    /** The route of the page on top, without the leading "/". */
    route,
    stack: () => phone.pages.stack().map((page) => page.route),
    /** The component of the page on top. */
    page: () => phone.pages.stack().at(-1)?.vm as Record<string, any>,

    /** Taps what carries this name; fails when nothing does or something lies over it. */
    tap: (what: string | RegExp) => tapElement(() => find(what), String(what)),
    tapOn: (selector: string, index = 0) =>
      tapElement(() => [...screen().querySelectorAll<HTMLElement>(selector)].filter(isWithinReach).at(index), selector),
    /** Some people always tap twice: the second tap comes so much later and hits whatever lies there by then. */
    async tapsAgain(pace = 120) {
      await pause(pace)
      const { x: clientX, y: clientY, at } = taps.last!
      const tap = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 2, clientX, clientY })
      // However long this took on a busy machine.
      Object.defineProperty(tap, 'timeStamp', { value: at + pace })
      document.elementFromPoint(clientX, clientY)?.dispatchEvent(tap)
      await pause(0)
    },
    async type(field: string | RegExp, value: string) {
      const input = (await eventually(
        () =>
          [...screen().querySelectorAll<HTMLInputElement>('input, textarea')]
            .filter(isWithinReach)
            .find((candidate) => matches(`${candidate.placeholder} ${nameOf(candidate)}`, field)),
        complain(`No field ${field}`),
      )) as HTMLInputElement
      input.value = value
      input.dispatchEvent(new Event('input', { bubbles: true }))
      input.dispatchEvent(new Event('change', { bubbles: true }))
      await pause(0)
    },
    /** The person's album: pictures so many px high. The app gets as many as it takes. */
    hasPhotos: (...heights: number[]) =>
      vi
        .spyOn(phone.files, 'chooseImage')
        .mockImplementation(({ count = 1 } = {}) =>
          Promise.resolve(heights.slice(0, count).map((height) => phone.files.keep(photo(height)))),
        ),
    /** Taps beside the sheet or dialog in front. */
    async tapBeside() {
      const inFront = () => [...screen().querySelectorAll<HTMLElement>('.van-overlay')].filter(isWithinReach).at(-1)
      const overlay = await eventually(inFront, complain('Nothing lies over the page'))
      overlay.click()
      await pause(0)
    },
    /** The phone ends the app, and the person opens it again: only what was stored is still known. */
    async restart(at = address) {
      const stored = { ...localStorage }
      app.unmount()
      for (const socket of [...sockets]) socket.close()
      await pause(0)
      // A real one is not told, and stores nothing more.
      localStorage.clear()
      Object.assign(localStorage, stored)
      startRun()
      app = await start(at)
    },
    /** The phone rests for so long, and then comes back to life: nothing has run on it, its connections are dead, the servers went on. */
    async sleeps(ms: number) {
      const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
      document.dispatchEvent(new Event('visibilitychange'))
      advance(ms)
      for (const socket of [...sockets]) socket.die()
      visibility.mockRestore()
      document.dispatchEvent(new Event('visibilitychange'))
      await pause(0)
    },
    /** The person leaves for the phone's settings, sets its clock anew, and comes back. */
    async setsClock(ms: number) {
      advance(ms)
      ahead -= ms
      document.dispatchEvent(new Event('visibilitychange'))
      await pause(0)
    },
    /** Presses the phone's back key, once what the last tap has set off can be seen: a dialog may still be about to close. */
    back: async () => {
      const start = realNow()
      while (underWay > kept && realNow() - start < CALM) await pause(LOOK_AGAIN)
      await pause(0)
      phone.pages.pressBack()
      await pause(0)
    },
    async scrollDown() {
      const scroller = phone.pages.stack().at(-1)?.scroller
      scroller?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      scroller?.scrollTo({ top: scroller.scrollHeight, behavior: 'instant' })
      await pause(50)
    },

    /** Waits until the screen says it, or has said it in a toast since the last tap. */
    sees: (what: string | RegExp) =>
      eventually(() => [text(), ...toasts].some((said) => matches(said, what)), complain(`The screen does not say ${what}`)),
    /** Waits until the screen no longer says it. */
    misses: (what: string | RegExp) => eventually(() => !matches(text(), what), complain(`The screen still says ${what}`)),
    /** Waits until this page is on top and built. */
    arrives: (at: string) =>
      eventually(() => route() === at.replace(/^\//, '') && Boolean(phone.pages.stack().at(-1)?.vm), complain(`Not on ${at}`)),
    /** Waits until no answer is on its way any more, and the app asks for none. */
    async settles() {
      for (let quiet = 0; quiet < 4; quiet++) {
        if (underWay) quiet = 0
        await pause(LOOK_AGAIN)
      }
    },
    /** The live channels break off; the app may connect anew. */
    interrupts() {
      for (const socket of [...sockets]) socket.close()
    },
    /** From now on the app's time passes much faster, so that nobody waits for pauses and deadlines. */
    timeFlies() {
      if (!vi.isFakeTimers())
        vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'], now: Date.now() })
      const mine = leave
      const hurry = async () => {
        await pause(LOOK_AGAIN)
        if (leave !== mine || !vi.isFakeTimers()) return
        await vi.advanceTimersByTimeAsync(HASTE * LOOK_AGAIN)
        void hurry()
      }
      void hurry()
    },
    until: <T>(look: () => T | undefined | null | false, what = 'It does not happen') => eventually(look, complain(what)),

    /** Keeps a picture of the screen in .pictures/ for whoever runs tests with VITE_PICTURES=1. */
    async picture(name: string) {
      if (import.meta.env.VITE_PICTURES)
        await browserPage.screenshot({ path: `${server.config.root}/.pictures/${name}.png`, element: screen() })
    },

    /** What the app has sent to an endpoint so far. */
    asked: (name: EndpointName) => asked.filter((request) => request.name === name).map((request) => request.data),
    headersOf: (name: EndpointName) => asked.filter((request) => request.name === name).map((request) => request.headers),
    /** From now on the endpoint behaves so, always or a number of times. */
    behaves(name: EndpointName, how: Behaviour, times = Infinity) {
      behaviours.set(name, { how, times })
    },
    refuses(name: EndpointName, msg: string, code = 1) {
      behaviours.set(name, { how: { code, msg }, times: Infinity })
    },
    recovers: (name: EndpointName) => void behaviours.delete(name),
    /** Keeps answers back until the returned function is called: all of them, or only the next ones. */
    holds(name: EndpointName, times = Infinity): () => void {
      let release = () => {}
      held.set(name, { released: new Promise((done) => (release = done)), times })
      return () => {
        held.delete(name)
        release()
      }
    },
    /** Errors and warnings that this visit is meant to cause. */
    forgives(what: RegExp) {
      forgiven.push(what)
    },
  }
}

/** An empty page in the place of one that a visit only leads to. */
export const emptyPage = (path: string): Route => ({
  path,
  meta: {},
  window: {},
  load: async () => markRaw(defineComponent({ name: 'empty-page', render: () => h('canvas') })),
})

/**
 * Opens a page that shows nothing but one component, with its props and, as a function, its default slot.
 * `events` keeps what it emits; `props` may be changed.
 */
export async function place(
  component: Component,
  given: Record<string, unknown> = {},
  { slot, layout = false, pages = [], ...options }: VisitOptions & { slot?: () => unknown; layout?: boolean } = {},
) {
  const props = reactive({ ...given })
  const events: [name: string, ...payload: unknown[]][] = []
  const emits = (component as { emits?: string[] | Record<string, unknown> }).emits ?? []
  const listeners = Object.fromEntries(
    (Array.isArray(emits) ? emits : Object.keys(emits)).map((name) => [
      `on${name[0].toUpperCase()}${name.slice(1)}`,
      (...payload: unknown[]) => void events.push([name, ...payload]),
    ]),
  )
  const stage = defineComponent({
    name: 'stage-page',
    render() {
      const placed = h(component, { ref: 'placed', ...listeners, ...props }, slot && { default: slot })
      const screen = layout ? h(this.$.appContext.components['app-layout'], null, { default: () => placed }) : placed
      // What is put away leaves an empty stage.
      return [screen, h('i', { hidden: true, 'data-may-be-blank': '' })]
    },
  })
  const path = '/stage'
  const own: Route = { path, meta: {}, window: {}, load: async () => markRaw(stage) }
  const phone = await visit(path, { ...options, pages: [...pages, own] })
  return { ...phone, props, events, placed: () => phone.page().$refs.placed as Record<string, any> }
}

const forgiven: RegExp[] = []

function readBody(text: string): Record<string, any> {
  try {
    return JSON.parse(text)
  } catch {
    return Object.fromEntries(new URLSearchParams(text))
  }
}

/** After every test: nothing of the visit stays, and it has caused no error that it was not meant to cause. */
export function endVisit(): void {
  leave?.()
  vi.useRealTimers()
  vi.restoreAllMocks()
  const unexpected = complaints.filter((complaint) => !forgiven.some((what) => what.test(complaint)))
  complaints.length = forgiven.length = 0
  expect(unexpected, 'errors and warnings during the visit').toEqual([])
}
