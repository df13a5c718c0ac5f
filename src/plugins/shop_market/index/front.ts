import { computed, reactive } from 'vue'
import { useRecord } from '@/composables/asking/record'
import { advances, type AdvanceNews, type AdvanceTile } from '@/composables/finding/advances'
import { useFinder } from '@/composables/finding/finder'
import { onReturn } from '@/composables/page/on-return'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { isSameId } from '@/domain/flags'
import { offerLists } from '@/domain/goods/advancement'
import { anyPrice, type GoodsFilter } from '@/domain/goods/goods-filter'

export interface AdvanceCategory {
  id: number | string
  name: string
  /** 2: rights that come as cards. */
  type?: number | string
  children?: AdvanceCategory[]
}

type Limits = Partial<Pick<GoodsFilter, 'lowest' | 'highest' | 'direction'>>

/** What the shop front offers for prizes: flash sales with a list below them, or one of its categories. */
export function useShopFront() {
  const config = useRecord<AdvanceCategory[]>({ refusal: 'silent' })
  const state = reactive({
    /** The chosen category, and one inside it; none while the flash sales are shown. */
    firstId: '' as number | string,
    isClassifyId: 0 as number | string,
    /** Which offers the servers list: 1 for those that can be had now. */
    status: '1',
    priceRange: [] as AdvanceNews['priceRange'],
    /** A word beside the flash sales. */
    secContent: '',
    limitNum: 0,
    page_count: 1,
  })

  const hear = ({ priceRange, content }: AdvanceNews) => {
    state.priceRange = priceRange ?? []
    state.secContent = content ?? ''
  }
  const sales = useFinder<AdvanceTile>(
    advances(() => ({ flag: offerLists.flashSales, cats_id: 0, status: state.status }), hear),
    { refusal: 'silent' },
  )
  const goods = useFinder<AdvanceTile>(
    advances(
      ({ tab, category }) => ({ flag: tab, cats_id: category, status: state.status }),
      (news) => {
        hear(news)
        state.limitNum = Number(news.buyNumberLimit) || 0
        state.page_count = Number(news.pagination.page_count)
      },
    ),
    { mask: '加载中', refusal: 'silent' },
  )

  const inSales = computed(() => state.firstId === '')
  // A sale may have ended, and somebody may have had the last piece.
  onReturn(() => {
    for (const { list } of inSales.value ? [sales, goods] : [goods]) if (list.ready && !list.loading) void list.refresh()
  })
  const category = computed(() => config.value?.find(({ id }) => isSameId(id, state.firstId)))

  function show(): void {
    state.limitNum = 0
    if (inSales.value) {
      const { lowest, highest, direction } = goods.filter
      void sales.find({ lowest, highest, direction })
      void goods.find({ tab: offerLists.below, category: 0 })
    } else void goods.find({ tab: offerLists.category, category: state.isClassifyId || state.firstId })
  }

  return reactive({
    state,
    config,
    sales,
    goods,
    inSales,
    category,

    async load(): Promise<void> {
      const shape = { list: [] } as const
      const asked = request({ url: api.newHome.advance_config, shape })
      // Categories that are known already may have changed; nobody waits for that.
      const isKnown = config.value !== undefined
      if (isKnown) show()
      if ((await config.take(asked, ({ data }) => data.list)) && !isKnown) show()
    },
    /** A category, or the flash sales where none is named. */
    choose(id: number | string = ''): void {
      Object.assign(state, { firstId: id, isClassifyId: 0 })
      show()
    },
    /** A category inside the chosen one; 0 for all of it. */
    chooseInside(id: number | string): void {
      Object.assign(state, { isClassifyId: id, status: '1' })
      show()
    },
    /** Prices and their order go with every list that is asked for later. */
    limit(limits: Limits): void {
      state.limitNum = 0
      void goods.find(limits)
    },
    reset: (): void => void goods.find({ ...anyPrice, direction: '' }),
  })
}

export type ShopFront = ReturnType<typeof useShopFront>
