/** What this window has in hand, with the way to let go of each. */
const inHand = new Map<string, () => void>()

/** Only secure pages learn of each other; elsewhere every window takes itself for the only one. */
const locks = (): LockManager | undefined => navigator.locks

/** Keeps something to this window for as long as it lives: the browser lets go of it, whatever ends the window. */
export function hold(name: string): void {
  if (inHand.has(name)) return
  const isOver = new Promise<void>((letGo) => inHand.set(name, letGo))
  locks()
    ?.request(name, () => isOver)
    .catch(() => {})
}

export function letGo(name: string): void {
  inHand.get(name)?.()
  inHand.delete(name)
}

async function held(): Promise<string[]> {
  const answer = await locks()
    ?.query()
    .catch(() => undefined)
  return (answer?.held ?? []).flatMap(({ name }) => (name && !inHand.has(name) ? name : []))
}

const MOMENT = 1000
/** What was found in the hands of others, with the time in which they may end. */
const found = new Map<string, Promise<unknown>>()

/** What other living windows hold. The one that this one follows on, as in a reload, may still be about to end: it is given a moment. */
export async function heldElsewhere(): Promise<Set<string>> {
  for (const name of await held())
    if (!found.has(name))
      found.set(
        name,
        navigator.locks.request(name, { signal: AbortSignal.timeout(MOMENT) }, () => {}).catch(() => {}),
      )
  await Promise.all(found.values())
  return new Set(await held())
}
