import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { localDateTime } from '../../../src/domain/dates'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'

/** Hexadecimal digits that a number holds exactly. */
const DIGITS = 13
const LONGEST_KEY = 32

/** What a number was made of, so that everybody can make it again. */
export interface Proof {
  time: string
  key: string
  /** Which one it was of those that were drawn together. */
  turn: number
  /** The numbers that win the same prize, "12 - 40". */
  range: string
}

const fraction = (digits: string): number => parseInt(digits, 16) / 16 ** DIGITS
/** Made anew for whoever looks: kept, it would be the larger part of a draw. */
export const hashOf = ({ time, key, turn }: Omit<Proof, 'range'>): string =>
  bytesToHex(sha256(utf8ToBytes(`${time}-${key}-${turn}`)))
/** What else is thrown for a draw can be checked by the end of the same hash. */
export const secondDice = (proof: Proof): number => fraction(hashOf(proof).slice(-DIGITS))

/** Digits behind the time that nobody knows beforehand. So many can't be tried out in search of a better own key. */
const GROUPS = 8

/** Throws dice that can be checked: the hash of the time, the person's own key and the count of the draw. */
export function createProofs({ now, random }: Env) {
  const keys = new Map<Account, string>()
  const four = () => String(Math.floor(random() * 10_000)).padStart(4, '0')
  const digits = () => Array.from({ length: GROUPS }, four).join('')

  const keyOf = (person: Account): string => {
    if (!keys.has(person)) keys.set(person, `vexo${person.id}`)
    return keys.get(person) as string
  }

  return {
    keyOf,
    setKey(person: Account, key: string): void {
      if (!key || key.length > LONGEST_KEY) refuse(`种子长度为1到${LONGEST_KEY}个字符`)
      keys.set(person, key)
    },
    forget: (person: Account): void => void keys.delete(person),
    start(person: Account) {
      const time = `${localDateTime(now())} ${digits()}`
      const key = keyOf(person)
      return (turn: number) => {
        const proof = { time, key, turn }
        return { dice: fraction(hashOf(proof).slice(0, DIGITS)), proof }
      }
    },
  }
}

export type Proofs = ReturnType<typeof createProofs>
