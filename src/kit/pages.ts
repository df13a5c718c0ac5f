import { markRaw, reactive, type Component } from 'vue'
import type { AddressBar } from './address-bar'
import { feedback } from './feedback'
import { address, parseAddress, type QueryInput } from './query'
import { perRun } from './run'
import { open, tell, topPage, type Page, type WindowStyle } from './stack'

export type { Page, WindowStyle } from './stack'

export interface Route {
  /** Begins with "/". */
  path: string
  /** `isQuit`: going back from this page leaves the app. */
  meta: { isQuit?: boolean }
  window: Partial<WindowStyle>
  /** Absent while the screen is not built yet. */
  load?: () => Promise<Component>
  screen?: Component
}

export interface PagesOptions {
  routes: readonly Route[]
  globalStyle: WindowStyle
  bar: AddressBar
  quit: () => void
}

export interface Pages {
  /** Opens a page on top. False when there is no such page; the stack is then as it was. */
  open(url: string, query?: QueryInput): Promise<boolean>
  /** Puts a page in the place of the top one. */
  redirect(url: string, query?: QueryInput): Promise<boolean>
  /** Closes every page and opens this one. */
  relaunch(url: string, query?: QueryInput): Promise<boolean>
  back(delta?: number): void
  /** The open pages, bottom first. */
  stack(): readonly Page[]
  setTitle(title: string): void
  setTitleBar(colors: { background?: string; text?: 'black' | 'white' }): void
  scrollTo(top: number, smooth?: boolean): void
}

const NO_SUCH_PAGE = '页面不存在'
const NOT_BUILT_YET = '该页面暂未开放'
const NOT_LOADED = '页面没有打开，请检查网络后重试'
/** A second tap on the same link this soon after the first is the same tap. */
const SAME_TAP = 400

const run = perRun(() => ({
  options: undefined as PagesOptions | undefined,
  table: new Map<string, Route>(),
  entry: '',
  lastId: 0,
  turn: Promise.resolve() as Promise<unknown>,
  lastTap: { address: '', at: 0 },
}))

const options = () => run.options as PagesOptions

const findRoute = (url: string) => run.table.get(parseAddress(url).path)

/** "./bag-sub?x=1" and "../lottery-box/lottery-box" are meant from the folder of the page on top. */
function absolute(url: string): string {
  if (url.startsWith('/')) return url
  const [path, ...query] = url.split('?')
  const folder = `/${topPage()?.route ?? ''}`.split('/').slice(0, -1)
  if (!path.startsWith('.')) return `/${url}`
  for (const step of path.split('/')) {
    if (step === '..') folder.pop()
    else if (step !== '.') folder.push(step)
  }
  return [folder.join('/'), ...query].join('?')
}

function makePage(url: string, route: Route): Page {
  return {
    id: ++run.lastId,
    route: route.path.slice(1),
    options: parseAddress(url).query,
    address: url,
    window: reactive({ ...options().globalStyle, ...route.window }),
    listeners: new Map(),
  }
}

async function screenOf(url: string): Promise<Component | undefined> {
  const route = findRoute(url)
  if (!route?.load) {
    feedback.showToast({ title: route ? NOT_BUILT_YET : NO_SUCH_PAGE })
    return undefined
  }
  try {
    route.screen ??= markRaw(await route.load())
    return route.screen
  } catch (error) {
    console.error(error)
    feedback.showToast({ title: NOT_LOADED })
    return undefined
  }
}

const addresses = () => open.pages.map((page) => page.address)

/** Takes pages off the top, each told before it goes. */
function close(count: number) {
  for (let left = count; left > 0; left--) {
    const page = topPage()
    if (!page) return
    tell(page, 'onUnload', 'unload')
    feedback.pageClosed(page.id)
    open.pages = open.pages.slice(0, -1)
    page.listeners.clear()
    page.vm = page.scroller = undefined
  }
}

/** The page that has just come up is built if it waited since a reload, and told otherwise. */
async function surface() {
  const page = topPage()
  if (!page) return
  if (page.vm) return void tell(page, 'onShow', 'show')
  const screen = await screenOf(page.address)
  if (page !== topPage()) return
  page.screen = screen
  open.pages = [...open.pages]
}

function bring(how: 'open' | 'redirect' | 'relaunch') {
  return async (url: string, query?: QueryInput): Promise<boolean> => {
    const target = address(absolute(url), query)
    const now = Date.now()
    if (run.lastTap.address === target && now - run.lastTap.at < SAME_TAP) return false
    run.lastTap = { address: target, at: now }

    const step = run.turn.then(async () => {
      const screen = await screenOf(target)
      const route = findRoute(target)
      if (!screen || !route) {
        run.lastTap.address = ''
        return false
      }
      const page = makePage(target, route)
      page.screen = screen
      const below = open.pages.length
      if (how === 'open') {
        const covered = topPage()
        if (covered) tell(covered, 'onHide', 'hide')
      } else {
        close(how === 'redirect' ? 1 : below)
      }
      open.pages = [...open.pages, page]
      const { bar } = options()
      if (how === 'open') bar.push(addresses())
      else {
        if (how === 'relaunch' && below > 1) bar.back(below - 1)
        bar.replace(addresses())
      }
      return true
    })
    run.turn = step.catch(() => {})
    return step
  }
}

function goBack(delta = 1) {
  const page = topPage()
  if (!page || tell(page, 'onBackPress', undefined, { from: 'navigateBack' }) === true) return
  run.lastTap.address = ''
  if (open.pages.length === 1) {
    if (findRoute(page.address)?.meta.isQuit) options().quit()
    else void pages.relaunch(run.entry)
    return
  }
  const steps = Math.min(Math.max(delta, 1), open.pages.length - 1)
  close(steps)
  options().bar.back(steps)
  void surface()
}

/** The person used the browser's back or forward button, or typed an address. */
function follow(stack: string[], typed?: string) {
  const { bar } = options()
  run.lastTap.address = ''
  if (typed) {
    void screenOf(typed).then((screen) => {
      if (!screen) return bar.back(1)
      open.pages.slice(-1).forEach((covered) => tell(covered, 'onHide', 'hide'))
      const page = makePage(typed, findRoute(typed) as Route)
      page.screen = screen
      open.pages = [...open.pages, page]
      bar.replace(addresses())
    })
    return
  }
  const steps = open.pages.length - stack.length
  const page = topPage()
  if (steps > 0) {
    if (page && tell(page, 'onBackPress', undefined, { from: 'backbutton' }) === true) return bar.back(-steps)
    close(steps)
  } else {
    if (page) tell(page, 'onHide', 'hide')
    const reopened = stack.slice(open.pages.length).filter(findRoute)
    open.pages = [...open.pages, ...reopened.map((url) => makePage(url, findRoute(url) as Route))]
  }
  void surface()
}

export const pages: Pages = {
  open: bring('open'),
  redirect: bring('redirect'),
  relaunch: bring('relaunch'),
  back: goBack,
  stack: () => open.pages,
  setTitle: (title) => {
    const page = topPage()
    if (page) page.window.navigationBarTitleText = title
  },
  setTitleBar: ({ background, text }) => {
    const page = topPage()
    if (!page) return
    if (background) page.window.navigationBarBackgroundColor = background
    if (text) page.window.navigationBarTextStyle = text
  },
  scrollTo: (top, smooth = false) => topPage()?.scroller?.scrollTo({ top, behavior: smooth ? 'smooth' : 'instant' }),
}

/** Opens the pages that the address bar remembers, or the entry page; only the top one is built at once. */
export async function startPages(start: PagesOptions): Promise<void> {
  run.options = start
  run.table = new Map(start.routes.map((route) => [route.path, route]))
  run.entry = start.routes.find((route) => route.meta.isQuit)?.path ?? start.routes[0].path
  start.bar.onMove(follow)

  const remembered = start.bar.read()
  const wanted = remembered.at(-1)
  const known = wanted && (await screenOf(wanted)) ? remembered.filter(findRoute) : [run.entry]
  open.pages = known.map((url) => makePage(url, findRoute(url) as Route))
  start.bar.replace(addresses())
  await surface()
}
