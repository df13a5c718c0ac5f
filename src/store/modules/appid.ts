/*
 * Offers the WeChat app id of the site's identity as a getter that never looks at the module's
 * state.
 */
import { appIdentity } from '@/siteinfo'

export const appid = {
  state: () => ({ addpid: '' }),
  getters: {
    app_id: (_state: object): string => appIdentity.wechatAppId,
  },
}
