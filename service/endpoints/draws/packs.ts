/*
 * Answers what lies in the card packs of a series, how likely each tier is, which numbers win a
 * card and which cards the caller holds. The open box is the base: its ranges and chances run
 * parallel to box.prizes, so a prize must keep its index until both have been looked up. What
 * somebody holds comes from their bag as piles of pieces.
 */
import type { Value } from '../../../src/domain/answers'
import { percent } from '../../../src/domain/draws/chances'
import type { Call, Handlers } from '../../handler'
import { tierName } from '../../records/draws'
import { chancesIn } from '../../world/draws/boxes'
import type { Prize } from '../../world/draws/prizes'
import type { Series } from '../../world/draws/series'
import { seriesOf } from './boxes'

const OWNED = 2
const ALL_TIERS = '0'

/**
 * A Set keeps the order in which values first came, so the tiers stand in the order of the prizes,
 * each once.
 */
const byTier = (prizes: Prize[]) => [...new Set(prizes.map(({ tier }) => tier))]

/**
 * Without an account there are no piles, so the lists can be shown with nothing owned instead of
 * being refused.
 */
const pilesOf = ({ world, account }: Call, series: Series) => (account ? world.lottery.bag.piles(account.id, series.id) : [])

/** What lies in card packs, and what somebody has of it. */
export const packs = {
  /** The tiers with their chances, and the numbers that win each card. */
  probabilityList(call: Call<{ seriesId: Value }>) {
    const series = seriesOf(call, call.number('seriesId'))
    const { boxes } = call.world.lottery
    const box = boxes.openBox(series)
    const [ranges, chances] = [boxes.ranges(box), chancesIn(box)]
    return Object.fromEntries(
      byTier(box.prizes).map((tier) => {
        // flatMap filters and still sees the index in the whole box; after a plain filter the
        // index would point at the range of another prize.
        const cards = box.prizes.flatMap((prize, index) =>
          prize.tier === tier ? [{ prize, range: ranges[index], chance: chances[index] }] : [],
        )
        // Adds the chances as numbers and makes a text of the sum only; probabilitySum then drops
        // the last character of that text.
        const chance = cards.reduce((sum, card) => sum + card.chance, 0)
        return [
          tier,
          {
            tag: tierName(tier),
            pic: `/img/tier/${tier}.png?blank=1`,
            probabilitySum: percent(chance).slice(0, -1),
            data: cards.map(({ prize, range }) => ({
              goodsPic: prize.cover,
              kinds: tierName(prize.tier),
              goodsName: prize.name,
              lotteryMinNo: range[0],
              lotteryMaxNo: range[1],
            })),
          },
        ]
      }),
    )
  },

  /** All cards (1) or one's own (2), of every tier or of one. */
  listCardAwardPool(call: Call<{ goodsAlias: Value; seriesId: Value; tab: Value }>) {
    const { boxes } = call.world.lottery
    const series = call.world.lottery.boxes.everMade(call.number('seriesId'))
    const box = boxes.openBox(series)
    const ranges = boxes.ranges(box)
    const own = pilesOf(call, series)
    // The range defaults to an empty list, so a card that isn't in the open box simply has no
    // numbers.
    const card = (goodsId: number, { cover, tier, name }: Prize, count: number, [from, to]: number[] = []) => ({
      goodsId,
      coverPic: cover,
      goodsAlias: tier,
      name,
      count,
      haveFlag: count ? 1 : 0,
      lotteryMinNo: from,
      lotteryMaxNo: to,
    })
    // Compares the tier as well as the id, so goods that stand in two tiers get the range of the
    // right one. If nothing matches, the index is -1 and the range undefined, which card accepts.
    const rangeOf = ({ id, tier }: Prize) => ranges[box.prizes.findIndex((prize) => prize.id === id && prize.tier === tier)]
    // Goes by the id alone and looks at the first piece of each pile: piles of 2 and 3 pieces of
    // the same goods count as 5.
    const countOf = ({ id }: Prize) => own.reduce((sum, pile) => sum + (pile[0].prize.id === id ? pile.length : 0), 0)
    // goodsId differs between the tabs: the number of the pile's first piece for one's own cards,
    // the id of the prize for all cards.
    const cards =
      call.number('tab') === OWNED
        ? own.map((pile) => card(pile[0].number, pile[0].prize, pile.length, rangeOf(pile[0].prize)))
        : box.prizes.map((prize, index) => card(prize.id, prize, countOf(prize), ranges[index]))
    const tier = call.text('goodsAlias') || ALL_TIERS
    return cards.filter(({ goodsAlias }) => tier === ALL_TIERS || goodsAlias === tier)
  },
  listCardGoodsAlias(call: Call<{ seriesId: Value }>) {
    const series = call.world.lottery.boxes.everMade(call.number('seriesId'))
    // Adds the tiers of cards that the caller holds, so those that the series itself doesn't list
    // can be chosen too; they come last.
    return byTier([...series.prizes, ...pilesOf(call, series).map(([{ prize }]) => prize)])
  },
} satisfies Handlers
