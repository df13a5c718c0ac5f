import type { Groups } from './endpoints/index'
import type { Answered, Call } from './handler'

type Told<Result> =
  Result extends Answered<infer Fields>
    ? Fields extends { data: infer Data }
      ? Data
      : never
    : Result extends void
      ? null
      : Result

/** What arrives as `data`, see `toResponse`. Where an endpoint reads as well as saves, it is what it reads: of a save only the words count. */
type DataOf<Result> = [Told<Result>] extends [never] ? null : Told<Result>

type Usual = 'code' | 'msg' | 'data' | symbol
type BesideOf<Result> = Result extends Answered<infer Fields> ? (keyof Fields extends Usual ? never : Omit<Fields, Usual>) : never
/** What stands beside it, as far as anything does. */
type Beside<Result> = [BesideOf<Result>] extends [never] ? unknown : BesideOf<Result>

/** What the app sends: nothing where the handler names no fields. */
type AskedOf<Asked> = Asked extends Call<infer Sent> ? ([keyof Sent] extends [never] ? Nothing : Sent) : Nothing
type Nothing = Record<string, never>

type Both<U> = (U extends unknown ? (each: U) => void : never) extends (all: infer All) => void ? All : never

/** By the names of the endpoints: "order.pay". */
type Returned = Both<
  {
    [Group in keyof Groups & string]: {
      [Key in keyof Groups[Group] as `${Group}.${Key & string}`]: Groups[Group][Key] extends (
        ...call: infer Asked
      ) => infer Result
        ? { data: DataOf<Result>; beside: Beside<Result>; sent: AskedOf<Asked[0]> }
        : never
    }
  }[keyof Groups & string]
>

declare module '../src/domain/answers' {
  interface Answers extends Returned {}
}
