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

/** What other living windows hold. */
export async function heldElsewhere(): Promise<Set<string>> {
  const { held = [] } =
    (await locks()
      ?.query()
      .catch(() => undefined)) ?? {}
  return new Set(held.flatMap(({ name }) => (name && !inHand.has(name) ? name : [])))
}
