import { reactive } from 'vue'
import { tell, type ActionOptions } from '@/composables/asking/action'
import { useRenewed } from '@/composables/asking/renewed'
import { api } from '@/core/asking/api'
import { json } from '@/core/asking/qs'
import { request } from '@/core/asking/request'
import { token } from '@/core/logins/token'
import { codes, type ApiResponse } from '@/domain/api-response'
import { GONE } from '@/domain/goods/market-goods'
import type { PartnerArea, PartnerLine } from '@/domain/goods/partner-goods'
import { askDefaultAddress, consigneeOf, type Consignee } from './consignee'

/** What the partner says about an address and the goods that go there. */
export interface AreaCheck {
  addressInfo: PartnerArea
  totalFreight: number | string
  token?: string
  need_pay: number | string | boolean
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
  /** No answer has come since the last question: another address may have been chosen than the one that is shown. */
  isLost: boolean
  /** Asks for the default address, then whether the goods can be brought there. */
  locate(lines: Pick<PartnerLine, 'sku_id' | 'sku_num'>[]): Promise<void>
  /** Waits until that is known, for one more try where it got lost. */
  settle(): Promise<void>
}

export interface DeliveryOptions extends Pick<ActionOptions, 'refusal'> {
  /** The person has no address yet. */
  onNone?(): void
  /** Orders whose goods wait for an address. The person may have named it before. */
  orders?(): (number | string)[]
}

/** Where goods of the partner go. */
export function usePartnerDelivery({ refusal, onNone, orders }: DeliveryOptions = {}): PartnerDelivery {
  const locating = useRenewed()
  /** What the area was asked for. */
  let asked = ''

  function take({ code, msg }: ApiResponse): boolean {
    if (code !== codes.ok) tell(msg, refusal)
    return code === codes.ok
  }

  async function findConsignee(isCurrent: () => boolean) {
    const answer = await askDefaultAddress(orders?.())
    if (!isCurrent() || !take(answer)) return
    delivery.consignee = consigneeOf(answer.address)
    if (!delivery.consignee) onNone?.()
  }

  async function checkArea(lines: Pick<PartnerLine, 'sku_id' | 'sku_num'>[], isCurrent: () => boolean) {
    const data = {
      addressDetailStr: delivery.consignee?.address,
      sku_info: json(lines.map(({ sku_id, sku_num }) => ({ sku_id, sku_num }))),
    }
    if (asked !== JSON.stringify(data)) Object.assign(delivery, { area: undefined, refused: false, isGone: false })
    asked = JSON.stringify(data)
    if (!delivery.consignee) return
    const answer = await request({ url: api.jd.change_area, method: 'POST', data })
    if (!isCurrent()) return
    delivery.refused = !take(answer)
    delivery.isGone = String(answer.msg).endsWith(GONE)
    delivery.area = delivery.refused ? undefined : answer.data
  }

  const delivery: PartnerDelivery = reactive({
    consignee: undefined,
    area: undefined,
    refused: false,
    isGone: false,
    get isLost() {
      return locating.state.isLost
    },
    settle: locating.settle,
    locate: (lines) =>
      locating.run(async (isCurrent) => {
        if (!token.get()) return void Object.assign(delivery, { consignee: undefined, area: undefined, refused: false })
        await findConsignee(isCurrent)
        if (isCurrent()) await checkArea(lines, isCurrent)
      }),
  })
  return delivery
}
