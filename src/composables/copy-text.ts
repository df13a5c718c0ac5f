import { tell } from '@/composables/asking/action'
import { utils } from '@/core/utils'

/** Puts a text where the person can paste it from, and says so. */
export const copyText = (text: number | string, told = '复制成功'): Promise<void> =>
  utils.uniCopy({ data: String(text), success: () => tell(told) })
