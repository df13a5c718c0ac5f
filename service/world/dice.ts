const NUMBERS_AT_ONCE = 1024

/** From 0 up to, but not including, 1: the dice of a shop that is open. What they have thrown tells nothing of what comes next. */
export function createChance(): () => number {
  const numbers = new Uint32Array(NUMBERS_AT_ONCE)
  let next = NUMBERS_AT_ONCE
  return () => {
    if (next === NUMBERS_AT_ONCE) {
      crypto.getRandomValues(numbers)
      next = 0
    }
    // All 53 bits that a fraction has.
    return ((numbers[next++] >>> 5) * 2 ** 26 + (numbers[next++] >>> 6)) / 2 ** 53
  }
}

/** Chance that repeats itself: the same seed always throws the same row of numbers. */
export class Dice {
  private state: number

  constructor(seed: string) {
    let hash = 2166136261
    for (let i = 0; i < seed.length; i++) hash = Math.imul(hash ^ seed.charCodeAt(i), 16777619)
    // Neighbouring seeds ("17", "18") differ in a few bits only: spread them before the first throw.
    hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b)
    hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35)
    this.state = (hash ^ (hash >>> 16)) >>> 0
  }

  /** From 0 up to, but not including, 1. */
  next(): number {
    this.state = (this.state + 0x6d2b79f5) | 0
    let t = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }

  /** A whole number from `low` to `high`, both included. */
  between(low: number, high: number): number {
    return low + Math.floor(this.next() * (high - low + 1))
  }

  chance(share: number): boolean {
    return this.next() < share
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.next() * list.length)]!
  }
}
