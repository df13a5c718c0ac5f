import { refuse } from '../refusal'
import type { Goods, GoodsStyle } from './goods'

export interface CartLine {
  id: number
  goodsId: number
  styleId: number
  count: number
}

/** What people have put aside in one shop. */
export function createCarts() {
  const carts = new Map<number, CartLine[]>()
  let lastId = 0

  const of = (userId: number): CartLine[] => {
    const lines = carts.get(userId) ?? []
    carts.set(userId, lines)
    return lines
  }

  return {
    of,
    /** In the order in which they were put aside, the newest first. Style 0 is the only one of a goods without attributes. */
    add(userId: number, { id: goodsId, styles, limit, withdrawn }: Goods, styleId: number, count: number): void {
      const style = styleId ? styles.find(({ id }) => id === styleId) : styles.length === 1 ? styles[0] : undefined
      if (!style) refuse('请选择规格')
      if (withdrawn) refuse('商品已下架')
      const line = of(userId).find((entry) => entry.styleId === style.id)
      const wanted = (line?.count ?? 0) + count
      if (count < 1 || wanted > style.stock) refuse('库存不足')
      if (limit && wanted > limit) refuse(`每人限购${limit}件`)
      if (line) line.count = wanted
      else of(userId).unshift({ id: ++lastId, goodsId, styleId: style.id, count })
    },
    /** What the cart holds from now on. Lines that stay keep their numbers. */
    replace(userId: number, wanted: { goods: Goods; style: GoodsStyle; count: number }[]): void {
      const known = of(userId)
      const lines = wanted.map(({ goods, style, count }) => {
        const line = known.find(({ styleId }) => styleId === style.id)
        return { id: line?.id ?? ++lastId, goodsId: goods.id, styleId: style.id, count }
      })
      carts.set(userId, lines)
    },
  }
}
