/*
 * Reads and saves the mall's settings in one handler. Any method but POST returns the settings
 * with an edition mark, and a POST passes the edition it was sent to editions.save, under the same
 * key, with the change as a callback.
 */
import type { Value } from '../../../src/domain/answers'
import { answer, type Call, type Handlers } from '../../handler'
import { changeMallSetting, mallSettingOf } from '../../world/owner/mall-setting'
import { formIn } from './form'

const EDITION = 'setting'

/** What the mall is called, and what its pages show. */
export const setting = {
  setting_edit(call: Call<{ form?: Value }>) {
    const { editions, settings } = call.world
    if (call.method !== 'POST') return { detail: { ...mallSettingOf(settings), edition: editions.mark(EDITION) } }
    const { sent, text } = formIn(call)
    editions.save(EDITION, text('edition'), () => changeMallSetting(settings, sent))
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers
