import type { World } from '../service/world/index'
import type { Order, Wish } from '../service/world/sales/order'
import { DAY } from '../src/domain/dates'

interface Bought extends Partial<Omit<Wish, 'seller' | 'pieces'>> {
  from?: 'mall' | 'market' | 'partner'
  /** So many kinds of goods, one of each. */
  kinds?: number
  unpaid?: boolean
}

/** The collector orders goods that can be had without further ado, and pays them in Alipay. */
export function buy(world: World, { from = 'mall', kinds = 1, unpaid = false, ...more }: Bought = {}): Order {
  const [person] = world.accounts.all
  const pieces = world.goods[from].goods
    .filter(({ least, limit, preSale, stock, sellsTo }) => least === 1 && !limit && !preSale && !sellsTo && stock > 20)
    .slice(0, kinds)
    .map((goods) => ({ goods, style: goods.styles.find(({ stock }) => stock > 1)!, count: 1 }))
  const address = world.addresses.defaultOf(person.id)
  const order = world.sales.order(person, { seller: from, pieces, address, outside: true, ...more })
  if (!unpaid) world.bank.pay(world.sales.bill(order))
  return order
}

/** The collector has bought a good deal a month ago, and kept it: the shop takes their word when they give something back. */
export function buyEarlier(world: World): void {
  world.agenda.at(world.now() - 30 * DAY, () => void buy(world, { from: 'market', kinds: 20 }))
  world.agenda.catchUp()
}
