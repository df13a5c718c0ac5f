import { codes } from '../src/domain/api-response'
import type { EndpointName } from '../src/domain/endpoints'
import { stands, type Keys } from '../src/domain/methods'
import { LONGEST } from './request-data'
import type { Account } from './world/people/accounts'
import { refuse } from './world/refusal'

/*
 * Who may call an endpoint: the merchant's desk is for the shop's own people, everything else for everybody. What needs a login
 * asks for it itself, with `me()`, and what belongs to somebody is asked of the world with its owner (`handler.ts`).
 */

/** What only the shop's own people may see and do, beside all of `app_admin`. */
const administration: Keys = {
  mch: ['cat', 'mch_cat', 'mch_cat_edit', 'mch_cat_destroy'],
  order: ['clerk_qr_code'],
}

export const isForAdministrators = (name: EndpointName): boolean => name.startsWith('app_admin.') || stands(administration, name)

/** What the merchant's pools take, and a picture with its form around it. In bytes. */
const LONGEST_OF_DESK = 20 * 1024 * 1024
const LONGEST_WITH_PICTURE = 11 * 1024 * 1024

/** What somebody may send to an endpoint, in bytes; refuses those who have no business there. */
export function admit(name: EndpointName, headers: Headers, account?: Account): number {
  const forDesk = isForAdministrators(name)
  const withPicture = name === 'upload.file'
  if (!account && (forDesk || withPicture)) refuse('请先登录', codes.loggedOut)
  if (forDesk && !account?.isAdmin) refuse('您没有管理权限')
  if (forDesk) return LONGEST_OF_DESK
  return withPicture && headers.get('Content-Type')?.startsWith('multipart/') ? LONGEST_WITH_PICTURE : LONGEST
}
