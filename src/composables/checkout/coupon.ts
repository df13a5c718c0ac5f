import { computed, reactive, watch } from 'vue'
import { tell } from '@/composables/asking/action'
import { useRenewed } from '@/composables/asking/renewed'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { isLost, obtain } from '@/core/asking/request'
import type { SentTo } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { inYuan, toCents } from '@/domain/money/money'
import type { PickableCoupon } from '@/domain/sales/coupon'
import { isOn, type FeatureSwitch } from '@/domain/settings'
import { appIdentity } from '@/siteinfo'

/** What is bought, for coupons that are limited to it. */
export type CouponGoods = Pick<SentTo<'jd.user_coupon_jd'>, 'advance_id' | 'goods_id'>

const NO_COUPON = { id: '' as number | '', off: 0, validFor: 0 }
const NO_PRICE = -1

/**
 * The coupon of an order whose price stands on the page: `price` is that before the coupon, in cents, as far as it is known.
 * Until then coupons can be chosen by what the goods are `worth`.
 */
export function useOrderCoupon(price: () => number | undefined, goods: () => CouponGoods = () => ({}), worth = price) {
  const life = useLife()
  const checking = useRenewed()
  const state = reactive({
    /** The mall offers coupons here. */
    isOffered: false,
    /** The sheet with the coupons is open. */
    choseCoupon: false,
    ...NO_COUPON,
  })
  const isUsed = computed(() => state.id !== '')
  /** What is left to pay; unknown while nobody knows whether the coupon fits the present price. */
  const total = computed(() => {
    const cents = price()
    if (cents === undefined || !isUsed.value) return cents
    return cents === state.validFor ? Math.max(0, cents - state.off) : undefined
  })

  /** The feature switches of the mall say whether coupons are offered; without a word about it nothing changes. */
  function offer(switches: FeatureSwitch[] | undefined): void {
    const entry = switches?.find(({ name }) => name === 'jdJinjieCoupon')
    if (entry) state.isOffered = isOn(entry)
  }

  const drop = () => void Object.assign(state, NO_COUPON)
  const take = ({ id, sub_price }: PickableCoupon, validFor = 0) =>
    void Object.assign(state, { id, off: toCents(sub_price ?? 0), validFor })

  /** Looks for the chosen coupon among those that fit the present price. */
  async function find(payTotal: string): Promise<PickableCoupon | undefined> {
    for (let page = 1; ; page++) {
      const data = { ...goods(), payTotal, payCount: 1, page, sort_type: 'created_at', sort: '1' }
      const answer = await obtain({ url: api.jd.user_coupon_jd, method: 'POST', data })
      const usable: PickableCoupon[] = answer.data?.coupon_list_can_use ?? []
      const found = usable.find(({ id }) => id === state.id)
      if (found || !usable.length) return found
    }
  }

  /** After a change of the price. */
  const check = () =>
    checking.run(async (isCurrent) => {
      const cents = price()
      if (!isUsed.value || cents === undefined || cents === state.validFor) return
      // Until the answer is there the total stays unknown.
      const found = await find(inYuan(cents)).catch((failure): null => {
        if (isLost(failure)) throw failure
        return null
      })
      if (found === null || !isCurrent()) return
      if (found) return take(found, cents)
      drop()
      tell('该优惠券已不适用，请重新选择')
    })
  watch(price, () => void check())

  return reactive({
    state,
    isUsed,
    total,
    /** The total in words; empty while it isn't known. */
    shown: computed(() => (total.value === undefined ? '' : `￥${inYuan(total.value)}`)),
    check,
    /** After a refused order: the coupon may be spent or given away meanwhile. */
    checkAgain(): Promise<void> {
      if (isUsed.value) state.validFor = NO_PRICE
      return check()
    },
    /** What it is chosen for. */
    payTotal: computed(() => inYuan(price() ?? worth() ?? 0)),
    goods: computed(goods),
    /** In yuan, as it is shown and sent. */
    discount: computed(() => inYuan(state.off)),

    offer,
    /** Asks the servers for the switches. */
    async switchIsOpen(): Promise<void> {
      const answer = await life.need({ url: api.index.config, data: { appid: appIdentity.appid } })
      if (answer.code === codes.ok) offer(answer.data?.setting)
      else tell(answer.msg)
    },
    /** Takes the coupon back, or lets the person choose one. */
    selectCoupon(): void {
      if (isUsed.value) drop()
      else state.choseCoupon = true
    },
    /** From the sheet: all usable ones, one of them ticked at the most. */
    loadCoupon(coupons: PickableCoupon[]): void {
      const chosen = coupons.find(({ checked }) => checked)
      if (!chosen) return drop()
      take(chosen, price())
      state.choseCoupon = false
    },
    closeCoupon(): void {
      state.choseCoupon = false
      drop()
    },
  })
}

export type OrderCoupon = ReturnType<typeof useOrderCoupon>
