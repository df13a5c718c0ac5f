import type { FriendsGift } from '@/domain/people/user'
import { phone } from '@/kit'
import { store } from '@/store'

/** The invitation that brought the person here. */
export interface StoredInvitation {
  share_user_id: number | string
  share_type: string
  invite_type: number | string
  invite_id: number | string
}
const keys = ['share_user_id', 'share_type', 'invite_type', 'invite_id'] as const satisfies (keyof StoredInvitation)[]

/** It waits in storage until the next login tells the servers. */
export const invitation = {
  keep(invited: StoredInvitation): void {
    for (const key of keys) phone.storage.set(key, invited[key])
  },
  /** What a login says of it; nothing when nobody has sent the person. */
  told: (): Partial<StoredInvitation> =>
    phone.storage.get('invite_id') ? Object.fromEntries(keys.map((key) => [key, phone.storage.get(key)])) : {},
  /** A login has succeeded, and may have brought something. */
  settle(result: FriendsGift): void {
    if (result.share_success) store.commit('share/invite', result)
    for (const key of keys) phone.storage.remove(key)
  },
}
