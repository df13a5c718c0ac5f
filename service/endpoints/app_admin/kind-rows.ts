/*
 * Turns prizes into the text rows that the merchant edits, and turns the rows that come back into
 * rows for a pool. `kindRows` works out the odds from the counts, while `rowsIn` checks the odds
 * as sent and keeps them as text under `desk`, which `kindRows` prefers when it shows the prize
 * again.
 */
import type { Value } from '../../../src/domain/answers'
import { freeKinds, isFreeKind } from '../../../src/domain/desk'
import type { Fields } from '../../fields'
import { GROWING, isGrowing } from '../../world/draws/ladder'
import type { Row } from '../../world/draws/pools'
import type { Prize } from '../../world/draws/prizes'
import type { Series } from '../../world/draws/series'
import { refuse } from '../../world/refusal'
import { wholeIn } from './numbers'

const GIVEN = '赠送'
/**
 * These codes must agree with the ids in `pk_list`, where '2' is the ordinary prize that belongs
 * to neither side.
 */
const sides = { win: '1', lose: '3' }

/** The tiers that a prize can have. */
const kinds = [...['SP', 'A', 'B', 'C', 'D', 'E', 'F', 'UR', 'SSR', 'SR', 'R', GROWING], ...freeKinds]

export const kindOptions = {
  kinds_list: kinds.map((kindsName) => ({ kindsName })),
  pk_list: ['赢', '普通', '输'].map((pkName, index) => ({ id: index + 1, pkName })),
}

interface Wording {
  series: Series
  isBig: (prize: Prize) => boolean
  /** The mark of this copy of the list. */
  edition: string
  /** How many people have of each prize, by its number. */
  sold: ReadonlyMap<number, number>
  /** What is left of each, in a box. */
  left?: readonly number[]
}

/** The rows of a pool or a box as the merchant edits them. */
export function kindRows(prizes: readonly Prize[], { series, isBig, edition, sold, left }: Wording) {
  const isGift = ({ gift }: Prize) => Boolean(gift)
  // Gifts count neither in the total nor as a share. Counts of 1 and 3 beside a gift give 25.000,
  // 75.000 and the word for a gift. If the total is 0, each share is 0.000 and nothing is divided
  // by zero.
  const shares = (counts: readonly number[]) => {
    const total = counts.reduce((sum, count, index) => sum + (isGift(prizes[index]) ? 0 : count), 0)
    return counts.map((count, index) => (isGift(prizes[index]) ? GIVEN : ((total && count / total) * 100).toFixed(3)))
  }
  const full = prizes.map(({ count }) => count)
  // The real odds follow what is left in the box, and the audited ones the full counts; without
  // `left` both are the same.
  const [real, audited] = [shares(left ?? full), shares(full)]
  return prizes.map((prize, index) => {
    const grows = isGrowing(series, prize)
    return {
      kinds: grows ? GROWING : prize.tier,
      goods_id: prize.id,
      total: (left ?? full)[index],
      sales: sold.get(prize.id) ?? 0,
      real_probability: real[index],
      probability: prize.desk?.probability ?? audited[index],
      active: grows ? '1' : (prize.desk?.active ?? '0'),
      is_big: isBig(prize) ? '1' : '0',
      is_intervene: prize.desk?.is_intervene ?? '2',
      pk: prize.side ? sides[prize.side] : '2',
      edition,
    }
  })
}

export type KindRow = Partial<Record<keyof ReturnType<typeof kindRows>[number], Value>>

/** The rows that come back. */
export function rowsIn(sent: readonly Fields<KindRow>[]): Row[] {
  if (!sent.length) refuse('请至少保留一个赏种')
  const rates = sent.filter(({ text }) => !isFreeKind(text('kinds'))).map(({ text }) => Number(text('probability')) || 0)
  // Rounding to three places absorbs the small errors of adding fractions, but three rates of
  // 33.333 give 99.999 and are refused. Free kinds are left out, and a rate that is no number
  // counts as 0.
  if (rates.reduce((sum, rate) => sum + rate, 0).toFixed(3) !== '100.000') refuse('审核概率总和不为100，请调整审核概率')
  return sent.map(({ number, text, choice }) => {
    const count = wholeIn(text('total'), '总库存', { empty: 0 })
    const tier = text('kinds') || refuse('请选择商品名称')
    const side = choice('pk', { [sides.win]: 'win', [sides.lose]: 'lose' } as const)
    const desk = { probability: text('probability'), is_intervene: text('is_intervene'), active: text('active') || '0' }
    return { goods: number('goods_id'), tier, count, side, big: number('is_big') === 1, desk }
  })
}
