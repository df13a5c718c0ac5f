import { percent } from '../../../src/domain/chances'
import type { Handlers } from '../../handler'
import { tierName } from '../../records/draws'
import { chancesIn } from '../../world/draws/boxes'
import type { Prize } from '../../world/draws/prizes'
import { seriesIn } from './boxes'

const OWNED = 2
const ALL_TIERS = '0'

const byTier = (prizes: Prize[]) => [...new Set(prizes.map(({ tier }) => tier))]

/** What lies in card packs, and what somebody has of it. */
export const packs = {
  /** The tiers with their chances, and the numbers that win each card. */
  probabilityList(call) {
    const series = seriesIn(call, 'seriesId')
    const { boxes } = call.world.lottery
    const box = boxes.openBox(series)
    const [ranges, chances] = [boxes.ranges(box), chancesIn(box)]
    return Object.fromEntries(
      byTier(box.prizes).map((tier) => {
        const cards = box.prizes.flatMap((prize, index) =>
          prize.tier === tier ? [{ prize, range: ranges[index], chance: chances[index] }] : [],
        )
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
  listCardAwardPool(call) {
    const { world, account, number, text } = call
    const series = seriesIn(call, 'seriesId')
    const { boxes, bag } = world.lottery
    const box = boxes.openBox(series)
    const ranges = boxes.ranges(box)
    const own = account ? bag.lying(account.id).filter((piece) => piece.series === series) : []
    const tier = text('goodsAlias') || ALL_TIERS
    return box.prizes
      .map((prize, index) => {
        const count = own.filter((piece) => piece.prize.id === prize.id).length
        return {
          goodsId: prize.id,
          coverPic: prize.cover,
          goodsAlias: prize.tier,
          name: prize.name,
          count,
          haveFlag: count ? 1 : 0,
          lotteryMinNo: ranges[index][0],
          lotteryMaxNo: ranges[index][1],
        }
      })
      .filter((card) => (tier === ALL_TIERS || card.goodsAlias === tier) && (number('tab') !== OWNED || card.count))
  },
  listCardGoodsAlias: (call) => byTier(seriesIn(call, 'seriesId').prizes),
} satisfies Handlers<'disassemble_cards'>
