export interface Shop {
  mch_id: number
  name: string
  /** 1 open, 2 closed. */
  is_open: 1 | 2
  /** When a closed shop opens again, in words. */
  auto_open_text: string
}

const open = (mch_id: number, name: string): Shop => ({ mch_id, name, is_open: 1, auto_open_text: '' })

/** The mall itself, number 0, and the merchants in it. */
export function createShops() {
  const shops = [open(0, '商城'), open(11, '云朵兔旗舰店'), open(12, '星际猫局官方店')]
  return {
    all: shops,
    /** The mall always comes first. */
    statusOf: (merchants: number[]): Shop[] => [shops[0], ...shops.slice(1).filter(({ mch_id }) => merchants.includes(mch_id))],
  }
}
