interface FlashSaleGoods {
  goods_id: number | string
  goods_name: string
  price: number | string
  /** The servers' dates; "2099" stands for a sale without an end. */
  limit_buy_begin_at: string
  limit_buy_end_at: string
}

/** A goods of the flash sale, in its list. */
export interface FlashSaleItem extends FlashSaleGoods {
  cover_pic: string
}

/** The same on its own page. */
export interface FlashSaleDetail extends FlashSaleGoods {
  cover_pic: { pic_url: string }[]
  stock: number | string
  limit_num: number | string
  /** HTML. */
  detail: string
}
