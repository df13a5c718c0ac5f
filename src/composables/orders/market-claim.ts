import { reactive } from 'vue'
import type { Flag } from '@/domain/flags'
import { isReturnable, type MarketOrderGoods } from '@/domain/sales/market-order'
import { onPage } from '@/kit/page-hooks'

/** A goods in the sheet, and whether it is meant. */
export interface ClaimedGoods extends MarketOrderGoods {
  isSelected?: boolean
  canSelected?: boolean
}

const closed = {
  openShow: false,
  id: '' as number | string,
  status: '' as Flag,
  refundWay: '1' as Flag,
  selectedScale: [] as ClaimedGoods[],
}

/** The sheet in which somebody chooses what of an order they want to give back: `modal-bottom` shows it. */
export function useMarketClaim() {
  const state = reactive({ ...closed })
  onPage('hide', () => void Object.assign(state, closed))

  return {
    state,
    /** Everything that can be given back is chosen at first. `refundWay` 2: only what is offered here, not the whole order. */
    open(order: { id: number | string; status: Flag }, offered: readonly MarketOrderGoods[], refundWay: Flag = '1'): void {
      const selectedScale = offered.map((goods) => ({
        ...goods,
        isSelected: isReturnable(goods),
        canSelected: isReturnable(goods),
      }))
      Object.assign(state, { openShow: true, id: order.id, status: order.status, refundWay, selectedScale })
    },
    changeSelected(id: number | string): void {
      for (const goods of state.selectedScale) if (goods.id === id) goods.isSelected = !goods.isSelected
    },
    hidepreview: () => void (state.openShow = false),
  }
}
