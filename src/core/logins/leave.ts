import { DEEDS, deeds } from '@/core/asking/deeds'
import { SEARCHES, searches } from '@/core/searches'
import { phone } from '@/kit'
import { ENDED_LOGINS } from './ended-logins'
import { endLogin } from './session'

/** What everybody reads before they remove their account. */
export const LOST_BY_LEAVING =
  '赏袋中的赏品、未开的盲盒、待领取的奖品、待填写地址的商品、会员卡、卡券、优惠券、积分、岚豆和余额将全部清空；未付尾款的预购将取消，定金不予退还。'

/** The account is gone for good, and so is everything that this phone kept of it. What it keeps of others stays. */
export async function leaveForGood(user_id?: number): Promise<void> {
  deeds.end((deed) => deed.user_id === user_id)
  searches.forget(String(user_id))
  phone.storage.clear([DEEDS, SEARCHES, ENDED_LOGINS])
  await endLogin()
}
