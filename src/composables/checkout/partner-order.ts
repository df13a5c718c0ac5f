import { computed, reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { usePartnerDelivery, type DeliveryOptions } from '@/composables/orders/partner-delivery'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { NO_ANSWER } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { PartnerLine } from '@/domain/goods/partner-goods'
import { inYuan, toCents } from '@/domain/money/money'
import { phone } from '@/kit'

const ADDRESS_PICK = '/pages/order-submit/address-pick?sign=jd'

/** What the checkouts for partner goods share: the goods, where they go, and what bringing them costs. */
export function usePartnerOrder({ orders }: Pick<DeliveryOptions, 'orders'> = {}) {
  const life = useLife()
  const latest = useLatest()
  const delivery = usePartnerDelivery({ refusal: 'dialog', orders })
  const state = reactive({
    lines: [] as PartnerLine[],
    /** What is missing for free freight, and from where on it is free; in yuan. */
    prompt: 0 as number | string,
    freightRules: 0 as number | string,
    rules: '',
  })

  /** In cents. */
  const goodsTotal = computed(() =>
    state.lines.reduce((sum, { sellPrice, sku_num }) => sum + (toCents(sellPrice) * Number(sku_num) || 0), 0),
  )
  const count = computed(() => state.lines.reduce((sum, { sku_num }) => sum + (Number(sku_num) || 0), 0))
  /** In cents; unknown until the partner has answered for the present address. */
  const freight = computed(() => (delivery.area ? toCents(delivery.area.totalFreight) : undefined))
  const missing = computed(() => (freight.value && Number(state.prompt) ? state.prompt : ''))

  async function jdFreightPrompt(): Promise<void> {
    const answer = await latest(life.need({ url: api.question.jdFreightPrompt, data: { price: inYuan(goodsTotal.value) } }))
    if (answer.code !== codes.ok) tell(answer.msg)
    else if (answer.data) Object.assign(state, { prompt: answer.data.prompt, freightRules: answer.data.freight })
  }

  return reactive({
    state,
    delivery,
    goodsTotal,
    count,
    freight,
    missing,

    /** Takes the goods, and asks where they go. */
    async show(lines: PartnerLine[]): Promise<void> {
      state.lines = lines
      void jdFreightPrompt()
      await delivery.locate(lines)
    },
    /** Waits until it is known where the goods go, and asks whether those that were taken off sale are back. */
    async complete(): Promise<void> {
      await delivery.settle()
      if (delivery.isLost) return
      const isOpen = !delivery.area && (!delivery.refused || delivery.isGone)
      if (isOpen && delivery.consignee !== null) await delivery.locate(state.lines)
    },
    navigateAddress: () => void phone.pages.open(ADDRESS_PICK),

    /** What both ask for before anything else: a place that the goods can go to, and how many of them. */
    obstacle(): string | true | undefined {
      if (delivery.isLost) return NO_ANSWER.msg
      if (delivery.consignee === null) {
        void phone.pages.open(ADDRESS_PICK)
        return '请选择收货地址！'
      }
      // The person has just been told.
      if (delivery.isGone) return true
      if (!delivery.area) return delivery.refused ? '该地区不支持发货' : NO_ANSWER.msg
      return state.lines.length && state.lines.every(({ sku_num }) => Number(sku_num)) ? undefined : '商品数量不能为空~'
    },
    /** The goods cost freight because something is missing. */
    freightQuestion: (): string | undefined =>
      missing.value === ''
        ? undefined
        : `您当前商品总价为${inYuan(goodsTotal.value)}元，未满${state.freightRules}元 \n需支付运费${inYuan(freight.value ?? 0)}元，请确认支付`,

    /** Where the goods go, as orders tell it. */
    receiver: computed(() => {
      const { area, consignee } = delivery
      const { provinceId, cityId, countyId, townId } = area?.addressInfo ?? { provinceId: '', cityId: '', countyId: '' }
      return {
        province_id: provinceId,
        city_id: cityId,
        county_id: countyId,
        town_id: townId || 0,
        consignee_address: consignee?.address ?? '',
        consignee_name: consignee?.name ?? '',
        consignee_mobile: consignee?.phone ?? '',
      }
    }),
  })
}

export type PartnerOrder = ReturnType<typeof usePartnerOrder>
