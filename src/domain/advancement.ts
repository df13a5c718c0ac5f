import { toCents } from './money'

/** A kind of prize in the bag that may be spent on an advancement. */
export interface AdvanceMaterial {
  id: number | string
  goods_name: string
  cover_pic: string
  /** Pieces of it. */
  num: number
  /** What one counts for, in yuan. */
  cost_price: number | string
  /** The numbers of the single pieces. */
  uuids: (number | string)[]
  /** Pieces that the servers suggest. */
  use_num: number
}

/** One variant of what an advancement brings. */
export interface AdvanceVariant {
  id: number | string
  goods_id: number | string
  cover_pic: string
  goods_name: string
  /** 0 when there are none left. */
  stock: number | string
  /** Advancements allowed in a day; -1 without a limit. */
  day_limit: number | string
  /** Advancements made today. */
  recharge_count: number | string
  type: number | string
}

export interface AdvanceDetail {
  type: number | string
  /** For reference; what counts comes with the materials. */
  price: number | string
  thumb: string
  name: string
  card_rule?: { name: string }[] | null
  detail_data: AdvanceVariant[]
}

/** What an advancement brings, where pages treat it in a way of its own. */
export const advanceTypes = { partner: 4, cardNotes: 5, redPacket: 6, cards: 7, packGoods: 8 } as const

/** What is spent at one time. */
export const MOST_MATERIALS = 2000

/** How many pieces still help towards a target; `missing` in cents. */
export const mostUseful = (missing: number, { cost_price }: Pick<AdvanceMaterial, 'cost_price'>): number =>
  Math.max(0, Math.ceil(missing / toCents(cost_price)) || 0)
