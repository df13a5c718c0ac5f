import { computed, ref, watch, type ComputedRef } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { codes } from '@/domain/api-response'

/** What bringing the chosen goods of the partner will cost, in words; nothing while none are chosen. */
export function useFreightEstimate(ticks: { readonly total: string; readonly pieces: number }): ComputedRef<string> {
  const life = useLife()
  const latest = useLatest()
  /** Undefined while it is on its way, null where nobody says it. */
  const freight = ref<number | string | null>()

  watch([() => ticks.total, () => ticks.pieces] as const, async ([price, num]) => {
    freight.value = undefined
    if (!Number(price)) return
    const answer = await latest(life.need({ url: api.question.jdFreightCalculation, data: { price, num } }))
    if (answer.code === codes.ok) freight.value = answer.data ?? ''
    else {
      freight.value = null
      tell(answer.msg)
    }
  })
  return computed(() => {
    if (!Number(ticks.total) || freight.value === null) return ''
    if (freight.value === undefined) return '预估运费…'
    return Number(freight.value) ? `预估运费${freight.value}元` : '包邮'
  })
}
