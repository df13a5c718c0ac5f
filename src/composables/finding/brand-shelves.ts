import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { Ip } from '@/domain/goods/market'
import { phone } from '@/kit'
import type { MarketEntry } from './market'

const PORTION = '4'

export interface Shelf {
  id: number | string
  name: string
  goods_list: MarketEntry[]
  /** The page to ask for next, and whether there may be one. */
  page: number
  isMore: boolean
  growing: boolean
}

type ShelfRecord = Pick<Shelf, 'id' | 'name' | 'goods_list'>

/** The brands of a category, and the shelves of the chosen one, each of which grows by itself. */
export function useBrandShelves() {
  const ips = useRecord<Ip[]>()
  const shelves = useRecord<ShelfRecord[]>()
  let chosen: number | string = ''
  let category: number | string = ''
  /** Ends the wait for the first shelves: their answer never arrives once others are asked for. */
  let lower = () => {}

  async function loadShelves(id: number | string) {
    chosen = id
    brands.thirdIp = []
    shelves.value = undefined
    const found = await shelves.take(request({ url: api.vexo_shopping_market.cateGoods, data: { cate_id: id } }))
    if (found) brands.thirdIp = found.map((shelf) => ({ ...shelf, page: 2, isMore: true, growing: false }))
  }

  const brands = reactive({
    ipList: [] as Ip[],
    /** The brand whose tab is marked. */
    current: '' as number | string,
    thirdIp: [] as Shelf[],
    get ready(): boolean {
      return Boolean(shelves.value)
    },
    get failed(): boolean {
      return ips.failed || shelves.failed
    },
    async load(firstId: number | string, ipId: number | string) {
      category = firstId
      chosen = ipId
      lower = phone.feedback.showLoading({ title: '加载中', mask: true })
      const found = await ips.take(request({ url: api.vexo_shopping_market.ip, data: { cate_id: firstId } }))
      if (found) {
        brands.ipList = found
        // A brand that lies elsewhere leaves the first tab marked.
        brands.current = (found.find(({ id }) => String(id) === String(ipId)) ?? found[0])?.id ?? ''
        await loadShelves(ipId)
      }
      lower()
    },
    again: () => (ips.failed ? brands.load(category, chosen) : loadShelves(chosen)),
    choose(id: Ip['id']) {
      lower()
      brands.current = id
      phone.pages.scrollTo(0)
      void loadShelves(id)
    },
    /** Brings the next few goods of a shelf. */
    async grow(shelf: Shelf) {
      if (!shelf.isMore || shelf.growing) return
      shelf.growing = true
      const data = { cate_id: shelf.id, limit: PORTION, page: shelf.page }
      const answer = await request({ url: api.vexo_shopping_market.cateGoodsList, data }).catch(() => undefined)
      shelf.growing = false
      if (answer?.code !== codes.ok) return tell(answer?.msg ?? '')
      const more = answer.data.data
      shelf.isMore = more.length > 0
      shelf.goods_list.push(...more)
      shelf.page++
    },
  })
  return brands
}

export type BrandShelves = ReturnType<typeof useBrandShelves>
