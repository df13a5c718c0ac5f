import type { RequestOptions } from './request'

declare const isPrepared: unique symbol
/** What somebody else asks: it was held to its endpoint where it was written, see `prepared`. */
export type PreparedRequest<T = unknown, Beside = unknown> = RequestOptions<T, Beside, any> & { readonly [isPrepared]: true }

/** For what is handed over to be asked, by a list, a checkout or a dialog: `ask: (page) => prepared({ url, data: { page } })`. */
export const prepared = <T, Beside, Sent extends object, Data extends object>(options: RequestOptions<T, Beside, Sent, Data>) =>
  options as PreparedRequest<T, Beside>
