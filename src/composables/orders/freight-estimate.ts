import { computed, ref, watch, type ComputedRef } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { codes } from '@/domain/api-response'

/** What bringing the chosen goods of the partner will cost, in words; nothing while none are chosen, or without an answer. */
export function useFreightEstimate(ticks: { readonly total: string; readonly pieces: number }): ComputedRef<string> {
  const life = useLife()
  const latest = useLatest()
  const freight = ref<number | string>()

  watch([() => ticks.total, () => ticks.pieces] as const, async ([price, num]) => {
    if (!Number(price)) return
    const answer = await latest(life.need({ url: api.question.jdFreightCalculation, data: { price, num } }))
    if (answer.code === codes.ok) freight.value = answer.data ?? ''
    else tell(answer.msg)
  })
  return computed(() => {
    if (!Number(ticks.total) || freight.value === undefined) return ''
    return Number(freight.value) ? `预估运费${freight.value}元` : '包邮'
  })
}
