import type { createStock, Pieces } from '../goods/stock'
import { refuse } from '../refusal'
import { newSecret } from '../secrets'

/** A print that stands for a goods. Whoever scans it first can have that. */
export interface Voucher {
  code: string
  /** What the print itself says: nobody has it who hasn't seen the print. */
  print: string
  /** Proves that the print was scanned and the code not guessed. */
  token: string
  /** Set aside when it was printed. */
  piece: Pieces
}

interface Parts {
  stock: ReturnType<typeof createStock>
  byStyle(id: number): Pieces | undefined
}

/** What the app reads of it in its link. */
const states = { open: 0, taken: 1 }
const NOBODY = 0
const prints = [{ code: 'LIPIN-2026', styleId: 5_001_000 }]

/** Names what lies aside for whoever scans it. */
export const winName = ({ code }: Pick<Voucher, 'code'>): string => `voucher/${code}`

export function createVouchers({ stock, byStyle }: Parts) {
  const vouchers = prints.map(({ code, styleId }): Voucher => {
    const piece = byStyle(styleId) ?? refuse('商品不存在')
    const voucher = { code, print: newSecret(), token: newSecret(), piece }
    stock.setAside(winName(voucher), NOBODY, voucher.piece)
    return voucher
  })
  return {
    all: vouchers,
    /** Where the print leads now: to its goods, and whether that is still there. */
    pageOf({ code, token, piece: { goods, style, count: goods_num } }: Voucher) {
      const exchange = stock.isAside(winName({ code })) ? states.open : states.taken
      return { path: 'pages/goods/goods', data: { id: goods.id, exchange, attr: [], goods_num, attr_id: style.id, code, token } }
    },
    find: (code: unknown, token: unknown): Voucher | undefined =>
      vouchers.find((voucher) => voucher.code === code && voucher.token === token),
  }
}
