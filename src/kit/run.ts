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

/** Begins a new run with fresh state everywhere. The first run needs no call. */
export function startRun() {
  for (const renew of renewals) renew()
}
