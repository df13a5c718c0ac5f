import { expect, test } from 'vitest'
import type { ApiResponse } from '@/domain/api-response'
import { phone as device } from '@/kit'
import { layers } from '@/kit/feedback'
import { endpointNames } from '../service/endpoints'
import { allPages, QUERY } from './all-pages'
import { visit } from './visit'

/** In ms of the app's time, which flies: so long people look at a page before they wonder. */
const PATIENCE = 1200
/** Numbers and names may follow into a page that is there; more is its content. */
const A_FEW = 3
/** What stands for something that isn't known yet. */
const OPEN = /--|…/

test('whichever page waits for its answers, it says so, or shows what is true without them', { timeout: 240_000 }, async () => {
  let arrived = Promise.resolve()
  const late = (answer: ApiResponse) => arrived.then(() => answer)
  const phone = await visit('', { as: 'owner', behaves: Object.fromEntries(endpointNames.map((name) => [name, late])) })
  // Most links lead to nothing for the owner.
  phone.forgives(/./)
  await phone.settles()
  phone.timeFlies()

  const inSight = (element: Element) => {
    const { top, height } = element.getBoundingClientRect()
    return height > 0 && top < innerHeight && element.checkVisibility()
  }
  const says = () => {
    const page = phone.element.querySelector<HTMLElement>('.page:last-of-type')
    const signs = [...(page?.querySelectorAll('[role=status]') ?? [])].some(inSight)
    return {
      isWaiting: signs || layers.loading !== undefined,
      lines: page?.innerText.split('\n').filter((line) => line.trim()) ?? [],
    }
  }

  const silent: string[] = []
  for (const path of allPages) {
    let arrive = () => {}
    arrived = new Promise((done) => (arrive = done))
    layers.dialogs = []
    await device.pages.relaunch(`${path}?${QUERY}`)
    const start = Date.now()
    await phone.until(() => says().isWaiting || Date.now() - start > PATIENCE)
    const before = says()
    arrive()
    if (before.isWaiting || before.lines.some((line) => OPEN.test(line)) || layers.dialogs.length) continue
    await phone.settles()
    const came = says().lines.filter((line) => !before.lines.includes(line))
    if (phone.route() === path.slice(1) && came.length > A_FEW) silent.push(`${path}: ${came.join(' ').slice(0, 100)}`)
  }
  expect(silent).toEqual([])
})
