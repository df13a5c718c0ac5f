import type { ActionOptions, useAction } from '@/composables/asking/action'
import { api } from '@/core/asking/api'

/** What the link to a coupon of one's own says: the friend who opens it first has it. Nothing when the servers refuse. */
export async function giftLink(
  action: ReturnType<typeof useAction>,
  user_coupon_id: number | string | undefined,
  onRefused: ActionOptions['onRefused'],
) {
  const data = { type: 'present', user_coupon_id }
  const answer = await action.send({ url: api.new_integral.share_coupon, method: 'POST', data }, { mask: '加载中...', onRefused })
  return answer && { user_coupon_id: answer.data.share_code as string, present: true }
}
