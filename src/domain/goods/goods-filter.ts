export type Direction = '' | 'up' | 'down'

/** Everything that limits and orders a list of goods. A change of any of it starts the list anew. */
export interface GoodsFilter {
  words: string
  category: number | string
  /** The chosen entry of the sort bar, and its direction. */
  tab: number
  direction: Direction
  /** The price range as it was typed; an empty text is no limit. */
  lowest: string
  highest: string
}

export const everything: GoodsFilter = { words: '', category: '', tab: 1, direction: '', lowest: '', highest: '' }
export const anyPrice = { lowest: '', highest: '' } satisfies Partial<GoodsFilter>

/** An entry of the sort bar. */
export interface SortTab {
  id: number
  name: string
  /** The direction of the first tap, and that of the next one. */
  directions?: readonly [Direction, Direction]
  /** Opens the price range in place of ordering anything. */
  isRange?: boolean
  /** A range limits the list, which stays in the order of the tab before. */
  keepsOrder?: boolean
}

/** What a tap on an entry of the sort bar makes of the filter. */
export function afterTap({ id, directions }: SortTab, filter: GoodsFilter): Pick<GoodsFilter, 'tab' | 'direction'> {
  const [first, second] = directions ?? ['', '']
  return { tab: id, direction: filter.tab === id && filter.direction === first ? second : first }
}

/** Why a price range can't be searched, in words for the person; empty when it can. */
export function rangeFault({ lowest, highest }: Pick<GoodsFilter, 'lowest' | 'highest'>): string {
  if (![lowest, highest].every((price) => /^\d*$/.test(price))) return '请输入正整数'
  return Number(lowest) > Number(highest) ? '最高价不可小于最低价' : ''
}
