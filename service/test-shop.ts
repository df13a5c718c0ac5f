/*
 * Opens a shop for tests that needs no network, no real time and no real chance. `openShop` builds
 * the service around a clock and dice of its own, and its `ask` makes a request from an endpoint's
 * name and data, hands it to `service.fetch` and reads the JSON of the answer. Each call opens a
 * separate world.
 */
import { timeOf } from '../src/domain/dates'
import { newRootGroups, type EndpointName, type Group } from '../src/domain/endpoints'
import { methodsOf } from '../src/domain/methods'
import { createService } from './index'
import type { Account } from './world/people/accounts'

/** Good dice that always fall the same way for a seed. */
export function seededDice(seed = 7): () => number {
  // Each call of `seededDice` has its own state, so one shop's throws don't shift another's.
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    // `>>> 0` makes the number unsigned, so the result is at least 0 and always below 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

/** How a picture of this size begins; nobody looks further. */
export const photograph = (width: number, height: number): Uint8Array<ArrayBuffer> => {
  // The eight dots hold places 16 to 23, where width and height are written below.
  const head = Uint8Array.from('\x89PNG\r\n\x1a\n\0\0\0\rIHDR........', (letter) => letter.charCodeAt(0))
  const sides = new DataView(head.buffer)
  sides.setUint32(16, width)
  sides.setUint32(20, height)
  return head
}

/** The servers at noon of a Thursday, for tests of what they do; `time.now` can be moved. */
export function openShop({ busy = false, random = seededDice() } = {}) {
  // An object, so that the clock below sees each change of `now`.
  const time = { now: timeOf(2026, 10, 1, 12) }
  const service = createService({ clock: () => time.now, random, busy })
  const [me, , other] = service.world.accounts.all

  /** Asks an endpoint as somebody, the collector by default. */
  async function ask(
    name: EndpointName,
    data: object = {},
    {
      as = me as Pick<Account, 'token'>,
      attempt = '',
      phone = '',
      total = undefined as string | undefined,
      parts = {},
      headers = {},
      method = methodsOf(name).at(-1),
    } = {},
  ): Promise<any> {
    const posts = method === 'POST'
    const [group, key] = name.split('.')
    const address = newRootGroups.includes(group as Group) ? `/api/${group}/${key}` : `/web/index.php?r=${group}/${key}`
    // Old addresses already have a `?` before `r=`, so data is added with `&`; those under `/api/`
    // begin their query here.
    const query = posts ? '' : `${address.includes('?') ? '&' : '?'}${new URLSearchParams(Object.entries(data))}`
    const request = new Request(`http://shop${address}${query}`, {
      method,
      headers: {
        'Content-Type': 'application/json',
        'X-Access-Token': as.token,
        'X-Attempt': attempt,
        'X-Device': phone,
        ...(total !== undefined && { 'X-Total': total }),
        'X-Parts': new URLSearchParams(parts).toString(),
        ...headers,
      },
      body: posts ? JSON.stringify(data) : undefined,
    })
    // Undefined if the service doesn't answer for this address.
    return (await service.fetch(request))?.json()
  }

  return { service, world: service.world, time, random, me, other: other as Account, ask }
}

export type Shop = ReturnType<typeof openShop>
