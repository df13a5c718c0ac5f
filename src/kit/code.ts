import { defineAsyncComponent, type AsyncComponentLoader, type Component, type ComponentPublicInstance } from 'vue'
import { expecting } from './blank-pages'
import { feedback, layers } from './feedback'
import { perRun } from './run'

/** Code that comes when it is needed. It may get lost, or be gone since the servers have a newer release. */
type Load<T> = () => Promise<T>

export const NO_NETWORK = '网络开了会儿小差，请稍后重试'
const NEW_START = '重新打开应用后才能继续'
const FIRST_PAUSE = 500
const LONGEST_PAUSE = 30_000
/** Who puts a new start off has something to finish first. */
const A_WHILE = 2 * 60_000

const run = perRun(() => ({ asking: undefined as Promise<boolean> | undefined }))

/** Whether there is a network, and somebody at its other end. */
export const isReachable = (): Promise<boolean> =>
  fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

/** The address names the open pages: they come up again. */
async function offerNewStart(): Promise<void> {
  run.asking ??= feedback
    .showModal({ title: '温馨提示', content: `${NEW_START}，现在重新打开吗？`, cancelText: '稍后', confirmText: '重新打开' })
    .then(({ confirm }) => Boolean(confirm))
    .finally(() => (run.asking = undefined))
  if (await run.asking) {
    location.reload()
    await new Promise(() => {})
  }
}

/**
 * Not every browser asks a second time for code that got lost. Where one doesn't only a new start helps, as after a new release:
 * then the code is `gone`.
 */
export async function fetchTwice<T>(load: Load<T>): Promise<T | 'unreachable' | 'gone'> {
  try {
    return await load()
  } catch (error) {
    console.error(error)
    return (await isReachable()) ? load().catch(() => 'gone' as const) : 'unreachable'
  }
}

/** For what follows a tap: fails like an answer that got lost when the code doesn't come, and the person knows why. */
export async function fetchCode<T extends object>(load: Load<T>): Promise<T> {
  const code = await fetchTwice(load)
  if (typeof code === 'object') return code
  if (code === 'gone') await offerNewStart()
  const msg = code === 'gone' ? NEW_START : NO_NETWORK
  feedback.showToast({ title: msg })
  throw { msg }
}

/** Ends early when the phone has found a network again. */
export const rest = (ms: number) =>
  new Promise<void>((resolve) => {
    const over = () => {
      clearTimeout(timer)
      removeEventListener('online', over)
      resolve()
    }
    const timer = setTimeout(over, ms)
    addEventListener('online', over)
  })

async function untilHere<T extends object>(load: Load<T>): Promise<T> {
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
    const code = await fetchTwice(load)
    if (typeof code === 'object') return code
    if (code === 'gone') await offerNewStart()
    // Whatever else there is to read comes first.
    else if (pause === FIRST_PAUSE && !layers.toast) feedback.showToast({ title: NO_NETWORK })
    await rest(code === 'gone' ? A_WHILE : pause)
  }
}

/** What may be wanted with the next tap. Fetched ahead, it is there also when the network, or its release, is gone by then. */
export const wantedSoon = new Set<Load<unknown>>()

export function mayNeed<L extends Load<unknown>>(load: L): L {
  wantedSoon.add(load)
  return load
}

/** A part of a page whose code comes when it is first shown: however late, the part stands there then. */
export function late<T extends Component = { new (): ComponentPublicInstance }>(load: AsyncComponentLoader<T>): T {
  mayNeed(load)
  return defineAsyncComponent<T>(() => expecting(untilHere(load)))
}
