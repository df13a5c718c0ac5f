/*
 * Turns a season into named laws, each a function that gives back what breaks it; an empty list
 * means that it holds. Some laws judge the world as it stands. Others need its past, so listeners
 * and sets are set up at once and filled as bags, orders and the story change. `promisesOf`
 * therefore has to be called before anybody acts, and the laws asked repeatedly, since some
 * compare with what the last asking found.
 */
import type { Order } from '../world/draws/orders'
import type { Prize } from '../world/draws/prizes'
import { soldOut, type Series } from '../world/draws/series'
import type { Account } from '../world/people/accounts'
import type { HeldCoupon } from '../world/sales/coupons'
import type { Season } from './life'

/**
 * Counts draws, not orders: one order of 10 and one of 1 make 11, and no orders make 0.
 */
const countOf = (orders: readonly Order[]) => orders.reduce((sum, { count }) => sum + count, 0)

/** What people have paid for comes, or the money does, whatever the merchant ends or makes anew. Begins with the season, like all laws. */
export function promisesOf({ world, people, gone, story }: Season): Record<string, () => unknown[]> {
  const { accounts, coupons, goods, journal, lottery, sales } = world
  // Rewards from before this moment aren't judged, as the notes on bags begin here.
  const opened = world.now()

  // Reads 'series/12' as a kind and an id. A category is there while one of its goods is
  // undeleted; a kind not named here counts as there.
  const isThere = ({ ware }: HeldCoupon['kind']['only'][number]) => {
    const [kind, id] = ware.split('/')
    if (kind === 'series') return world.series.some((series) => series.id === Number(id))
    if (kind === 'category')
      return goods.mall.goods.some(({ categories, deleted }) => !deleted && categories.includes(Number(id)))
    return kind !== 'goods' || goods.mall.goods.some((one) => one.id === Number(id) && !one.deleted)
  }

  /** What each collection was made of when the shop opened. */
  const wanted = new Map(
    world.series.flatMap((series) =>
      series.collections.map((collection) => {
        // Gifts aren't asked for. The ids are written down now, so what the merchant changes later
        // doesn't alter what was wanted.
        const prizes = series[collection.pool ?? 'prizes'].filter(({ tier, gift }) => !gift && collection.tiers.includes(tier))
        return [collection, prizes.map(({ id }) => id)] as const
      }),
    ),
  )
  /** What has come into people's bags without their having drawn it, as "owner/goods". */
  const received = new Set<string>()
  // Notes all that lies in the bag, even what was drawn, as the law accepts either. Nothing is
  // ever taken out: what was passed on still counts as had.
  const noteBag = ({ id }: Pick<Account, 'id'>) => lottery.bag.lying(id).forEach(({ prize }) => received.add(`${id}/${prize.id}`))
  people.forEach(noteBag)
  lottery.bag.onArrival((id) => noteBag({ id }))

  /** What the merchant has said to be sold out, and ordered no boxes for since. */
  const ended = new Set<Series>()
  /** Sold out when somebody looked last: to save such a series as it is ends nothing. */
  const out = new Set<Series>()
  // How many lines of the story have been read, so that each is news just once.
  let heard = 0

  /** Which prizes have lain together in boxes of each series so far. */
  const pools = new Map(world.series.map((series) => [series, new Set<string>()]))
  // Goes by the identity of the list, so a pool has to change by way of a new array; a change
  // within the old one goes unnoticed.
  const known = new WeakSet<readonly Prize[]>()
  // Names a pool by its different ids, sorted as text: 9, 10, 9 and 10, 9 both give '10,9'.
  const poolOf = (prizes: readonly Prize[]) => [...new Set(prizes.map(({ id }) => id))].sort().join()
  function notePools(): void {
    for (const [series, all] of pools) if (!known.has(series.prizes)) all.add(poolOf(series.prizes))
    // Marked only after all series have been looked at, because two may share one list, and the
    // second would be skipped.
    for (const { prizes } of world.series) known.add(prizes)
  }
  notePools()
  /** What lay in the boxes when somebody bought draws ahead. */
  const sold = new Map<string, Set<string>>()
  const others: string[] = []
  lottery.orders.onSettled(({ account, series, box, prepaid, state, no }) => {
    notePools()
    const name = `${account.id}/${series.id}`
    // A finished order without a box is a purchase ahead. It gets a copy of the pools so far, so
    // that later ones don't slip in: bought after A and B, a box of C breaks the promise.
    if (state === 'done' && !box) sold.set(name, new Set(pools.get(series)))
    if (box && prepaid && !series.ladder && !sold.get(name)?.has(poolOf(box.prizes))) others.push(no)
  })

  return {
    'draws that were bought ahead bring what was sold then'() {
      notePools()
      // Never emptied, so a breach is told again at each later asking.
      return others
    },

    'whoever is rewarded for a collection has had all of it': () =>
      people.flatMap((person) => {
        // Takes in draws from before the opening as well, since they count towards a collection.
        const own = journal.read('draw', { by: person }).flatMap(({ what }) => what.won.map(({ prize }) => prize.id))
        return journal
          .read('collection', { by: person })
          .filter(({ at }) => at > opened)
          .filter(
            ({ what }) => !wanted.get(what.collection)?.every((id) => own.includes(id) || received.has(`${person.id}/${id}`)),
          )
          .map(({ what }) => `${person.nickname} in ${what.series.name}`)
      }),

    'what the merchant has ended begins again by their hand alone'() {
      const news = story.slice(heard)
      heard = story.length
      // The comma after the id keeps series 1 from matching a line about series 12.
      const isAbout = (asked: string, { id }: Series) =>
        news.some((line) => line.startsWith(`owner app_admin.${asked}`) && line.includes(`"id":${id},`))
      return world.series.flatMap((series) => {
        const isOut = series.status === soldOut
        const [isEdited, isFilled] = ['series_edit', 'load_boxes'].map((asked) => isAbout(asked, series))
        // Judged before the sets change, by what the last asking left. An edit that leaves a
        // series newly sold out puts it in `ended`; if it is on sale at a later asking without
        // edit or boxes, it is reported once and then forgotten.
        const isBack = ended.has(series) && !isOut && !isEdited && !isFilled
        if (isOut && isEdited && !series.isGuest && !out.has(series)) ended.add(series)
        if (!isOut || isFilled) ended.delete(series)
        if (isOut) out.add(series)
        else out.delete(series)
        return isBack ? series.name : []
      })
    },

    'coupons pay for something until they end': () =>
      people.flatMap((person) =>
        coupons
          .of(person.id)
          .filter(({ kind, order, end }) => !order && end > world.now() && kind.only.length && !kind.only.some(isThere))
          .map(({ kind }) => `${kind.name} of ${person.nickname}`),
      ),

    'draws that were bought are there until they are opened': () =>
      people.flatMap((person) => {
        const bought = lottery.orders.of(person).filter(({ state }) => state === 'done')
        return [...new Set(bought.map(({ series }) => series))].flatMap((series) => {
          const own = bought.filter((order) => order.series === series)
          // Ten draws bought ahead, less three opened from them, leave seven.
          const left = countOf(own.filter(({ box }) => !box)) - countOf(own.filter(({ prepaid }) => prepaid))
          const there = lottery.orders.chances(person, series)
          return there === left ? [] : `${person.nickname} has ${there} draws of ${series.name}, and has bought ${left}`
        })
      }),

    'nobody goes before they have what they paid for': () =>
      gone.flatMap((person) =>
        [...sales.of(person), ...lottery.shipments.of(person)]
          .filter(({ state }) => state === 'unpaid' || state === 'paid')
          .map(({ no }) => `${no} waits for nobody`),
      ),

    'somebody runs the shop': () => (accounts.all.some(({ isAdmin }) => isAdmin) ? [] : ['nobody does']),
  }
}
