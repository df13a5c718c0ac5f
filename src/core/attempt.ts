/** Names one attempt, however often it is sent. It begins with the time, by this phone's clock. */
export const newAttempt = (): string => `${Date.now()}-${crypto.randomUUID?.() ?? Math.random()}`

/** How long ago it was first made, in ms: the servers don't know the outcome of old ones any more. */
export const ageOf = (attempt: string): number => Math.max(0, Date.now() - parseInt(attempt, 10)) || 0
