/*
 * Plays one person's shop at random and then balances the accounts, and checks by mass drawing
 * that endless series don't pay for themselves. The first test notes stock, postage and the other
 * person's bag, lets 600 random turns act on the same world, and compares the end with those notes
 * and the journal. Some deeds go through the app's requests, others straight to the services, so
 * both must agree on which pieces move. The second sets what 20,000 draws bring against their
 * price.
 */
import { expect, test } from 'vitest'
import { DAY } from '../../../src/domain/dates'
import { advanceTypes } from '../../../src/domain/goods/advancement'
import { openShop } from '../../test-shop'
import { isGift } from '../books'
import type { Goods } from '../goods/goods'
import { beansFor, type Piece, type Taken } from './bag'

const CLASSIC = 1
const worthOf = (pieces: readonly Piece[]) => pieces.reduce((sum, { prize }) => sum + beansFor(prize), 0)

test('whatever becomes of prizes while their pools change, each is in one place, and what the app names is what moves', async () => {
  const { world, time, random, me, other, ask } = openShop()
  // What was ordered earlier has come to its end.
  time.now += 30 * DAY
  world.agenda.catchUp()
  const { bag, boxes, draws, pools, shipments, transfers } = world.lottery
  const series = boxes.seriesOf(CLASSIC)
  // An empty list gives undefined, so callers must see to it that there is something to pick from.
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]
  const cheap = ({ price, limit, flashSale }: Goods) => price < 3000 && !limit && !flashSale
  const shelves = [world.goods.front, world.goods.partner].map(({ goods }) => goods.filter(cheap).slice(0, 4))
  const stock = () => shelves.map((list) => list.flatMap(({ styles }) => styles.map((style) => style.stock)))
  const full = stock()
  // Closed shipments count as nothing, so cancelling one must give its postage back for the final
  // sum of cash to hold.
  const postage = () => shipments.of(me).reduce((sum, { state, price }) => sum + (state === 'closed' ? 0 : price), 0)
  const paidBefore = postage()
  const accepted = () => transfers.of(me).filter(({ state, to }) => state === 'done' && to === other).length
  // What was accepted earlier is taken off here because accepted() counts it again at the end.
  const before = bag.lying(other.id).length - accepted()
  const opened = time.now
  world.books.open(me, { cash: 10_000_000, beans: 0 })

  const listed = async (): Promise<any[]> => (await ask('blind_box.get_detail', { series_id: CLASSIC })).data.lottery_data_tj
  const numbers = (rows: any[]) => Object.fromEntries(rows.map(({ goods_id, num }) => [goods_id, num]))
  /** A pool as the merchant saves it: the same again, or with a goods in another tier. */
  const rows = (left = series.prizes.map(({ count }) => count)) => {
    // No row has index -1, so two picks in five save the pool with its tiers as they were.
    const moved = pick([-1, -1, 4, 5, 9])
    return series.prizes.map(({ id, tier, big = false }, index) => {
      const changed = index === moved ? pick(['C', 'D']) : tier
      return { goods: id, tier: changed, count: left[index], big, desk: {} }
    })
  }
  const deeds: Record<string, () => unknown> = {
    // Draws are made directly with nothing paid, which is why the cash expected at the end has no
    // cost of draws in it.
    draw: () => draws.draw({ person: me, box: boxes.openBox(series), count: 5, paid: 0 }),
    renew() {
      pools.save(series, 'pool', rows())
      pools.renew(series, 9)
    },
    restock() {
      const box = boxes.openBox(series)
      // rows() matches counts to prizes by index, so a box filled from a pool of another length is
      // left alone.
      if (box.prizes.length === series.prizes.length) pools.restock(box, rows(box.left))
    },
    async ship() {
      const list = await listed()
      // Takes about a fifth of the rows and a part of each: 0.3 of 4 pieces is 1.2, rounded up to
      // 2.
      const chosen = list.filter(() => random() < 0.2).map((row) => ({ ...row, num: Math.ceil(random() * row.num) }))
      if (!chosen.length) return
      const pack_order = JSON.stringify(chosen)
      expect(await ask('blind_box.get_delivery_detail', { pack_order })).toMatchObject({ code: 0 })
      const { address, token, express_price } = await ask('blind_box.pack_order', { pack_order })
      const form = { pack_order, address: JSON.stringify(address), token, express_price }
      expect(await ask('blind_box.complete_order', form)).toMatchObject({ code: 0 })
      const { lines } = shipments.of(me).at(-1)!
      expect(lines.map(({ name, count }) => [name, count])).toEqual(chosen.map(({ name, num }) => [name, num]))
      const sent = numbers(chosen)
      // Rows sent whole must vanish instead of staying with 0: 5 held and 2 sent leave 3, 2 held
      // and 2 sent leave no row.
      const left = list.map(({ goods_id, num }) => ({ goods_id, num: num - (sent[goods_id] ?? 0) })).filter(({ num }) => num)
      expect(numbers(await listed())).toEqual(numbers(left))
    },
    cancel: () => shipments.cancel(pick(shipments.of(me).filter(({ state, parcels }) => state === 'paid' && !parcels.length))),
    async synthesize() {
      const [found] = (await ask('blind_box.compose_config')).data
      if (!found) return
      const [{ goods_alias }] = found.goods_alias
      const { series_id } = found
      const goods: any[] = (await ask('blind_box.my_compose_list', { series_id, goods_alias })).data
      // Writes goods out once per piece, so 2 of goods 7 and 1 of goods 9 become 7, 7, 9; the last
      // three are put in.
      const three = goods.flatMap(({ goods_id, num }) => Array<number>(num).fill(goods_id)).slice(-3)
      const { rules, data } = await ask('blind_box.review', { series_id, goods_id: three.join() })
      const put = bag.find(me.id, data).map(({ number }) => number)
      // Both sides are sorted because the order of the pieces doesn't matter, but how often a
      // goods occurs does.
      expect(put.sort()).toEqual(three.sort())
      const told = { rules: JSON.stringify(rules), user_bug_hot_list: data }
      expect(await ask('blind_box.start_compose', told)).toMatchObject({ code: 0 })
    },
    /** Spends the dearest pieces: some of them pay for several goods. */
    async advance() {
      const isPartner = random() < 0.5
      const goods = pick(shelves[Number(isPartner)])
      const style = pick(goods.styles)
      // Partner goods go by the style's id in both places, the shop's own by goods and style.
      const [advance_id, detail_id] = isPartner ? [style.id, style.id] : [goods.id, style.id]
      const { all_bags, advance_total, max_num } = (await ask('disassemble_cards.get_advance_bag', { advance_id, detail_id }))
        .data
      const chosen: any[] = all_bags.slice(-1 - Math.floor(random() * 2))
      const worth = chosen.reduce((sum, { cost_price }) => sum + cost_price * 100, 0)
      // Whole goods only: pieces worth 7000 against a price of 2000 pay for 3, unless max_num is
      // lower. Pieces that don't reach the price of one give 0, and the exchange must then be
      // refused.
      const num = Math.min(Math.floor(worth / (advance_total * 100)), max_num)
      const uuids = btoa(JSON.stringify(chosen.map((entry) => entry.uuids[0])))
      const { name, mobile, address } = world.addresses.defaultOf(me.id)!
      const to = { consignee_name: name, consignee_mobile: mobile, consignee_address: address }
      const total = (num * advance_total).toFixed(2)
      const answer = await ask('blind_box.advance_exchange', { advance_id, detail_id, uuids, ...to }, { total })
      if (num) expect(answer).toMatchObject({ code: 0, data: { num } })
      else expect(answer.code).toBe(1)
    },
    async undo() {
      const { data: waiting } = await ask('jd.order_list', { status: 2 })
      if (waiting.length) expect(await ask('jd.cancelle_order', pick(waiting) as object)).toMatchObject({ code: 0 })
    },
    present: () => transfers.send(me, other, bag.wanted([pick(bag.lying(me.id))])),
    withdraw() {
      const open = transfers.of(me).filter(({ state }) => state === 'underway')
      // Half the time the present is accepted, which moves it to the other person for good;
      // otherwise the sender takes it back.
      if (random() < 0.5) transfers.accept(pick(open))
      else transfers.withdraw(me, pick(open).id, 'underway')
    },
  }

  const done: Record<string, number> = {}
  const all = new Set<Piece>()
  for (let turn = 0; turn < 600; turn++) {
    const deed = pick(Object.keys(deeds))
    // These three deeds pick from lists that may be empty, and would be handed undefined without
    // this check.
    const isIdle =
      (deed === 'cancel' && !shipments.of(me).some(({ state, parcels }) => state === 'paid' && !parcels.length)) ||
      (deed === 'withdraw' && !transfers.of(me).some(({ state }) => state === 'underway')) ||
      (deed === 'present' && !bag.lying(me.id).length)
    if (isIdle) continue
    await deeds[deed]()
    done[deed] = (done[deed] ?? 0) + 1
    time.now += random() * 10_000
    // Remembers the piece objects themselves, so those that leave the bag later are still looked
    // for at the end.
    for (const piece of bag.lying(me.id)) all.add(piece)
  }
  // Ten deeds share 600 turns, about 60 picks each before idle ones; a deed that hardly ran would
  // prove nothing.
  for (const deed in deeds) expect(done[deed], deed).toBeGreaterThan(5)

  const advancements = world.journal.read('advancement', { by: me }).map(({ what }) => what)
  const kept = advancements.filter(({ undone }) => !undone)
  expect(new Set(advancements.map(({ num }) => num > 1))).toEqual(new Set([true, false]))
  // Closed shipments and undone advancements are left out, as their pieces must be free again. So
  // are accepted presents, whose pieces have to count as untaken with their new owner.
  const places: Taken[] = [
    ...shipments.of(me).filter(({ state }) => state !== 'closed'),
    ...transfers.of(me).filter(({ state }) => state === 'underway' || state === 'reviewed'),
    ...kept,
    ...world.journal.read('synthesis', { by: me }).map(({ what }) => what),
  ].map(({ taken }) => taken)
  // 0 means a piece was lost, 2 that it is held twice or lies free while something still claims
  // it.
  const isIn = (piece: Piece) => places.filter((taken) => taken.pieces.includes(piece)).length + Number(!piece.taken)
  expect([...all].filter((piece) => isIn(piece) !== 1)).toEqual([])
  expect(bag.lying(other.id).length).toBe(before + accepted())

  const had = (id: number) => kept.reduce((sum, { target, num }) => sum + (target.id === id ? num : 0), 0)
  const ids = shelves.map((list) => list.flatMap(({ styles }) => styles.map(({ id }) => id)))
  // Undone advancements aren't in `kept`, so their goods must be back in stock.
  expect(stock()).toEqual(full.map((list, shelf) => list.map((pieces, index) => pieces - had(ids[shelf][index]))))
  // What the pieces were worth beyond the goods comes back in beans: 7000 given for 3 goods at
  // 2000 leaves 1000.
  const surplus = kept
    .filter(({ target }) => target.kind === advanceTypes.goods)
    .reduce((sum, { taken, target, num }) => sum + worthOf(taken.pieces) - num * target.worth, 0)
  // Some draws bring money.
  const won = world.books.of(me, 'beans', { since: opened }).reduce((sum, entry) => sum + (isGift(entry) ? entry.amount : 0), 0)
  // Postage from before the purse was filled is added back; if such a shipment is cancelled, cash
  // may end above 10,000,000.
  expect([me.purse.cash, me.purse.beans]).toEqual([10_000_000 + paidBefore - postage(), won + surplus])
})

test('nobody lives on draws: their prizes bring less in 岚豆 than they have cost, even to those who buy lucky ones alone', () => {
  const { world, me } = openShop()
  const { bag, boxes, draws, luck } = world.lottery
  for (const series of world.series.filter(({ endless }) => endless)) {
    const box = boxes.boxOf(series.id, 1)
    const drawn = Array.from({ length: 20_000 }, () => {
      bag.forget(me)
      return draws.draw({ person: me, box, count: series.pack, paid: series.price })
    })
    // Lucky draws are the harder case. In a plain series with luck, prizes are set to about 0.8 /
    // 1.1 = 0.73 of the price, so doubled ones alone reach some 1.45 times it at retail value, and
    // what beansFor gives must be low enough to make up for that.
    const lucky = drawn.filter(({ number }) => number % 10 === luck.numberOf(box))
    for (const some of [drawn, lucky]) {
      const brought = some.flatMap(({ won }) => won).reduce((sum, { prize, num }) => sum + beansFor(prize) * num, 0)
      // Without lucky draws both sides would be 0 and the comparison would fail, so the limit is
      // then 1.
      expect(brought, series.name).toBeLessThan(some.length * series.price || 1)
    }
  }
})
