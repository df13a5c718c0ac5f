/** What every part of the world may ask for; tests set both. */
export interface Env {
  now: () => number
  random: () => number
}

/** The time and the dice of the world, which can be others for a while: to live through the past, or to do late what was due before. */
export function createTime(present: Env) {
  let valid = present
  const env: Env = { now: () => valid.now(), random: () => valid.random() }

  function during<T>(other: Partial<Env>, act: () => T): T {
    const before = valid
    valid = { ...before, ...other }
    try {
      return act()
    } finally {
      valid = before
    }
  }
  return { env, during }
}

export type During = ReturnType<typeof createTime>['during']
