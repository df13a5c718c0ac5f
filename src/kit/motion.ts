/** Whoever asks their phone for less motion wants nothing to move by itself. */
export const isCalm = (): boolean => typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches

/** How long each of several pictures stays, in ms, before the next one takes its place: for ever where nothing shall move. */
export const turning = (stay: number): number => (isCalm() ? 0 : stay)
