/*
 * Puts the settings of a series into the sentences customers read, one per line. ownRules gathers
 * them in a fixed order and drops those that don't apply, while its helpers word the parts that
 * need numbers. usualRules does the same for undrawn under another play type. Saving a plan
 * compares the merchant's words with both results, so the same series has to give the same text
 * each time.
 */
import { localDate } from '../../../src/domain/dates'
import { FIRST_DRAWS } from './draws'
import { CYCLE } from './pledges'
import type { Gift } from './prizes'
import { changePlay, hasEmptyCar, hasThrone, isMultiplied, plays, undrawn, type Bonus, type Pledge, type Series } from './series'

const gifts: Record<Gift, string> = {
  first: `本箱抽满${FIRST_DRAWS}发后，从这${FIRST_DRAWS}发里随机送出一份。`,
  half: '前半箱抽完后，从前半箱的抽数里随机送出一份。',
  last: '送给抽走本箱最后一件的人。',
  most: '整箱抽完后，送给抽得最多的人；数量相同时先到先得。',
  lucky: '整箱抽完后，从所有抽数里随机送出一份。',
}

/** How often somebody can have the bonus; empty without a limit. */
export const bonusLimit = ({ bonus }: Series): string => (bonus?.most ? `消消乐返还每人最多${bonus.most}次。` : '')

/** What comes for certain, as long as it lasts. */
function pledgeRule(series: Series, { after, prize, pieces }: Pledge): string {
  // An empty car has no limit per person: the pledges never count its prize as already received.
  const share = hasEmptyCar(series) ? '' : '，每人一件'
  const limit = series.endless ? `每${CYCLE}发为一轮，每轮${pieces}件` : `每箱${pieces}件`
  return `连续${after}抽没有大赏，必得${prize.tier}赏「${prize.name}」一件（${limit}${share}，送完为止）。`
}

function bonusRule({ sure, of }: Bonus): string {
  const offers = Object.entries(of).filter(([, value]) => value)
  // Offers of {5: 1, 10: 2} have two values and get the general sentence; {5: 1, 10: 1} share one,
  // so the counts are listed as 5、10 and offers[0] speaks for them all.
  if (new Set(offers.map(([, value]) => value)).size > 1)
    return sure ? '消消乐：抽数越多，返还的岚豆越多。' : '消消乐：有机会返还一抽的岚豆，抽数越多机会越大。'
  const counts = offers.map(([count]) => count).join('、')
  return `消消乐：一次抽${counts}发，${sure ? `返还${offers[0]?.[1]}抽` : '有机会返还一抽'}的岚豆。`
}

/** How a series is drawn, in words. */
export function ownRules(series: Series): string {
  const { endless, prizes, pledges } = series
  const lines = [
    endless
      ? '本系列没有箱号，每一抽的概率固定不变，以页面公示为准。'
      : '每箱赏品数量固定，抽走一件少一件；页面上的概率就是下一抽的真实概率。',
    series.pack > 1 && `每包拆出${series.pack}件。`,
    ...new Set(prizes.flatMap(({ gift, tier }) => (gift ? [`${tier}赏：${gifts[gift]}`] : []))),
    isMultiplied(series) && '倍开箱：支付几倍的价钱，抽中的赏品就得几件，多出的由总仓补足，不占用本箱库存。',
    isMultiplied(series) && !endless && '箱内余下赏品的平均价值高于单价时，暂停倍开。',
    series.queue && '剩余35%时开启排队：轮到您后有90秒，抽3发加20秒，抽5发及以上加30秒。',
    series.queue && series.turnDraws > 0 && `每轮排队最多抽${series.turnDraws}发。`,
    series.lock && '连续抽满总发数的10%，或半小时内抽满15%，可锁箱60秒，每人每箱一次。',
    series.duel && '红蓝对决：抽中Win赏品，加赠岚池赏品一件；抽中Lose赏品，加赠Vexo池赏品一件。',
    series.luck && '幸运数字：每抽随机摇出一位数字，与幸运数字相同，该抽赏品翻倍。',
    ...pledges.map((pledge) => pledgeRule(series, pledge)),
    series.ladder && '升级大赏：每一抽都为大赏积攒能量，抽中Max赏时，按当前等级发放。',
    hasThrone(series) && '魔王：抽中大赏即可占领，占领期间他人每抽一发，魔王得1积分。',
    series.bonus && bonusRule(series.bonus),
    bonusLimit(series),
    series.playId === plays.flipCards && '一轮翻完自动开启下一轮，翻开最后一张的人记入最终赏榜。',
    `赏品自动放入赏袋，${series.releasedAt ? `${localDate(series.releasedAt)}起可` : '可随时'}申请发货。`,
  ]
  return lines.filter(Boolean).join('\n')
}

/** The rules of a plain series with this play type. */
export function usualRules(playId: number): string {
  // changePlay writes to the series it is given, so without this copy the play type would stick to
  // the shared undrawn. The copy is shallow: nested values are still shared.
  const plain = { ...undrawn }
  changePlay(plain, playId)
  return ownRules(plain)
}
