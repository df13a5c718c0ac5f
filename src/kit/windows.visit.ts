/*
 * Checks `heldElsewhere` against real locks, with iframes as the other windows: one ends during
 * the wait, one lives on.
 */
import { afterEach, expect, test } from 'vitest'
import { heldElsewhere, hold, letGo } from './windows'

/** Another window that has something in hand. */
async function open(name: string): Promise<HTMLIFrameElement> {
  const frame = document.body.appendChild(document.createElement('iframe'))
  await new Promise<void>((resolve) => {
    void frame
      .contentWindow!.navigator.locks.request(name, () => {
        resolve()
        // Never settles, so the lock lasts until the frame is removed.
        return new Promise(() => {})
      })
      .catch(() => {})
  })
  return frame
}

afterEach(() => document.querySelectorAll('iframe').forEach((frame) => frame.remove()))

test('what a window held that ends just now is free, what a living one holds is not', async () => {
  const old = await open('begun before the reload')
  await open('begun in another tab')
  hold('begun here')
  const elsewhere = heldElsewhere()
  // 200 ms is well within the 1000 ms that `heldElsewhere` gives a name to come free.
  setTimeout(() => old.remove(), 200)
  expect([...(await elsewhere)]).toEqual(['begun in another tab'])
  // `afterEach` removes only frames; this window's own lock would stay.
  letGo('begun here')
})
