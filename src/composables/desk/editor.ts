import { tell, useAction } from '@/composables/asking/action'
import { useRecord, type AwaitedRecord } from '@/composables/asking/record'
import type { PreparedRequest } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import type { Endpoint } from '@/domain/answers'
import type { ApiResponse } from '@/domain/api-response'
import type { Shape } from '@/domain/shape'
import { missingField, type DeskRecord, type Field } from './fields'
import { useUnsaved } from './unsaved'

export interface Editor<T extends DeskRecord, Id extends object = never> {
  record: AwaitedRecord<T>
  /** Reads the record; without `id` the same one again, or the only one. */
  open(id?: Id): Promise<void>
  /** Sends it back whole, unless one of the fields has yet to be filled. Gives the answer of a save that was done. */
  save(fields?: readonly Field[]): Promise<ApiResponse | undefined>
  /** For `onBackPress`, and for whatever else would lose changes: asks first. */
  keepsUnsaved(leave?: () => unknown): boolean
}

/** One record of the desk that an endpoint hands out as `detail`, and takes back as JSON in `form`. */
export function useEditor<T extends DeskRecord, Id extends object = never>(
  url: Endpoint<{ detail: T }, unknown, Id | { form: string }, 'GET' | 'POST'>,
): Editor<T, Id> {
  const record = useRecord<T>({ mask: '加载中...' })
  const action = useAction()
  const unsaved = useUnsaved(() => record.value)
  let opened: Id | undefined
  return {
    record,
    async open(id = opened) {
      opened = id
      const shape = { detail: {} } as Shape<{ detail: T }>
      // That it takes this, and `form`, stands in the type of `url`.
      const asked = { url, data: id, shape } as PreparedRequest<{ detail: T }>
      if (await record.take(request(asked), (answer) => answer.data.detail)) unsaved.settle()
    },
    async save(fields = []) {
      const missing = missingField(fields, record.value ?? {})
      if (missing) return void tell(`请填写${missing.title}`)
      const data = { form: JSON.stringify(record.value) }
      const answer = await action.send({ url, method: 'POST', data } as PreparedRequest, { mask: '保存中' })
      if (answer) {
        unsaved.settle()
        tell(answer.msg)
      }
      return answer
    },
    keepsUnsaved: unsaved.keeps,
  }
}
