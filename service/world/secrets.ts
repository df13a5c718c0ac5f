import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** Nobody can guess it: for whatever proves a person, a right or the way to a file. */
export const newSecret = (): string => bytesToHex(crypto.getRandomValues(new Uint8Array(16)))

const key = crypto.getRandomValues(new Uint8Array(32))

/** Always the same for the same text, and tells nothing of it: for what is remembered of people who may have left. */
export const sealed = (text: string): string => bytesToHex(hmac(sha256, key, utf8ToBytes(text)))

/** A secret as a whole number, for what a person owns and asks for by its number. */
export function newNumber(): number {
  const [high, low] = crypto.getRandomValues(new Uint32Array(2))
  return (high % 2 ** 20) * 2 ** 32 + low
}
