import { computed, reactive, type ComputedRef } from 'vue'
import type { ActionOptions } from '@/composables/asking/action'
import { useRecord, type AwaitedRecord } from '@/composables/asking/record'
import { useLife } from '@/composables/page/life'
import { onReturn } from '@/composables/page/on-return'
import type { PreparedRequest } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import { codes, type ApiResponse } from '@/domain/api-response'

interface GoodsOptions<Goods, T, Beside> extends Pick<ActionOptions, 'refusal'> {
  ask(key: string): PreparedRequest<T, Beside>
  /** The goods in the answer. */
  read(answer: ApiResponse<T, Beside>): Goods | null | undefined
  /** Looks quietly for a new price and stock whenever the person comes back from another page, a checkout perhaps. */
  renews?: boolean
}

export interface ChosenGoods<Goods> {
  /** The goods, or one of its options, that the person has chosen last. */
  key: string
  /** What has been loaded last, to be looked at while something else is on its way. */
  record: AwaitedRecord<Goods>
  /** What can be bought: the record of exactly what is chosen, or nothing until that is there. */
  current: Goods | undefined
  /** Without a key the same goods is asked for again. Gives nothing when it did not come or is no longer wanted. */
  load(key?: string): Promise<Goods | undefined>
  /** Looks quietly for what has changed. */
  renew(): Promise<void>
}

/** The goods on a page that sells one. Its price, stock and limits always belong to what is chosen. */
export function useChosenGoods<Goods, T, Beside>({
  ask,
  read,
  refusal,
  renews,
}: GoodsOptions<Goods, T, Beside>): ChosenGoods<Goods> {
  const life = useLife()
  const record = useRecord<Goods>({ mask: '加载中', refusal })
  const state = reactive({ key: '', isLoaded: false })

  async function load(key = state.key) {
    if (key !== state.key) Object.assign(state, { key, isLoaded: false })
    const question = () => request(ask(key))
    // What is there already stays until it comes anew; what was just chosen says at once that it did not come.
    const goods = await record.take(state.isLoaded ? question : question(), read)
    if (goods || record.refusal) state.isLoaded = Boolean(goods)
    return goods
  }
  async function renew() {
    if (!state.isLoaded) return
    const shown = record.value
    const answer = await life.need(ask(state.key))
    const goods = answer.code === codes.ok ? read(answer) : undefined
    if (goods && shown === record.value) record.value = goods
  }
  if (renews) onReturn(renew)

  const current: ComputedRef<Goods | undefined> = computed(() => (state.isLoaded ? record.value : undefined))
  return reactive({ key: computed(() => state.key), record, current, load, renew }) as ChosenGoods<Goods>
}
