import type { World } from '../service/world/index'

/** Puts pieces of a tier into somebody's bag, the collector's where nobody else is named, and tells how a pack order names them. */
export function win(
  world: World,
  tier: string,
  num = 1,
  series = world.lottery.boxes.seriesOf(1),
  person = world.accounts.all[0],
) {
  const prize = series.prizes.find((one) => one.tier === tier)!
  world.lottery.bag.put({ id: 1, at: world.now(), person, series, won: [{ prize, num }] })
  return { series_id: series.id, goods_id: prize.id, num }
}
