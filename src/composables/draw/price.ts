import { computed, reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request, type NoAnswer } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { drawPrice } from '@/domain/draws/series'
import { is } from '@/domain/flags'
import { toCents } from '@/domain/money/money'
import type { PickableCoupon } from '@/domain/sales/coupon'
import { phone } from '@/kit'
import type { PropCard, PropCards } from './prop-cards'

/** What draws are bought of, as the page shows it now. */
export interface OnSale {
  series_id: number | string
  play_id: number | string
  box_id: number | string
  /** What the box holds, as the person sees it. */
  filling?: number
  /** For one draw, in yuan. */
  price: number | string
  /** 1: it is paid with points, and with nothing else. */
  pay_currency?: number | string
}

interface PriceOptions {
  /** 1: draws to open later, 2: draws opened at once. */
  type: 1 | 2
  onSale(): OnSale
  /** Cards that can be played with a draw. */
  cards?: PropCards
  /** What the page says of the series no longer holds: the price is another one. */
  onOutdated?(): void
  /** Whether the choice has a price at all; owned draws have none. `isPast`: something else has been chosen meanwhile. */
  isToBePaid(isPast: () => boolean): Promise<boolean>
}

/** Whether points pay as far as they go. */
const USE_POINTS = 1
const KEEP_POINTS = 2

/** What so many draws cost, with which coupon or card, and how far points pay for them. Every total comes from the servers. */
export function usePrice({ type, onSale, cards, onOutdated, isToBePaid }: PriceOptions) {
  const life = useLife()
  let latestTrial = 0

  const state = reactive({
    payCount: 0,
    investmentTimes: 1,
    /** In yuan; null while the present choice has no price yet. */
    payTotal: null as string | null,
    /** Why the present choice could not be priced. */
    unpriced: '',
    originalAmount: '',
    /** The balance in points, as far as that is known. */
    points: 0,
    arePointsKnown: false,
    pointsUsed: 0,
    /** The choice in the points sheet, and the confirmed one. */
    pointsChoice: USE_POINTS,
    pointsDecision: USE_POINTS,
    /** The person doesn't want to pay with points; otherwise there may just be nothing left for them to pay. */
    declinesPoints: false,
    showPointsSheet: false,
    useCouponId: null as number | null,
    useCouponSubPrice: null as string | number | null,
    showCouponPicker: false,
  })

  const useCoupon = computed(() => state.useCouponId !== null)
  const isFree = computed(() => state.payTotal !== null && Number(state.payTotal) === 0)
  const inPoints = computed(() => is(onSale().pay_currency))
  const unitPrice = computed(() => drawPrice(onSale()))
  const total = computed(() => (inPoints.value ? `${state.pointsUsed}积分` : `￥${state.payTotal}`))
  /** The points that the whole amount would take, and how many of them there are. */
  const pointsAtMost = computed(() =>
    Math.min(state.points, state.payTotal === null ? 0 : toCents(state.payTotal) + state.pointsUsed),
  )

  /** The choice, as the servers take it. */
  const form = () => {
    const { series_id, play_id } = onSale()
    return {
      type,
      series_id,
      num: state.payCount,
      use_pulse: state.pointsDecision,
      play_id,
      user_coupon_id: state.useCouponId ?? 0,
      ...(state.investmentTimes > 1 && { times: state.investmentTimes }),
    }
  }

  /** Tells whether there was one. */
  function dropCoupon(): boolean {
    if (state.useCouponId === null) return false
    state.useCouponId = state.useCouponSubPrice = null
    return true
  }

  /** The total was worked out from another price than the page shows: the merchant has changed it. */
  function isOutdated(): boolean {
    const { price } = onSale()
    const draws = state.payCount * state.investmentTimes
    if (inPoints.value) return state.pointsUsed !== Number(price) * draws
    return toCents(state.originalAmount) !== toCents(price) * draws
  }

  async function countPoints(): Promise<boolean> {
    const answer = await life
      .keep(request({ url: api.blind_box.user_info, shape: { use_integral_num: 0 } }))
      .catch(() => undefined)
    if (answer?.code !== codes.ok) return false
    state.points = Number(answer.data.use_integral_num)
    state.arePointsKnown = true
    return true
  }

  /** Asks the price of the present choice. Until it is there the total is unknown, and only the latest answer counts. */
  async function getRealAmount(): Promise<boolean> {
    const mine = ++latestTrial
    const isPast = () => mine !== latestTrial
    state.payTotal = null
    state.unpriced = ''
    if (!state.payCount || !(await isToBePaid(isPast))) return false
    const asked = request({ url: api.order.trail, method: 'POST', data: form(), shape: { totalAmount: 0, userBalance: 0 } })
    const answer = await life.keep(asked.catch((failure: NoAnswer) => failure))
    if (isPast()) return false
    phone.feedback.hideLoading()
    if (answer.code !== codes.ok || !answer.data) {
      tell(answer.msg ?? '')
      state.unpriced = answer.msg || '价格计算失败'
      // A coupon that no longer fits the choice doesn't stand in its way.
      return answer.code !== undefined && dropCoupon() ? getRealAmount() : false
    }
    const { totalAmount, userBalance, couponAmount, originalAmount } = answer.data
    state.payTotal = String(totalAmount)
    state.pointsUsed = Number(userBalance)
    state.useCouponSubPrice = state.useCouponId === null ? null : couponAmount
    state.originalAmount = String(originalAmount ?? '')
    if (isOutdated()) onOutdated?.()
    if (!state.pointsUsed) state.pointsChoice = state.pointsDecision = KEEP_POINTS
    // The points didn't come with the sheet; unknown points could not be kept.
    if (!state.arePointsKnown || state.pointsUsed > state.points) void countPoints()
    return true
  }

  return {
    state,
    form,
    isOutdated,
    /** Everything chosen for an earlier order is forgotten. */
    forget(): void {
      Object.assign(state, {
        useCouponId: null,
        useCouponSubPrice: null,
        pointsChoice: USE_POINTS,
        pointsDecision: USE_POINTS,
        declinesPoints: false,
        showPointsSheet: false,
        showCouponPicker: false,
        payTotal: null,
      })
      latestTrial++
      cards?.choose()
    },

    /** What the buy sheet shows of the price, and what can be changed there. */
    shown: {
      useCoupon,
      isFree,
      inPoints,
      /** In words: the price of one draw, and that of the present choice once it has one. */
      unitPrice,
      total,
      pointsAtMost,
      getRealAmount,
      countPoints,

      /** Another number of draws in the open sheet. */
      changeCount(count: number): Promise<boolean> {
        state.payCount = count
        return getRealAmount()
      },
      /** Another multiplier drops the coupon, since its price no longer holds. */
      changeTimes(times: number): void {
        if (times === state.investmentTimes) return
        state.investmentTimes = times
        dropCoupon()
        void getRealAmount()
      },

      /** A tap on the coupon line: drops the coupon in use, or opens the list. */
      toggleCoupon(): void {
        if (!dropCoupon()) {
          state.showCouponPicker = true
          return
        }
        state.pointsChoice = state.pointsDecision = USE_POINTS
        state.declinesPoints = false
        void getRealAmount()
      },
      closeCoupons(): void {
        state.showCouponPicker = false
      },
      /** Takes the coupon that the picker's list marks; the sheet closes once it has a price. */
      async loadCoupon(list: PickableCoupon[]): Promise<void> {
        const chosen = list.find((coupon) => coupon.checked)
        if (!chosen) return
        cards?.choose()
        state.useCouponId = chosen.id
        state.useCouponSubPrice = chosen.sub_price ?? null
        if (await getRealAmount()) state.showCouponPicker = false
      },
      /** A card takes the place of a coupon. */
      playCard(card: PropCard): void {
        cards?.choose(card)
        dropCoupon()
        void getRealAmount()
      },

      openPoints(): void {
        if (state.points <= 0 || inPoints.value) return
        state.pointsChoice = state.pointsDecision
        state.showPointsSheet = true
      },
      closePoints(): void {
        state.showPointsSheet = false
      },
      choosePoints(choice: number): void {
        state.pointsChoice = choice
      },
      confirmPoints(): void {
        state.showPointsSheet = false
        state.pointsDecision = state.pointsChoice
        state.declinesPoints = state.pointsChoice === KEEP_POINTS
        void getRealAmount()
      },
      /** On the page before, the person has said that no points shall pay. */
      declinePoints(): void {
        state.pointsChoice = state.pointsDecision = KEEP_POINTS
        state.declinesPoints = true
      },
    },
  }
}
