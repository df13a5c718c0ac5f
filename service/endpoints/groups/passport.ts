import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
import { byIdentity } from './app_api'

export const passport = {
  /** From the mini program; WeChat's record of the person comes along with the code. */
  login: (
    call: Call<{
      appid: Value
      code: Value
      device_id: Value
      device_name: Value
      encryptedData: Value
      invite_id: Value
      invite_type: Value
      iscopyuser: Value
      iv: Value
      rawData: Value
      share_type: Value
      share_user_id: Value
      signature: Value
      system: Value
    }>,
  ) => byIdentity(call, call.text('code')),
  logout({ world, token }) {
    world.accounts.logOut(token)
  },
} satisfies Handlers
