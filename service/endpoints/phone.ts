/*
 * Sets the account's mobile number once provenMobile accepts the code; a refusal leaves the old
 * one.
 */
import type { Handlers } from '../handler'
import { provenMobile } from '../phone-proof'

export const phone = {
  binding(call) {
    const account = call.me()
    account.mobile = provenMobile(call, call.text('mobile_code'))
    return { mobile: account.mobile }
  },
} satisfies Handlers<'phone'>
