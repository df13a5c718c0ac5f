import { computed, reactive, watch } from 'vue'
import { tell } from '@/composables/asking/action'
import { loginFirst } from '@/composables/login-first'
import { mayDraw } from '@/composables/open-series'
import { useCountdown } from '@/composables/page/countdown'
import { useLife } from '@/composables/page/life'
import { useShown } from '@/composables/page/shown'
import { ask } from '@/core/dialogs'
import { user } from '@/core/logins/user'
import { shareAppMessage, tellUnshared } from '@/core/share'
import { codes } from '@/domain/api-response'
import { SECOND } from '@/domain/dates'
import type { BoxAnswer, DrawCount, DrawnPrize, DrawResult } from '@/domain/draws/draw'
import type { PaymentNews } from '@/domain/draws/live-record'
import { standings } from '@/domain/draws/queue'
import { DRAW_HOME, plays, saleStates } from '@/domain/draws/series'
import { tierGlow } from '@/domain/draws/tier'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { onPage, usePage } from '@/kit/page-hooks'
import { untilPainted } from '@/kit/painted'
import { linkTo, type Query } from '@/kit/query'
import { callHook } from '@/kit/stack'
import { store } from '@/store'
import { useAfterwards } from './afterwards'
import type { BoxAhead } from './ask-box'
import { useBox } from './box'
import { useLiveChannel } from './live-channel'
import { createNews } from './live-news'
import { useMusic } from './music'
import { createOffer } from './offer'
import { usePropCards } from './prop-cards'
import { usePurchase } from './purchase'
import { useQueue } from './queue'
import { shareSeries } from './share'

/** What a draw page adds to the machine, or has its own way with. */
export interface DrawOptions {
  /** People draw in turn near the end of a box, and may lock it. */
  queue?: boolean
  /** The servers take the orders of this page as a form. */
  asForm?: boolean
  /** Cards can be played with a draw. */
  cards?: boolean
  /** Packs are sold, as many as the page offers: they never run out, and nobody owns them before they are opened. */
  packs?: boolean
  /** Tells also what came of a draw that the person has paid for on another phone. */
  otherPhones?: boolean
  /** The person asks for the box anew. */
  onRefresh?(): void
  /** After every load of the box, before it is shown. */
  onLoaded?(answer: BoxAnswer): void | Promise<void>
  /** Places of the box to draw, for a "once more" on a play with places. */
  choosePlaces?(count: number): number[]
  /** What the screen does with a result before its prizes are turned over. */
  beforeResult?(result: DrawResult): Promise<void>
}

const BUY_PACKAGES = '/plugins/blind_box/buy-blind-box/buy-blind-box'
const FORECAST = 'plugins/blind_box/new-product/new-product-forecast'

const SOON = 500
const REFRESH_PAUSE = 1200

/** Everything behind a draw page but its screen: the box, its queue, the purchase, the live channel and the result. */
export function useDraw(options: DrawOptions = {}) {
  const query = reactive({ series_id: '' as string, box_id: '' as string })
  const result = reactive({
    lottreyResultVisible: false,
    resultList: [] as DrawnPrize[],
    /** How many draws "once more" asks for. */
    count: 0,
    resultHappyKill: false as boolean | unknown[],
    /** What came on top of a draw, told once its prizes have been seen. */
    pondPrize: [] as string[],
    /** The page has begun anew in the middle of a draw: what it shows would tell what the cards still hide. */
    isUntold: false,
  })

  const life = useLife()
  const page = usePage()
  const screen = useShown()
  const { boxAhead, isPeek, ...handed } = (page.handed ?? {}) as Partial<BoxAhead>
  /** A pack is drawn as a whole. */
  const known = options.packs ? undefined : handed.known

  const box = useBox({
    series_id: () => query.series_id,
    box_id: () => query.box_id,
    ahead: boxAhead,
    staysWhenRefused: options.packs,
    async onLoaded(answer) {
      if (options.queue) queue.followLock(answer.lock_box_data?.lock_user_current)
      await options.onLoaded?.(answer)
    },
    onReplaced(gone) {
      // What has no end has one box, whatever an old link says.
      if (!options.queue) return
      purchase.closeBuyModal()
      tell(`第${gone}箱已撤下`)
    },
    // While another app has the order, whoever asks for the box gets to see it.
    whenSeen: (show) => (purchase.state.confirming || purchase.payment.state.busy ? whenSeen(show) : show()),
  })
  const at = () => ({ series_id: query.series_id, box_id: box.state.number })

  const offer = createOffer(box, () => queue.refusal())
  const cards = options.cards ? usePropCards(() => query.series_id) : undefined
  const purchase = usePurchase({
    type: 2,
    cards,
    onSale() {
      const { play_id = '', price = 0, pay_currency } = box.series_data ?? {}
      return { ...at(), filling: box.state.currentBoxesData?.filling, play_id, price, pay_currency }
    },
    page: () => linkTo(`/${page.route}`, at()),
    remaining: options.packs ? undefined : offer.remaining,
    offered: options.packs ? undefined : offer.offered,
    whyUnsold: () => box.whyUnsold(),
    ownedDraws: !options.packs,
    asForm: options.asForm,
    buyPackages,
    choosePlaces: options.choosePlaces,
    onOutdated: () => loadSeen(),
    onDrawn,
  })

  const { whenSeen, untilSeen } = useAfterwards(() => purchase.isDrawing)
  const news = createNews(whenSeen)
  const loadSeen = () => void life.keep(untilSeen()).then(() => renew())
  watch(
    () => purchase.payment.isAwaited,
    (isAwaited) => {
      if (!isAwaited) result.isUntold = false
    },
  )

  let seen = () => {}
  watch(
    () => result.lottreyResultVisible,
    (visible) => visible || seen(),
  )

  const music = useMusic()
  const queue = useQueue({
    at,
    needed: () => box.need_queue,
    lock: () => box.state.answer?.lock_box_data,
    whenSeen,
    onOver: () => purchase.closeBuyModal(),
    reload: () => renew(),
  })

  const isMe = (user_id: unknown) => String(user_id) === String(store.state.user.info?.options.user_id)

  const live = useLiveChannel(news.pass, loadSeen)

  const { hear } = news
  hear('result', (news) => void hearOfResult(news))
  hear('box', (pushed) => void (box.update(pushed) || renew()))
  hear('turns', (pushed) => {
    if (!box.isNews(pushed)) return
    followQueue()
    if (options.queue) queue.followLock(pushed.lock_user_current, true)
  })
  hear('guarantee', ({ new_data_gua_data: list = [], new_data_user_id, new_data_max_gua_num, new_data_gua_yu, bd_cz }) => {
    const own = isMe(new_data_user_id) ? Number(new_data_max_gua_num) : undefined
    box.updateGuarantee(list, own, new_data_gua_yu, bd_cz)
  })
  hear('presents', (presents) => {
    result.pondPrize.push(...presents.filter(({ user_id }) => isMe(user_id)).map(({ content }) => content))
  })

  const hasQueue = () => Boolean(options.queue) && (Number(box.series_data?.play_id) === plays.queue || box.need_queue)
  const followQueue = () => {
    if (hasQueue()) void queue.check()
  }

  /** The person has chosen a box; otherwise the servers choose anew whenever the page begins anew. */
  let isChosen = false

  /** Loads a box and shows up at it on the live channel. */
  async function load(wanted?: number | string, bySelf = false): Promise<boolean> {
    isChosen ||= wanted !== undefined
    const loaded = await box.load(wanted, bySelf)
    const { answer, number } = box.state
    if (!loaded || !answer) return false
    if (isChosen || query.box_id) query.box_id = String(number)
    phone.pages.setQuery(query, page)
    // Packs carry their name themselves.
    if (!options.packs) phone.pages.setTitle(answer.series_data.name, page)
    music.follow(answer)
    const { user_id, user_avatar, mall_id, currentBoxesData } = answer
    const { filling, taken } = currentBoxesData
    live.join({ series_id: query.series_id, box_id: number, user_id, user_avatar, mall_id, filling, taken })
    followQueue()
    return true
  }
  /** Shows the box as it is by now; nobody has asked for that. */
  const renew = () => load(undefined, true)

  const hours = useCountdown()
  watch(
    () => box.series_data,
    (series) => {
      const seconds = Number(series?.hours_change)
      if (seconds > 0) hours.waitFor(serverNow() + seconds * SECOND, () => void renew())
      else hours.stop()
    },
  )

  /** An order was settled. The one that is on its way here is only hurried up; what nobody has seen is shown by the page in front. */
  async function hearOfResult({ status, pay_id = '', msg }: PaymentNews = {}): Promise<void> {
    const isExpected = purchase.payment.state.order_no !== ''
    purchase.payment.hurry()
    if (!isExpected && !options.otherPhones) return
    await life.keep(untilSeen())
    await screen.untilShown()
    if (purchase.orders.isSeen(pay_id)) return
    // It may be one that was left open here.
    if (!(await purchase.payment.settleEarlier())) return
    if (status === codes.paymentDue) await purchase.orders.showPayment(pay_id)
    else if (!isExpected) tell(msg || '请联系客服')
  }

  async function onDrawn(drawn: DrawResult): Promise<void> {
    const playId = box.series_data?.play_id
    result.resultList = drawn.prizes.map((prize) => ({ ...prize, boxShadow: tierGlow(prize.kinds, playId) }))
    result.resultHappyKill = drawn.happyKill
    result.count = drawn.count
    life.after(SOON, () => void renew())
    await options.beforeResult?.(drawn)
    result.lottreyResultVisible = true
    await new Promise<void>((resolve) => (seen = life.own(resolve)))
  }

  function buyPackages(count = 1): void {
    const series = box.series_data
    if (box.whyUnsold()) return tell(box.whyUnsold())
    if (!series || !loginFirst()) return
    const params = {
      series_id: query.series_id,
      play_id: series.play_id,
      box_name: series.name,
      price: series.price,
      pay_currency: series.pay_currency,
      picture: series.pic_url_2,
      appid: store.getters['appid/app_id'],
      box_id: box.state.number,
      page: linkTo(`/${page.route}`, { series_id: query.series_id }),
      declinesPoints: purchase.state.declinesPoints,
      count,
    }
    void phone.pages.open(linkTo(BUY_PACKAGES, { params }))
  }

  const tellToLeaveQueue = () =>
    void ask('您当前在抽赏队列中，操作其他箱子前，请先退出当前队列', { confirmText: '收到', cancelText: '否' })

  /**
   * Only its own mask is taken down: a payment may have raised another one meanwhile. While prizes are on their way there is none:
   * the box waits until they have been seen, and nobody could reach them.
   */
  async function behindMask(title: string, work: () => Promise<unknown>): Promise<void> {
    if (purchase.orders.isBusy) return
    const lower = phone.feedback.showLoading({ title, mask: true })
    await work().finally(lower)
  }

  let refreshed = 0
  let mayShow = false
  let isVisitTold = !isPeek

  onPage('show', async () => {
    if (!mayShow) return
    // What is known of the series comes first.
    if (known && !box.state.answer) await life.keep(untilPainted())
    // An order that is on its way goes on.
    purchase.comeBack()
    result.isUntold ||= !box.state.answer && purchase.payment.isAwaited
    const isFirst = !isVisitTold
    isVisitTold = true
    if ((await renew()) && isFirst) life.after(SOON, () => void renew())
  })
  onPage('hide', () => {
    result.lottreyResultVisible = false
  })
  // The list of new series marks what has been seen.
  onPage('unload', () => {
    const stack = phone.pages.stack()
    const below = stack[stack.indexOf(page) - 1]
    if (below?.route === FORECAST) callHook(below, 'onLoad', { type: '0' })
  })

  return reactive({
    query,
    known,
    /** It opens later. Whoever owns draws from before doesn't have to wait. */
    isToCome: computed(() => Number(box.series_data?.status) === saleStates.announced && !purchase.state.blindBoxNum),
    box,
    queue,
    purchase,
    cards,
    music,
    result,
    untilSeen,
    /** For lists in which one's own draw stands: they wait for prizes that are left from before, and for no payment that was just begun. */
    untilTold: async () => {
      if (purchase.payment.isAwaited) await untilSeen()
    },
    hear,
    load,
    renew,
    buyPackages,
    tellToLeaveQueue,

    /** Another box of the series. */
    show: (number: number) => load(number),
    /** Another series, in the box that the servers choose. */
    change(series_id: number | string): Promise<boolean> {
      Object.assign(query, { series_id: String(series_id), box_id: '' })
      box.clear()
      isChosen = false
      return load()
    },
    /** The box before (1) or after (2) the one on display. */
    async neighbour(flag: 1 | 2): Promise<void> {
      if (queue.state.queue_status === standings.turn) return tellToLeaveQueue()
      if (!loginFirst()) return
      await behindMask('切换中', async () => {
        const found = await box.neighbour(flag)
        if (found) await load(found)
      })
    },
    /** At most once in a while, however often it is tapped. */
    async refresh(): Promise<void> {
      if (serverNow() - refreshed < REFRESH_PAUSE) return
      refreshed = serverNow()
      options.onRefresh?.()
      await behindMask('刷新中', load)
    },

    /** What a friend gets whom the phone sends the page on display; `path` is that of the page. */
    card: (title: string, path: string) =>
      shareAppMessage({
        title,
        path,
        imageUrl: box.series_data?.pic_url_2,
        params: { series_id: query.series_id, box_id: box.state.number, tt_user_id: box.state.answer?.user_id },
      }),

    /** The same as a card of the mini program; `route` is that of the page. */
    async share(title: string, route: string): Promise<void> {
      const picture = box.series_data?.pic_url_2 ?? ''
      const { series_id, box_id } = at()
      await shareSeries({ title, picture, path: linkTo(route, { series_id, box_id }) }).catch(tellUnshared)
    },

    /** The page's query decides what is shown; on anything but a phone nothing is. */
    open({ series_id = '', box_id = '' }: Query): void {
      mayShow = mayDraw()
      if (!mayShow) return void phone.pages.redirect(DRAW_HOME)
      Object.assign(query, { series_id, box_id })
      if (known?.name) phone.pages.setTitle(known.name, page)
    },

    /** A button that buys draws, or places chosen on a play that has them. */
    draw(count: DrawCount, places: number[] = []): void {
      if (purchase.orders.isBusy) return
      // Draws that were bought earlier can still be opened. Boxes let people log in to find out whether they have any.
      if (!options.queue && box.whyUnsold() && !user.isLogin()) tell(box.whyUnsold())
      else if (loginFirst() && (options.packs || !offer.refuses(count, places.length > 0)))
        void purchase.openBuyModal(count, places)
    },

    /** The person has seen what came on top of the draw. */
    finishSwiper(): void {
      result.pondPrize = []
    },
    /** Something is paid, and what it brings is on its way: nobody should leave now. */
    isUnderWay: (): boolean => purchase.orders.isBusy && !result.lottreyResultVisible,

    /** Closes the result; with a count the same is drawn once more. */
    closeResultVisible(count?: number): void {
      result.lottreyResultVisible = false
      if (!count) return
      whenSeen(() => {
        // The queue may have begun with this very draw.
        if (queue.refusal()) tell(queue.refusal())
        else void purchase.again(count)
      })
    },
  })
}

export type Draw = ReturnType<typeof useDraw>
