import { isRecord } from '../../src/kit/query'

/** "toString", "constructor", "__proto__": every record has them already, and whoever reads it counts on that. */
export const isTaken = (name: string) => name in {}
const isSaid = (value: unknown) => value !== null && value !== undefined

/** What came from outside, as everybody can read it: without names that are taken, and without null, which says nothing. */
export function plain(value: unknown): any {
  if (Array.isArray(value)) return value.filter(isSaid).map(plain)
  if (!isRecord(value) || Object.getPrototypeOf(value) !== Object.prototype) return value
  const said = Object.entries(value).filter(([name, one]) => isSaid(one) && !isTaken(name))
  return Object.fromEntries(said.map(([name, one]) => [name, plain(one)]))
}

export const parse = (text: string): any => plain(JSON.parse(text))

/** What came as JSON text, perhaps as a field of a form; whatever does not parse counts as missing. */
export function readJson<T = any>(text: unknown): T | undefined {
  try {
    return typeof text === 'string' && text ? (parse(text) ?? undefined) : undefined
  } catch {
    return undefined
  }
}
