import { isRecord } from '../kit/query'
import type { AnsweredOrder } from './deeds'

/** The answer of every endpoint. A few endpoints put more fields beside `data`. */
export type ApiResponse<T = unknown, Beside = unknown> = Beside & {
  code: number
  /** Written for the person who reads it. */
  msg: string
  data: T
  /** What was ordered, as it stands now. */
  order?: AnsweredOrder
}

export const codes = {
  ok: 0,
  refused: 1,
  /** The person must prove their identity first. */
  realName: 3,
  /** They must show a phone number first. */
  phone: -3,
  /** A payment is due; while asking for a result: not ready yet. */
  paymentDue: 200,
  /** Not confirmed by the bank yet. */
  unconfirmed: 203,
  /** To be paid on a web page. */
  webPayment: 204,
  refusedWithMessage: -200,
  /** A recalled attempt was never carried out, and never will be. */
  undone: -404,
  /** The attempt is so old that nobody knows any more what came of it. */
  forgotten: -410,
  /** The access token is no longer good. */
  loggedOut: -1,
} as const

/** What comes with a refusal where the app needs more than its words. */
export interface RefusalData {
  /** The points that it costs, for whoever agrees to them. */
  num?: number
  /** What the goods cost by now, in yuan. */
  goods?: string
  /** What has to be another one. */
  change?: 'address'
  /** It goes through for whoever says yes to these words. */
  initialize?: 1
}

export const toldWith = ({ code, data }: Pick<ApiResponse, 'code' | 'data'>): RefusalData =>
  code !== codes.ok && isRecord(data) ? data : {}

/** Whether the app asks for what is missing in a dialog of its own: nobody has to read the refusal, too. */
export const isAskedFor = (code?: number): boolean => code === codes.realName || code === codes.phone
