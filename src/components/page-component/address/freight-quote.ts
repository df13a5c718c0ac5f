import { api } from '@/core/api'
import { request } from '@/core/request'
import type { AddressPickPayload, PackQuote } from '@/domain/freight'
import { phone } from '@/kit'

/** What the page that wants an address hands to the picker. */
export interface FreightListener {
  /** From now on the old address and its freight no longer count. */
  addressPicked(id: number): void
  acceptDataFromOpenedPage(payload: AddressPickPayload): void
}

async function ask(options: Parameters<typeof request>[0]) {
  const answer = await request(options)
  if (answer.code !== 0) throw answer
  return answer
}

/**
 * Asks what it costs to send the prizes of a pack order to an address. The picker is gone by then, so the answer goes to its
 * opener; a refusal is told to the person.
 */
export async function quoteFreight(
  id: number,
  { packOrder, detail }: { packOrder: object[]; detail: object[] },
  listener: FreightListener,
): Promise<void> {
  listener.addressPicked(id)
  try {
    const { get_delivery_detail, pack_order } = api.blind_box
    const prizes = detail.length
      ? detail
      : (await ask({ url: get_delivery_detail, method: 'POST', data: { pack_order: JSON.stringify(packOrder) } })).data
    const quote = await ask({ url: pack_order, data: { address_id: id, pack_order: JSON.stringify(prizes) } })
    const { address, express_price, needPay, token, freePostage, express_config } = quote as unknown as PackQuote
    listener.acceptDataFromOpenedPage({
      address,
      express_price,
      needPay,
      payToken: token,
      freePostage,
      addressId: id,
      isNeedDeliverMoney: express_config,
    })
  } catch (failure) {
    phone.feedback.showToast({ title: (failure as { msg: string }).msg })
  }
}
