import type { createBank } from '../bank'
import type { createCoupons } from '../coupons'
import type { Env } from '../index'
import { createBag } from './bag'
import { createBoxes } from './boxes'
import type { Prize } from './prizes'
import { createDraws } from './draws'
import { createOrders } from './orders'
import { createSeries } from './series'

interface Neighbours {
  bank: ReturnType<typeof createBank>
  coupons: ReturnType<typeof createCoupons>
}

/** Prizes that everybody hears of. */
const isBig = ({ tier, gift }: Prize) => Boolean(gift) || ['SP', 'A', 'UR', 'SSR'].includes(tier)

/** Everything that is drawn: series and their boxes, who drew what, who owes what, and what people have won. */
export function createLottery(env: Env, { bank, coupons }: Neighbours) {
  const series = createSeries(env.now())
  const boxes = createBoxes(series)
  const bag = createBag()
  const draws = createDraws(env, boxes, [])
  const orders = createOrders(env, { bank, draws, bag, coupons, gates: [] })
  return { series, boxes, bag, draws, orders, isBig }
}

export type Lottery = ReturnType<typeof createLottery>
