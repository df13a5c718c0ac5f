import type { ApiResponse } from '../src/domain/api-response'
import { codes } from '../src/domain/api-response'
import type { Fields } from './fields'
import { firstOf } from './world/grouped'
import type { World } from './world/index'
import type { Account } from './world/people/accounts'
import type { Shown } from './world/shown'

/*
 * How an endpoint comes to be: its handler stands in `endpoints/`, in the record of its group, under its key.
 * It reads what the app sent through `Call`, asks the world (`world/`, where the rules are) and answers with the record that
 * the app wants; `records/` has the wording that several endpoints share. It changes no record of the world by itself.
 * `src/domain/methods.ts` says by which methods it is asked: GET, unless it is named there. `access.ts` says what is for the shop's
 * own people alone. Anybody can send any number: what belongs to somebody is asked of the world with its owner, as in
 * `world.sales.own(me(), number('id'))`. Money moves through `world.books`, what people did is noted in `world.journal`, and what
 * happens by itself later stands in `world.agenda`.
 */

/**
 * One request, as its handler sees it; the fields are what the app sent, whether as query, JSON, form or multipart. `Sent` names them:
 * nothing else can be read here, and nothing else sent there.
 */
export interface Call<Sent = {}> extends Fields<Sent> {
  world: World
  method: string
  /** Where the app was opened: links that leave it begin so. */
  origin: string
  /** The phone that asks. */
  device: string
  /** The line that it comes over; a family shares one. */
  line: string
  /** The access token that came along, good or not. */
  token: string
  /** Nobody has chosen to see the answer yet: it counts as no visit. */
  isPeek: boolean
  /** The person behind it, if it is good. */
  account?: Account
  /** The same; refuses a request of strangers, who have not logged in. */
  me(): Account
  /** The price and the address that the person was shown: whatever is ordered through `world.sales` takes them along, and is held to them there. */
  shown: Shown
  /** The same for what is no order: refuses another total, in cents, or another state than the person was shown. */
  agree(now: number | Shown): void
}

/**
 * Answers with `data` alone, or with `answer(...)` when code, message or further fields matter.
 * Runs in one step: check everything first, then change the world, so that a refusal changes nothing.
 * The type is that of a method: each may name fields of its own.
 */
export type Handler = { handle(call: Call): unknown }['handle']
export type Handlers = Record<string, Handler>

const marked = new WeakSet<object>()

declare const isAnswer: unique symbol
export type Answered<Fields> = Fields & { readonly [isAnswer]: true }

export function answer<Fields extends object>(fields: Fields): Answered<Fields> {
  marked.add(fields)
  return fields as Answered<Fields>
}

const bareLists = new WeakSet<object>()

/** A list that goes out without the usual record around it. */
export function bare<T>(list: T[]): T[] {
  bareLists.add(list)
  return list
}

export function toResponse(result: unknown): ApiResponse {
  if (result === null || typeof result !== 'object') return { code: codes.ok, msg: '', data: result ?? null }
  if (bareLists.has(result)) return result as unknown as ApiResponse
  return { code: codes.ok, msg: '', data: null, ...(marked.has(result) ? result : { data: result }) }
}

export const PAGE_SIZE = 10

/** One page of a list, and whether it was the last. */
export function pageOf<T>(
  rows: readonly T[],
  page: number,
  size = PAGE_SIZE,
): { rows: T[]; last: boolean; pages: number; total: number } {
  if (size < 1) size = PAGE_SIZE
  const first = (Math.max(page, 1) - 1) * size
  return {
    rows: rows.slice(first, first + size),
    last: first + size >= rows.length,
    pages: Math.ceil(rows.length / size),
    total: rows.length,
  }
}

/** The same for what comes one by one, where nobody is told how much there is: what lies behind the page isn't looked at. */
export function rowsOf<T>(entries: Iterable<T>, fits: (entry: T) => boolean, page: number): T[] {
  const end = Math.max(page, 1) * PAGE_SIZE
  return firstOf(end, entries, (entry) => fits(entry) && { entry })
    .slice(end - PAGE_SIZE)
    .map(({ entry }) => entry)
}
