import type { Coupon } from '../sales/coupon'

/** The logged-in person, as the servers tell of them. */
export interface UserInfo extends FriendsGift {
  user_id: number
  nickname: string
  avatar: string
  mobile: string
  unionid: string
  platform: string
  options: { user_id: number; avatar: string }
  identity: { is_admin: 0 | 1; level_name: string }
  integral: number
  is_vip_card_user: 0 | 1
  /** Coupons given for registering. */
  register?: { coupon_list: Coupon[] }
  /** The picture round the avatar. */
  head_frame: string
  bind_account_applies: number
  cardNo: string
  realName: string
  is_auto_pond?: number
  is_show_all_record?: number
  is_anchor: number
  anchor_code?: string
}

/** One of the accounts behind a phone number. */
export interface RelatedAccount {
  user_id: number
  access_token: string
  nickname: string
  avatar: string
}

/** News of what an invitation has brought to whoever followed it. */
export interface FriendsGift {
  share_success?: boolean | number
  share_data?: InviteReward
}

export interface LoginResult extends FriendsGift {
  access_token: string
  user_id: number
  related_accounts: RelatedAccount[]
}

/** What an invited person earned: points, or a list of coupons (type 0). */
export interface InviteReward {
  new_eward_type: number | string
  new_reward: number | string | { value: string; num: number }[]
}

export interface LimitUser {
  is_recharge_true: number
  need_check_appid: string[]
}

export const defaultLimitUser = (): LimitUser => ({ is_recharge_true: 1, need_check_appid: [] })
