import { partnerPrograms } from '../../../src/siteinfo'
import type { Handlers } from '../../handler'

const RELEASED = '0'

export const share = {
  /** The mini programs that shared cards and the live entry open. */
  get_app_jump: () => ({
    app_config: {
      env_type: RELEASED,
      jump_appid: partnerPrograms.goods,
      share_appid: partnerPrograms.mode,
      sharing_sets: partnerPrograms.mode,
      coupon_appid: partnerPrograms.mode,
    },
  }),
} satisfies Handlers<'share'>
