import { reactive } from 'vue'
import { askPrograms } from '@/core/mini-program'

/** The mini program in which friends open a coupon, and its edition. */
export function useCouponShares() {
  const shares = reactive({
    coupon_appid: '',
    share_type: '' as string | number,
    async load(): Promise<void> {
      const { coupon_appid = '', env_type = '' } = await askPrograms()
      Object.assign(shares, { coupon_appid, share_type: env_type })
    },
  })
  return shares
}
