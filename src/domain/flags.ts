/** Servers write such numbers as text, too, and leave out what has never been set. */
export type Flag = number | string | null

export const is = (flag: Flag | undefined, value = 1): boolean => Number(flag ?? 0) === value
