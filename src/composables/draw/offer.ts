import { tell } from '@/composables/asking/action'
import { ask } from '@/core/dialogs'
import type { DrawCount } from '@/domain/draws/draw'
import { plays } from '@/domain/draws/series'
import type { Box } from './box'
import { NOT_ENOUGH } from './purchase'

const FAIR = 'vexo购致力于为玩家提供公平公正的抽赏环境！该箱目前暂不开放'

/** How many draws of a box somebody can have at once. `waits` says why they have to wait for their turn. */
export function createOffer(box: Box, waits: () => string) {
  function hasPlaces(): boolean {
    const playId = Number(box.series_data?.play_id)
    return playId === plays.places || playId === plays.flipCards
  }

  /** Whoever has no draws of their own can buy what others haven't bought before. Where places are chosen, all that are free can be. */
  function remaining(owned: number): number {
    return owned || hasPlaces() ? box.cardRemain : (box.state.currentBoxesData?.sale_remain ?? 0)
  }

  return {
    remaining,

    /** Draws that were bought earlier are opened in any number, others only as the box offers them. */
    offered(count: number): number {
      const { btnNumChecked, state } = box
      const left = remaining(0)
      const takesAll = count >= left && Number(state.currentBoxesData?.can_buy_all) === 1
      if (hasPlaces() || takesAll) return Math.min(count, left)
      return Math.max(0, ...btnNumChecked.filter((one) => one <= count && one <= left))
    },

    /** Whether this count can't be drawn of this box; the person is told why. */
    refuses(count: DrawCount, hasPlaces: boolean): boolean {
      const canBuyAll = Number(box.state.currentBoxesData?.can_buy_all ?? 0)
      if (count === 'all' && !canBuyAll && !hasPlaces) void ask(`${FAIR}全收权限！`, { confirmText: '收到' })
      else if (count !== 'all' && !hasPlaces && !box.btnNumChecked.includes(count))
        void ask(`${FAIR}岚×${count}按钮！`, { confirmText: '收到' })
      else if (waits()) tell(waits())
      else if (box.cardRemain <= 0 || (count !== 'all' && count > box.cardRemain)) tell(NOT_ENOUGH)
      else return false
      return true
    },
  }
}
