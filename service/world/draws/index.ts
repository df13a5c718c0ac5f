/*
 * Builds the parts of the lottery once, wires them to each other and hands them out as one object.
 * Series and calendar come first, boxes are made from them, then the rules, and draws take both;
 * turns and orders build on draws. A settled order calls draws, whose listeners put the result in
 * the bag and pass the box on for replacing. The shop's past is played through the same draws
 * before the lottery is returned, so listeners that should hear it must be registered by then.
 */
import type { Agenda } from '../agenda'
import type { Books } from '../books'
import type { Endings } from '../endings'
import type { During, Env } from '../env'
import type { Journal } from '../journal'
import type { createBank } from '../money/bank'
import type { Parcels } from '../parcels/parcels'
import type { Account, createAccounts } from '../people/accounts'
import type { People } from '../people/people'
import type { Receipts } from '../receipts'
import type { createCoupons } from '../sales/coupons'
import { createBag } from './bag'
import { createBoxes, type Box } from './boxes'
import { buy } from './buy'
import { createCalendar, isSoldBefore } from './calendar'
import { createCollections } from './collections'
import { createDraws } from './draws'
import { createBonus, createDuel, createLuck } from './extras'
import { createFavourites } from './favourites'
import { firstSeries } from './first-series'
import { createLadders } from './ladder'
import { createOrders } from './orders'
import { givePresents, livePast } from './past'
import { createPlans } from './plans'
import { createPledges } from './pledges'
import { createPools } from './pools'
import type { Prize } from './prizes'
import { createProofs } from './proofs'
import { createProps } from './props'
import { isFor, whyNotOf, type Series } from './series'
import { createShipments } from './shipments'
import { createSynthesizer } from './synthesizer'
import { createThrones } from './thrones'
import { createTransfers } from './transfers'
import { createTurns } from './turns'
import { createVisits } from './visits'

/**
 * Accounts must be filled beforehand, since the first one is read while the lottery is being
 * built.
 */
interface Neighbours {
  agenda: Agenda
  during: During
  accounts: ReturnType<typeof createAccounts>
  crowd: Account[]
  bank: ReturnType<typeof createBank>
  books: Books
  coupons: ReturnType<typeof createCoupons>
  endings: Endings
  journal: Journal
  parcels: Parcels
  people: People
  receipts: Receipts
}

/**
 * Counts only where a prize has no `big` of its own: an SSR with big false isn't big, while a gift
 * of tier C is.
 */
const isBigTier = (tier: string) => ['Max', 'SP', 'A', 'UR', 'SSR'].includes(tier)

/** Prizes that everybody hears of. */
const isBig = ({ tier, gift, big }: Prize) => big ?? (Boolean(gift) || isBigTier(tier))

/** Everything that is drawn: series and their boxes, who drew what, who owes what, and what people have won. */
export function createLottery(env: Env, neighbours: Neighbours) {
  const { agenda, during, accounts, crowd, bank, books, coupons, endings, journal, parcels, people, receipts } = neighbours
  // The calendar, the boxes and the closures below share this one array, so they see later changes
  // only if it is altered in place.
  const series = firstSeries(env.now())
  const calendar = createCalendar(env, agenda, series)
  calendar.onOpen(({ id }) => coupons.release(id, true))
  coupons.askOf((ware, until, owner) => {
    // "series/12" gives 12, which must then be a series on sale; a ware of another form gives null
    // and passes.
    const wanted = /^series\/(\d+)$/.exec(ware)
    const person = owner === undefined ? undefined : accounts.byId(owner)
    // No coupon pays for what costs points.
    const isSold = (one: Series) =>
      !one.inPoints && isFor(one, person) && (!person || !whyNotOf(one, person)) && isSoldBefore(one, until, env.now())
    return !wanted || series.some((one) => one.id === Number(wanted[1]) && isSold(one))
  })
  endings.keep('series', ({ id }) => () => {
    coupons.release(id)
    // The name has to match the pattern above and the one orders use when they price a coupon.
    coupons.lose(`series/${id}`)
  })
  const boxes = createBoxes(env, series, calendar, endings)
  const proofs = createProofs(env)

  const bag = createBag()
  const luck = createLuck(env)
  const bonus = createBonus(env, { books, people })
  const pledges = createPledges(isBig, people)
  const ladders = createLadders(boxes)
  const thrones = createThrones(env, { books, people }, isBig)
  endings.keep('series', (series) => () => thrones.end(series))
  const collections = createCollections(env, { accounts, bag, boxes, coupons, journal, people })
  // The duel is a bare rule and is wrapped so that the map below can treat it like the others.
  const rules = [luck, { rule: createDuel(env) }, pledges, ladders, thrones, bonus, collections]

  const draws = createDraws(env, { boxes, proofs, journal, rules: rules.map(({ rule }) => rule) })
  const turns = createTurns(env, { agenda, boxes, draws, people })
  draws.onDraw((draw) => bag.put(draw))
  // A set, so that a box drawn from many times in the past is handed on once.
  const emptied = new Set<Box>()
  let replace = (box: Box): unknown => emptied.add(box)
  // Looks up `replace` at each draw; passing the function itself would keep the collecting one for
  // good.
  draws.onDraw((_, box) => void replace(box))
  const props = createProps(env, accounts.all[0], books)
  const orders = createOrders(env, { bank, books, draws, coupons, endings, journal, boxes, props, receipts, turns })
  const transfers = createTransfers(env, { bag, journal })

  // Needs the bag's listener in place, as the presents below are given out of the bag.
  livePast(env, during, { books, journal, series, boxes, draws, crowd, collector: accounts.all[0] })
  // The shop opens with the same boxes at every time of the day: what ran out before comes back the next evening.
  replace = calendar.replace
  emptied.forEach(calendar.replace)
  givePresents(transfers, bag, accounts.all)

  // Series and box are looked up anew each day, so a series that has since become endless is
  // included.
  agenda.daily(() => series.filter(({ endless }) => endless).forEach((one) => luck.beginDay(boxes.openBox(one))))

  const pools = createPools({ boxes, draws, endings })
  // Registered after the past was played, so turns don't review the changes made there.
  boxes.onChange(turns.review)
  return {
    series,
    boxes,
    calendar,
    pools,
    plans: createPlans(env, { boxes, calendar, coupons, endings, pools }),
    bag,
    shipments: createShipments(env, { bag, bank, books, coupons, journal, parcels, receipts }),
    synthesizer: createSynthesizer(env, { bag, journal }),
    transfers,
    favourites: createFavourites(env, boxes),
    luck,
    bonus,
    proofs,
    props,
    pledges,
    ladders,
    thrones,
    collections,
    draws,
    turns,
    crowd,
    visits: createVisits(env, draws),
    orders,
    isBig,
    /** Somebody else draws from a box, by the same rules as everybody. */
    buy: (person: Account, box: Box, count: number) => buy({ orders, bank }, person, box, count, env.random),
  }
}

export type Lottery = ReturnType<typeof createLottery>
