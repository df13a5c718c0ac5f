/*
 * Holds the state of the market's home and loads it in steps: the categories first, then the
 * brands and the recommended goods of the first one. Banners load beside them and hold nothing up.
 * Choosing another category empties brands and goods and loads both again under a mask.
 */
import { reactive } from 'vue'
import { usePagedList } from '@/composables/asking/paged-list'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import { obtain, request, type RequestFailure } from '@/core/asking/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import type { Banner, Category, Ip, Recommendation } from '@/domain/goods/market'
import { phone } from '@/kit'

const PAGE_SIZE = 10

/** The market's categories, the brands of the chosen one and what is recommended in it. */
export function useMarketHome() {
  const life = useLife()
  const goods = usePagedList<Recommendation, number>(async (page, id) => {
    const { data } = await obtain({
      url: api.vexo_shopping_market.recommend,
      data: { page, limit: String(PAGE_SIZE), id, from: 'home' },
    })
    // Only an empty page ends the list: after one with 3 rows of 10, another is still asked for.
    return { rows: data.data, last: data.data.length === 0 }
  })

  async function masked(work: Promise<unknown>): Promise<void> {
    const lower = phone.feedback.showLoading({ title: '加载中', mask: true })
    await life.keep(work)
    lower()
  }

  /** The answer's data; a refusal is told. */
  async function ask<T>(asked: PreparedRequest<T>): Promise<T | undefined> {
    // A failure becomes an ordinary value, so the `masked` wait in `load` gets as far as `lower`
    // after a refusal too.
    const answer: ApiResponse<T> | RequestFailure = await request(asked).catch((failure: RequestFailure) => failure)
    if ('code' in answer && answer.code === codes.ok) return answer.data
    phone.feedback.showToast({ title: answer.msg, mask: true })
    return undefined
  }

  const home = reactive({
    cateList: [] as Category[],
    /** The category that is shown. */
    firstId: undefined as number | undefined,
    ipList: [] as Ip[],
    urls: [] as Banner[],
    goods,
    /** The market did not open; `load` tries again. */
    failed: false,

    async load() {
      void home.loadBanners()
      await masked(
        ask<Category[]>(prepared({ url: api.vexo_shopping_market.cate, shape: [{ id: 0 }] })).then((categories) => {
          home.cateList = categories ?? []
          // An empty list is no failure, since `[]` is truthy; only the undefined of a refusal
          // sets this.
          home.failed = !categories
        }),
      )
      home.firstId = home.cateList[0]?.id
      if (home.firstId !== undefined) await home.loadCategory(home.firstId)
    },
    async loadBanners() {
      const answer = await life.need({ url: api.question.homeBanner, data: { pageShow: 'newHome' } })
      if (answer.code === codes.ok) home.urls = answer.data?.blind_box_banner_list ?? []
    },
    async loadCategory(id: number) {
      home.ipList = []
      goods.clear()
      // Not waited for: the promise, and with it the mask of `choose`, follows the goods alone.
      void home.loadBrands(id)
      await goods.reload(id)
    },
    async loadBrands(id: number) {
      const { code, msg, data } = await life.need({ url: api.vexo_shopping_market.ip, data: { cate_id: id }, shape: [{}] })
      // Brands of a category left meanwhile are dropped: choose 3, then 5, and the late answer for
      // 3 finds `firstId` at 5.
      if (code !== codes.ok) phone.feedback.showToast({ title: msg, mask: true })
      else if (id === home.firstId) home.ipList = data
    },
    choose(id: number) {
      // `loadBrands` compares its answer with this and would drop the new brands if it still held
      // the old id.
      home.firstId = id
      phone.pages.scrollTo(0)
      void masked(home.loadCategory(id))
    },
    more() {
      void goods.more()
    },
  })
  return home
}
