import { tell, type useAction } from '@/composables/asking/action'
import { api } from '@/core/asking/api'
import type { Value } from '@/domain/answers'
import { codes } from '@/domain/api-response'

/** So many more, or all anew from the pool that was just saved. */
interface Wanted {
  id: Value
  add_boxes_num?: Value
  bind_kinds_id?: Value
}

/** Has boxes made, and gives whether the list of boxes has to be looked at: also when the answer was lost. */
export async function makeBoxes({ send }: ReturnType<typeof useAction>, data: Wanted): Promise<boolean> {
  const how = { mask: '', accept: 'all', refusal: 'silent' } as const
  const answer = await send({ url: api.app_admin.load_boxes, method: 'POST', data }, how)
  tell(answer?.msg ?? '')
  return !answer || answer.code === codes.ok
}
