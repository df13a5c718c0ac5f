import type { Account, createAccounts } from '../accounts'
import type { createBank } from '../bank'
import type { createCoupons } from '../coupons'
import type { Env } from '../env'
import { createBag } from './bag'
import { createBoxes, type Box } from './boxes'
import { createCalendar } from './calendar'
import { createDraws } from './draws'
import { createBonus, createDuel, createLuck } from './extras'
import { createFavourites } from './favourites'
import { createLadders } from './ladder'
import { createOrders } from './orders'
import { givePresents, livePast } from './past'
import { createPledges } from './pledges'
import type { Prize } from './prizes'
import { createProofs } from './proofs'
import { createProps } from './props'
import { createSeries } from './series'
import { createShipments } from './shipments'
import { createThrones } from './thrones'
import { createTransfers } from './transfers'
import { createTurns } from './turns'
import { buy, createVisitors } from './visitors'

interface Neighbours {
  accounts: ReturnType<typeof createAccounts>
  bank: ReturnType<typeof createBank>
  coupons: ReturnType<typeof createCoupons>
}

const isBigTier = (tier: string) => ['Max', 'SP', 'A', 'UR', 'SSR'].includes(tier)

/** Prizes that everybody hears of. */
const isBig = ({ tier, gift }: Prize) => Boolean(gift) || isBigTier(tier)

/** Everything that is drawn: series and their boxes, who drew what, who owes what, and what people have won. */
export function createLottery(env: Env, { accounts, bank, coupons }: Neighbours) {
  const time = { now: env.now, random: env.random }
  const inTime: Env = { now: () => time.now(), random: () => time.random() }

  const series = createSeries(env.now())
  const calendar = createCalendar(inTime, series)
  const boxes = createBoxes(series, calendar.catchUp)
  const proofs = createProofs(inTime)

  const luck = createLuck(inTime)
  const pledges = createPledges(isBigTier)
  const ladders = createLadders()
  const thrones = createThrones(inTime, (tier) => isBigTier(tier) || tier === 'B')
  const rules = [luck.rule, createDuel(inTime), pledges.rule, ladders.rule, thrones.rule, createBonus(inTime)]

  const draws = createDraws(inTime, boxes, proofs, rules)
  const bag = createBag()
  const turns = createTurns(inTime, draws)
  draws.onDraw((draw) => bag.put(draw))
  draws.onDraw((_, box) => calendar.replace(box))
  const orders = createOrders(inTime, { bank, draws, coupons, gate: turns.gate })
  const transfers = createTransfers(inTime, bag)

  const visitors = createVisitors(accounts)
  livePast(time, { series, boxes, draws, visitors, collector: accounts.all[0] })
  givePresents(transfers, bag, accounts.all)

  return {
    series,
    boxes,
    calendar,
    bag,
    shipments: createShipments(inTime, { bag, bank, coupons }),
    transfers,
    favourites: createFavourites(inTime),
    luck,
    proofs,
    props: createProps(accounts.all[0]),
    pledges,
    ladders,
    thrones,
    draws,
    turns,
    visitors,
    orders,
    isBig,
    /** Somebody else draws from a box, by the same rules as everybody. */
    buy: (person: Account, box: Box, count: number) => buy(orders, person, box, count, inTime.random),
  }
}

export type Lottery = ReturnType<typeof createLottery>
