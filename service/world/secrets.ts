/** Nobody can guess it: for whatever proves a person, a right or the way to a file. */
export const newSecret = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join('')

/** The same as a whole number, for what a person owns and asks for by its number. */
export function newNumber(): number {
  const [high, low] = crypto.getRandomValues(new Uint32Array(2))
  return (high % 2 ** 20) * 2 ** 32 + low
}
