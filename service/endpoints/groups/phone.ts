import type { Handlers } from '../../handler'
import { provenMobile } from '../phone-proof'

export const phone = {
  binding(call) {
    const account = call.me()
    const mobile = provenMobile(call, call.text('mobile_code'))
    call.world.accounts.identify(account, { mobile })
    return { mobile }
  },
} satisfies Handlers<'phone'>
