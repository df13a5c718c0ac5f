/*
 * Keeps whether sharing is under way and what an invitation earned. `invite` takes the answer of a
 * login and brings its reward into a form that readers can use directly, whatever the type.
 */
import type { FriendsGift, InviteReward } from '@/domain/people/user'
import { readJson } from '@/kit/query'

const initial = () => ({
  status: false,
  /** What the last login earned through an invitation. */
  inviteData: undefined as InviteReward | undefined,
  share_success: false as boolean | number,
})

type State = ReturnType<typeof initial>

/**
 * Number('') and Number(null) are 0 as well, so an empty type counts as a coupon reward, while a
 * missing one gives NaN and doesn't.
 */
const isCouponReward = (type: unknown) => Number(type) === 0

export const share = {
  state: initial,
  getters: {
    getStatus: (state: State): boolean => state.status,
    getInvite: (state: State): InviteReward | undefined => state.inviteData,
  },
  mutations: {
    status(state: State, value: boolean): void {
      state.status = value
    },
    shareSuccess(state: State, value: boolean): void {
      state.share_success = value
    },
    invite(state: State, { share_data, share_success = false }: FriendsGift): void {
      // A copy, because the next line overwrites `new_reward` and the caller's record should keep
      // its text.
      const reward = share_data && { ...share_data }
      // Coupons arrive as JSON text and become a list; text that can't be read becomes an empty
      // one. Other types, such as a plain 30, stay as they are.
      if (reward && isCouponReward(reward.new_eward_type)) reward.new_reward = readJson(reward.new_reward) ?? []
      // Without `share_data` this is undefined, which clears the reward of an earlier login.
      state.inviteData = reward
      state.share_success = share_success
    },
  },
}
