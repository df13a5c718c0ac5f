import { reactive } from 'vue'
import { api } from '@/core/api'
import { request } from '@/core/request'
import { token } from '@/core/token'
import { codes, type ApiResponse } from '@/domain/api-response'
import { GONE } from '@/domain/market-goods'
import type { PartnerArea, PartnerLine } from '@/domain/partner-goods'
import { tell, type ActionOptions } from './action'
import { askDefaultAddress, consigneeOf, type Consignee } from './consignee'
import { useLatest } from './latest'

/** What the partner says about an address and the goods that go there. */
export interface AreaCheck {
  addressInfo: PartnerArea
  totalFreight: number | string
  token?: string
  need_pay?: number | string | boolean
}

export interface PartnerDelivery {
  /** The person's default address; null when there is none, undefined until that is known. */
  consignee: Consignee | null | undefined
  /** The partner's answer for exactly this address; nothing until it is there. */
  area: AreaCheck | undefined
  /** The partner does not bring the goods there. */
  refused: boolean
  /** Nor anywhere else: they aren't sold any more. */
  isGone: boolean
  /** Asks for the default address, then whether the goods can be brought there. */
  locate(lines: Pick<PartnerLine, 'sku_id' | 'sku_num'>[]): Promise<void>
}

export interface DeliveryOptions extends Pick<ActionOptions, 'refusal'> {
  /** The person has no address yet. */
  onNone?(): void
  /** Orders whose goods wait for an address. The person may have named it before. */
  orders?(): (number | string)[]
}

/** Where goods of the partner go. A lost answer changes nothing: whoever needs the area asks again. */
export function usePartnerDelivery({ refusal, onNone, orders }: DeliveryOptions = {}): PartnerDelivery {
  const latest = useLatest()
  /** What the area was asked for. */
  let asked = ''

  async function ask(sent: Promise<ApiResponse>): Promise<ApiResponse | undefined> {
    const answer = await latest(sent).catch(() => undefined)
    if (answer && answer.code !== codes.ok) tell(answer.msg, refusal)
    return answer
  }

  async function findConsignee() {
    const answer = await ask(askDefaultAddress(orders?.()))
    if (answer?.code !== codes.ok) return
    delivery.consignee = consigneeOf(answer.address)
    if (!delivery.consignee) onNone?.()
  }

  async function checkArea(lines: Pick<PartnerLine, 'sku_id' | 'sku_num'>[]) {
    const data = {
      addressDetailStr: delivery.consignee?.address,
      sku_info: JSON.stringify(lines.map(({ sku_id, sku_num }) => ({ sku_id, sku_num }))),
    }
    if (asked !== JSON.stringify(data)) Object.assign(delivery, { area: undefined, refused: false, isGone: false })
    asked = JSON.stringify(data)
    if (!delivery.consignee) return
    const answer = await ask(request({ url: api.jd.change_area, method: 'POST', data }))
    if (!answer) return
    delivery.refused = answer.code !== codes.ok
    delivery.isGone = String(answer.msg).endsWith(GONE)
    delivery.area = delivery.refused ? undefined : answer.data
  }

  const delivery: PartnerDelivery = reactive({
    consignee: undefined,
    area: undefined,
    refused: false,
    isGone: false,
    async locate(lines) {
      if (!token.get()) return void Object.assign(delivery, { consignee: undefined, area: undefined, refused: false })
      await findConsignee()
      await checkArea(lines)
    },
  })
  return delivery
}
