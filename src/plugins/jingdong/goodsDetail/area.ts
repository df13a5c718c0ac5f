import { reactive } from 'vue'
import { useLatest } from '@/composables/asking/latest'
import type { PartnerDelivery } from '@/composables/orders/partner-delivery'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import type { SentTo } from '@/domain/answers'
import { codes } from '@/domain/api-response'

export interface GoodsInArea {
  /** HTML: when the goods would arrive. */
  predictContent: string
  predict(sku: string): Promise<void>
  /** Which of these goods can't be had there; the first is the one that is looked at. Nothing while that isn't known. */
  findMissing(skus: string[]): Promise<string[] | undefined>
}

type Area = Omit<SentTo<'jd.check_area_time'>, 'sku_id'>

/** What the partner says about goods in the area that they would go to. */
export function useGoodsInArea(delivery: PartnerDelivery): GoodsInArea {
  const life = useLife()
  const [latestPrediction, latestLimits] = [useLatest(), useLatest()]

  /** An answer that does not come changes nothing on the page. */
  async function ask<T>(latest: ReturnType<typeof useLatest>, about: (there: Area) => PreparedRequest<T>) {
    if (!delivery.area) return undefined
    const { provinceId, cityId, countyId, townId = 0 } = delivery.area.addressInfo
    const there = { province_id: provinceId, city_id: cityId, county_id: countyId, town_id: townId }
    const answer = await latest(life.need(about(there)))
    return answer.code === codes.ok ? answer.data : undefined
  }

  const area: GoodsInArea = reactive({
    predictContent: '',
    async predict(sku) {
      area.predictContent = ''
      const data = await ask(latestPrediction, (there) =>
        prepared({ url: api.jd.check_area_time, data: { sku_id: sku, ...there } }),
      )
      if (data) area.predictContent = data.PredictContent ?? ''
    },
    async findMissing(skus) {
      const limits = await ask(latestLimits, (there) => {
        const data = { sku_id: skus.join(), sku_choose_id: skus[0], ...there }
        return prepared({ url: api.jd.check_area_limit_list, data })
      })
      if (!Array.isArray(limits)) return undefined
      return limits.filter(({ is_sell, in_stock }) => !is_sell || !in_stock).map(({ sku_id }) => String(sku_id))
    },
  })
  return area
}
