import { toCents } from '../money/money'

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
  card_rule: { name: string }[] | null
  detail_data: AdvanceVariant[]
}

/** What an advancement brings, by the numbers of the servers. */
export const advanceTypes = { goods: 1, coupon: 2, partner: 4, cardNotes: 5, redPacket: 6, cards: 7, packGoods: 8 } as const
export type AdvanceType = (typeof advanceTypes)[keyof typeof advanceTypes]

/** What each tab of the records shows. */
export const recordTabs: Record<string, number[]> = {
  1: [advanceTypes.goods, advanceTypes.partner],
  2: [advanceTypes.coupon, advanceTypes.redPacket],
  7: [advanceTypes.cards],
  8: [advanceTypes.packGoods],
}

/** The lists of what pieces can be turned into. */
export const offerLists = { category: 1, flashSales: 2, below: 3 } as const

/** What is spent at one time. */
export const MOST_MATERIALS = 2000

/** How many pieces still help towards a target; `missing` in cents. */
export const mostUseful = (missing: number, { cost_price }: Pick<AdvanceMaterial, 'cost_price'>): number =>
  Math.max(0, Math.ceil(missing / toCents(cost_price)) || 0)

/** One variant of an offer: of a card, or of a goods. */
export interface AdvanceSpec {
  id: number | string
  card_id?: number | string
  card_name?: string
  /** Names the variant of a card; that of a goods is its `id`. */
  detail_id?: number | string
  goods_id?: number | string
  goods_name?: string
  /** The grade that it has in the bag. */
  goods_kind?: string
  cover_pic: string
  price: number | string
  original_price: number | string
  stock: number | string
}

/** Something that pieces can be turned into, as lists show it. */
export interface AdvanceItem {
  id: number | string
  name: string
  thumb: string
  type: number | string
  /** Of a partner's goods, and in a flash sale. */
  price?: number | string
  min_price?: number | string
  original_price?: number | string
  exchange_num: number | string
  stock?: number | string
  is_sale_out?: number | string
  /** The page of the list that it came with. */
  current_page?: number | string
  detail_data?: { goods_id: number | string }[]
  card_list?: AdvanceSpec[]
  goods_list?: AdvanceSpec[]
}

/** What somebody pays for in place of giving pieces, as it travels to the checkout. */
export interface ShipmentGoods {
  advance_id: number | string
  detail_id: number | string
  cover_pic: string
  goods_name: string
  goods_kind: string
  goods_price: number | string
}

/** Better cards and goods are made of others; everything else is advanced to. */
export const isSynthesized = (type: unknown): boolean =>
  [advanceTypes.cards, advanceTypes.packGoods].some((own) => own === Number(type))
