import { serverNow } from '@/kit/clock'

/** Names one attempt, however often it is sent. It begins with the time. */
export const newAttempt = (): string => `${serverNow()}-${crypto.randomUUID?.() ?? Math.random()}`

/** How long ago it was first made, in ms: the servers don't know the outcome of old ones any more. */
export const ageOf = (attempt: string): number => Math.max(0, serverNow() - parseInt(attempt, 10)) || 0
