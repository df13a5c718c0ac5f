import { computed, reactive } from 'vue'
import { useAction } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import type { DataOf } from '@/domain/answers'
import { followTap } from '@/kit/taps'

export type ComposeSeries = DataOf<'blind_box.compose_config'>[number]

export type ComposeGoods = DataOf<'blind_box.my_compose_list'>[number]

interface Forecast {
  rules: { kinds: string; probability: number | string }[]
  /** Goes back to the servers as it came. */
  data: number[]
}

export type ComposeResult = DataOf<'blind_box.start_compose'>

export const SLOTS = 3

/** Three prizes of one series become one, by the chances that are shown before. */
export function useMachine() {
  const series = useRecord<ComposeSeries[]>()
  const goods = useRecord<ComposeGoods[]>()
  const forecast = useRecord<Forecast>()
  const state = reactive({
    current: undefined as ComposeSeries | undefined,
    /** The prizes that were put in. */
    joined: [] as ComposeGoods[],
    result: undefined as ComposeResult | undefined,
  })
  const isFull = computed(() => state.joined.length === SLOTS)
  const joinedOf = ({ goods_id }: ComposeGoods) => state.joined.filter((entry) => entry.goods_id === goods_id).length

  /** Begins anew. Nothing of what stood here can be used until the servers have told what is in the bag now. */
  async function load(): Promise<void> {
    state.joined = []
    series.value = goods.value = forecast.value = undefined
    const list = await series.take(
      request({ url: api.blind_box.compose_config, method: 'POST', shape: [{ series_id: 0, goods_alias: [] }] }),
    )
    const known = list?.find(({ series_id }) => series_id === state.current?.series_id)
    choose(known ?? list?.[0])
  }

  function choose(chosen?: ComposeSeries): void {
    state.current = chosen
    goods.value = undefined
    const grade = chosen?.goods_alias[0]?.goods_alias
    if (!grade) return
    const data = { series_id: chosen.series_id, goods_alias: grade }
    void goods.take(request({ url: api.blind_box.my_compose_list, data, shape: [{ goods_id: 0 }] }))
  }

  /** What can come of the prizes that are in now. Refused are those that have left the bag meanwhile. */
  async function review(): Promise<void> {
    // Those of other prizes may have come late, after one of them was taken out.
    forecast.value = undefined
    const told = (key: 'goods_id' | 'goods_alias') => state.joined.map((entry) => entry[key]).join(',')
    const data = { goods_id: told('goods_id'), series_id: state.current?.series_id, goods_alias: told('goods_alias') }
    await forecast.take(request({ url: api.blind_box.review, method: 'POST', data }), (answer) => ({
      rules: answer.rules,
      data: answer.data,
    }))
    if (forecast.refusal) void load()
  }

  const action = useAction()

  return reactive({
    state,
    series,
    goods,
    forecast,
    isFull,
    isBusy: computed(() => action.state.busy),
    /** Chances are told, and hold, only for exactly these prizes. */
    isReady: computed(() => isFull.value && Boolean(forecast.value?.rules?.length)),
    load,
    choose,
    review,
    /** Pieces that are still there to be put in. */
    left: (entry: ComposeGoods) => entry.num - joinedOf(entry),
    /** The same for a grade of the series. */
    leftOf: ({ goods_alias, num }: ComposeSeries['goods_alias'][number]) =>
      num - state.joined.filter((entry) => entry.goods_alias === goods_alias).length,

    put(entry: ComposeGoods): void {
      if (!isFull.value && entry.num > joinedOf(entry)) state.joined.push(entry)
      if (isFull.value) void review()
    },
    takeOut(place: number): void {
      state.joined.splice(place, 1)
      forecast.value = undefined
      // The next prize moves up under the finger.
      followTap()()
    },

    async start(): Promise<void> {
      const { rules, data = [] } = forecast.value ?? {}
      const sent = { rules: JSON.stringify(rules), user_bug_hot_list: data }
      const answer = await action.send(
        { url: api.blind_box.start_compose, method: 'POST', data: sent, shape: { name: '' } },
        { mask: '合成中', onRefused: load },
      )
      if (!answer) return
      state.result = answer.data
      void load()
    },
  })
}
