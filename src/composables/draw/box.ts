import { computed, markRaw, reactive, watch } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { NO_ANSWER, request, type NoAnswer } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import { SECOND } from '@/domain/dates'
import { follow, type PushedBox } from '@/domain/draws/box-news'
import type { BlindBox, BoxAnswer, PrizeTier } from '@/domain/draws/draw'
import { saleStates } from '@/domain/draws/series'
import { inShape, type Shape } from '@/domain/shape'
import { phone } from '@/kit'
import { expecting } from '@/kit/blank-pages'
import { serverNow } from '@/kit/clock'
import { usePage } from '@/kit/page-hooks'
import { askBox } from './ask-box'

export interface BoxOptions {
  series_id: () => number | string
  /** Without one the servers choose the box. */
  box_id: () => number | string
  /** The first box has been asked for already. */
  ahead?: Promise<ApiResponse>
  /** A box that is refused can be asked for again; otherwise it leads back. */
  staysWhenRefused?: boolean
  /** After every good answer, before the screen shows it. */
  onLoaded?(answer: BoxAnswer): void | Promise<void>
  /** The box that was asked for is gone, and another one is shown in its place. */
  onReplaced?(gone: number | string): void
  /** Shows another state of the box once that gives nothing away. */
  whenSeen(show: () => void): void
}

const markGuaranteed = (list: PrizeTier[] = []): PrizeTier[] => list.map((entry) => ({ ...entry, kinds: 'Safty', safty: true }))

/** A box that can't be shown counts as no answer. */
export const boxIn = (answer: ApiResponse): ApiResponse & BoxAnswer => {
  if (answer.code === codes.ok && !inShape(answer, boxShape)) throw NO_ANSWER
  return answer as ApiResponse & BoxAnswer
}
const boxShape: Shape<BoxAnswer> = { series_data: { name: '' }, currentBoxesData: { box_id: 0, bind_kinds: [] } }

/** A box may hold thousands of prizes: they are only ever replaced as a whole. */
const withPlainPrizes = (box: BlindBox): BlindBox => ({ ...box, bind_kinds: markRaw(box.bind_kinds) })

/** The box on display: loaded from the servers, kept up to date by the live channel. */
export function useBox({ series_id, box_id, ahead, staysWhenRefused, onLoaded, onReplaced, whenSeen }: BoxOptions) {
  const life = useLife()
  const page = usePage()
  let latest = 0
  /** Which of them is on display. */
  let shown = 0
  /** The box that was asked for last, also while it is on its way. */
  let target: number | string = ''

  const state = reactive({
    /** The last answer as a whole; empty until there is one. */
    answer: undefined as BoxAnswer | undefined,
    /** The last question for a box was not answered. */
    failed: false,
    /** Why, in the servers' words; empty when the answer was lost. */
    refusal: '',
    currentBoxesData: undefined as BlindBox | undefined,
    /** The number of the box on display. */
    number: '' as number | '',
    gua_list: [] as PrizeTier[],
    empty_list: [] as PrizeTier[],
    /** The guarantee counter. */
    maxClick: 0,
    gua_yu: undefined as unknown,
    /** Whoever has a guaranteed prize can get it once more. */
    bd_cz: false,
    /** When the series leaves the shelf, in milliseconds since 1970; 0 for never. */
    closesAt: 0,
  })

  const series_data = computed(() => state.answer?.series_data)
  const cardRemain = computed(() => state.currentBoxesData?.cardRemain ?? 0)
  const total = computed(() => state.currentBoxesData?.total ?? 0)
  const need_queue = computed(() => Boolean(Number(state.currentBoxesData?.need_queue)))
  const emptyCarNum = computed(() => Number((state.answer?.user_empty_info || undefined)?.chou ?? 0))
  const btnNumChecked = computed(() => (state.answer?.btnNumChecked ?? []).map(Number))

  /** In this order: what an empty car still needs, guaranteed prizes, the box's own. */
  const previews = computed<PrizeTier[]>(() => [
    ...state.empty_list.map((entry) => ({ ...entry, empty: true, emptyRemain: Number(entry.gua_num) - emptyCarNum.value })),
    ...state.gua_list,
    ...(state.currentBoxesData?.bind_kinds ?? []),
  ])

  /** The live channel may have told of later draws while the answer was on its way. */
  const isLate = ({ filling, taken }: BlindBox) =>
    filling === state.currentBoxesData?.filling && taken < state.currentBoxesData.taken

  function apply(answer: BoxAnswer): void {
    state.answer = answer
    if (!isLate(answer.currentBoxesData)) state.currentBoxesData = withPlainPrizes(answer.currentBoxesData)
    target = state.number = Number(answer.currentBoxesData.box_id)
    state.gua_list = markGuaranteed(answer.gua_list)
    if (answer.empty_list?.length) state.empty_list = answer.empty_list
    state.maxClick = Number(answer.max_gua_num ?? 0)
    state.gua_yu = answer.gua_yu
    const { is_close, end_timestamp } = answer.series_data
    state.closesAt = Number(is_close) === 1 ? serverNow() + Math.max(0, Number(end_timestamp)) * SECOND : 0
  }

  /**
   * Loads a box, the one on display unless another is named. What is on display and loaded again without being asked to
   * (`bySelf`) is tried until it is there, or somebody wants another one.
   */
  async function load(wanted: number | string = target || box_id(), bySelf = false): Promise<boolean> {
    const mine = ++latest
    target = wanted
    state.failed = false
    const ask = async () => {
      const box = state.currentBoxesData
      const known = Number(wanted) === box?.box_id ? box : undefined
      const answer = await askBox(series_id(), wanted, { known })
      const sent = answer.currentBoxesData
      const followed = known && sent && 'left' in sent && { currentBoxesData: follow(known, sent) }
      return boxIn({ ...answer, ...followed })
    }
    const once = () => {
      const first = ahead ? ahead.then(boxIn) : ask()
      return state.answer ? first : expecting(first, page)
    }
    const asked =
      bySelf && state.answer
        ? life.untilThere(async (): Promise<Partial<ApiResponse>> => (mine === latest ? ask() : {}))
        : life.keep(once())
    ahead = undefined
    const answer = await asked.catch((failure): Partial<ApiResponse> => failure)
    if (mine !== latest) return false
    if (answer.code === codes.ok) {
      const found = answer as ApiResponse & BoxAnswer
      await onLoaded?.(found)
      const show = () => {
        if (mine < shown) return
        shown = mine
        apply(found)
        // Some links name box 0, and leave the choice to the servers.
        if (Number(wanted) && Number(wanted) !== state.number) onReplaced?.(wanted)
      }
      if (state.answer) await new Promise<void>((resolve) => whenSeen(() => resolve(show())))
      else show()
    }
    const leads = answer.code === codes.refused && !staysWhenRefused
    state.failed = answer.code !== codes.ok && !leads
    state.refusal = answer.code === codes.refused ? (answer.msg ?? '') : ''
    if (state.failed && (state.answer || answer.code)) {
      target = state.number
      tell(answer.msg ?? '')
    }
    if (leads) {
      // The prizes of a last draw come first.
      if (state.answer) await new Promise<void>(whenSeen)
      if (mine !== latest) return false
      phone.feedback.hideLoading()
      await life.keep(inform(answer.msg ?? '', { confirmText: '收到' }))
      phone.pages.back()
    }
    return answer.code === codes.ok
  }

  /** Whether a pushed state is one of the box on display, and no older than what is known. */
  const isNews = ({ code, currentBoxesData: pushed }: PushedBox): boolean => {
    if (code !== codes.ok || !pushed || Number(pushed.box_id) !== state.number) return false
    // Only somebody who fills it up puts prizes back.
    return pushed.cardRemain <= cardRemain.value || pushed.filling > (state.currentBoxesData?.filling ?? 0)
  }

  return reactive({
    state,
    series_data,
    cardRemain,
    total,
    need_queue,
    emptyCarNum,
    btnNumChecked,
    previews,
    load,
    /** Once the first box is there, or has failed to come. */
    arrival: () =>
      new Promise<void>((resolve) => {
        watch(
          () => Boolean(state.answer) || state.failed,
          (settled) => settled && resolve(),
          { immediate: true },
        )
      }),
    /** Shows none until the next one has come. */
    clear(): void {
      shown = ++latest
      target = state.number = ''
      state.answer = state.currentBoxesData = undefined
    },

    /** Why nothing more of the series is sold; empty while it is. Draws that were bought earlier can still be opened. */
    whyUnsold(): string {
      const series = series_data.value
      const status = Number(series?.status)
      if (status === saleStates.announced) return '该系列还未开售'
      if (status === saleStates.soldOut) return '该系列已售罄'
      if (state.closesAt > 0 && serverNow() >= state.closesAt) return '该系列已下架'
      return series?.opening_hours ? `该系列仅在${series.opening_hours}` : ''
    },

    /** The number of the box before (1) or after (2) this one; says so when there is none. */
    async neighbour(flag: 1 | 2): Promise<number | undefined> {
      const data = { series_id: series_id(), box_id: state.number, flag }
      const asked = request({ url: api.blind_box.find_pre_next_box_id, data })
      const answer = await life.keep(asked).catch((failure: NoAnswer) => failure)
      if (answer.code === codes.ok) return answer.data?.findBoxId
      tell(answer.msg ?? '')
      return undefined
    },

    isNews,
    /** A pushed state of a box; what is late or of another box is dropped. False when only the whole box tells how it stands. */
    update(news: PushedBox): boolean {
      const { code, currentBoxesData, pay_count_total } = news
      const box = state.currentBoxesData
      if (box && currentBoxesData && isNews(news)) {
        const followed = follow(box, currentBoxesData)
        if (followed) state.currentBoxesData = withPlainPrizes(followed)
        return Boolean(followed)
      }
      // Endless series only count their draws.
      if (box && code === codes.ok && !currentBoxesData) box.pay_count_total = pay_count_total
      return true
    },

    /** Pushed guarantee counters: the whole list for one's own draw, only the counts for somebody else's. */
    updateGuarantee(list: PrizeTier[], ownCounter?: number, yu?: unknown, bd_cz?: unknown): void {
      state.bd_cz = Boolean(Number(bd_cz))
      if (ownCounter !== undefined && list.length) {
        state.gua_list = markGuaranteed(list)
        state.maxClick = ownCounter
      } else {
        state.gua_list = state.gua_list.map((entry, index) => {
          const { num = entry.num } = list[index] ?? {}
          // There are more of them again: a new cycle has begun, in which nobody has had one.
          return { ...entry, num, has_one: Number(num) > Number(entry.num) ? 0 : entry.has_one }
        })
      }
      if (yu) state.gua_yu = yu
    },
  })
}

export type Box = ReturnType<typeof useBox>
