/*
 * Loads and renews what the front of the points mall shows: coupons, daily offers, limited goods,
 * recommended goods and a person's own figures. load() sets the purse first, and the lists then
 * read it with their requests. A countdown renews the daily offers at their next opening, while a
 * new day or a return to the page renews other parts. What belongs to a person comes apart from
 * that through loadOwn(), which depends on the login and on the purse that load() has set.
 */
import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLatest } from '@/composables/asking/latest'
import { usePagedList } from '@/composables/asking/paged-list'
import { useArrivals } from '@/composables/page/arrivals'
import { useCountdown } from '@/composables/page/countdown'
import { useLife } from '@/composables/page/life'
import { useNewDay } from '@/composables/page/new-day'
import { onReturn } from '@/composables/page/on-return'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import { user } from '@/core/logins/user'
import type { Endpoint } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { dayStart, SECOND } from '@/domain/dates'
import { is } from '@/domain/flags'
import {
  openingTime,
  openingToday,
  payTypes,
  type LimitedExchangeGoods,
  type PointsCoupon,
  type PointsPropCard,
  type PointsPurse,
} from '@/domain/goods/points-mall'
import type { Shape } from '@/domain/shape'
import { serverNow } from '@/kit/clock'
import { partnerPicture } from '@/siteinfo'
import type { PartnerOffer } from './ExchangeItem.vue'

const COUPONS = 0
const DAILY = 1
const CONVERSION = 2
const FIRST = { page: 1, limit: 10 }

/** What the points mall offers at its front, for points or for 岚豆. */
export function useCounter() {
  const life = useLife()
  // Has to equal the number of entries in `asked` within load(), which reports one arrival for
  // each of them.
  const offered = useArrivals(4)
  const latest = { wallet: useLatest(), conversion: useLatest() }
  const state = reactive({
    purse: 'points' as PointsPurse,
    beans: '--' as number | string,
    prop_list: [] as PointsPropCard[],
    integralList: [] as LimitedExchangeGoods[],
    goodsList: [] as PartnerOffer[],
    /** Points can be turned into balance, and this person still may. */
    isOpen: false,
    changeTimes: false,
    /** So many of them. */
    convertible: 0,
  })

  /** Each list ends with an empty page. */
  const offers = (type: number) =>
    usePagedList<PointsCoupon>(
      async (page) => {
        // The purse is read at the time of the request, so the lists have to be reloaded after it
        // changes.
        const data = { type, page, pay_type: payTypes[state.purse] }
        const answer = await obtain({ url: api.new_integral.coupon, data, shape: { list: [{ coupon: {} }] } })
        // Prop cards are taken from the first daily page; later pages leave them alone. A first
        // page without them empties the list, so old cards don't outlive a renewal.
        if (type === DAILY && page === 1)
          state.prop_list = ('IntegralMallProp' in answer.data && answer.data.IntegralMallProp) || []
        return { rows: answer.data.list, last: !answer.data.list.length }
      },
      { refusal: 'toast' },
    )
  const coupon = offers(COUPONS)
  const list_today = offers(DAILY)

  const nextRound = useCountdown()
  /** People wait here for the minute at which a daily offer opens; at midnight there are new ones of all. */
  function awaitRound(): void {
    const now = serverNow()
    const openings = list_today.rows.map((offer) => openingToday(openingTime(offer), now)).filter((at) => at > now)
    // At 19:59:30 with an offer for 20:00:00, this aims at 20:00:01, a second late so that the
    // answer is from after the opening. Openings that have passed are filtered out, and with none
    // left midnight still keeps Math.min finite. Each successful refresh sets the next round.
    nextRound.start(Math.min(dayStart(now, 1), ...openings) + SECOND, () => void list_today.refresh().then(awaitRound))
  }

  /** What isn't essential here stays away when it doesn't come. */
  async function rows<Data, T>(
    url: Endpoint<Data, unknown, typeof FIRST>,
    shape: Shape<Data>,
    read: (data: Data) => T[],
  ): Promise<T[]> {
    // NoInfer leaves it to the url to decide what Data is. A refusal gives an empty list below,
    // which also replaces rows shown before.
    const answer = await life.need({ url, data: FIRST, shape: shape as NoInfer<Shape<Data>> })
    return answer.code === codes.ok ? read(answer.data) : []
  }

  async function getIntegralList(): Promise<void> {
    state.integralList = await rows(api.new_integral.integral_goods_list, { data: [] }, ({ data }) => data)
  }
  const renewLimited = () => void (state.purse === 'points' && getIntegralList())
  // There are new pieces every day, new coupons every month, and whoever has had theirs gets no more.
  useNewDay(() => {
    // The daily list isn't renewed here, because awaitRound() counts midnight among its moments.
    renewLimited()
    void coupon.refresh()
  })
  onReturn(() => {
    renewLimited()
    for (const offers of [coupon, list_today]) void offers.refresh()
  })
  async function getRecommendList(): Promise<void> {
    // The limit is applied once more, so a longer answer still shows ten at most.
    state.goodsList = await rows(api.jd.recommend_list, [], (data) =>
      data.slice(0, FIRST.limit).map((goods) => ({
        goods_pic: partnerPicture(goods.default_image_path ?? ''),
        id: goods.sku_id,
        goods_name: goods.sku_name,
        price: goods.sell_price,
      })),
    )
  }

  async function getSetting(): Promise<void> {
    const answer = await latest.wallet(life.need({ url: api.new_recharge.balance }))
    // An answer without a balance counts as 0, while a refusal is told and leaves the figure as it
    // was.
    if (answer.code === codes.ok) state.beans = answer.data?.balance ?? 0
    else tell(answer.msg)
  }
  async function getTimes(): Promise<void> {
    const answer = await latest.conversion(life.need({ url: api.vexoPlay.convert_info, data: { type: CONVERSION } }))
    // Unlike the balance, a refusal here stays quiet and leaves the earlier values.
    if (answer.code !== codes.ok || !answer.data) return
    state.isOpen = is(answer.data.is_open)
    // Both counts go through Number, so '1' and 1 are the same and mean that nothing is left.
    // Without `integral` there is no upper limit, hence Infinity.
    state.changeTimes = Number(answer.data.times) !== Number(answer.data.use_times)
    state.convertible = Number(answer.data.integral ?? Infinity)
  }

  return reactive({
    state,
    coupon,
    list_today,
    offered,
    load(purse: PointsPurse): void {
      state.purse = purse
      // The openings are read from the rows, so the countdown can't be set before these are there.
      const daily = list_today.reload().then(awaitRound)
      const asked = [coupon.reload(), daily, getRecommendList(), purse === 'points' && getIntegralList()]
      // For 岚豆 the last entry is false, and Promise.resolve lets it count as arrived at once. As
      // finally also counts what failed, the four arrivals are reached either way.
      for (const offer of asked) void Promise.resolve(offer).finally(offered.arrived)
    },
    /** What this person has and may. */
    loadOwn(): void {
      // Nothing is asked for without a login; figures of whoever was here before are overwritten
      // at once.
      if (!user.isLogin()) Object.assign(state, { beans: 0, isOpen: false })
      else if (state.purse === 'beans') void getSetting()
      else void getTimes()
    },
  })
}
