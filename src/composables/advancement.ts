import { computed, markRaw, reactive, shallowReactive } from 'vue'
import { useAction } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { useNewDay } from '@/composables/page/new-day'
import { base64Codec } from '@/core/asking/base64'
import type { PreparedRequest } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import { MOST_MATERIALS, mostUseful, type AdvanceMaterial } from '@/domain/goods/advancement'
import { inYuan, toCents } from '@/domain/money/money'
import { phone } from '@/kit'
import { store } from '@/store'

interface Materials {
  all_bags: AdvanceMaterial[]
  /** What they have to be worth, in yuan. */
  advance_total: number | string
  /** How many of the target the person can have now. */
  max_num?: number | string
  /** Why that is none. */
  none_msg?: string
}

export interface AdvancementOptions {
  /** Asks for the materials. */
  materials(): PreparedRequest<Materials>
  /** What speaks against spending the choice: before anything else is looked at, and once something is chosen. */
  objections?(worth: number, target: number): { first?: string; then?: string }
  /** "进阶", or "合成" where cards are put together. */
  word?(): string
  /** Asks again for what else the page shows of the target. */
  refresh?(): unknown
  /** The page that tells what came of earlier ones. Not needed where the choice is handed on. */
  records?(): string
}

export type PieceId = number | string

/** What somebody has agreed to: these pieces for so many of the target. What is chosen later doesn't change it. */
export interface Choice {
  pieces: PieceId[]
  num: number
  /** What the targets are worth, in yuan. */
  total: string
}

/** The numbers of pieces, as the servers take them. */
export const encodePieces = (pieces: readonly PieceId[]): string => base64Codec.encode(JSON.stringify(pieces))

/**
 * Pieces of the reward bag are put in until they are worth a target. Amounts are whole cents; the percentage is only shown.
 * While the target is unknown, nothing can be chosen or spent.
 */
export function useAdvancement({
  materials,
  objections = () => ({}),
  word = () => '进阶',
  refresh: refreshTarget,
  records = () => '',
}: AdvancementOptions) {
  const record = useRecord<Materials>()
  const action = useAction()
  /** How many pieces of which material, in the order in which they were chosen. */
  const chosen = shallowReactive(new Map<AdvanceMaterial, number>())
  const state = reactive({
    /** What the last exchange brought, until the person has seen it. */
    result: undefined as { num: number; spent: number } | undefined,
  })

  const target = computed(() => toCents(record.value?.advance_total ?? 0) || 0)
  const count = computed(() => [...chosen.values()].reduce((sum, num) => sum + num, 0))
  const worth = computed(() => [...chosen].reduce((sum, [{ cost_price }, num]) => sum + toCents(cost_price) * num, 0))

  /** How many of the target the choice pays for, as far as there are any. */
  const times = computed(() =>
    target.value ? Math.min(Math.floor(worth.value / target.value), Number(record.value?.max_num ?? Infinity)) : 0,
  )

  const useful = (material: AdvanceMaterial) => (target.value ? mostUseful(target.value - worth.value, material) : 0)

  const ask = () => {
    const shape = { all_bags: [{ id: '', num: 0, cost_price: 0, uuids: [] }], advance_total: 0 } as const
    return record.take(request({ ...materials(), shape }), ({ data }) => markRaw(data))
  }

  /** Asks again, and leaves chosen what is still there. */
  async function refresh(): Promise<void> {
    void refreshTarget?.()
    const answer = await ask()
    if (!answer) return
    const before = new Map([...chosen].map(([{ id }, num]) => [id, num]))
    chosen.clear()
    for (const material of answer.all_bags) {
      const num = Math.min(before.get(material.id) ?? 0, material.num)
      if (num) chosen.set(material, num)
    }
  }

  // Some things can be had so often in a day.
  useNewDay(() => void refresh())

  return reactive({
    state,
    record,
    materials: computed(() => record.value?.all_bags ?? []),
    chosen,
    target,
    count,
    worth,
    word: computed(word),
    isBusy: computed(() => action.state.busy),
    /** In per cent, with two decimals. */
    progress: computed(() => (worth.value && target.value ? ((worth.value / target.value) * 100).toFixed(2) : '0')),
    showRecords: () => phone.pages.open(records()),
    isReached: computed(() => target.value > 0 && worth.value >= target.value),
    times,

    /** Begins anew, with what was chosen in the bag, as far as it helps here, or else with what the servers suggest. */
    async load(): Promise<void> {
      const answer = await ask()
      const { materials } = store.state.bag
      const wanted = Object.keys(materials).length ? materials : undefined
      chosen.clear()
      for (const material of answer?.all_bags ?? []) {
        const num = wanted ? Math.min(wanted[Number(material.id)] ?? 0, material.num, useful(material)) : material.use_num
        if (num > 0) chosen.set(material, num)
      }
    },

    choose(material: AdvanceMaterial, num: number): void {
      // The list may have been renewed while the person was asked how many.
      if (!record.value?.all_bags.includes(material)) return
      if (num) chosen.set(material, num)
      else chosen.delete(material)
    },
    /** The choice may pass the target by less than one piece. */
    objectionTo(material: AdvanceMaterial, num: number): string | undefined {
      const most = useful(material)
      return num > most ? `${word()}进度已超过100%，最多选择${most}个` : undefined
    },

    /** Why the chosen pieces can't be spent. */
    objection(): string | undefined {
      const { first, then } = objections(worth.value, target.value)
      if (first) return first
      if (!count.value) return `请选择${word()}材料`
      if (then) return then
      if (record.value?.none_msg) return record.value.none_msg
      if (!target.value || worth.value < target.value) return '材料不足,请抽赏'
      return count.value > MOST_MATERIALS ? `一次性最多选择${MOST_MATERIALS}个${word()}材料` : undefined
    },
    choice: (): Choice => ({
      pieces: [...chosen].flatMap(([{ uuids }, num]) => uuids.slice(0, num)),
      num: times.value,
      total: inYuan(times.value * target.value),
    }),

    /** Spends what was chosen with what `asked` sends, and gives what became of that as far as the person knows. */
    async exchange({ pieces, total }: Choice, asked: PreparedRequest<{ num: number }>): Promise<'done' | 'refused' | 'unknown'> {
      let isRefused = false
      const onRefused = () => {
        isRefused = true
        void refresh()
      }
      const answer = await action.send({ ...asked, total, shape: { num: 0 } }, { mask: '', onRefused })
      if (!answer) return isRefused ? 'refused' : 'unknown'
      state.result = { num: answer.data.num, spent: pieces.length }
      chosen.clear()
      store.commit('bag/MATERIALS_MUT', {})
      return 'done'
    },
  })
}

export type Advancement = ReturnType<typeof useAdvancement>
