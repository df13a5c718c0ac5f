import { DAY, HOUR, MINUTE, SECOND } from '../../src/domain/dates'
import { beansFor } from '../world/draws/bag'
import type { Prize } from '../world/draws/prizes'
import type { World } from '../world/index'
import { stores } from '../world/parcels/places'
import type { ClaimKind } from '../world/sales/claims'
import type { Order, Wish } from '../world/sales/order'

type Shelf = 'mall' | 'market' | 'partner' | 'cards'

interface Past extends Partial<Wish> {
  ago: number
  from: Shelf
  /** Places on the shelf. */
  goods: number[]
  unpaid?: boolean
  /** What the collector wanted back for it, a day later. */
  back?: Exclude<ClaimKind, 'refund'>
}

/** What the collector has ordered lately: something in every state, and one parcel that is about to leave. */
const past = ({ addresses, accounts }: World): Past[] => {
  const [{ id }] = accounts.all
  const near = addresses.of(id, { type: 1 }).find(addresses.isInRange)
  return [
    { ago: 20 * DAY, from: 'cards', goods: [0], address: undefined },
    { ago: 19 * DAY, from: 'market', goods: [15], back: 'return' },
    { ago: 18 * DAY, from: 'partner', goods: [17], back: 'exchange' },
    { ago: 16 * DAY, from: 'mall', goods: [4, 6] },
    { ago: 15 * DAY, from: 'market', goods: [3] },
    { ago: 14 * DAY, from: 'partner', goods: [5] },
    { ago: 3 * DAY, from: 'mall', goods: [8, 10, 13, 15, 16] },
    { ago: 2 * DAY, from: 'market', goods: [6, 8] },
    { ago: 2 * DAY, from: 'partner', goods: [8, 10] },
    { ago: DAY, from: 'mall', goods: [18], store: stores[0], address: undefined },
    { ago: 20 * HOUR, from: 'market', goods: [14] },
    { ago: 6 * HOUR, from: 'cards', goods: [1], address: undefined },
    { ago: 6 * MINUTE, from: 'mall', goods: [20], unpaid: true },
    { ago: 5 * MINUTE, from: 'market', goods: [10], unpaid: true },
    { ago: 3 * MINUTE, from: 'mall', goods: [21], address: near },
    { ago: MINUTE, from: 'market', goods: [11] },
    // Before the shop opened: whoever orders from now on finds a gift with their first order.
    { ago: SECOND, from: 'mall', goods: [23] },
  ]
}

function order(world: World, { from, goods: places, unpaid, back, ...wish }: Past): Order {
  const { accounts, addresses, advancements, bank, sales } = world
  const [person] = accounts.all
  const shelf = from === 'cards' ? advancements.cards : world.goods[from].goods
  const pieces = places.map((place) => {
    const found = shelf[place]
    return { goods: found, style: found.styles.find(({ stock }) => stock > 1) ?? found.styles[0], count: found.least }
  })
  const made = sales.order(person, { seller: from, pieces, address: addresses.defaultOf(person.id), outside: true, ...wish })
  if (!unpaid) bank.pay(sales.bill(made))
  if (back) world.agenda.at(world.now() + DAY, () => giveBack(world, made, back))
  return made
}

function giveBack({ agenda, claims, now }: World, order: Order, kind: ClaimKind): void {
  const claim = claims.ask(order, order.lines, { kind, reason: '收到时有划痕' })
  const way = { carrier: '云鹿速运', no: 'YL20260001', mobile: order.person.mobile }
  agenda.at(now() + HOUR, () => claims.sendBack(claim, way))
  // People of the shop saw to it: what is believed without them in a month has an end.
  agenda.at(now() + HOUR + MINUTE, () => claims.takeBack(claim))
}

/** Good prizes that became something from the partner's shelf, which waits to be sent out. */
function advance({ accounts, advancements, goods, lottery, now }: World, place: number): void {
  const [person] = accounts.all
  const [series] = lottery.series
  const target = advancements.find(goods.partner.goods[place].styles[0].id)
  const prize = series.prizes.find(({ tier }) => tier === 'A') as Prize
  const num = Math.ceil(target.worth / beansFor(prize))
  lottery.bag.put({ person, series, won: [{ prize, num }], at: now() })
  const pieces = lottery.bag.lying(person.id).slice(-num)
  advancements.advance(
    person,
    target,
    pieces.map(({ id }) => id),
  )
}

function sendPrize({ accounts, addresses, lottery, now }: World): void {
  const [person] = accounts.all
  const { bag, shipments } = lottery
  const piece = bag.lying(person.id).find((one) => one.series.releasedAt <= now() && !bag.isLocked(one))
  const address = addresses.defaultOf(person.id)
  if (!piece || !address) return
  const form = { wanted: bag.wanted([piece]), address, coupon: 0, remark: '' }
  shipments.request(person, form, { token: shipments.token(person), shown: shipments.price(person, form).price })
}

/** Fills the collector's lists, as if the shop had been open before. */
export function orderEarlier(world: World): void {
  for (const wish of past(world)) world.agenda.at(world.now() - wish.ago, () => void order(world, wish))
  world.agenda.at(world.now() - 2 * DAY, () => sendPrize(world))
  for (const place of [13, 15]) world.agenda.at(world.now() - 5 * HOUR, () => advance(world, place))
}
