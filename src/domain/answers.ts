/**
 * What the endpoints answer, by their names. Nothing is written here: `service/answers.ts` adds what the handlers return,
 * so that the compiler holds whoever reads an answer to whoever gives it.
 */
export interface Answers {}

/** Of an endpoint that nobody answers, nothing is known. */
export type AnswerTo<Name extends string> = Name extends keyof Answers ? Answers[Name] : unknown

declare const answered: unique symbol

/** The address of an endpoint, which knows what comes back from there as `data`. */
export type Endpoint<Data = any> = string & { readonly [answered]?: Data }
