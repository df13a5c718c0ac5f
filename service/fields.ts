import type { Encoded } from '../src/domain/answers'
import { readJson } from './world/outside'
import { refuse } from './world/refusal'

/** What one request may bring. The work that it makes grows with it, and all others wait meanwhile. */
const MOST_ENTRIES = 2000
const MOST_LETTERS = 50_000

/** A file that somebody sends. What it says about itself is left out: only its content counts. */
export class SentFile {
  constructor(readonly bytes: Uint8Array<ArrayBuffer>) {}
}

type Name<Sent> = keyof Sent & string
type Within<Field> = NonNullable<Field> extends Encoded<infer Record> ? Record : NonNullable<Field>
type EntryOf<List> = List extends readonly (infer Entry)[] ? Entry : any

/**
 * What the app sent in one record. Outside input: anything can stand there, and each reader takes only what it is for. `Sent` is what
 * the app sends when all is well; it names the fields.
 */
export interface Fields<Sent = any> {
  /** All of it as it came, for what is kept whole or has readers of its own. */
  sent: Readonly<Record<string, unknown>>
  /** Whether anything was sent under this name. */
  has: (name: Name<Sent>) => boolean
  /** A whole number, or the fallback when none was sent. */
  number: (name: Name<Sent>, fallback?: number) => number
  /** An amount in yuan, in whole cents. */
  cents: (name: Name<Sent>) => number
  /** What somebody has written; refuses what nobody writes. */
  text: (name: Name<Sent>) => string
  /** What a table has under the name that was sent. */
  choice: <T>(name: Name<Sent>, table: Readonly<Record<string, T>>) => T | undefined
  /** The record in a field; an empty one when none was sent. */
  record: <N extends Name<Sent>>(name: N) => Fields<Within<Sent[N]>>
  /** The records of a list; refuses longer ones than people make, as do the next two. */
  records: <N extends Name<Sent>>(name: N) => Fields<EntryOf<Within<Sent[N]>>>[]
  /** The whole numbers of a list. Whatever else stands there is NaN, which is no place, count or number of anything. */
  numbers: (name: Name<Sent>) => number[]
  texts: (name: Name<Sent>) => string[]
  /** The content of a file. */
  file: (name: Name<Sent>) => SentFile['bytes'] | undefined
}

const toText = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '')
/** Nothing was sent where a field is missing or blank; 0 is a number like any other. */
function toNumber(value: unknown): number | undefined {
  const number = typeof value === 'boolean' ? Number(value) : toText(value) ? Number(value) : NaN
  return Number.isFinite(number) ? number : undefined
}
function toWhole(value: unknown): number {
  const number = toNumber(value) ?? NaN
  return Number.isInteger(number) ? number : NaN
}

/** Records and lists may travel as JSON text. */
const opened = (value: unknown): unknown => (typeof value === 'string' && /^\s*[[{]/.test(value) ? readJson(value) : value)

/** A list as it is, by its places, or as "1,2,3". */
function entriesOf(value: unknown): unknown[] {
  const list = opened(value)
  if (typeof list === 'object') return Object.values(list ?? {})
  return toText(list).split(',').filter(Boolean)
}

/** Of a record, or of a list by its places. The shop's own people may send as much as they have, `endless`. */
export function fieldsOf(sent: unknown, endless = false): Fields {
  const record = (typeof sent === 'object' && sent ? sent : {}) as Record<string, unknown>
  const choiceOf = (name: string) => toText(record[name])
  const listOf = (name: string) => {
    const list = entriesOf(record[name])
    return list.length <= MOST_ENTRIES || endless ? list : refuse(`一次最多提交${MOST_ENTRIES}项，请分次提交`)
  }
  return {
    sent: record,
    has: (name) => record[name] !== undefined,
    number: (name, fallback = 0) => Math.trunc(toNumber(record[name]) ?? fallback),
    cents: (name) => Math.max(0, Math.round((toNumber(record[name]) ?? 0) * 100)),
    text(name) {
      const text = toText(record[name])
      return text.length <= MOST_LETTERS || endless ? text : refuse('填写的内容过长')
    },
    choice: (name, table) => (Object.hasOwn(table, choiceOf(name)) ? table[choiceOf(name)] : undefined),
    record: (name) => fieldsOf(opened(record[name]), endless),
    records: (name) => listOf(name).map((entry) => fieldsOf(entry, endless)),
    numbers: (name) => listOf(name).map(toWhole),
    texts: (name) => listOf(name).map(toText),
    file(name) {
      const file = record[name]
      return file instanceof SentFile ? file.bytes : undefined
    },
  }
}
