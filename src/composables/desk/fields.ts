import type { Answers } from '@/domain/answers'
import { isRecord, readJson } from '@/kit/query'

/** A record on the desk, as the servers sent it. What no field knows goes back unchanged. */
export type DeskRecord = Record<string, any>

export interface Option {
  value: number | string
  label: string
  /** The address of a picture, where things stand side by side. */
  icon?: string
}

/** What an endpoint hands out to be edited. */
export type Edited<Name extends keyof Answers> = Answers[Name]['data'] extends { detail: infer Detail } ? Detail : never

/** Where a value stands in the record: "name", or "activity_setting.type" further in. */
type Place<Name extends string> = Name | `${Name}.${string}`

interface Line<Of> {
  title: string
  required?: boolean
  /** A few words under the title. */
  note?: string
  placeholder?: string
  /** Whether the line is there at all; what it has written stays either way. */
  when?(record: Of): boolean
  /** Takes the new value in place of the record, where more has to happen. */
  take?(value: any, record: Of): unknown
}

type Kind<Of> =
  | { kind: 'text'; most?: number; long?: boolean }
  | { kind: 'number'; decimal?: boolean; most?: number; unit?: string }
  /** "1" when it is on; off is "0", "2" or the number 0. */
  | { kind: 'switch'; off?: '0' | '2' | 0 }
  /** A few things side by side, and one of many behind a wheel. */
  | { kind: 'choice' | 'wheel'; options: readonly Option[] }
  /** "2026-12-31", "20:30:00", or both with a blank between. The wheels begin at `from`, which is also the earliest day. */
  | { kind: 'date' | 'time' | 'moment'; from?: string }
  /** The address of a picture; where there can be several, a list of them. */
  | { kind: 'pictures'; most?: number }
  /** Several of some options, or whatever is typed and `refuse` has nothing against. Kept as a list, as a text with commas, or as JSON. */
  | { kind: 'chips'; as?: 'list' | 'commas' | 'json'; options?: readonly Option[]; refuse?: (typed: string) => string }
  /** Pairs of times, each from when to when. */
  | { kind: 'ranges'; from: string }
  /** Leads somewhere, and shows how things stand there. */
  | { kind: 'link'; shows(record: Of): string; open(record: Of): unknown }

/** One line of a form about such a record. What it writes is a text, unless it says otherwise. */
export type Field<Of = DeskRecord> = Line<Of> &
  (
    | (Kind<Of> & { key: Place<keyof Of & string> })
    /** The page's own control, in the form's slot with the name of the key. */
    | { kind: 'own'; key: string }
  )

export type FieldOf<K extends Field['kind'], F = Field> = F extends { kind: infer Kind } ? (K extends Kind ? F : never) : never

export const readField = (record: DeskRecord, key: string): any =>
  key.split('.').reduce<any>((value, step) => (isRecord(value) ? value[step] : undefined), record)

export function writeField(record: DeskRecord, key: string, value: unknown): void {
  const steps = key.split('.')
  const last = steps.pop() as string
  const place = steps.reduce((inner, step) => (inner[step] = isRecord(inner[step]) ? inner[step] : {}), record)
  place[last] = value
}

const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

/** The first line that has to be filled and isn't. */
export const missingField = (fields: readonly Field[], record: DeskRecord): Field | undefined =>
  fields.find(({ required, when, key }) => required && (when?.(record) ?? true) && isEmpty(readField(record, key)))

/** What chips have been chosen, however the record keeps them. */
export function readChips(value: unknown, as: FieldOf<'chips'>['as'] = 'list'): (number | string)[] {
  if (as === 'commas') return isEmpty(value) ? [] : String(value).split(',')
  const list = as === 'json' ? readJson(value) : value
  return Array.isArray(list) ? list : []
}

export function writeChips(chips: (number | string)[], as: FieldOf<'chips'>['as'] = 'list'): unknown {
  if (as === 'commas') return chips.join(',')
  return as === 'json' ? JSON.stringify(chips) : chips
}
