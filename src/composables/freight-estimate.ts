import { computed, ref, watch, type ComputedRef } from 'vue'
import { tell } from '@/composables/action'
import { useLatest } from '@/composables/latest'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { codes } from '@/domain/api-response'

/** What bringing partner goods of this total will cost, in words; nothing while there is no total, or no answer yet. */
export function useFreightEstimate(total: () => string): ComputedRef<string> {
  const latest = useLatest()
  const freight = ref<number | string>()

  watch(total, async (price) => {
    if (!Number(price)) return
    const asked = request({ url: api.question.jdFreightCalculation, data: { price } })
    const answer = await latest(asked).catch(() => undefined)
    if (answer?.code === codes.ok) freight.value = answer.data ?? ''
    else if (answer) tell(answer.msg)
  })
  return computed(() => {
    if (!Number(total()) || freight.value === undefined) return ''
    return Number(freight.value) ? `预估运费${freight.value}元` : '包邮'
  })
}
