/*
 * All visits of the tests share one set of modules, and so do the pages that are drawn when the app is built. State at the top of a
 * module would be carried over from one into the next: it belongs into `perRun`.
 */

const renewals: (() => void)[] = []

export const onNewRun = (renew: () => void): void => void renewals.push(renew)

/** State that lives as long as one run of the app. */
export function perRun<T extends object>(make: () => T): T {
  const state = make()
  onNewRun(() => {
    const fresh = make()
    for (const key of Object.keys(state)) if (!(key in fresh)) delete (state as Record<string, unknown>)[key]
    Object.assign(state, fresh)
  })
  return state
}

/** Begins a new run with fresh state everywhere. Visits and the build do so before each app; a browser has only one. */
export function startRun() {
  for (const renew of renewals) renew()
}
