import type { Value } from '../../src/domain/answers'
import { isPhoneNumber } from '../../src/domain/people/phone-number'
import { mobileIn, numberIn } from '../../src/domain/typed'
import type { Call } from '../handler'
import { refuse } from '../world/refusal'

/** The mobile number of a request. */
export function mobileOf({ text }: Call<{ mobile: Value }>): string {
  const mobile = mobileIn(text('mobile'))
  return isPhoneNumber(mobile) ? mobile : refuse('请输入正确的手机号')
}

/** The same, once its owner has shown the code that was sent to it. */
export function provenMobile(call: Call<{ mobile: Value }>, code: string): string {
  const mobile = mobileOf(call)
  if (!call.world.sms.accepts(mobile, call.device, numberIn(code))) refuse('验证码错误或已过期')
  call.world.phones.trust(mobile, call.device)
  return mobile
}
