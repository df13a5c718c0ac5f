import type { Value } from '../../../src/domain/answers'
import type { Fields } from '../../fields'
import type { Call } from '../../handler'
import { refuse } from '../../world/refusal'

/** What the merchant has filled in, as editors send it. */
export function formIn({ record }: Call<{ form?: Value }>, otherwise = '保存失败，请重试'): Fields {
  const form = record('form')
  return Object.keys(form.sent).length ? form : refuse(otherwise)
}
