/*
 * Binds a mobile number to the caller's account; the number stored and returned is the one that
 * provenMobile gives back for the code.
 */
import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
import { provenMobile } from '../phone-proof'

export const phone = {
  binding(call: Call<{ appid: Value; mobile: Value; mobile_code: Value; source: Value }>) {
    const account = call.me()
    const mobile = provenMobile(call, call.text('mobile_code'))
    call.world.accounts.identify(account, { mobile })
    return { mobile }
  },
} satisfies Handlers
