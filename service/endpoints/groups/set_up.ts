import type { Value } from '../../../src/domain/answers'
import { codes, type RefusalData } from '../../../src/domain/api-response'
import { answer, type Call, type Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { removePerson } from '../../world/removal'
import { mobileOf, provenMobile } from '../phone-proof'

/** Removes the caller's account for good. */
export function removeAccount({ world, me }: Call) {
  removePerson(world, me())
  return answer({ msg: '注销成功' })
}

export const set_up = {
  nickname_less_num: ({ world, me }) => ({ isLimit: 1, less: world.profiles.freeNames(me()) }),
  /** A name that costs points is only taken once the person knows it. */
  nickname({ world, me, text, number, agree }: Call<{ nickname: Value; type?: Value }>) {
    const person = me()
    const name = text('nickname')
    const objection = world.profiles.objection(person, name)
    if (objection) refuse(objection, codes.refusedWithMessage)
    const num = world.profiles.namePrice(person)
    if (num && number('type') !== 1) refuse('本月免费修改次数已用完', codes.refused, { num } satisfies RefusalData)
    if (num) agree(num)
    world.profiles.rename(person, name)
    return answer({ msg: '修改成功' })
  },
  avatar({ world, me, text }: Call<{ avatar: Value }>) {
    world.profiles.changeAvatar(me(), text('avatar'))
    return answer({ msg: '修改成功' })
  },
  /** Whoever has the account in hand also has to have its number. */
  log_off(call: Call<{ code: Value; mobile: Value }>) {
    if (mobileOf(call) !== call.me().mobile) refuse('只能注销当前登录账号的手机号')
    provenMobile(call, call.text('code'))
    return removeAccount(call)
  },
} satisfies Handlers
