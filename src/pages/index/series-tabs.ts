/*
 * Keeps the tabs of the box-draw home and the paged list of series below them. `load` gets the
 * play types and opens one through `changeTab`, which goes on to `changePlay`, for the endless tab
 * by way of `loadInfiniteTypes`. `changePlay` sets `shelf` and reloads the list for it. While
 * `shelf` is undefined no list is chosen, and `more` then repeats the step before it. `refreshed`
 * is the latest refresh, which `more` waits for.
 */
import { reactive } from 'vue'
import { usePagedList } from '@/composables/asking/paged-list'
import { useLife } from '@/composables/page/life'
import { onReturn } from '@/composables/page/on-return'
import { useSeriesChanges } from '@/composables/series-changes'
import { api } from '@/core/asking/api'
import { obtain, request } from '@/core/asking/request'
import type { BoxSeries } from '@/domain/draws/series'
import { isSameId } from '@/domain/flags'
import { phone } from '@/kit'
import { appIdentity } from '@/siteinfo'
import { store } from '@/store'

type Id = number | string

export interface SubTab {
  id: Id
  name: string
}

export interface PlayTypeTab extends SubTab {
  picUrl: string
  /** While it is selected. */
  bigPicUrl: string
  children?: SubTab[]
}

/** Which series are listed. */
interface Shelf {
  /**
   * The id of the sub-tab; 全部 and 售罄 use that of the play type itself, and the endless 全部 uses
   * '0'.
   */
  boxType: Id
  tab: 'onSale' | 'soldOut'
  infinite: boolean
}

/**
 * Used like a play type's id, so no real play type may have this number, or it would be treated as
 * endless.
 */
export const INFINITE_TAB = 1000
const ALL_INFINITE = '0'
/** The entry "售罄" at the end of a tab's sub-tabs. */
export const SOLD_OUT = 'O10'
const DEFAULT_TAB = '一番赏'
/** Their lists are kept for other pages. */
const KEPT_TYPE = 16
const KEPT = 'aReward'

const everything = (id: Id): SubTab => ({ id, name: '全部' })

/** The play types of the box-draw home, their sub-tabs, and the series of the chosen one. */
export function useSeriesTabs() {
  const life = useLife()

  let shelf: Shelf | undefined
  let refreshed = Promise.resolve()

  const series = usePagedList<BoxSeries, Shelf>(async (page, { boxType, tab, infinite }) => {
    const { appid } = appIdentity
    if (infinite) {
      const { data, template_message } = await obtain({
        url: api.question.infiniteNum,
        data: { page, appid, box_type: boxType },
      })
      tabs.template_message = template_message ?? []
      // An empty page marks the end, not a short one, so the end is found by one request more.
      return { rows: data ?? [], last: !data?.length }
    }
    const { data } = await obtain({ url: api.question.homeSeries, data: { tab, box_type_id: boxType, appid, page } })
    // Here the messages come inside `data`; for the endless series they stand beside it.
    tabs.template_message = data.template_message ?? []
    return { rows: data.series ?? [], last: !data.series?.length }
  })

  // Whoever comes back from a draw finds what is left now.
  onReturn(() => {
    // A list that is still loading gets present rows anyway.
    if (series.ready && !series.loading) refreshed = series.refresh()
  })

  useSeriesChanges(series)

  // Keeps the rows once the step is done. The shelf is looked at after the wait, so the one chosen
  // by then decides.
  async function list(step: () => Promise<void>) {
    await step()
    if (shelf && !shelf.infinite && isSameId(shelf.boxType, KEPT_TYPE) && series.ready)
      phone.storage.set(KEPT, JSON.stringify(series.rows))
  }

  const tabs = reactive({
    tabsNew: [] as PlayTypeTab[],
    /** The tabs are known, even if there are none. */
    isShowLoading: false,
    currentFirstTab: '' as Id,
    playTab: [everything(ALL_INFINITE)] as SubTab[],
    currentPlay: ALL_INFINITE as Id,
    template_message: [] as unknown[],
    series,

    /** Opens the tab that was chosen last, or else the usual one. */
    async load() {
      const answer = await life
        .keep(request({ url: api.question.homePlayType, shape: [{ children: [] }] }))
        .catch(() => undefined)
      // Until a tab is open, the list's flags speak for the play types: a failure here lets `more`
      // call `load` again. Later they belong to the list and are left alone.
      if (tabs.currentFirstTab === '') Object.assign(series, { failed: !answer, ready: Boolean(answer) })
      if (!answer) return
      tabs.tabsNew = Array.isArray(answer.data) ? answer.data : []
      tabs.isShowLoading = true
      if (!tabs.tabsNew.length) return

      const last = store.state.cart.current
      const chosen = tabs.tabsNew.find(({ id, name }) => (last == null ? name === DEFAULT_TAB : isSameId(id, last)))
      // The endless tab is never among the play types, so missing it there is no reason to forget
      // it.
      if (last != null && !chosen && !isSameId(last, INFINITE_TAB)) void store.dispatch('cart/current', null)
      const id = chosen?.id ?? INFINITE_TAB
      // Sub-tabs that the person has chosen meanwhile stay chosen.
      if (!isSameId(id, tabs.currentFirstTab)) tabs.changeTab(id, chosen?.children)
      else if (series.ready || series.loading || series.failed) refreshed = series.refresh()
    },

    isInfinite: () => isSameId(tabs.currentFirstTab, INFINITE_TAB),

    // 全部 carries the play type's own id, so passing that id to `changePlay` selects it.
    changeTab(id: Id, children: SubTab[] = []) {
      void store.dispatch('cart/current', id)
      tabs.currentFirstTab = id
      if (tabs.isInfinite()) return void tabs.loadInfiniteTypes()
      tabs.playTab = [everything(id), ...children]
      tabs.changePlay(id)
    },

    async loadInfiniteTypes() {
      tabs.playTab = [everything(ALL_INFINITE)]
      tabs.currentPlay = ALL_INFINITE
      shelf = undefined
      series.clear()
      const answer = await life.keep(request({ url: api.question.infiniteBoxType, method: 'POST' })).catch(() => undefined)
      // Another tab may have been opened during the wait, and its sub-tabs must not be
      // overwritten.
      if (!tabs.isInfinite()) return
      if (answer) tabs.playTab = [everything(ALL_INFINITE), ...(answer.data ?? [])]
      // Somebody in a hurry has chosen "全部" already.
      if (shelf) return
      // Without an answer `shelf` stays undefined beside the failure, which sends `more` back to
      // this method.
      if (answer) tabs.changePlay(ALL_INFINITE)
      else series.failed = true
    },

    // With play type 5 open, 'O10' lists box type 5 as sold out, while a sub-tab 12 lists box type
    // 12 on sale.
    changePlay(id: Id) {
      const soldOut = id === SOLD_OUT
      const chosen: Shelf = {
        boxType: soldOut ? tabs.currentFirstTab : id,
        tab: soldOut ? 'soldOut' : 'onSale',
        infinite: tabs.isInfinite(),
      }
      shelf = chosen
      tabs.currentPlay = id
      series.clear()
      // The overlay is lowered whether the reload succeeds or fails.
      const lower = life.own(phone.feedback.showLoading({ title: '加载中', mask: true }))
      void list(() => series.reload(chosen).finally(lower))
    },
    async more() {
      if (!shelf) {
        // What comes before the list is missing.
        if (series.failed) await (tabs.isInfinite() ? tabs.loadInfiniteTypes() : tabs.load())
        return
      }
      // A refresh begun on return must end first, or the next page could be added to rows that are
      // about to be replaced.
      await refreshed
      if (!series.loading && (series.failed || !series.finished)) await list(series.more)
    },
  })
  return tabs
}
