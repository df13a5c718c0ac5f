import { isRecord } from '../../../src/kit/query'
import { answer, type Handlers } from '../../handler'
import { readJson } from '../../world/outside'
import { changeMallSetting, mallSettingOf } from '../../world/owner/mall-setting'
import { refuse } from '../../world/refusal'

const EDITION = 'setting'

/** What the mall is called, and what its pages show. */
export const setting = {
  setting_edit({ world, method, text }) {
    const { editions, settings } = world
    if (method !== 'POST') return { detail: { ...mallSettingOf(settings), edition: editions.mark(EDITION) } }
    const form = readJson<Record<string, unknown>>(text('form'))
    if (!isRecord(form)) return refuse('保存失败，请重试')
    editions.save(EDITION, form.edition, () => changeMallSetting(settings, form))
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers<'app_admin'>
