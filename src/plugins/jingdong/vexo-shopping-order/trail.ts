import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useRenewed } from '@/composables/asking/renewed'
import { askDefaultAddress, consigneeOf, type Consignee } from '@/composables/orders/consignee'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request, type ShownParts } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { codes, toldWith, type ApiResponse } from '@/domain/api-response'
import type { MarketOrderLine, MarketTrail } from '@/domain/goods/market-goods'
import { toCents } from '@/domain/money/money'
import { addressShown } from '@/domain/parcels/address'
import type { Shape } from '@/domain/shape'
import { phone } from '@/kit'
import { expecting } from '@/kit/blank-pages'
import { usePage } from '@/kit/page-hooks'

const shape: Shape<MarketTrail> = { realPay: 0, totalPrice: 0, postageFee: 0, orderList: [] }

const ADDRESS_PICK = '/pages/order-submit/address-pick?sign=jd'

/** What is bought in the market, where it goes and how it is paid. The servers price every change, and only their figures are shown. */
export function useMarketTrail() {
  const page = usePage()
  const life = useLife()
  const pricing = useRenewed()

  const state = reactive({
    /** An order that was made before, to be paid now. */
    payId: '',
    lines: [] as MarketOrderLine[],
    /** Null without one; undefined until that is known. */
    defaultAddress: undefined as Consignee | null | undefined,
    addressId: '' as number | '',
    /** The person has been to the addresses, and nobody knows yet which one they have chosen. */
    isAddressOld: false,
    useLd: false,
    useIntegralChecked: false,
    useCouponId: null as number | null,
    /** The last figures; good for what is on display only while `isCanPay`. */
    priced: undefined as MarketTrail | undefined,
    isCanPay: false,
    /** Why there are no figures for what is on display. */
    trailMsg: '',
  })

  const goods = () =>
    state.lines.map(({ goods_id, goods_num: num, rule_id, id: cart_id }) => ({ goods_id, num, rule_id, cart_id }))
  const terms = () => ({
    use_balance: Number(state.useLd),
    use_integral: Number(state.useIntegralChecked),
    postage_coupon_id: state.useCouponId ?? 0,
  })
  const ask = (): Promise<ApiResponse<MarketTrail>> => {
    const { repay_trail, trail } = api.vexo_shopping_market
    if (state.payId) return request({ url: repay_trail, method: 'POST', data: { id: state.payId, ...terms() }, shape })
    const form = { address_id: state.addressId, goods: goods(), ...terms() }
    return request({ url: trail, method: 'POST', form, shape })
  }

  function take(trail: MarketTrail): void {
    Object.assign(state, { priced: trail, isCanPay: true })
    if (!trail.address) return void (state.defaultAddress ??= null)
    const { id, user_name: name, phone: mobile, county: district } = trail.address
    state.defaultAddress = consigneeOf({ ...trail.address, name, mobile, district })
    state.addressId = id
  }

  let isBegun = false
  /** An order that was made before begins as it was to be paid. True when that changes the price. */
  function begin({ chosen }: MarketTrail): boolean {
    if (isBegun || !chosen) return false
    isBegun = true
    const { use_balance, use_integral, postage_coupon_id } = chosen
    const [useLd, useIntegralChecked, useCouponId] = [use_balance, use_integral, postage_coupon_id].map(Number)
    Object.assign(state, {
      useLd: Boolean(useLd),
      useIntegralChecked: Boolean(useIntegralChecked),
      useCouponId: useCouponId || null,
    })
    return Boolean(useLd || useIntegralChecked || useCouponId)
  }

  /** The coupon, the address or the goods themselves stand in the way of this order. */
  async function refuse(answer: ApiResponse): Promise<void> {
    if (state.useCouponId) {
      state.useCouponId = null
      tell(answer.msg)
      return trail()
    }
    const { confirm } = await life.keep(inform(answer.msg))
    // Without any figures there is nothing to stay for.
    if (!confirm && (state.priced || !state.payId)) return
    if (toldWith(answer).change === 'address' && !state.payId) navigateAddress()
    else phone.pages.back()
  }

  /** Prices what is on display; until the answer nothing can be ordered. `silent`: the person knows already that something is wrong. */
  async function price(isCurrent: () => boolean, silent = false): Promise<void> {
    Object.assign(state, { isCanPay: false, trailMsg: '' })
    const answer = await (state.priced ? ask() : expecting(ask(), page))
    if (!isCurrent()) return
    if (answer.code === codes.ok) return begin(answer.data) ? price(isCurrent, silent) : take(answer.data)
    state.trailMsg = answer.msg
    if (!silent) void refuse(answer)
  }
  const trail = ({ silent = false } = {}) => pricing.run((isCurrent) => price(isCurrent, silent))

  /** Looks where the goods go, and prices them for that place. */
  function getDefaultAddress({ silent = false } = {}): Promise<void> {
    Object.assign(state, { isAddressOld: true, isCanPay: false })
    const lower = life.own(phone.feedback.showLoading({ title: '加载中', mask: true }))
    const refusedFor = state.trailMsg && state.addressId
    const locate = async (isCurrent: () => boolean) => {
      const answer = await askDefaultAddress()
      if (!isCurrent()) return
      state.isAddressOld = false
      const address = (answer.code === codes.ok && answer.address) || undefined
      state.defaultAddress = consigneeOf(address)
      state.addressId = (state.defaultAddress && address?.id) || ''
      // Who comes back with the same address would only be sent there again.
      await price(isCurrent, silent || (Boolean(refusedFor) && refusedFor === state.addressId))
    }
    return pricing.run((isCurrent) => locate(isCurrent).finally(lower))
  }

  function navigateAddress(): void {
    state.isAddressOld = true
    void phone.pages.open(ADDRESS_PICK)
  }

  return {
    state,
    pricing: pricing.state,
    goods,
    terms,
    /** All that the page names of the price, and where it goes. */
    parts(): ShownParts {
      const { totalPrice, postageFee, balanceDiscount = 0, integralDiscount = 0, realPay } = state.priced ?? {}
      const points = toCents(integralDiscount)
      const { name = '', phone: mobile = '', address = '' } = state.defaultAddress ?? {}
      const place = addressShown({ name, mobile, address })
      return { goods: totalPrice, freight: postageFee, beans: balanceDiscount, points, money: realPay, address: place }
    },
    trail,
    getDefaultAddress,
    navigateAddress,
    /** Waits for the figures, and asks again for what got lost or was refused: goods come back when somebody gives up an order. */
    async complete(): Promise<void> {
      await pricing.ended()
      if (state.isCanPay) return
      if (state.isAddressOld && !state.payId) await getDefaultAddress()
      else await trail({ silent: Boolean(state.trailMsg) })
    },
  }
}
