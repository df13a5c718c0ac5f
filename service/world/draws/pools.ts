import { freeKinds } from '../../../src/domain/desk'
import { isTier } from '../../../src/domain/draws/tier'
import type { Endings } from '../endings'
import { refuse } from '../refusal'
import { newNumber } from '../secrets'
import { isAlike, isLaid, withoutLast, type Box, type Boxes } from './boxes'
import type { Refill } from './calendar'
import type { Draws } from './draws'
import { GROWING, isGrowing } from './ladder'
import type { Gift, Prize } from './prizes'
import type { Series } from './series'

/** What the tiers that nobody draws are given for. */
const gifts: Record<(typeof freeKinds)[number], Gift> = {
  First: 'first',
  Flast: 'half',
  Last: 'last',
  LastLast: 'last',
  LLast: 'last',
  Max: 'most',
  Happy: 'lucky',
  Safety: 'lucky',
}

function giftOf(tier: string): Gift | undefined {
  const kind = freeKinds.find((given) => isTier(tier, given))
  return kind && gifts[kind]
}

/** More numbers than this no pool has, and more pieces than this no box that runs out. */
const MOST_PIECES = 1_000_000
const MOST_IN_A_BOX = 10_000

/** A prize of a pool as the merchant wants it. */
export interface Row {
  goods: number
  tier: string
  count: number
  side?: Prize['side']
  big: boolean
  desk: Record<string, string>
}

interface Parts {
  boxes: Boxes
  draws: Draws
  endings: Endings
}

/** All that can be drawn of it. */
const piecesOf = (prizes: readonly Prize[]): number => prizes.reduce((sum, { count, gift }) => sum + (gift ? 0 : count), 0)

/** Whether somebody who draws from a box can win less of it, or by other chances. */
function takesOut({ series, prizes, left }: Box, next: readonly Prize[]): boolean {
  const countOf = ({ id, tier }: Prize) => next.find((prize) => prize.id === id && prize.tier === tier)?.count ?? 0
  return series.endless ? !isAlike(prizes, next) : prizes.some((prize, at) => countOf(prize) < left[at])
}

/** What the merchant does with pools and boxes. Whoever has bought something can still have it afterwards. */
export function createPools({ boxes, draws, endings }: Parts) {
  function prizeOf({ levels }: Series, { goods, tier, count, side, big, desk }: Row): Prize {
    const { id, name, cover, value } = boxes.prize(goods)
    const prize: Prize = { id, name, cover, value, tier, count, big, desk, ...(side && { side }) }
    if (isTier(tier, GROWING)) {
      if (Number(desk.active) !== 1) return prize
      if (!levels.some((level) => level.id === id)) refuse(`「${name}」不能升级，请更换商品或关闭“是否生效”`)
      prize.tier = 'Max'
    } else prize.gift = giftOf(tier)
    // Of what is given away there is one, however many of it could be drawn before.
    if (prize.gift) prize.count = Math.min(1, count)
    return prize
  }

  function prizesOf(series: Series, rows: readonly Row[]): Prize[] {
    const prizes = rows.map((row) => prizeOf(series, row))
    if (piecesOf(prizes) > MOST_PIECES || prizes.some(({ count }) => count > MOST_PIECES)) refuse(`总库存不能超过${MOST_PIECES}`)
    return prizes
  }

  function checkSize(prizes: readonly Prize[]): void {
    if (piecesOf(prizes) > MOST_IN_A_BOX) refuse(`每箱最多${MOST_IN_A_BOX}件，请先在“绑定赏种”中按每箱的件数填写总库存并保存`)
  }

  /** Nobody wins what waits for boxes of another kind. It may have been there before the series became what it is. */
  function checkPool(series: Series, prizes: readonly Prize[]): void {
    const waits = (prize: Prize) => !isLaid(series, prize) && !isTier(prize.tier, GROWING)
    const before = (series.pool ?? series.bound ?? []).filter(waits)
    const added = prizes.find((prize) => waits(prize) && !before.some(({ id, tier }) => id === prize.id && tier === prize.tier))
    if (added)
      refuse(
        series.endless
          ? `该系列的赏品不会抽完，${added.tier}赏无法送出，请更换或删除`
          : '有箱号的系列大赏不会升级，请关闭Bigger的“是否生效”',
      )
    if (!piecesOf(prizes.filter((prize) => isLaid(series, prize)))) refuse('总库存不能为0')
    if (!series.endless) checkSize(prizes)
  }

  /** Every draw of a duel brings one of them. */
  function checkPresents(series: Series, prizes: readonly Prize[]): void {
    const isPresent = (prize: Prize) => !prize.gift && !isTier(prize.tier, GROWING) && !isGrowing(series, prize)
    if (!prizes.every(isPresent)) refuse('赢池和输池的赏品每抽都会送出，不能绑定First、Last、Bigger等赏种')
    if (!piecesOf(prizes)) refuse('总库存不能为0')
  }

  /** More boxes, now or later. An endless series has one. */
  function checkAddition({ endless }: Series): void {
    if (endless) refuse('该系列只有一箱，赏品不会抽完。请在“绑定赏种”中用“保存并生成箱子列表”更换赏品')
  }

  return {
    /** The presents of a duel change at once, a normal pool with the next boxes. */
    save(series: Series, pool: 'pool' | 'winners' | 'losers', rows: readonly Row[]): void {
      const prizes = prizesOf(series, rows)
      if (pool === 'pool') checkPool(series, prizes)
      else checkPresents(series, prizes)
      for (const prize of prizes) if (prize.gift) prize.count = 1
      if (pool !== 'pool' && !isAlike(series[pool], prizes)) endings.ask('draws', { series })()
      series[pool] = prizes
      if (pool === 'pool') series.poolNo = newNumber()
      else boxes.review(series, true)
    },

    add(series: Series, count: number): void {
      checkAddition(series)
      boxes.add(series, count)
    },
    order(refill: Refill): void {
      checkAddition(refill.series)
      boxes.order(refill)
    },
    /**
     * Refuses what can't be made anew, before anything changes; the series may be about to have endless boxes, or no more. Gives what
     * is to be done right before they go.
     */
    askRenewal(series: Series, count: number, endless = series.endless): () => void {
      boxes.checkCount(count)
      if (!endless) checkSize(series.pool ?? series.bound ?? series.prizes)
      if (boxes.hasNews(series) || endless !== series.endless) return endings.ask('draws', { series })
      const left = endless ? Infinity : boxes.capacity(series, count)
      return endings.ask('draws', { series, left, asSold: left })
    },
    /** Throws all boxes away and makes new ones. */
    renew(series: Series, count: number): void {
      this.askRenewal(series, count)()
      boxes.renew(series, count)
    },
    /** Makes all boxes anew from the pool that was saved last, if that is still the one with this number. */
    renewFrom(series: Series, poolNo: string): void {
      if (poolNo !== String(series.poolNo)) refuse('赏种列表已变化，请重新保存')
      this.renew(series, series.endless ? 1 : series.planned)
      delete series.poolNo
    },
    /** Takes boxes away, whichever series they are of: all of them or none. */
    remove(gone: readonly Box[]): void {
      const all = new Set(gone.map(({ series }) => series))
      const settle = [...all].map((series) => {
        const left = boxes.spare(series, gone)
        return endings.ask('draws', { series, left, asSold: left })
      })
      settle.forEach((act) => act())
      for (const series of all)
        boxes.remove(
          series,
          gone.filter((box) => box.series === series),
        )
    },
    drop(series: Series): void {
      endings.ask('series', series)()
      boxes.drop(series)
    },

    /** So many pieces of each prize have been drawn from a box. */
    drawn(box: Box): Map<number, number> {
      const counts = new Map<number, number>()
      for (const { won } of draws.ofBox(box))
        for (const { prize, reason } of won)
          if (reason === 'drawn' || reason === 'gift') counts.set(prize.id, (counts.get(prize.id) ?? 0) + 1)
      return counts
    },
    restock(box: Box, rows: readonly Row[]): void {
      const prizes = prizesOf(box.series, rows).filter((prize) => isLaid(box.series, prize))
      if (!box.series.endless) checkSize(prizes)
      const left = prizes.map(({ count }) => count)
      const remain = left.reduce((sum, pieces, at) => sum + (prizes[at].gift ? 0 : pieces), 0)
      const { series } = box
      if (series.endless && !remain) refuse('总库存不能为0')
      const others = boxes.spare(series, [box])
      const all = series.endless ? Infinity : others + withoutLast(remain)
      endings.ask('draws', { series, left: all, asSold: takesOut(box, prizes) ? others : all })()
      const drawn = this.drawn(box)
      boxes.restock(
        box,
        prizes,
        left,
        prizes.map(({ id }) => drawn.get(id) ?? 0),
      )
    },
  }
}
