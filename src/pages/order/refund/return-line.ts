/*
 * Loads an order and picks out of it the one goods that the query names. `load` remembers both ids
 * and asks for the order, and `value` follows whenever the answer or the ids change.
 */
import { computed, reactive } from 'vue'
import { useRecord } from '@/composables/asking/record'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import type { ReturnedOrder } from '@/domain/sales/own-claim'
import type { Query } from '@/kit/query'

/** The goods of an order that the page is about: `id` names the order, `detail_id` the goods. */
export function useReturnLine() {
  const record = useRecord<ReturnedOrder>({ refusal: 'silent' })
  const asked = reactive({ id: '', detail_id: '' })

  // Without an argument it repeats the last question, because `asked` is the default. A query that
  // lacks an id sets that id to the empty string.
  function load({ id = '', detail_id = '' }: Query = asked): void {
    Object.assign(asked, { id, detail_id })
    const order = request({
      url: api.order.detail,
      data: { id },
      shape: { detail: { detail: [{ id: '', order: {}, refund_price_text: '' }] } },
    })
    void record.take(order, ({ data }) => data.detail)
  }

  // Ids are compared as text, since those of the query are strings. The value is undefined until
  // the order is there, and also when no line matches.
  const value = computed(() => record.value?.detail.find((line) => String(line.id) === asked.detail_id))
  return reactive({ record, asked, value, load })
}
