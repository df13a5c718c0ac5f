/*
 * Goes through a person's orders and claims in the mall and the market, and asks for whatever
 * undoing they offer: cancelling, refunds, and sending goods back. The domain functions decide
 * from the pages what is possible. One pass takes only the steps open now, so a claim that has to
 * be decided first is sent back in a later pass, and callers repeat this with decisions and time
 * in between.
 */
import { is } from '../../src/domain/flags'
import { inYuan, toCents } from '../../src/domain/money/money'
import { marketClaimActions, marketClaimStates, type MarketClaimEntry } from '../../src/domain/sales/market-claim'
import { isReturnable, marketActions, marketClaim, marketStates, type MarketOrder } from '../../src/domain/sales/market-order'
import { ownClaimActions, ownClaimChoices, ownClaimTypes, type ReturnedOrder } from '../../src/domain/sales/own-claim'
import { buyerActions, claimable, type OwnOrder } from '../../src/domain/sales/own-order'
import { wayBack } from './buyers'
import type { Life } from './life'

/** Cancels and gives back whatever the lists of the mall offer. */
async function returnFromMall(life: Life): Promise<void> {
  const { sees, taps } = life
  for (const order of (await sees('new_order.list')) as OwnOrder[]) {
    const { id } = order
    if (buyerActions(order).includes('cancel')) await taps('order.cancel', { id }, { method: 'GET' })
    // Read after the cancelling, so it can show what that did, while `order` stays as the list
    // gave it.
    const { detail }: { detail: ReturnedOrder } = await sees('order.detail', { id })
    if (claimable(order) === 'order' && is(detail.cancel_status, 0))
      await taps('order.cancel', { id, cause: '不想要了' }, { method: 'POST' })
    for (const line of claimable(order) === 'line' ? detail.detail : []) {
      // An exchange would bring goods instead of money.
      const way = ownClaimChoices(line).find(({ type }) => type !== ownClaimTypes.exchange)
      // Some are content with a little less.
      const less = life.oneIn(3) && !is(line.is_whole) ? 1 : 0
      // Reckoned in cents: 12.50 becomes 1250, less 1 is 1249, so 12.49 is asked for. A price of 0
      // stays 0 instead of falling to -1.
      const refund_price = inYuan(Math.max(0, toCents(line.refund_price_text ?? 0) - less))
      const form = { id, detail_id: line.id, cause: '不想要了', refund_price }
      if (way && !line.obstacle)
        await taps('order.refund', { ...form, type: is(line.is_whole) ? way.type : ownClaimTypes.return })
    }
    // These claims come from the detail read above, before this pass asked for refunds.
    for (const claim of detail.refund_list)
      if (ownClaimActions(claim).includes('send')) await taps('order.refund_express', wayBack(life, claim.id))
  }
}

/** The same in the market. */
async function returnFromMarket(life: Life): Promise<void> {
  const { sees, taps } = life
  const { unpaid, paid, sent } = marketStates
  for (const status of [unpaid, paid, sent])
    for (const order of (await sees('vexo_shopping_market.shop_list', { status })).data as MarketOrder[]) {
      const actions = marketActions(order)
      if (actions.includes('cancel')) await taps('vexo_shopping_market.order_cancel', { id: order.id })
      if (!actions.includes('claim')) continue
      // The endpoint calls the scale `refund_type`, so it is taken out and sent under that name;
      // the rest goes along unchanged.
      const { scaleType: refund_type, ...claim } = marketClaim(order as any, order.detail, order.detail.filter(isReturnable))
      await taps('vexo_shopping_market.refund_apply', { ...claim, refund_type, apply_refund_reason: '不想要了' })
    }
  // Listed after the claims above were made, so that those are looked at in the same pass. What
  // can be sent is judged by each claim's detail.
  for (const status of [marketClaimStates.asked, marketClaimStates.agreed])
    for (const { id } of (await sees('vexo_shopping_market.refund_list', { status })).data as MarketClaimEntry[])
      if (marketClaimActions(await sees('vexo_shopping_market.refund_detail', { id })).includes('send'))
        await taps('vexo_shopping_market.refund_express', wayBack(life, id))
}

export const returnWhatCanBe = async (life: Life): Promise<void> => {
  await returnFromMall(life)
  await returnFromMarket(life)
}
