import { computed, reactive, toRefs, watch } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { usePayMethods } from '@/composables/orders/pay-methods'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { insist } from '@/core/asking/insist'
import { NO_ANSWER, request } from '@/core/asking/request'
import { ask, RED } from '@/core/dialogs'
import { offerApp } from '@/core/download'
import { user } from '@/core/logins/user'
import { codes } from '@/domain/api-response'
import type { DrawCount, DrawResult } from '@/domain/draws/draw'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'
import { useAgreement } from './agreement'
import { useDrawOrders } from './orders'
import { usePrice, type OnSale } from './price'
import type { PropCards } from './prop-cards'

/** What makes the purchase of one draw page differ from that of another. */
export interface PurchaseOptions {
  /** 1: draws to open later, 2: draws opened at once. */
  type: 1 | 2
  onSale(): OnSale
  /** The draw page of the series. */
  page(): string
  /** How many can be drawn at the most by somebody who owns so many; the count of "all". */
  remaining?(owned: number): number
  /** How many of so many draws can be bought at once; without it all of them. */
  offered?(count: number): number
  /** The servers take the orders of this page as a form. */
  asForm?: boolean
  /** Draws that were bought earlier are opened first. */
  ownedDraws?: boolean
  /** Opens the page that sells draws in advance, with as many chosen as are wanted. */
  buyPackages?(count: number): void
  /** Cards that can be played with a draw. */
  cards?: PropCards
  /** Called before an order that was asked for with "once more": the places to draw, chosen anew. */
  choosePlaces?(count: number): number[]
  /** Why nothing more is sold: only draws that are owned can still be opened. */
  whyUnsold?(): string
  /** What the page says of the series no longer holds: an order was refused, or the price is another one. */
  onOutdated?(): void
  /** Shows what an order brought, once for each order. Ends when the person has seen it. */
  onDrawn(result: DrawResult): void | Promise<void>
}

/** What the sheet's buttons do: buy draws to open later, pay for draws that are opened at once, or open owned ones. */
type Way = 'ahead' | 'pay' | 'open'

export const NOT_ENOUGH = '余量不足'

/**
 * The purchase of draws without its screen: how many, with which coupon and points, at what price, until the prizes are there.
 * Every total comes from the servers, and paying is possible only at the price of exactly the present choice.
 */
export function usePurchase(options: PurchaseOptions) {
  const life = useLife()
  const ordering = useAction()
  const methods = usePayMethods()
  // Draws that are bought for later are agreed to each time.
  const agreement = useAgreement({ kept: options.type === 2 })
  /** The person may leave the page for the sake of what they chose: to read the agreement, or to prove who they are. */
  let comesBack = false

  const price = usePrice({ ...options, isToBePaid })
  const { getRealAmount, countPoints, isFree } = price.shown

  const state = reactive({
    ...toRefs(price.state),
    /** The buy sheet is open. */
    buyModalVisible: false,
    /** The count as it was chosen. */
    payCountView: 1 as DrawCount,
    /** Unopened draws of this series that the person owns, as far as that is known. */
    blindBoxNum: 0,
    isOwnedKnown: false,
    sort_arr: [] as number[],
    /** From a button of the sheet until the prizes are there, or the person has thought better of it. */
    confirming: false,
    /** The sheet was opened by "once more". */
    isPayAgain: false,
  })
  const mostDraws = () => options.remaining?.(state.blindBoxNum)

  const orders = useDrawOrders({
    type: options.type,
    series_id: () => options.onSale().series_id,
    page: options.page,
    pay_type: () => methods.pay_type,
    onUnpayable: () => void methods.review(),
    onOver() {
      state.buyModalVisible = false
      void checkChance()
      void countPoints()
    },
    onDrawn: options.onDrawn,
  })
  const { payment } = orders

  /** The box as it was when the sheet was opened: whatever changes behind it the person has to hear of. */
  let seenBox: Pick<OnSale, 'box_id' | 'filling'> | undefined
  function boxToDraw() {
    const { box_id, filling } = seenBox ?? options.onSale()
    return { box_id, filling }
  }
  function lookAnew(): void {
    seenBox = undefined
    options.onOutdated?.()
  }

  const inAdvance = options.type === 1
  /** The person draws, and has not seen yet what it brought. */
  const isDrawing = computed(() => state.confirming || payment.state.order_no !== '' || payment.isAwaited.value)
  const ownsEnough = computed(() => Boolean(options.ownedDraws) && state.blindBoxNum > 0 && state.blindBoxNum >= state.payCount)

  const encode = <T>(form: T) => (options.asForm ? { form } : { data: form })

  /** Whoever may own draws is not asked to pay for new ones. */
  const isOwnedUnknown = () => Boolean(options.ownedDraws) && user.isLogin() && !state.isOwnedKnown

  async function countOwned(): Promise<void> {
    if (!(options.ownedDraws || inAdvance) || !user.isLogin()) return
    const { series_id, play_id } = options.onSale()
    state.isOwnedKnown = false
    const asked = request({ url: api.order.check_chance, method: 'POST', data: { series_id }, shape: { num: 0 } })
    const answer = await life.keep(asked)
    state.isOwnedKnown = true
    if (answer.code === codes.ok) state.blindBoxNum = Number(answer.data.num)
    // A series that can't be shown says so itself.
    else if (play_id !== '') tell(answer.msg)
  }
  const checkChance = () => life.untilThere(countOwned)

  async function isToBePaid(isPast: () => boolean): Promise<boolean> {
    if (!isOwnedUnknown()) return true
    await countOwned().catch(() => {})
    if (isPast()) return false
    if (isOwnedUnknown()) {
      phone.feedback.hideLoading()
      state.unpriced = NO_ANSWER.msg
      return false
    }
    if (!state.blindBoxNum) return true
    await choose(state.payCountView)
    return false
  }

  /** Everything chosen for an earlier order is forgotten. */
  function clearTempCommonData(): void {
    state.buyModalVisible = false
    price.forget()
  }

  function closeBuyModal(): void {
    comesBack = false
    Object.assign(state, {
      buyModalVisible: false,
      showPointsSheet: false,
      showCouponPicker: false,
      isPayAgain: false,
      declinesPoints: false,
    })
    options.cards?.choose()
  }

  /** Fewer draws are owned than asked for: open those, or buy more in advance. */
  async function offerOwned(): Promise<void> {
    const { blindBoxNum, payCount } = state
    phone.feedback.hideLoading()
    const question = `剩余${blindBoxNum}个未开盲盒不足${payCount}个，只可开盒${blindBoxNum}次，是否确认开盒？`
    const isSold = !options.whyUnsold?.()
    const cancelText = isSold ? '去购买' : '取消'
    const { confirm, left } = await ask(question, { confirmText: '确定开盒', cancelText, confirmColor: RED })
    if (left) return
    if (!confirm) return isSold ? options.buyPackages?.(payCount - blindBoxNum) : undefined
    state.payCount = blindBoxNum
    state.sort_arr = state.sort_arr.slice(0, blindBoxNum)
    chooseAgain()
    await useBlindBox()
  }

  /** Opens the buy sheet for a count of draws, at places of the box where the play has places. */
  async function openBuyModal(count: DrawCount, places: number[] = []): Promise<void> {
    clearTempCommonData()
    state.isPayAgain = false
    state.investmentTimes = 1
    state.sort_arr = places
    phone.feedback.showLoading({ title: '计算中', mask: true })
    void methods.getPayMethods()
    await Promise.all([countPoints(), countOwned().catch(() => {})])
    await choose(count)
  }

  async function choose(count: DrawCount): Promise<void> {
    seenBox = options.onSale()
    state.payCountView = count
    state.payCount = count === 'all' ? (mostDraws() ?? 0) : count
    if (options.ownedDraws && state.blindBoxNum > 0 && state.blindBoxNum < state.payCount) return createdOrder('open')
    const unsold = ownsEnough.value ? '' : options.whyUnsold?.()
    if (unsold) {
      phone.feedback.hideLoading()
      return tell(unsold)
    }
    state.buyModalVisible = true
    if (ownsEnough.value) phone.feedback.hideLoading()
    // Others may have bought draws of the box in advance since it was loaded.
    else if (!(await getRealAmount()) && count === 'all') lookAnew()
  }

  /** Opens draws that were bought earlier. */
  async function useBlindBox(): Promise<void> {
    const { series_id, play_id } = options.onSale()
    const form = {
      ...boxToDraw(),
      series_id,
      num: state.payCount,
      play_id,
      ...(state.sort_arr.length && { sort_arr: state.sort_arr }),
    }
    const answer = await ordering.send(
      { url: api.order.open_box, method: 'POST', ...encode(form), shape: { order_no: '' } },
      { mask: '开盒中', belongsTo: orders.belongsTo(), onRefused: lookAnew },
    )
    if (answer) void payment.await(answer.data.order_no, { title: '开盒中' })
    else void countAgain()
  }

  /** Some may have been opened on another phone: the sheet offers what is left of them. */
  async function countAgain(): Promise<void> {
    await checkChance()
    if (state.buyModalVisible && !ownsEnough.value) await choose(state.payCountView)
  }

  async function payOrder(total: string): Promise<void> {
    const form = {
      ...price.form(),
      ...boxToDraw(),
      pay_type: methods.pay_type,
      // The points that the person was shown, as the total is.
      userBalance: state.pointsUsed,
      ...(options.cards?.state.propCardItem && { prop_id: options.cards.state.propCardItem.id }),
      ...(state.sort_arr.length && { sort_arr: state.sort_arr }),
    }
    const answer = await ordering.send(
      { url: api.order.create_order, method: 'POST', ...encode(form), total, shape: { order_no: '' } },
      { mask: '创建订单中', accept: [codes.refused], onRefused: () => (comesBack = true) },
    )
    if (answer?.code === codes.refused) {
      tell(answer.msg)
      // The price may be another by now, and points or a card may be gone.
      lookAnew()
      void options.cards?.review()
      void countPoints()
      void getRealAmount()
    } else if (answer) await orders.pay(answer.data.order_no)
  }

  const chooseAgain = () => {
    if (state.isPayAgain && options.choosePlaces) state.sort_arr = options.choosePlaces(state.payCount)
  }

  async function confirmPayment(): Promise<void> {
    if (agreement.isMissing()) return
    if (!isFree.value && methods.obstacle)
      return void (methods.needsApp ? offerApp(methods.obstacle) : ask(methods.obstacle, { confirmColor: RED }))
    const total = state.payTotal
    if (total === null) return void getRealAmount()
    if (!isFree.value && !(await ask(`是否确认支付${total}元`, { confirmText: '支付', confirmColor: RED })).confirm) return
    // An earlier order may have been paid after all.
    if (!(await orders.settleEarlier())) return
    // Somebody else has drawn from what is left.
    if (state.payTotal !== total) return tell('价格已变化，请重新确认')
    chooseAgain()
    await payOrder(total)
  }

  async function confirmOwned(): Promise<void> {
    if (!(await payment.settleEarlier())) return
    const remaining = mostDraws() ?? state.payCount
    const isShort = state.isPayAgain && remaining < state.payCount
    if (isShort) state.payCount = remaining
    if (state.blindBoxNum < state.payCount) return offerOwned()
    if (agreement.isMissing()) return
    const question = isShort ? `该箱子剩余库存${remaining}个， 是否确认开盒${remaining}个` : `是否确认使用${state.payCount}个盲盒`
    if (!(await ask(question, { confirmText: '使用', confirmColor: RED })).confirm) return
    chooseAgain()
    await useBlindBox()
  }

  async function createdOrder(way: Way): Promise<void> {
    if (state.confirming || ordering.state.busy || orders.isBusy.value) return
    state.confirming = true
    try {
      if (way === 'pay') await confirmPayment()
      else if (way === 'open') await confirmOwned()
      else options.buyPackages?.(state.payCount)
    } finally {
      state.confirming = false
    }
  }

  // Others go on drawing while the sheet is open: "all" is what is left now, and nobody is asked to pay for more than that.
  watch(
    () => (isDrawing.value ? undefined : mostDraws()),
    (remaining) => {
      if (remaining === undefined || !state.buyModalVisible) return
      if (remaining && state.payCountView === 'all') {
        if (state.payCount === remaining) return
        state.payCount = remaining
        if (!ownsEnough.value) void getRealAmount()
      } else if (remaining < state.payCount) {
        closeBuyModal()
        tell(NOT_ENOUGH)
      }
    },
  )

  // The merchant has changed the price while the sheet is open.
  watch(
    () => [options.onSale().price, options.onSale().pay_currency].join(),
    () => {
      const isPriced = state.buyModalVisible && state.payTotal !== null && !ownsEnough.value
      if (isPriced && !ordering.state.busy && !orders.isBusy.value && price.isOutdated()) void getRealAmount()
    },
  )

  onPage('show', () => void checkChance())

  return reactive({
    state,
    type: options.type,
    onSale: options.onSale,
    isDrawing,
    ...price.shown,
    ownsEnough,
    payment,
    orders,
    methods,
    agreement,

    /** What the sheet needs from the servers, once for each page. */
    load: () => Promise.all([methods.getPayMethods(), agreement.load()]),
    openBuyModal,
    checkChance,
    clearTempCommonData,
    createdOrder,

    closeBuyModal,

    /** The result's "once more": the same count again, from the sheet or from owned draws. */
    async again(count: number): Promise<void> {
      clearTempCommonData()
      state.isPayAgain = true
      phone.feedback.showLoading({ title: '计算中', mask: true })
      // The last draw may have used owned ones. Where nobody says so the sheet offers to ask again.
      await insist(countOwned, life.keep).catch(() => {})
      const remaining = mostDraws() ?? count
      const offered = state.blindBoxNum ? 0 : (options.offered?.(count) ?? count)
      if (remaining > 0 && offered) return choose(offered)
      phone.feedback.hideLoading()
      if (remaining <= 0) return tell('当前已无剩余')
      if (!state.blindBoxNum) return tell(NOT_ENOUGH)
      state.payCount = count
      await createdOrder('open')
    },

    readAgreement(): void {
      comesBack = true
      agreement.open()
    },
    /** The page shows again: what was chosen before starts anew, unless the person was away for its sake. */
    comeBack(): void {
      if (!comesBack) clearTempCommonData()
      comesBack = false
    },
  })
}

export type Purchase = ReturnType<typeof usePurchase>
