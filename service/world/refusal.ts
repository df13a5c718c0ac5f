import { codes } from '../../src/domain/api-response'

export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number = codes.refused,
    readonly data: object | null = null,
  ) {
    super(message)
  }
}

/** Ends a request with a message for the person. */
export function refuse(message: string, code?: number, data?: Refusal['data']): never {
  throw new Refusal(message, code, data)
}

/** The app asks for a number then, and sends the same again. */
export const askForPhone = (): never => refuse('请先绑定手机号', codes.phone)
