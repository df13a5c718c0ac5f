import { computed, reactive, watch } from 'vue'
import { tell } from '@/composables/asking/action'
import type { Draw } from '@/composables/draw'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import type { Endpoint } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import type { DrawCount } from '@/domain/draws/draw'
import { plays } from '@/domain/draws/series'
import { randomPlaces } from '@/domain/random-places'

export interface Place {
  /** Counted from 1. */
  number: number
  free: boolean
  /** The tier that was drawn there. */
  tier?: string
}

/** What the two plays with places call their records, and how they read them. */
interface PlaceKind<Data = unknown> {
  url: Endpoint<Data, unknown, { series_id: string; box_id: number | '' }>
  read(data: Data): Place[]
  /** Comes when somebody has drawn. */
  news: 'holes' | 'cards'
  tooMany: string
  none: string
}

const placeKind = <Data>(kind: PlaceKind<Data>): PlaceKind => kind

const kinds: Record<number, PlaceKind | undefined> = {
  [plays.places]: placeKind({
    url: api.blind_box.dong_dong_record,
    read: ({ sort }) => Object.values(sort).map((value, index) => ({ number: index + 1, free: Number(value) !== 0 })),
    news: 'holes',
    tooMany: '不能超过洞洞的总数~',
    none: '位置不能为空~',
  }),
  [plays.flipCards]: placeKind({
    url: api.new_integral.round_log,
    read: ({ award_pool }) =>
      award_pool.map((card) => ({
        number: Number(card.sort),
        free: Number(card.sold_out_flag) === 1,
        tier: card.lottery_user_bag_goods_alias,
      })),
    news: 'cards',
    tooMany: '不能超过翻翻的总数~',
    none: '请选择你的位置',
  }),
}

/** The places of a box, and those that the person chooses to draw. */
export function usePlaces(draw: Draw) {
  const life = useLife()
  const state = reactive({
    places: [] as Place[],
    chosen: new Set<number>(),
    /** The places are shown by themselves, to choose from. */
    choosing: false,
    /** They could not be had. */
    failed: false,
  })
  const kind = computed(() => kinds[Number(draw.box.series_data?.play_id)])
  const free = computed(() => state.places.filter((place) => place.free).map(({ number }) => number))

  /** What somebody else has drawn meanwhile is no longer chosen, nor is anything once a new round has begun. */
  const take = (places: Place[]) => {
    const before = free.value.length
    state.places = places
    if (free.value.length > before && free.value.length === places.length) state.chosen.clear()
    for (const number of state.chosen) if (!free.value.includes(number)) state.chosen.delete(number)
  }

  async function load(): Promise<void> {
    if (!kind.value) return
    const data = { series_id: draw.query.series_id, box_id: draw.box.state.number }
    state.failed = false
    const answer = await life.keep(request({ url: kind.value.url, data })).catch(() => undefined)
    if (data.box_id !== draw.box.state.number) return
    state.failed = answer?.code !== codes.ok
    if (answer?.code === codes.ok) take(kind.value.read(answer.data))
    else if (answer) void inform(answer.msg, { confirmText: '收到' })
  }

  for (const { news, read } of Object.values(kinds) as PlaceKind[]) {
    life.own(
      draw.hear(news, (pushed) => {
        if (kind.value?.news !== news) return
        take(read(pushed))
        // The last card was turned, and a new round has begun.
        if (free.value.length > draw.box.cardRemain) void draw.renew()
      }),
    )
  }
  watch(() => draw.box.state.answer, load)
  watch(
    () => draw.box.state.number,
    () => state.chosen.clear(),
  )

  /** The sheet asks money for places that are gone. */
  const isTooLate = computed(() => {
    const { isDrawing, state: sheet } = draw.purchase
    const waits = sheet.buyModalVisible && !sheet.isPayAgain && !isDrawing
    return waits && sheet.sort_arr.some((number) => !state.chosen.has(number))
  })
  watch(isTooLate, (late) => {
    if (!late) return
    draw.purchase.closeBuyModal()
    tell('您选的位置已被别人抽走，请重新选择')
    state.choosing = kind.value?.news === 'holes'
  })

  /** Who puts the sheet away begins anew, but for those holes that are still shown to choose from. */
  watch(
    () => draw.purchase.state.buyModalVisible,
    (isOpen) => {
      const isAway = !isOpen && !draw.purchase.isDrawing && !state.choosing
      if (isAway && kind.value?.news === 'holes') state.chosen.clear()
    },
  )

  return reactive({
    state,
    free,
    isKnown: computed(() => state.places.length > 0),
    load,
    /** Opens or closes the places by themselves. */
    show(choosing: boolean): void {
      state.choosing = choosing
    },
    toggle(number: number): void {
      if (free.value.includes(number) && !state.chosen.delete(number)) state.chosen.add(number)
    },
    /** Chooses free places by chance; tells whether there were enough. */
    choose(count: DrawCount): boolean {
      if (count !== 'all' && count > free.value.length) {
        tell(kind.value?.tooMany ?? '')
        return false
      }
      state.chosen = new Set(count === 'all' ? free.value : randomPlaces(free.value, count))
      return true
    },
    reset: () => state.chosen.clear(),
    /** The chosen places in their order; says so when there are none. */
    confirmed(): number[] {
      if (!state.chosen.size) tell(kind.value?.none ?? '')
      return [...state.chosen].sort((one, other) => one - other)
    },
  })
}

export type Places = ReturnType<typeof usePlaces>
