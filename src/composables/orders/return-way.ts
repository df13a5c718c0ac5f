import { reactive } from 'vue'
import { useHandIn } from '@/composables/asking/hand-in'
import { prepared } from '@/core/asking/prepared'
import type { Endpoint } from '@/domain/answers'
import type { ApiResponse } from '@/domain/api-response'
import { isMobile } from '@/domain/parcels/address'
import type { ReturnForm } from '@/domain/sales/own-claim'
import { mobileIn } from '@/domain/typed'

/** What is asked of somebody who has sent goods back. */
export const returnFields = [
  { name: 'refund_phone', type: 'tel', placeholder: '点击填写退款人联系电话', warning: '*请填写正确的手机号' },
  { name: 'refund_express', type: 'text', placeholder: '点击填写快递单号', warning: '*请填写正确的快递单号' },
  { name: 'refund_express_name', type: 'text', placeholder: '点击填写快递公司', warning: '*请填写正确的快递公司' },
] as const

type Name = Exclude<keyof ReturnForm, 'refund_id'>

export interface ReturnWay {
  /** What somebody has typed. */
  typed: Record<Name, string>
  /** The fields that are filled in wrongly. */
  wrong: Set<Name>
  busy: boolean
  type(name: Name, text: string): void
  /** Gives the answer once the shop knows it; `refused`: nothing may have to be sent back any more. */
  submit(
    url: Endpoint<unknown, unknown, ReturnForm, 'POST'>,
    refund_id: number | string,
    refused: () => unknown,
  ): Promise<ApiResponse | undefined>
}

const isRight = (name: Name, text: string) => (name === 'refund_phone' ? isMobile(text) : Boolean(text))

/** How goods come back to the shop: with whom, and under which number. */
export function useReturnWay(): ReturnWay {
  const sending = useHandIn()
  const way: ReturnWay = reactive({
    typed: { refund_phone: '', refund_express: '', refund_express_name: '' },
    wrong: new Set<Name>(),
    get busy() {
      return sending.state.busy
    },
    type(name: Name, text: string) {
      way.typed[name] = name === 'refund_phone' ? mobileIn(text) : text.trim()
      if (isRight(name, way.typed[name])) way.wrong.delete(name)
      else way.wrong.add(name)
    },
    async submit(url, refund_id, onRefused: () => unknown) {
      const missing = returnFields.find(({ name }) => !isRight(name, way.typed[name]))
      if (missing) way.wrong.add(missing.name)
      const answer = await sending.submit({
        missing: missing?.warning,
        question: { title: '申请退货', content: '确认提交此次申请吗', confirmText: '确认' },
        form: () => prepared({ url, method: 'POST', data: { refund_id, ...way.typed } }),
        mask: '提交中',
        onRefused,
      })
      // The next parcel has another one.
      if (answer) way.typed.refund_express = ''
      return answer
    },
  })
  return way
}
