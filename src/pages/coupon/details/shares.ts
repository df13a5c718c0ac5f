import { reactive } from 'vue'
import { api } from '@/core/api'
import { need } from '@/core/until-there'
import { codes } from '@/domain/api-response'

/** The mini program in which friends open a coupon, and its edition. */
export function useCouponShares() {
  const shares = reactive({
    coupon_appid: '',
    share_type: '' as string | number,
    async load(): Promise<void> {
      const answer = await need({
        url: api.share.get_app_jump,
        shape: { app_config: { coupon_appid: '', env_type: '' } },
      })
      if (answer.code !== codes.ok) return
      const { coupon_appid, env_type } = answer.data.app_config
      Object.assign(shares, { coupon_appid, share_type: env_type })
    },
  })
  return shares
}
