import { computed, reactive } from 'vue'
import { useLife } from '@/composables/life'
import type { Draw } from '@/composables/draw'
import { api } from '@/core/api'
import { request } from '@/core/request'
import type { DrawCount } from '@/domain/draw'
import { randomPlaces } from '@/domain/places'
import { phone } from '@/kit'

export interface Place {
  /** Counted from 1. */
  number: number
  free: boolean
  /** The tier that was drawn there. */
  tier?: string
}

/** What the two plays with places call their records, and how they read them. */
export interface PlaceKind {
  url: string
  read(data: any): Place[]
  /** Pushed when somebody has drawn. */
  push: string
  tooMany: string
  none: string
}

export const holes: PlaceKind = {
  url: api.blind_box.dong_dong_record,
  read: ({ sort }) =>
    Object.values(sort as Record<string, number>).map((value, index) => ({ number: index + 1, free: Number(value) !== 0 })),
  push: 'dongDongDetail',
  tooMany: '不能超过洞洞的总数~',
  none: '位置不能为空~',
}

export const cards: PlaceKind = {
  url: api.new_integral.round_log,
  read: ({ award_pool }) =>
    award_pool.map((card: Record<string, any>) => ({
      number: Number(card.sort),
      free: Number(card.sold_out_flag) === 1,
      tier: card.lottery_user_bag_goods_alias,
    })),
  push: 'roundLog',
  tooMany: '不能超过翻翻的总数~',
  none: '请选择你的位置',
}

/** The places of a box, and those that the person chooses to draw. */
export function usePlaces(draw: Draw, kind: PlaceKind) {
  const life = useLife()
  const state = reactive({ places: [] as Place[], chosen: new Set<number>() })
  const free = computed(() => state.places.filter((place) => place.free).map(({ number }) => number))

  const take = (data: unknown) => {
    state.places = kind.read(data)
    for (const number of state.chosen) if (!free.value.includes(number)) state.chosen.delete(number)
  }

  life.own(
    draw.listen(({ cmd, data }) => {
      const pushed = cmd === 'BOX' && data?.type === kind.push ? (data[kind.push] ?? data.round_log) : undefined
      if (pushed?.code === 0) take(pushed.data)
    }),
  )

  return reactive({
    state,
    free,
    async load(): Promise<void> {
      const data = { series_id: draw.query.series_id, box_id: draw.box.state.order }
      const answer = await life.keep(request({ url: kind.url, data })).catch(() => undefined)
      if (answer?.code === 0) take(answer.data)
    },
    toggle(number: number): void {
      if (!free.value.includes(number)) return
      if (!state.chosen.delete(number)) state.chosen.add(number)
    },
    /** Chooses free places by chance; tells whether there were enough. */
    choose(count: DrawCount): boolean {
      if (count !== 'all' && count > free.value.length) {
        phone.feedback.showToast({ title: kind.tooMany })
        return false
      }
      state.chosen = new Set(count === 'all' ? free.value : randomPlaces(free.value, count))
      return true
    },
    reset: () => state.chosen.clear(),
    /** The chosen places in their order; says so when there are none. */
    confirmed(): number[] {
      if (!state.chosen.size) phone.feedback.showToast({ title: kind.none })
      return [...state.chosen].sort((one, other) => one - other)
    },
  })
}

export type Places = ReturnType<typeof usePlaces>
