/*
 * Gives a person the code of their live room with the whole seconds left until it lapses, rounded
 * up, and binds people to codes they send.
 */
import type { Value } from '../../src/domain/answers'
import { answer, type Call, type Handlers } from '../handler'

/** The codes of live rooms. */
export const anchors = {
  anchor({ world, me }) {
    const { code, until } = world.anchors.codeOf(me())
    return { code, less_time: Math.ceil((until - world.now()) / 1000) }
  },
  anchor_submit({ world, me, text }: Call<{ code: Value }>) {
    world.anchors.bind(me(), text('code'))
    return answer({ msg: '绑定成功，优惠券已放入“我的优惠券”' })
  },
} satisfies Handlers
