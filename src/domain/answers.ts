/**
 * What the endpoints answer, by their names. Nothing is written here: `service/answers.ts` adds what the handlers return,
 * so that the compiler holds whoever reads an answer to whoever gives it.
 */
export interface Answers {}

declare const told: unique symbol

/** The address of an endpoint, which knows what comes back from there as `data`, and what beside it. */
export type Endpoint<Data = unknown, Beside = unknown> = string & { readonly [told]: { data: Data; beside: Beside } }

/** Nothing is known of an endpoint that nobody answers. */
export type EndpointOf<Name extends string> = Name extends keyof Answers
  ? Endpoint<Answers[Name]['data'], Answers[Name]['beside']>
  : Endpoint<unknown>

export type DataOf<Name extends string> = Name extends keyof Answers ? Answers[Name]['data'] : unknown
