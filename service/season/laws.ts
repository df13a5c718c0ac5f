/*
 * Checks the shop's records against each other. `lawsOf` first notes where goods and turnover
 * stand and starts to listen to props, claims, orders, bags and books; then it gives back named
 * checks that compare those notes with the world as it is now. Each check returns what it finds
 * wrong, and an empty list when its law holds. The notes grow while people act, so `lawsOf` has to
 * be called before they begin, and once for a season.
 */
import { localDate } from '../../src/domain/dates'
import { advanceTypes } from '../../src/domain/goods/advancement'
import { cashOutStates } from '../../src/domain/money/cash-out'
import type { Entry, PurseName } from '../world/books'
import { winName as winOnRing } from '../world/campaigns/nine-grids'
import { winName as winOnPrint } from '../world/campaigns/vouchers'
import { beansFor, type Piece, type Taken } from '../world/draws/bag'
import type { Order as DrawOrder } from '../world/draws/orders'
import type { PropCard } from '../world/draws/props'
import type { Pieces } from '../world/goods/stock'
import type { World } from '../world/index'
import { isServed } from '../world/money/pay-accounts'
import { keptOf } from '../world/money/turnover'
import type { Account } from '../world/people/accounts'
import type { Claim } from '../world/sales/claims'
import type { HeldCoupon } from '../world/sales/coupons'
import { isLapsed, paidFor, spendable, type Line, type Order, type Spendable } from '../world/sales/order'
import { worthOf } from '../world/sales/shares'
import type { Season } from './life'

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** Whatever prizes were taken out of bags for, and not put back. */
const usesIn = ({ accounts, journal, lottery }: World): Taken[] =>
  [
    ...lottery.shipments.all.filter(({ state }) => state !== 'closed'),
    ...accounts.all.flatMap((person) => lottery.transfers.of(person)).filter(({ state }) => state !== 'cancelled'),
    ...[...journal.read('advancement'), ...journal.read('synthesis')].map(({ what }) => what),
  ].map(({ taken }) => taken)

/** Whether goods have left their shelf for good: what came back before it was sent or fetched lies there again. */
function isGone({ state, store, doneAt, parcels }: Order, line: Line): boolean {
  const { refund, secrets } = line
  // Without a refund only a closed order gives its goods back to the shelf; an unpaid one that is
  // still open keeps them away.
  if (!refund) return state !== 'closed'
  // A refund at the very moment when a store order was done already counts as one after fetching.
  const wasFetched = store && doneAt !== undefined && refund.at >= doneAt
  // Refunded goods stay away if they were fetched, if their secrets were handed out, or if they
  // went into a parcel.
  return wasFetched || secrets.length > 0 || parcels.some(({ lines }) => lines.includes(line))
}

/** Goods that are on no shelf, by whatever way they left it. Some were sent anew. */
function goodsOut({ accounts, nineGrids, redPackets, sales, stock, vouchers }: World, complaints: Iterable<Claim>): Pieces[] {
  // Three kinds of winnings are brought into one shape, with the name of the win beside the piece,
  // because `isAside` is asked by that name.
  const won = [
    ...accounts.all.flatMap((person) => nineGrids.drawnBy(person)).map((draw) => ({ ...draw, win: winOnRing(draw) })),
    ...accounts.all
      .flatMap((person) => redPackets.packetsOf(person))
      .map((packet) => ({ ...packet, win: redPackets.winName(packet) })),
    ...vouchers.all.map((voucher) => ({ ...voucher, win: winOnPrint(voucher) })),
  ]
  // An exchange that ended in a refund sent nothing anew, so it is left out.
  const exchanged = [...complaints].filter(({ kind, state, refund }) => kind === 'exchange' && state === 'done' && !refund)
  // Lines of an exchange are added to those of the orders, so goods that were sent twice count
  // twice. Wins count only with a piece that was set aside for them.
  return [
    ...sales.all.flatMap((order) => order.lines.filter((line) => isGone(order, line))),
    ...exchanged.flatMap(({ lines }) => lines),
    ...won.flatMap(({ win, piece }) => (piece && stock.isAside(win) ? piece : [])),
  ]
}

/** What orders have kept of a purse, or of money from outside; also what is set aside for those that aren't paid. */
const keptBy = (orders: readonly Order[], name: Spendable | 'money'): number =>
  sum(
    orders.map((order) => {
      // Open payments hold back purse amounts only; money from outside counts once it is paid.
      const aside = order.payments.map(({ state, price }) => (state === 'open' && name !== 'money' ? price[name] : 0))
      // With 500 paid, 200 set aside and 100 refunded, 600 are kept.
      return paidFor(order)[name] + sum(aside) - sum(order.refunds.map(({ amounts }) => amounts[name]))
    }),
  )

/**
 * What always holds, whatever people have done. Each is worked out from other records than those that it checks. Begins with the
 * season, and looks after every step: what each finds wrong is told.
 */
export function lawsOf({ world, people, gone, everOf, delivered, told }: Season): Record<string, () => unknown[]> {
  const { accounts, books, cashOuts, coupons, goods, journal, lottery, payAccounts, redPackets, sales } = world
  // A set, so that a style that lies on two shelves is counted once. Cards are wrapped to look
  // like the other shelves.
  const shelves = new Set(
    [goods.mall, goods.points, goods.market, goods.sale, goods.front, goods.partner, { goods: world.advancements.cards }]
      .flatMap((shelf) => shelf.goods)
      .flatMap(({ styles }) => styles),
  )
  const props: Readonly<PropCard>[] = []
  // Keeps every card from now on; those given before are unknown to the checks.
  lottery.props.onGiven((card) => void props.push(card))
  const held = ({ id }: Account) => props.filter(({ owner }) => owner === id)
  /** Who had what everybody can have once, or once a day. Whoever gives back what they have bought first begins anew. */
  const claims: { by: Account; what: string }[] = []
  // The real function is kept and called by the one that takes its place below, so rewards work as
  // before.
  const { claim } = world.rewards
  world.rewards.claim = (by, grant, ...chosen) => {
    // Called before anything is noted: a claim that throws leaves no trace in `claims`.
    const received = claim(by, grant, ...chosen)
    // The date makes a daily grant a new thing each day, so only a second one on the same day
    // counts as a repetition.
    const what = grant.daily ? `${grant.name} on ${localDate(world.now())}` : grant.name
    if (what !== 'first purchase') claims.push({ by, what })
    return received
  }
  /** Also of those who have left since. */
  const complaints = new Set<Claim>()
  function pieces(): number {
    // Only adds and never removes, so an exchange still counts when its claim has vanished from
    // the world. That works because this runs at every look.
    for (const complaint of world.claims.all()) complaints.add(complaint)
    let onShelves = 0
    for (const { stock } of shelves) onShelves += stock
    // Prizes and money that were turned into goods also take pieces from the shelves, and no order
    // tells of them.
    const turned = [...journal.read('advancement'), ...journal.read('paidAdvancement')].map(({ what }) => what)
    // Stock, goods that are out and goods that were turned into make one sum, which only a
    // delivery may change. Styles from no shelf count as 0.
    return (
      onShelves +
      sum(goodsOut(world, complaints).map(({ style, count }) => (shelves.has(style) ? count : 0))) +
      sum(turned.map(({ target, num }) => (target.kind === advanceTypes.goods ? num : 0)))
    )
  }
  // Must stand after `shelves` and `complaints`, which `pieces` reads.
  const before = pieces()
  // What the turnover held before the season, taken off again when it is compared.
  const past = sum(world.turnover.payments().map(keptOf))
  /** Whoever was given it on its last day has just seen when it ends. */
  const isGift = (coupon: HeldCoupon) => coupons.gifts.some((gift) => gift.coupon === coupon)
  // Remembers every prize ever seen. One that dropped out of all records would otherwise be missed
  // by nobody.
  const prizes = new Set<Piece>()
  /** Orders that were closed while the shop took no money. */
  const unpayable = new Set<Order>()
  // Noted at the moment of closing, because the account may be served again by the time of the
  // check.
  sales.onChange((order) => void (order.state === 'closed' && !isServed(payAccounts, 'app_alipay') && unpayable.add(order)))
  /** Prizes that have paid for an order: what they are worth has come as 岚豆. */
  const paidWith: Taken[] = []
  let last: Taken = { use: 'spent', pieces: [] }
  // Only the latest taking is kept, so the entry that belongs to it must follow before the next
  // one.
  lottery.bag.onTaken((taken) => void (last = taken))
  books.onEntry(({ title, amount }) => {
    // Title and amount must both fit: prizes worth 300 and 200 beans belong to an entry of 500,
    // and no other makes them a payment.
    if (title === '进阶材料抵扣' && amount === sum(last.pieces.map(({ prize }) => beansFor(prize)))) paidWith.push(last)
  })
  /** Paid for member cards: what they bring tells how much. */
  let cards = 0
  books.onEntry(({ order, purse, amount }) => void (cards += purse === 'experience' && order?.startsWith('HK') ? amount : 0))

  return {
    'every purse is the sum of its movements': () =>
      people.flatMap((person) =>
        (Object.entries(person.purse) as [PurseName, number][]).flatMap(([name, held]) => {
          const moved = sum(books.of(person, name).map(({ amount }) => amount))
          // An empty list vanishes in `flatMap`, while a text becomes one finding. A purse below
          // zero is wrong even if its entries add up.
          return moved === held && held >= 0 ? [] : `${person.nickname} has ${held} ${name}, and got ${moved}`
        }),
      ),

    'what purses have given for goods is what the orders have kept': () =>
      people.flatMap((person) => {
        const orders = sales.of(person)
        // Entries may name the order or one of its payments, so both numbers count.
        const numbers = new Set(orders.flatMap(({ no, payments }) => [no, ...payments.map((payment) => payment.no)]))
        return spendable.flatMap((name) => {
          const isFor = ({ order = '', kind }: Entry) => numbers.has(order) && kind !== 'reward'
          // What leaves a purse is negative, hence the minus: entries of -500 and +100 mean that
          // 400 were given. Rewards for an order are not part of its price.
          const given = -sum(books.of(person, name).map((entry) => (isFor(entry) ? entry.amount : 0)))
          const kept = keptBy(orders, name)
          return given === kept ? [] : `${person.nickname} has given ${given} ${name}, and orders have ${kept}`
        })
      }),

    'what purses have given for draws is what they cost': () =>
      people.flatMap((person) => {
        const given = new Map<string, number>()
        for (const { order = '', kind, amount } of spendable.flatMap((name) => books.of(person, name)))
          if (kind === 'purchase') given.set(order, (given.get(order) ?? 0) - amount)
        // Points always come from a purse, the rest only if it wasn't paid outside: 100 points and
        // 900 due cost 1000 from a purse, but 100 otherwise. An order that isn't done costs
        // nothing.
        const costs = ({ state, purse, price }: DrawOrder) =>
          state === 'done' ? price.points + (purse === 'outside' ? 0 : price.due) : 0
        return lottery.orders
          .of(person)
          .filter((order) => (given.get(order.no) ?? 0) !== costs(order))
          .map((order) => `${order.no} costs ${costs(order)}, and got ${given.get(order.no)}`)
      }),

    'whoever wants money for their 岚豆 has one of both': () =>
      cashOuts
        .all()
        .filter(({ person, no, amount, state }) => {
          const moved = books.of(person, 'beans').filter(({ order }) => order === no)
          // A request for 5000 must have moved -5000. Once refused it must come to 0, with the sum
          // taken and given back.
          return sum(moved.map((entry) => entry.amount)) !== (state === cashOutStates.refused ? 0 : -amount)
        })
        .map(({ no }) => no),

    'the bank has what the shop has sold'() {
      // Those who have left are included, since the bank keeps what they paid.
      const draws = [...accounts.all, ...gone].flatMap((person) => lottery.orders.of(person))
      // Four sources of outside money: goods, draws, shipments and member cards. A shipment that
      // closed before any parcel went out brings none.
      const sold =
        keptBy(sales.all, 'money') +
        sum(draws.map(({ state, purse, price }) => (state === 'done' && purse === 'outside' ? price.due : 0))) +
        sum(lottery.shipments.all.map(({ state, money, parcels }) => (state === 'closed' && !parcels.length ? 0 : money))) +
        cards
      const taken = world.bank.taken()
      return taken === sold ? [] : [`${taken} taken for ${sold}`]
    },

    'the merchant reads what people have paid'() {
      const draws = [...accounts.all, ...gone].flatMap((person) => lottery.orders.of(person))
      // Unlike the bank, the merchant counts a draw in full, whatever purse it was paid from.
      const paid =
        sum(draws.map(({ state, price: { points, due } }) => (state === 'done' ? points + due : 0))) +
        // What costs points by itself is no money.
        sum(
          sales.all.map(({ payments, refunds }) => {
            const due = sum(payments.map(({ state, price }) => (state === 'paid' ? price.due : 0)))
            // Worked out for each order, and never below 0: 300 due with 500 refunded count as 0,
            // and don't eat into another order.
            return Math.max(0, due - sum(refunds.map(({ amounts }) => worthOf(amounts))))
          }),
        )
      // Inside this check `told` is a sum and hides the function of the same name.
      const told = sum(world.turnover.payments().map(keptOf)) - past
      return told === paid ? [] : [`${told} told for ${paid}`]
    },

    'every piece of goods lies on its shelf, or is known to be elsewhere'() {
      // With 100 at first, 20 delivered and 118 found, 2 are missing. A negative number means that
      // there are too many.
      const missing = before + delivered() - pieces()
      // Looked at separately, because a stock of -1 with one piece more sold still gives the right
      // sum.
      const oversold = [...shelves].filter(({ stock }) => stock < 0)
      return [...(missing ? [`${missing} pieces are missing`] : []), ...oversold.map(({ id }) => `${id} was sold out before`)]
    },

    'every prize lies in one place'() {
      const bags = people.flatMap(({ id }) => lottery.bag.lying(id))
      // Each use is one taking with all its pieces, so it is the taking that is counted as a
      // place, not the single prize.
      const uses = [...usesIn(world), ...paidWith]
      // Has to come before the count for each draw below, which would miss prizes that were just
      // won.
      for (const piece of [...bags, ...uses.flatMap((taken) => taken.pieces)]) prizes.add(piece)
      const places = new Map<Piece | Taken, number>()
      // A place that is recorded twice, such as by two shipments of one taking, gets 2 here.
      for (const place of [...bags, ...uses]) places.set(place, (places.get(place) ?? 0) + 1)
      const drawn = new Map<number, number>()
      for (const { draw } of prizes) drawn.set(draw, (drawn.get(draw) ?? 0) + 1)
      const draws = people.flatMap((by) => journal.read('draw', { by })).map(({ what }) => what)
      // A prize that was taken is looked up by its taking, any other by itself, and 1 is the only
      // right count. Prizes of people who left are skipped. A draw that won 2 of one kind and 1 of
      // another must have 3 prizes.
      return [
        ...[...prizes].filter((piece) => people.some(({ id }) => id === piece.owner) && places.get(piece.taken ?? piece) !== 1),
        ...draws.filter(({ id, won }) => drawn.get(id) !== sum(won.map(({ num }) => num))),
      ].map(({ id }) => `${id} is nowhere, or in two places`)
    },

    'draws that were bought ahead can be opened': () =>
      world.series
        .filter((series) => lottery.orders.sold(series) > lottery.boxes.spare(series))
        .map(({ name }) => `${name} has fewer prizes beside the last ones than draws were sold`),

    'nobody has something twice that everybody has once': () =>
      [everOf('large', 'small'), everOf('collector'), everOf('newcomer'), everOf('friend')].flatMap((own) => {
        // Claims of all accounts that one person ever had are put together, so a new account
        // doesn't begin anew.
        const names = claims.flatMap(({ by, what }) => (own.includes(by) ? what : []))
        // Keeps each name that has stood earlier in the list: of a, b, a only the second a is
        // told.
        return names.filter((name, place) => names.indexOf(name) < place)
      }),

    'what is lost by waiting was told before': () => [
      ...sales.all
        // Whoever leaves gives it up.
        .filter((order) => isLapsed(order) && !gone.includes(order.person))
        .filter((order) => unpayable.has(order) || !told(order.person, '逾期订单关闭'))
        .map(({ no }) => `the deposit of ${no}`),
      ...people.flatMap((person) => [
        ...coupons
          .of(person.id)
          .filter((coupon) => coupon.kind.days > 0 && !coupon.order && coupon.end <= world.now() && !isGift(coupon))
          .filter(() => !told(person, '即将过期'))
          .map(({ kind }) => kind.name),
        ...held(person)
          .filter(
            ({ kind, end, usedFor }) => kind.days && !usedFor && end <= world.now() && !told(person, `${kind.name}即将过期`),
          )
          .map(({ kind }) => kind.name),
        ...redPackets
          .packetsOf(person)
          .filter((packet) => packet.piece && redPackets.hasExpired(packet) && !told(person, '逾期失效'))
          .map(({ piece }) => piece!.goods.name),
      ]),
    ],
  }
}
