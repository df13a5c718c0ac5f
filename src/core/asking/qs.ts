/*
 * Turns records into form-encoded text, walking nested objects and lists depth first, and packs a
 * record into a single field as JSON.
 */
import type { Encoded } from '@/domain/answers'

/**
 * `encodeURIComponent` leaves these five signs as they are; here "(" becomes %28.
 */
const encode = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)

function* pairs(value: unknown, key: string): Generator<string> {
  if (value === undefined) return
  if (value === null) yield `${encode(key)}=`
  else if (typeof value === 'object') {
    // List entries go by index; an empty list yields no pair at all.
    for (const [field, inner] of Object.entries(value)) yield* pairs(inner, `${key}[${field}]`)
  } else yield `${encode(key)}=${encode(String(value))}`
}

export const qs = {
  /** The form-encoded text of a record: `a[b]=1&list[0]=2`. */
  stringify: (record: object): string =>
    Object.entries(record)
      .flatMap(([key, value]) => [...pairs(value, key)])
      .join('&'),
}

/** A record within a field. */
export const json = <T>(record: T) => JSON.stringify(record) as Encoded<T>
