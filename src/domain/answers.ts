import type { Method, MethodOf } from './methods'

/**
 * What the endpoints answer, by their names. Nothing is written here: `service/answers.ts` adds what the handlers return,
 * so that the compiler holds whoever reads an answer to whoever gives it.
 */
export interface Answers {}

declare const told: unique symbol
declare const by: unique symbol
declare const holds: unique symbol

/** A record as text, whether as JSON or as a form. */
export type Encoded<T> = string & { readonly [holds]: T }

/** What is sent under a name: a number is as good as its text, and where nothing is chosen nothing is sent. */
export type Value = number | string | null | undefined

/**
 * The address of an endpoint, which knows what comes back from there as `data`, what beside it, what can be sent there (nothing where
 * that isn't said), and by which methods it is asked.
 */
export type Endpoint<Data = unknown, Beside = unknown, Sent = never, By extends Method = 'GET'> = string & {
  readonly [told]: { data: Data; beside: Beside; takes: (sent: Sent) => void }
  readonly [by]: Readonly<Record<By, true>>
}

/** Nothing is known of an endpoint that nobody answers. */
export type EndpointOf<Name extends string> = Name extends keyof Answers
  ? Endpoint<Answers[Name]['data'], Answers[Name]['beside'], Answers[Name]['sent'], MethodOf<Name>>
  : Endpoint<unknown, unknown, never, MethodOf<Name>>

/** What stands beside its data. */
export type BesideOf<Name extends keyof Answers> = Answers[Name]['beside']

/** What is sent there. */
export type SentTo<Name extends keyof Answers> = Answers[Name]['sent']

export type DataOf<Name extends string> = Name extends keyof Answers ? Answers[Name]['data'] : unknown
