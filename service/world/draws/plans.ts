import { codes, type RefusalData } from '../../../src/domain/api-response'
import { INITIALIZES, isBoxCount } from '../../../src/domain/desk'
import type { Endings } from '../endings'
import type { Env } from '../env'
import { refuse } from '../refusal'
import type { createCoupons } from '../sales/coupons'
import type { Boxes } from './boxes'
import { isOpen, openingHours, type Calendar } from './calendar'
import { ownRules, usualRules } from './own-rules'
import type { createPools } from './pools'
import { announced, averageBonus, changePlay, isEndless, onSale, soldOut, type Series } from './series'

type Chosen = 'name' | 'remark' | 'price' | 'oldPrice' | 'planned' | 'playId' | 'shelves' | 'status' | 'inPoints' | 'hours'
type Limits = 'opensAt' | 'closesAt' | 'turnDraws' | 'headStart' | 'experience' | 'only'
type Extras = 'bonus' | 'bonusByHand' | 'resting' | 'pictures' | 'rules'

/** What the merchant decides about a series. */
export interface SeriesPlan extends Pick<Series, Chosen | Limits | Extras> {
  /** The coupon for those who wait for it, and from when they can have it. */
  release?: { coupon: number; from: number }
}

/** No draw costs more. */
const MOST_CENTS = 999_999_900
const playTypes = { first: 1, last: 12 }

interface Parts {
  boxes: Boxes
  calendar: Calendar
  coupons: ReturnType<typeof createCoupons>
  endings: Endings
  pools: ReturnType<typeof createPools>
}

/** What the merchant makes of a series. What was drawn and sold stays as it was. */
export function createPlans({ now }: Env, { boxes, calendar, coupons, endings, pools }: Parts) {
  function check(
    series: Series,
    { name, remark, price, oldPrice, planned, playId, status, inPoints, pictures, experience, bonus }: SeriesPlan,
  ): void {
    if (!name || !remark || !pictures.cover || !pictures.detail) refuse('请填写必填项')
    if (!(price > 0 && price <= MOST_CENTS)) refuse('请输入正确的单价')
    if (!(oldPrice >= 0 && oldPrice <= MOST_CENTS)) refuse('请输入正确的原价')
    if (oldPrice && oldPrice < price) refuse('原价不能低于单价')
    if (!isBoxCount(planned)) refuse('请输入正确的总箱数')
    const isKnown = playId === series.playId || (playId >= playTypes.first && playId <= playTypes.last)
    if (!Number.isInteger(playId) || !isKnown) refuse('请选择系列玩法')
    if (series.pack > 1 && playId !== series.playId) refuse(`该系列每包${series.pack}件，其他玩法每抽只有一件，不能更改系列玩法`)
    if (![onSale, soldOut, announced].some((state) => state === status)) refuse('请选择系列状态')
    if (inPoints && price % 100) refuse('积分价格须为整数')
    const [least, most] = experience
    if (most && least > most) refuse('经验值最小值不能大于最大值')
    if (planned !== series.planned) boxes.checkCount(planned)
    for (const [count, back] of Object.entries(bonus?.sure ? bonus.of : {}))
      if (Number(back) > Number(count)) refuse(`“${count}抽”最多返还${count}抽`)
  }

  /** Asked where a bonus brings back all that is paid for so many draws. */
  function questionFor(bonus: Series['bonus']): string {
    const free = Object.keys(bonus?.of ?? {}).filter((count) => averageBonus(bonus!, Number(count)) >= 1)
    return free.length ? `消消乐：一次抽${free.join('、')}发会全额返还，相当于免费抽赏，是否继续?` : ''
  }

  /** What is announced has to come true. */
  function checkForecast({ status, opensAt, closesAt, release, hours }: SeriesPlan): void {
    if (status !== announced) return
    // It may have opened while the merchant had the form before them.
    if (opensAt <= now()) refuse('预告时间已过，请选择以后的时间，或将该系列设为在售')
    if (!isOpen({ hours }, opensAt))
      refuse(`该系列仅在${openingHours({ hours })}开抽，请更改预告时间，或先在“在售”下关闭“定时预告”`)
    if (closesAt && closesAt <= opensAt) refuse('下架时间须晚于预告时间')
    if (release && release.from >= opensAt) refuse('优惠券领取时间须早于预告时间')
  }

  function couponFor(series: Series, { coupon: id, from }: NonNullable<SeriesPlan['release']>, opensAt: number) {
    const kind = coupons.kind(id)
    if (coupons.endOf(kind, from) <= opensAt) refuse('该优惠券在开售前就会过期，请推迟领取时间或更换优惠券')
    if (kind.release?.series === series.id) return kind
    if (kind.release) refuse('该优惠券已用于其他系列')
    return kind.left && coupons.isGood(id, from) ? kind : refuse('该优惠券已领完，或届时已过期')
  }

  /** Boxes of one kind can't go on as the other. */
  const isEndlessAs = (series: Series, playId: number) => (playId === series.playId ? series.endless : isEndless(playId))

  return {
    /**
     * Everything is checked before anything changes. What would throw all boxes away, or give every draw for
     * nothing, is done for a merchant who `isSure`. Gives whether boxes were ordered that don't come any more.
     */
    save(series: Series, plan: SeriesPlan, { isSure = false } = {}): boolean {
      const { release, playId, rules, ...changes } = plan
      check(series, plan)
      checkForecast(plan)
      const coupon = release && couponFor(series, release, plan.opensAt)
      const isRenewed = isEndlessAs(series, playId) !== series.endless
      const count = series.endless ? plan.planned : 1
      const hasOtherBonus = JSON.stringify(plan.bonus) !== JSON.stringify(series.bonus)
      // A bonus where there was none takes nothing from anybody.
      const hasOtherTerms = playId !== series.playId || (series.bonus !== undefined && hasOtherBonus)
      if (!isRenewed && series.status === soldOut && plan.status !== soldOut && !boxes.remaining(series))
        refuse('箱子已全部抽完，请先补箱')
      const settle = isRenewed
        ? pools.askRenewal(series, count, !series.endless)
        : hasOtherTerms
          ? endings.ask('draws', { series })
          : () => {}
      const questions = [isRenewed && INITIALIZES, hasOtherBonus && questionFor(plan.bonus)].filter(Boolean)
      if (questions.length && !isSure) refuse(questions.join('\n'), codes.refused, { initialize: 1 } satisfies RefusalData)

      settle()
      const endsRefills = plan.status === soldOut && series.status !== soldOut && calendar.endOrdered(series)
      // Where the merchant leaves the words to us, they follow what the series becomes.
      const written = [ownRules(series), usualRules(playId)].includes(rules) ? '' : rules
      if (playId !== series.playId) changePlay(series, playId)
      if (isRenewed) boxes.renew(series, count, false)
      const later = plan.opensAt - (series.status === announced ? series.opensAt : now())
      if (plan.status === announced && later > 0) coupons.prolong(series.id, later)
      const { name, pictures } = series
      if (name !== plan.name || pictures.cover !== plan.pictures.cover)
        series.former = [...(series.former ?? []), { name, pictures, until: now() }]
      Object.assign(series, changes)
      delete series.isGuest
      series.rules = written === ownRules(series) ? '' : written
      coupons.release(series.id, plan.status === onSale)
      if (coupon) coupon.release = { series: series.id, from: release.from }
      calendar.expect(series)
      boxes.review(series, hasOtherTerms)
      return endsRefills
    },
  }
}
