import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import { BY_TALKING, limitInWords, type Goods, type GoodsStyle } from './goods'

export interface CartLine {
  id: number
  goods: Goods
  style: GoodsStyle
  count: number
}

/** What people have put aside in one shop. Whichever phone changes it, there is one cart. */
export function createCarts() {
  const carts = new Map<number, CartLine[]>()
  let lastId = 0

  const of = (userId: number): CartLine[] => {
    const lines = carts.get(userId) ?? []
    carts.set(userId, lines)
    return lines
  }

  function check(goods: Goods, style: GoodsStyle, count: number): void {
    const { least, limit, withdrawn, negotiable } = goods
    if (withdrawn) refuse('商品已下架')
    if (negotiable) refuse(BY_TALKING)
    if (!Number.isInteger(count) || count < 1) refuse('请选择商品数量')
    if (count < least) refuse(`该商品${least}件起购`)
    if (count > style.stock) refuse('库存不足')
    if (limit && count > limit) refuse(limitInWords(goods))
  }

  return {
    of,
    count: (userId: number): number => of(userId).reduce((sum, { count }) => sum + count, 0),
    /** The newest lies on top, and is never less than can be ordered. Style 0 is the only one of a goods without attributes. */
    add(userId: number, goods: Goods, styleId: number, more: number): void {
      const { styles, least } = goods
      const style = styleId ? styles.find(({ id }) => id === styleId) : styles.length === 1 ? styles[0] : undefined
      if (!style) refuse('请选择规格')
      const line = of(userId).find((entry) => entry.style === style)
      const count = Math.max(least, (line?.count ?? 0) + more)
      check(goods, style, count)
      if (line) line.count = count
      else of(userId).unshift({ id: ++lastId, goods, style, count })
    },
    /** `count` is worked out from the present one. Gives the line as it is now. */
    change(userId: number, id: number, count: (present: number) => number): CartLine {
      const line = of(userId).find((entry) => entry.id === id) ?? refuse('该商品已不在购物车')
      const { goods, style, count: present } = line
      const wanted = count(present)
      // The merchant may have begun to sell more at once.
      const possible = wanted > present ? Math.max(wanted, goods.least) : wanted
      // Fewer can be had of what has become scarce, too.
      if (possible > present || possible < goods.least || !Number.isInteger(possible)) check(goods, style, possible)
      line.count = possible
      return line
    },
    /** Of a goods that lies there; what has been taken out elsewhere meanwhile stays out. */
    setStyle(userId: number, styleId: number, count: number): void {
      const line = of(userId).find(({ style }) => style.id === styleId)
      if (line) line.count = Math.max(line.goods.least, count)
    },
    /** Some pieces of a style have been got in another way. */
    takeOut(userId: number, style: GoodsStyle, count: number): void {
      const line = of(userId).find((entry) => entry.style === style)
      if (!line) return
      line.count -= count
      this.remove(userId, (entry) => entry === line && line.count < line.goods.least)
    },
    forget: ({ id }: Account): void => void carts.delete(id),
    remove(userId: number, fits: (line: CartLine) => boolean): void {
      const lines = of(userId)
      lines.splice(0, lines.length, ...lines.filter((line) => !fits(line)))
    },
  }
}
