import { newSecret } from './secrets'

/** A print that stands for a goods. Whoever scans it first can have that. */
export interface Voucher {
  code: string
  /** What the print itself says: nobody has it who hasn't seen the print. */
  print: string
  /** Proves that the print was scanned and the code not guessed. */
  token: string
  goodsId: number
  styleId: number
  count: number
}

const NOT_TAKEN = 0

export function createVouchers() {
  const vouchers: Voucher[] = [
    { code: 'LIPIN-2026', print: newSecret(), token: newSecret(), goodsId: 5001, styleId: 5_001_000, count: 1 },
  ]
  return {
    all: vouchers,
    /** Where the print leads: to its goods. */
    pageOf: ({ code, token, goodsId: id, styleId: attr_id, count: goods_num }: Voucher) => ({
      path: 'pages/goods/goods',
      data: { id, exchange: NOT_TAKEN, attr: [], goods_num, attr_id, code, token },
    }),
    find: (code: unknown, token: unknown): Voucher | undefined =>
      vouchers.find((voucher) => voucher.code === code && voucher.token === token),
  }
}
