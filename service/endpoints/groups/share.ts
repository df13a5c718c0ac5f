import { miniPrograms } from '../../../src/siteinfo'
import type { Handlers } from '../../handler'

const RELEASED = '0'

export const share = {
  /** The mini programs that shared cards and the live entry open. */
  get_app_jump: () => ({
    app_config: {
      env_type: RELEASED,
      jump_appid: miniPrograms.goods,
      share_appid: miniPrograms.mode,
      sharing_sets: miniPrograms.mode,
      coupon_appid: miniPrograms.mode,
    },
  }),
} satisfies Handlers
