/** Servers write such numbers as text, too, and leave out what has never been set. */
export type Flag = number | string | null

/** Whether two numbers name the same, however each was written. */
export const isSameId = (one: unknown, other: unknown): boolean => String(one ?? '') === String(other ?? '')

export const is = (flag: Flag | undefined, value = 1): boolean => Number(flag ?? 0) === value
