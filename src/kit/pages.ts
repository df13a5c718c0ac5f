import { markRaw, nextTick, reactive, shallowReactive, type Component } from 'vue'
import type { AddressBar } from './address-bar'
import { fetchTwice, isReachable, wantedSoon } from './code'
import { isCovered } from './covered'
import { feedback } from './feedback'
import { findFonts } from './letters'
import { linkTo, parseAddress, type Query, type QueryInput } from './query'
import { perRun } from './run'
import { shell } from './shell'
import { callHook, open, fire, topPage, type Page, type WindowStyle } from './stack'
import { restTaps, SAME_TAP } from './taps'

export type { Page, WindowStyle } from './stack'

export interface Route {
  /** Begins with "/". */
  path: string
  /** `isQuit`: going back from this page leaves the app. */
  meta: { isQuit?: boolean }
  window: Partial<WindowStyle>
  /** Absent while the screen is not built yet. */
  load?: () => Promise<Component>
  /** What the paths of the pages begin with that are likely to follow; their code is fetched ahead. */
  ahead?: string
}

export interface PagesOptions {
  /** The page that the app opens on. */
  entry: Route
  /** All routes; fetched when the person goes on from the entry page. */
  routes: () => Promise<readonly Route[]>
  globalStyle: WindowStyle
  bar: AddressBar
  quit: () => void
}

export interface Pages {
  /**
   * Opens a page on top. Gives false when there is no such page; the stack is then as it was.
   * `handed` reaches the page's load hook in memory: for callbacks, and for records that belong into no address.
   */
  open(url: string, query?: QueryInput, handed?: unknown): Promise<boolean>
  /** Puts a page in the place of the top one. */
  redirect(url: string, query?: QueryInput, handed?: unknown): Promise<boolean>
  /** Closes every page and opens this one. */
  relaunch(url: string, query?: QueryInput, handed?: unknown): Promise<boolean>
  /** A finger has come down on what opens this page: its code leaves for the phone before the finger is up again. */
  prepare(url?: string): void
  /** Closes the top page, or several. */
  back(delta?: number): void
  /** The person wants to go back: sheets and dialogs close first, and the page may refuse. */
  pressBack(): void
  /**
   * What the covered pages show no longer holds: each begins anew when it comes up, as after a reload.
   * `withTop`: the page on top does so at once.
   */
  renew(options?: { withTop?: boolean }): void
  /** The person was away for long: the page on top is told as if they came back from another one, unless they have something open there. */
  welcomeBack(): void
  /** The open pages, bottom first. */
  stack(): readonly Page[]
  /** What the person has chosen on the page on top, for its address: a reload keeps it. Another page keeps its own. */
  setQuery(query: Query, page?: Page): void
  /** Of the page on top, unless another is given: see `usePage()`. */
  setTitle(title: string, page?: Page): void
  setTitleColour(colour: 'black' | 'white', page?: Page): void
  scrollTo(top: number, smooth?: boolean, time?: number): void
}

const NO_SUCH_PAGE = '页面不存在'
const NOT_BUILT_YET = '该页面暂未开放'
const NOT_REACHED = '页面没有打开，请检查网络'
/** The network is not to blame. */
const GONE = '页面没有打开，请重试'
/** A page may first show itself, and answer to the next tap, before the code of others is fetched. */
const AHEAD_PAUSE = 200

const run = perRun(() => ({
  options: undefined as PagesOptions | undefined,
  table: new Map<string, Route>(),
  /** The table holds all routes, not just the entry page. */
  complete: false,
  /** Somebody is there, and may tap again. */
  isTouched: false,
  /** The pages whose code is here: they open without a moment's wait. */
  screens: new Map<Route, Component>(),
  lastId: 0,
  /** How many pages have been asked for. */
  wanted: 0,
}))

const options = () => run.options as PagesOptions

const showAddress = (...further: string[]) => options().bar.show([...open.pages.map((page) => page.address), ...further])

/**
 * Not every browser asks again for code that failed to arrive once, and a new release takes the old one away: then only a new
 * start helps, and only with a network. It opens the same pages, and one more if that is what the person wanted.
 */
async function startAgain(...wanted: string[]): Promise<boolean> {
  if (!(await isReachable())) return false
  showAddress(...wanted)
  location.reload()
  return true
}

async function completeTable() {
  if (run.complete) return
  const routes = await fetchTwice(options().routes)
  if (typeof routes === 'string') return
  run.table = new Map(routes.map((route) => [route.path, route]))
  run.complete = true
}

/** Whoever wants a page before the table is here sees at once that it is on its way. */
async function untilComplete() {
  if (run.complete) return
  const endWait = feedback.showLoading()
  await completeTable()
  endWait()
}

const routeOf = (url: string): Route | undefined => run.table.get(parseAddress(url).path)

/** Whether an address has a page; otherwise the person is told. */
function exists(url: string): boolean {
  const route = routeOf(url)
  if (route?.load) return true
  feedback.showToast({ title: route ? NOT_BUILT_YET : run.complete ? NO_SUCH_PAGE : NOT_REACHED })
  return false
}

/** "./bag-sub?x=1" and "../lottery-box/lottery-box" are meant from the folder of the page on top. */
function absolute(url: string): string {
  if (url.startsWith('/')) return url
  const [path, ...query] = url.split('?')
  if (!path.startsWith('.')) return `/${url}`
  const folder = `/${topPage()?.route ?? ''}`.split('/').slice(0, -1)
  for (const step of path.split('/')) {
    if (step === '..') folder.pop()
    else if (step !== '.') folder.push(step)
  }
  return [folder.join('/'), ...query].join('?')
}

function makePage(url: string, handed?: unknown): Page {
  const { path, query } = parseAddress(url)
  return shallowReactive({
    id: ++run.lastId,
    route: path.slice(1),
    options: query,
    address: url,
    openedAt: Date.now(),
    handed,
    window: reactive({ ...options().globalStyle, ...routeOf(url)?.window }),
    listeners: new Map(),
    layers: shallowReactive(new Set()),
  })
}

async function fetchScreen(route: Route): Promise<Component | undefined> {
  const screen = await route.load?.()
  if (screen) run.screens.set(route, markRaw(screen))
  return screen
}

async function prepare(url = '') {
  await completeTable()
  const route = routeOf(absolute(url))
  if (route && !run.screens.has(route)) await fetchScreen(route).catch(() => {})
}

/** What is likely to be wanted next: the pages that follow the one on top, and what taps on it may open. */
function* likelyNext(): Generator<() => Promise<unknown>> {
  const ahead = routeOf(topPage()?.address ?? '')?.ahead
  for (const route of ahead ? run.table.values() : [])
    if (route.load && route.path.startsWith(ahead!) && !run.screens.has(route)) yield () => fetchScreen(route)
  if (run.isTouched) for (const load of wantedSoon) yield () => load().then(() => wantedSoon.delete(load))
}

/** Fetches its code, one piece after the other for as long as the page stays on top. */
async function fetchAhead() {
  const page = topPage()
  for (const load of likelyNext()) {
    await new Promise((resolve) => setTimeout(resolve, AHEAD_PAUSE))
    if (page !== topPage()) return
    await load().catch(() => {})
  }
}

/** Builds a page as soon as its code is there. One that is covered meanwhile is built when it comes up. */
export async function build(page: Page): Promise<void> {
  page.failed = undefined
  const isKnown = routeOf(page.address)
  if (!isKnown) await completeTable()
  const route = routeOf(page.address)
  if (!route) return void (page.failed = run.complete ? NO_SUCH_PAGE : NOT_REACHED)
  if (!isKnown) Object.assign(page.window, route.window)
  page.screen = run.screens.get(route)
  const screen = page.screen ?? (await fetchTwice(() => fetchScreen(route)))
  if (screen === 'gone' || screen === 'unreachable') return void (page.failed = screen === 'gone' ? GONE : NOT_REACHED)
  if (page !== topPage()) return
  page.screen = screen
  await nextTick()
  void fetchAhead()
}

/** The person asks once more for a page that has nothing to show. */
export async function rebuild(page: Page): Promise<void> {
  await build(page)
  if (page.failed) await startAgain()
}

/** A page is told before it goes. */
function leave(page: Page) {
  fire(page, 'unload')
  feedback.pageClosed(page.id)
  page.listeners.clear()
  page.vm = page.scroller = undefined
}

/** Takes pages off the top. */
function close(count: number) {
  for (const page of open.pages.slice(open.pages.length - count).reverse()) {
    leave(page)
    open.pages = open.pages.filter((other) => other !== page)
  }
}

/** The page on top has just come up: it is told, or built if it has been waiting. */
async function surface() {
  restTaps()
  const page = topPage()
  if (page?.vm) {
    fire(page, 'show')
    void fetchAhead()
  } else if (page) await build(page)
}

function bring(how: 'open' | 'redirect' | 'relaunch') {
  return async (url: string, query?: QueryInput, handed?: unknown): Promise<boolean> => {
    const target = linkTo(absolute(url), query)
    const mine = ++run.wanted
    if (!run.complete) {
      await untilComplete()
      // Who has tapped something else meanwhile wants that.
      if (how === 'open' && mine !== run.wanted) return false
    }
    if (!run.complete && (await startAgain(target))) return false
    if (!exists(target)) return false
    const covered = topPage()
    if (how === 'open' && covered?.address === target && Date.now() - covered.openedAt < SAME_TAP) return false
    if (how !== 'open') close(how === 'redirect' ? 1 : open.pages.length)
    else if (covered) fire(covered, 'hide')
    open.pages = [...open.pages, makePage(target, handed)]
    showAddress()
    await surface()
    return true
  }
}

function back(delta = 1) {
  const steps = Math.min(Math.max(delta, 1), open.pages.length - 1)
  if (steps > 0) {
    close(steps)
    showAddress()
    void surface()
  } else if (routeOf(topPage()?.address ?? '')?.meta.isQuit) options().quit()
  else void pages.relaunch(options().entry.path)
}

function renew({ withTop = false } = {}) {
  const kept = withTop ? undefined : topPage()
  // A question of the page on top, or a sheet over it, goes with what it was about.
  if (withTop) feedback.dismiss()
  for (const page of open.pages) if (page !== kept) leave(page)
  open.pages = open.pages.map((page) => (page === kept ? page : makePage(page.address)))
  if (withTop) void surface()
}

function welcomeBack() {
  const page = topPage()
  if (!page?.vm || isCovered(page)) return
  fire(page, 'hide')
  fire(page, 'show')
}

/** Whether something stands in the way of a back press: the page itself, or what lies over it, which it closes. */
const refusesBack = () => {
  if (feedback.dismiss()) return true
  const page = topPage()
  if (!page) return false
  if (callHook(page, 'onBackPress') === true) return true
  const close = [...page.layers].at(-1)
  return close !== undefined && close() !== false
}

/** The person used the browser's buttons or typed an address. False takes the move back. */
async function follow(stack: string[]): Promise<boolean> {
  if (!stack.length) {
    if (refusesBack()) return false
    // A web view has nothing before the app that it could go back to, and people may open the same one again.
    const quit = shell?.device?.quit
    if (quit) quit()
    else options().bar.leave()
    return !quit
  }
  await untilComplete()
  if (!exists(stack[stack.length - 1])) return false
  const parting = stack.findIndex((url, depth) => url !== open.pages[depth]?.address)
  const kept = parting < 0 ? stack.length : parting
  const leaving = open.pages.length - kept
  if (leaving > 0 && refusesBack()) return false
  const covered = topPage()
  if (leaving > 0) close(leaving)
  else if (covered && stack.length > kept) {
    feedback.dismiss()
    fire(covered, 'hide')
  }
  open.pages = [...open.pages, ...stack.slice(kept).map((url) => makePage(url))]
  showAddress()
  void surface()
  return true
}

export const pages: Pages = {
  open: bring('open'),
  redirect: bring('redirect'),
  relaunch: bring('relaunch'),
  prepare: (url) => void prepare(url),
  back,
  pressBack: () => void (refusesBack() || back()),
  renew,
  welcomeBack,
  stack: () => open.pages,
  setQuery(query, page = topPage()) {
    // The browser remembers covered pages by the addresses that they were left with.
    if (!page || page !== topPage()) return
    if (Object.entries(query).every(([key, value]) => value === (page.options[key] ?? ''))) return
    page.options = { ...page.options, ...query }
    page.address = linkTo(`/${page.route}`, page.options)
    showAddress()
  },
  setTitle(title, page = topPage()) {
    if (page) page.window.navigationBarTitleText = title
  },
  setTitleColour(colour, page = topPage()) {
    if (page) page.window.navigationBarTextStyle = colour
  },
  scrollTo(top, smooth = false, time = GLIDE) {
    const scroller = topPage()?.scroller
    if (scroller) void (smooth ? glide(scroller, top, time) : scroller.scrollTo({ top, behavior: 'instant' }))
  },
}

const GLIDE = 300

/** Browsers take more than a second for a long way. Whoever scrolls meanwhile goes where they want to. */
async function glide(scroller: HTMLElement, top: number, time: number): Promise<void> {
  const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
  const from = scroller.scrollTop
  const begun = await frame()
  for (let part = 0, last = from; part < 1 && Math.abs(scroller.scrollTop - last) < 2; last = scroller.scrollTop) {
    part = Math.min(1, ((await frame()) - begun) / time)
    scroller.scrollTop = from + (top - from) * (1 - (1 - part) ** 3)
  }
}

/** Opens the pages that the address bar remembers, or the entry page. Only the top one is built at once. */
export async function startPages(start: PagesOptions): Promise<void> {
  run.options = start
  run.table = new Map([[start.entry.path, start.entry]])
  start.bar.onMove(follow)
  // Whoever touches the screen will soon open another page.
  const beReady = () => {
    run.isTouched = true
    void Promise.all([findFonts(), completeTable().then(fetchAhead)])
  }
  addEventListener('pointerdown', beReady, { once: true, capture: true })

  const remembered = start.bar.read()
  if (!remembered.every(routeOf)) await completeTable()
  // The person has typed another address meanwhile.
  if (open.pages.length) return
  const wanted = remembered.at(-1)
  // The routes got lost, and may have this page: its place says so, and asks for them again.
  if (wanted && !run.complete && !routeOf(wanted)) {
    open.pages = remembered.map((url) => makePage(url))
    open.pages[remembered.length - 1].failed = NOT_REACHED
    return showAddress()
  }
  const known = wanted && exists(wanted) ? remembered.filter((url) => routeOf(url)?.load) : [start.entry.path]
  open.pages = known.map((url) => makePage(url))
  showAddress()
  await surface()
}
