/*
 * Turns wished pieces into order lines, with prices, names and promised coupons settled at the
 * moment of the call. Quotes and orders both go through it, so they price goods alike.
 */
import type { Env } from '../env'
import { memberPrice, styleName } from '../goods/goods'
import type { Pieces } from '../goods/stock'
import type { Account } from '../people/accounts'
import type { createCoupons } from './coupons'
import { comingWith } from './goods-coupons'
import type { Line, Seller, Wish } from './order'

/** Mall and market sell the same goods, out of one cart, and everybody there is a member. */
const sharing: readonly Seller[] = ['mall', 'market']

/** In cents, for one. */
function priceOfOne(person: Account, seller: Seller, { goods, style, inSale }: Pieces): number {
  // A flash price goes before the member price. A piece marked inSale whose goods have no
  // flashSale falls through to the usual price.
  if (inSale && goods.flashSale) return goods.flashSale.price
  return sharing.includes(seller) ? memberPrice(goods, style, person) : style.price
}

/** The goods as an order names them. */
export const createLines =
  ({ now }: Env, coupons: ReturnType<typeof createCoupons>) =>
  (person: Account, { seller, pieces, given }: Pick<Wish, 'seller' | 'pieces' | 'given'>): Line[] =>
    pieces.map((wanted, index) => {
      const { goods, style, count, inSale } = wanted
      // Given goods cost 0, and saved is set to 0 too, or the whole price would pass for a
      // member's saving. Otherwise 200_000 against a member price of 190_000 saves 10_000.
      const price = given ? 0 : priceOfOne(person, seller, wanted)
      return {
        goods,
        style,
        count,
        inSale,
        id: index + 1,
        name: goods.name,
        options: styleName(goods, style),
        picture: style.picture || goods.cover,
        price,
        points: given ? 0 : style.points,
        saved: given || inSale ? 0 : style.price - price,
        secrets: [],
        coupons: comingWith(coupons, goods, now()),
        preSale: goods.preSale,
      }
    })
