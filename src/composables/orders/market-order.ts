import { tell, useAction } from '@/composables/asking/action'
import { api } from '@/core/asking/api'
import { ask } from '@/core/dialogs'
import type { ApiResponse } from '@/domain/api-response'
import { isRestLater, isRestOver, type MarketProgress } from '@/domain/sales/market-order'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'

type Id = number | string

/**
 * What can be done with an order of the market, wherever it is shown. Gives the answer once the order has changed.
 * Where it is refused, the order was changed elsewhere: `showAnew` shows how it stands now.
 */
export function useMarketOrder() {
  const action = useAction()

  return {
    action,
    async cancelOrder(id: Id, showAnew: () => unknown): Promise<ApiResponse | undefined> {
      const content = '取消后订单无法恢复，是否确认取消'
      const buttons = { cancelText: '暂不取消', confirmText: '确认取消' }
      const { confirm } = await phone.feedback.showModal({ title: '订单取消', content, ...buttons })
      if (!confirm) return undefined
      const asked = { url: api.vexo_shopping_market.order_cancel, data: { id } }
      const answer = await action.send(asked, { mask: '申请中', onRefused: showAnew })
      if (answer) tell(answer.msg)
      return answer
    },
    async confirmReceived(id: Id, showAnew: () => unknown): Promise<ApiResponse | undefined> {
      const { confirm } = await ask('是否确认收货', { title: '提示' })
      if (!confirm) return undefined
      const asked = { url: api.vexo_shopping_market.received, method: 'POST', data: { id } } as const
      return action.send(asked, { mask: '确认收货中', onRefused: showAnew })
    },
    /** Opens the checkout for an unpaid order, as soon as there is something to pay. */
    payAgainOrder(payId: Id, order: MarketProgress): void {
      if (isRestLater(order, serverNow())) tell(`尾款将于${order.start_time}开始支付`, 'dialog')
      else if (isRestOver(order)) tell('尾款支付已结束，定金不予退还', 'dialog')
      else void phone.pages.open('/plugins/jingdong/vexo-shopping-order/vexo-shopping-order', { type: 'again', payId })
    },
  }
}
