import { isPhoneNumber } from '../../src/domain/phone-number'
import type { Call } from '../handler'
import { refuse } from '../world/refusal'

/** The mobile number of a request, without the leading 0 that some people type. */
export function mobileOf({ text }: Call): string {
  const mobile = text('mobile')
  if (!isPhoneNumber(mobile)) refuse('请输入正确的手机号')
  return mobile.replace(/^0/, '')
}

/** The same, once its owner has shown the code that was sent to it. */
export function provenMobile(call: Call, code = call.text('code')): string {
  const mobile = mobileOf(call)
  if (!call.world.sms.accepts(mobile, call.device, code)) refuse('验证码错误或已过期')
  call.world.phones.trust(mobile, call.device)
  return mobile
}
