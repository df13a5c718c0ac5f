import { MOST_MATERIALS } from '@/domain/goods/advancement'
import type { PackOrderItem } from '@/domain/parcels/pack-order'

/** One prize of a series in the bag. */
export interface BagItem {
  goods_id: number
  series_id: number
  name: string
  cover_pic: string
  kinds: string
  kinds_name: string
  num: number
  /** 1 once it has been released for shipping. */
  can_delivery: number | string
  sell_begin_time: string
  recycle_price: number
  /** Digits; 4, 5 or 6 allow advancement. */
  limit_type: string
  isLock: number
}

/** How many pieces of which prize are chosen, by goods. */
export type Selection = Record<number, number>

export const chosen = (items: readonly BagItem[], selection: Selection): BagItem[] =>
  items.filter(({ goods_id }) => selection[goods_id] > 0)

export const totalOf = (selection: Selection): number => Object.values(selection).reduce((sum, num) => sum + num, 0)

/** As many as anything can be done with at one time. Locked prizes stay out. */
export function everything(items: readonly BagItem[]): Selection {
  const selection: Selection = {}
  let room = MOST_MATERIALS
  for (const { goods_id, isLock, num } of items) {
    const taken = Number(isLock) ? 0 : Math.min(num, room)
    if (taken > 0) selection[goods_id] = taken
    room -= taken
  }
  return selection
}

export const isEverything = (items: readonly BagItem[], selection: Selection): boolean =>
  totalOf(selection) > 0 && Object.entries(everything(items)).every(([goods, num]) => selection[Number(goods)] === num)

/** What of a choice can still be had. */
export const remaining = (items: readonly BagItem[], selection: Selection): Selection =>
  Object.fromEntries(
    chosen(items, selection)
      .filter(({ isLock }) => !Number(isLock))
      .map(({ goods_id, num }) => [goods_id, Math.min(num, selection[goods_id])]),
  )

export const mayAdvance = ({ limit_type }: BagItem): boolean => /[456]/.test(limit_type ?? '')

export const packItems = (items: readonly BagItem[], selection: Selection, series_name: string): PackOrderItem[] =>
  chosen(items, selection).map(({ series_id, goods_id, kinds_name, cover_pic, name }) => ({
    series_id,
    num: selection[goods_id],
    goods_id,
    kinds_name,
    series_name,
    cover_pic,
    name,
  }))
