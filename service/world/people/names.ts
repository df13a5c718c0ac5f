import type { Account } from './accounts'

const INVISIBLE = /[\p{Cc}\p{Cf}\p{Z}\p{M}\u{1160}\u{115f}\u{2800}]/gu
/** Signs between letters, which nobody reads. */
const ORNAMENT = /[^\p{L}\p{N}]/gu

/** Each letter with what people take for it. */
const lookAlikes: Record<string, string> = {
  长: '長镸⻓',
  店: '㡯',
  a: 'аα',
  b: 'ьв',
  c: 'сϲ',
  e: 'еε',
  h: 'һн',
  k: 'кκ',
  l: '1iіӏι|',
  m: 'м',
  n: 'ηп',
  o: '0оοσ',
  p: 'рρ',
  s: 'ѕ5',
  t: 'тτ',
  u: 'υц',
  v: 'νѵ',
  w: 'ѡω',
  x: 'хχ',
  y: 'уγ',
  z: '2',
}
const readAs = new Map(
  Object.entries(lookAlikes).flatMap(([letter, others]) => Array.from(others, (other) => [other, letter] as const)),
)

const visible = (name: string): string => name.normalize('NFKD').replace(INVISIBLE, '')

/** What a name looks like to somebody who doesn't look closely. */
const lookOf = (name: string): string =>
  Array.from(visible(name).toLowerCase().replace(ORNAMENT, ''), (letter) => readAs.get(letter) ?? letter).join('')

/** Signs that turn the letters around them, break the line, or are half of another: such a name reads otherwise than it is written. */
const MISLEADING = /[\p{Cc}\p{Cs}\p{Zl}\p{Zp}\u{202a}-\u{202e}\u{2066}-\u{2069}]/u

export const isMisleading = (name: string): boolean => MISLEADING.test(name)

export const isBlank = (name: string): boolean => !visible(name)

/** Whether somebody would be taken for one of the shop's people by this name. */
export function isTaken(name: string, person: Account, accounts: readonly Account[]): boolean {
  const look = lookOf(name)
  return accounts.some((account) => {
    const own = account.isAdmin && account !== person && lookOf(account.nickname)
    return own && (own.length > 1 ? look.includes(own) : look === own)
  })
}
