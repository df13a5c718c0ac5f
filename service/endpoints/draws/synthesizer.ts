/*
 * Lets a person turn pieces from their bag into a prize that is drawn by chance. The app first
 * learns which series have enough pieces of one tier, then which goods of that tier there are, and
 * then asks for a review of the chosen goods. The review sends out chances and piece ids. The
 * start takes both back, compares them with a fresh forecast for the person and draws only if they
 * agree.
 */
import { inYuan } from '../../../src/domain/money/money'
import { answer, type Call, type Handlers } from '../../handler'
import type { Pile } from '../../world/draws/bag'
import { CHANGED, PIECES, type Chance } from '../../world/draws/synthesizer'
import { grouped } from '../../world/grouped'
import { refuse } from '../../world/refusal'
import { ownSeriesIn, type InSeries } from './boxes'

/**
 * A share of 25 becomes a probability of 0.25. The review and the start both need this very shape,
 * as the start compares it as JSON text, in which even the order of the keys counts.
 */
const shown = (chances: Chance[]) => chances.map(({ tier, share }) => ({ kinds: tier, probability: share / 100 }))

/**
 * A pile is a list of pieces, so piles of 3 and 4 count as 7 and not as 2.
 */
const piecesIn = (piles: readonly Pile[]) => piles.reduce((sum, { length }) => sum + length, 0)

export const synthesizer = {
  /** The series in which somebody has enough of one tier, that tier first. */
  compose_config({ world, me }) {
    // Groups the piles by series and then by tier. The tiers are sorted by number before the
    // filter looks at the first one: if the largest falls short of PIECES, so do the others.
    return grouped(world.lottery.synthesizer.materials(me()), ([{ series }]) => series)
      .map(([series, piles]) => ({
        series_id: series.id,
        series_name: series.name,
        goods_alias: grouped(piles, ([{ prize }]) => prize.tier)
          .map(([goods_alias, own]) => ({ goods_alias, num: piecesIn(own) }))
          .sort((one, other) => other.num - one.num),
      }))
      .filter(({ goods_alias: [most] }) => most.num >= PIECES)
  },
  my_compose_list(call: Call<InSeries & { goods_alias: string }>) {
    const piles = call.world.lottery.synthesizer.materials(call.me(), ownSeriesIn(call))
    const wanted = piles.filter(([{ prize }]) => prize.tier === call.text('goods_alias'))
    // The first piece stands for its whole pile, and num adds it to the rest: a pile of three
    // gives 1 + 2.
    return wanted.map(([{ number: goods_id, prize }, ...others]) => {
      const { tier, cover, name, value } = prize
      return { goods_id, goods_alias: tier, cover_pic: cover, name, cost_price: inYuan(value), num: 1 + others.length }
    })
  },
  review(call: Call<InSeries & { goods_alias: string; goods_id: string }>) {
    const goods = call.numbers('goods_id')
    const { pieces, chances } = call.world.lottery.synthesizer.review(call.me(), ownSeriesIn(call), goods)
    return answer({ rules: shown(chances), data: pieces.map(({ id }) => id) })
  },
  /** What the app sends back only shows that it means the same prizes and chances. */
  start_compose({ world, me, text, numbers }: Call<{ rules: string; user_bug_hot_list: number[] }>) {
    const { synthesizer } = world.lottery
    const { pieces, chances } = synthesizer.forecastOf(me())
    // The rules are compared as the text that came in, while the ids are read as numbers and
    // written anew, so that only their values and their order count. A difference is refused
    // before the start touches a piece.
    const told = [text('rules'), JSON.stringify(numbers('user_bug_hot_list'))]
    const meant = [shown(chances), pieces.map(({ id }) => id)].map((part) => JSON.stringify(part))
    if (told.join() !== meant.join()) refuse(CHANGED)
    const { prize } = synthesizer.start(me())
    return { kinds: prize.tier, name: prize.name, cover_pic: prize.cover, cost_price: inYuan(prize.value) }
  },
} satisfies Handlers
