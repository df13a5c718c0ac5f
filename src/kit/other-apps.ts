import { linkTo, type QueryInput } from './query'
import type { Cashier, Failure, Logins, MiniProgram, Shared, ShellDevice, ShellSharing } from './shell'

export interface ShareContent extends Omit<Shared, 'href'> {
  href?: string
  /** A page of the app, in place of an address. */
  path?: string
  /** What belongs to the path. */
  params?: QueryInput
}

export interface Sharing {
  share(content: ShareContent): Promise<void>
  openMiniProgram(program: MiniProgram): Promise<void>
}

/** What other apps on the phone do for this one. */
export interface OtherApps {
  /** Missing where no app can be asked for money. */
  cashier?: Cashier
  logins: Logins
  sharing: Sharing
  device: Pick<ShellDevice, 'call' | 'openMap' | 'choosePlace' | 'openStore'>
}

/** Whether the person has closed the other app, or thought better of it: they need not be told. */
export function isCancelled(failure: unknown): boolean {
  const { errMsg, message } = (failure ?? {}) as Partial<Failure & Error>
  return /cancel/.test(errMsg ?? message ?? '')
}

const PATIENCE = 10_000

/** For what another app answers without asking the person: it may never do so. */
export const inTime = <T>(answer: Promise<T>): Promise<T> =>
  Promise.race([answer, new Promise<never>((_, reject) => setTimeout(reject, PATIENCE, new Error('no answer')))])

/** Opens in a browser what is shared. */
export function addressOf({ path, params, miniProgram, href }: ShareContent): string {
  const page = miniProgram ? `/${miniProgram.path}` : path && linkTo(path, params)
  return page ? `${location.origin}${location.pathname}#${page}` : (href ?? location.href)
}

/** A shell gets an address that is ready to be sent. */
export const throughShell = ({ share, ...others }: Partial<ShellSharing>): Partial<Sharing> => ({
  ...others,
  ...(share && { share: ({ path, params, ...content }) => share({ ...content, href: addressOf({ path, params, ...content }) }) }),
})
