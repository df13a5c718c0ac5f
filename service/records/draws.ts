import { DAY, HOUR, MINUTE, localDate, localDateTime, momentOf } from '../../src/domain/dates'
import type { BoxNews } from '../../src/domain/draws/box-news'
import { GIVEN_AWAY, percent } from '../../src/domain/draws/chances'
import type { BlindBox, BoxSummary, DrawnPrize, DrawSeries, PrizeTier } from '../../src/domain/draws/draw'
import type { BoxLock } from '../../src/domain/draws/queue'
import { saleStates, type BoxSeries } from '../../src/domain/draws/series'
import { inYuan } from '../../src/domain/money/money'
import { chancesIn, isDrawn, type Box } from '../world/draws/boxes'
import { hoursChange, isOpen, openingHours } from '../world/draws/calendar'
import type { Draw, Won } from '../world/draws/draws'
import type { Prize } from '../world/draws/prizes'
import {
  ALL_PACKS,
  announced,
  bonusFor,
  isMultiplied,
  isProvable,
  pagePlay,
  plays,
  stateAt,
  type Series,
} from '../world/draws/series'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { packInWords, rulesOf } from './rules'

const inWords = ['UR', 'SSR', 'SR', 'R']
export const tierName = (tier: string) => (inWords.includes(tier) ? tier : `${tier}赏`)

export const levelNumber = ({ level }: Account) => Number(level.replace(/\D/g, '')) || 0

/** "刚刚", "5分钟前" ... */
export function ago(at: number, now: number): string {
  const gone = now - at
  if (gone < MINUTE) return '刚刚'
  if (gone < HOUR) return `${Math.floor(gone / MINUTE)}分钟前`
  return gone < DAY ? `${Math.floor(gone / HOUR)}小时前` : `${Math.floor(gone / DAY)}天前`
}

const goods = ({ id, tier, name, cover }: Prize) => ({
  kinds: tier,
  kinds_name: tierName(tier),
  goods_id: id,
  name,
  cover_pic: cover,
})

/** Written out field by field: a box may have thousands of them. */
export const prizeTier = (
  { id, tier, name, cover, value }: Prize,
  playId: number,
  { total, sum, refresh_probability }: Pick<PrizeTier, 'total' | 'sum' | 'refresh_probability'>,
): PrizeTier => ({
  kinds: tier,
  kinds_name: tierName(tier),
  goods_id: id,
  name,
  cover_pic: cover,
  costPrice: inYuan(value),
  play_id: playId,
  total,
  sum,
  refresh_probability,
})

const sides = { win: 1, lose: 3 }

const boxState = ({ lottery }: World, box: Box): Omit<BlindBox, 'bind_kinds'> => ({
  box_id: box.id,
  cardRemain: box.remain,
  sale_remain: lottery.orders.leftIn(box),
  total: box.size,
  need_queue: lottery.turns.isQueued(box) ? 1 : 0,
  pay_count_total: box.drawn,
  can_buy_all: box.series.buyAll && box.remain <= lottery.turns.roomAt(box) ? 1 : 0,
  buy_all_limit: 0,
  pay_count_need: 0,
  filling: box.filling,
  taken: box.taken.length,
})

/** So many pieces that were taken last are told again: who has missed some of them needs no more. */
const RETOLD = 100

/** A box for those who have seen it, after so many draws. */
export function boxNews(world: World, box: Box, draws = 0): BoxNews {
  const since = Math.max(0, box.taken.length - draws - RETOLD)
  const changed = [...new Set(box.taken.slice(since))]
  return { ...boxState(world, box), since, left: changed.map((place) => [place, box.left[place]]) }
}

/** For somebody who has loaded a box before, and tells how it stood then: what has changed, if that is enough. */
export function changesOf(world: World, box: Box, seen: Pick<BlindBox, 'filling' | 'taken'>): BoxNews | undefined {
  const missed = box.taken.length - seen.taken
  return seen.filling === box.filling && missed >= 0 ? boxNews(world, box, missed) : undefined
}

/** When what is drawn can be shipped: with a day where that is later than the draw. */
const deliveryOf = ({ releasedAt }: Series, now: number) => ({
  can_delivery: now >= releasedAt ? '1' : '',
  sell_begin_time: releasedAt ? localDate(releasedAt) : '',
})

/** A box as everybody sees it: what is left, with the chance of the very next draw. */
export function boxRecord(world: World, box: Box): BlindBox {
  const { lottery } = world
  const { series, prizes, left } = box
  const chances = chancesIn(box)
  const ranges = isProvable(series) ? lottery.boxes.ranges(box) : []
  const multiplied = isMultiplied(series)
  // Where nothing runs out, a prize shows its chance instead of what is left.
  const playId = series.endless ? plays.infinite : series.playId
  const delivery = series.releasedAt && deliveryOf(series, world.now())
  return {
    ...boxState(world, box),
    bind_kinds: prizes.map((prize, index) => {
      const tier = prizeTier(prize, playId, {
        total: left[index],
        sum: prize.count,
        refresh_probability: isDrawn(prize) ? percent(chances[index]) : GIVEN_AWAY,
      })
      if (multiplied && isDrawn(prize)) tier.is_times = 1
      if (prize.side) tier.pk = sides[prize.side]
      if (delivery) Object.assign(tier, delivery)
      if (ranges[index]?.length) [tier.lottery_min_no, tier.lottery_max_no] = ranges[index]
      return tier
    }),
  }
}

/** A box among others: what is left of each tier. */
export function boxSummary({ id, prizes, left, remain }: Box): BoxSummary {
  const tiers = new Map<string, BoxSummary['bind_kinds'][number]>()
  prizes.forEach(({ tier, count }, place) => {
    const known = tiers.get(tier) ?? { kinds: tier, total: 0, sum: 0 }
    known.total += left[place]
    known.sum += count
    tiers.set(tier, known)
  })
  return { box_id: id, cardRemain: remain, bind_kinds: [...tiers.values()] }
}

/** How a box can be locked, as the person who looks at it may see it. */
export function lockRecord({ lottery: { turns }, now }: World, box: Box, person?: Account): BoxLock {
  const lock = turns.lockOf(box)
  const mine = Boolean(lock) && lock?.person === person
  return {
    is_open_lock_box: box.series.lock ? 1 : 0,
    can_use_lock_box: mine || (person && turns.mayLock(box, person)) ? 1 : 0,
    lock_user_current: lock ? { is_locking: mine ? 1 : 0, time_current_remain: secondsUntil(lock.until, now()) } : '',
    lock_box_tips: box.series.lock ? '抽得多可锁箱' : '',
  }
}

/** Rounded up: whoever counts them down and looks again finds that it has happened. */
export const secondsUntil = (at: number, now: number) => (at ? Math.max(0, Math.ceil((at - now) / 1000)) : 0)

/** What lists show of a series, and what its own page does. */
export const picturesOf = ({ pictures: { cover, detail } }: Pick<Series, 'pictures'>) => ({ pic_url_1: cover, pic_url_2: detail })

/** What one draw costs: money, or points. */
export const priceOf = ({ price, inPoints }: Pick<Series, 'price' | 'inPoints'>) => ({
  price: inYuan(price),
  pay_currency: inPoints ? 1 : 0,
})

const opening = (series: Series, now: number) => (isOpen(series, now) ? undefined : `${openingHours(series)}开抽`)

/** The merchant's word on a series; what is drawn before it can be shipped, or is closed at this hour, says that instead. */
function remarkOf(series: Series, now: number): string {
  const closed = opening(series, now)
  if (closed) return closed
  const { month, day } = momentOf(series.releasedAt)
  return stateAt(series, now) === saleStates.preSale ? `预售 ${month}月${day}日出荷` : series.remark
}

/** A series as its draw page has it. */
export function drawSeries({ lottery, now }: World, series: Series, person?: Account): DrawSeries {
  const { id, name, playId, closesAt, bonus, pack } = series
  const promised = (count: number) => {
    const value = bonus && lottery.bonus.isOpen(series, person) ? Number(bonusFor(bonus, count).toFixed(2)) : 0
    return bonus?.sure ? value : `${value}%`
  }
  const rules = rulesOf(series)
  return {
    id,
    name,
    ...priceOf(series),
    ...picturesOf(series),
    play_id: playId,
    status: stateAt(series, now()),
    is_close: closesAt ? 1 : 0,
    end_timestamp: secondsUntil(closesAt, now()),
    buy_description: rules,
    ios_buy_description: rules,
    activity_type: bonus ? 1 : 0,
    activity_setting: {
      type: bonus?.sure ? 1 : 2,
      value: { first: promised(1), third: promised(3), five: promised(5), ten: promised(10) },
    },
    remark: remarkOf(series, now()),
    opening_hours: opening(series, now()),
    hours_change: secondsUntil(hoursChange(series, now()), now()),
    ...(pack > 1 && { single_package: pack, all_package: ALL_PACKS, detail: packInWords(series) }),
  }
}

/** A series as lists show it. */
export function seriesRecord({ lottery: { boxes }, now }: World, series: Series): BoxSeries {
  const open = boxes.openBox(series)
  const flipCards = series.playId === plays.flipCards
  return {
    id: series.id,
    name: series.name,
    play_id: String(pagePlay(series)),
    status: stateAt(series, now()),
    ...priceOf(series),
    old_price: series.oldPrice ? inYuan(series.oldPrice) : '',
    ...picturesOf(series),
    pic_url_3: series.pictures.corner,
    pic_url_4: '',
    remark: remarkOf(series, now()),
    addNewBoxId: open.id,
    addNew: series.isNew ? 1 : 0,
    remain: boxes.open(series),
    boxes_num: series.boxes,
    fore_time: series.status === announced ? localDateTime(series.opensAt) : '',
    is_close: series.closesAt ? 1 : 0,
    end_timestamp: secondsUntil(series.closesAt, now()),
    open_auto_lottery: 0,
    open_auto_lottery_time: '',
    ...(flipCards && { round_sort_remain: open.remain, round_sort_total: open.size }),
    open_blind_mode: series.choosable ? 1 : 0,
    is_bigger: series.ladder ? 1 : 0,
    box_count: series.endless ? open.drawn : undefined,
    is_open_jump: 0,
  }
}

/** The same prize several times reads as one entry with a number. */
export function together(won: Won[]): Won[] {
  const entries = new Map<string, Won>()
  for (const one of won) {
    const key = [one.prize.id, one.reason, one.lucky?.number].join('/')
    const known = entries.get(key)
    entries.set(key, known ? { ...known, num: known.num + one.num } : one)
  }
  return [...entries.values()]
}

/** What a draw brought, as its own result shows it. */
export const wonPrizes = ({ won, series, times }: Draw, now: number): DrawnPrize[] =>
  together(won).map(({ prize, num, reason, lucky }) => ({
    ...goods(prize),
    ...(reason === 'pledge' && { kinds: 'Safety', kinds_name: '必中赏' }),
    num,
    ...deliveryOf(series, now),
    is_time: reason === 'drawn' && times > 1 ? 1 : 0,
    ...(reason === 'drawn' && prize.side && { pk: sides[prize.side] }),
    multipleNum: times,
    pray_times: lucky?.times ?? 0,
  }))
