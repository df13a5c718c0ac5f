import { perRun } from '@/kit/run'

export const constants = {
  /** After a login. */
  EVENT_USER_LOGIN: 'user.login',
  /** With the user's record, whenever it loads. */
  EVENT_USER_REGISTER: 'user.register',
} as const

const waiting = perRun(() => ({ byName: new Map<string, ((payload: any) => void)[]>() }))

export const event = {
  trigger(name: string, payload?: unknown): void {
    const listeners = waiting.byName.get(name) ?? []
    waiting.byName.delete(name)
    for (const resolve of listeners) resolve(payload)
  },
  /** Resolved at the next trigger of that name. */
  on: <T = unknown>(name: string): Promise<T> =>
    new Promise((resolve) => {
      waiting.byName.set(name, [...(waiting.byName.get(name) ?? []), resolve])
    }),
}
