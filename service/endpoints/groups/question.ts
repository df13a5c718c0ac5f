/*
 * Answers what the home screens and the wallet ask for: banners, pop-up adverts, notices, balances
 * and the key for box draws. Handlers from other modules are spread in, so they answer under this
 * group's name too. Banners and adverts are fixed lists made once at load; each request filters
 * them with leadsOn, so what a caller sees depends on the call.
 */
import type { Value } from '../../../src/domain/answers'
import { DAY } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money/money'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { plays } from '../../world/draws/series'
import { banner } from '../../world/owner/banners'
import { leadsOn } from '../adverts'
import { partnerFreight } from '../carts'
import { bagCategoryList } from '../draws/bag'
import { forecastLists } from '../draws/forecasts'
import { seriesLists } from '../draws/lists'
import { helpCentre } from '../help'
import { memberCards } from '../member-cards'
import { freightPrompt } from '../partner-checkout'
import { tracking } from '../tracking'
import { notices } from './article'

const BOX_HOME = '/pages/index/index'
const ENDLESS_HOME = '/plugins/blind_box/index/index'

/**
 * One banner that both homes below share, so a change to it shows on both.
 */
const checkIn = banner('check-in', '/plugins/check_in/index/index')

/** Each home leads to campaigns of its own, by the name that the app asks with. */
const campaigns: Record<string, ReturnType<typeof banner>[]> = {
  home: [
    banner('nine-grid', '/plugins/pond/index/index?activity_id=1'),
    banner('quiz', '/plugins/daily_tasks/answers-challenge/answers-challenge'),
    banner('turnover', '/plugins/rollover/todayRollover/todayRollover'),
    banner('invitation', '/plugins/invite_new/index'),
    banner('flash-sale', '/plugins/flashSale/index/index'),
    checkIn,
  ],
  newHome: [
    banner('red-packets', '/plugins/fission/index/index'),
    banner('tree', '/plugins/nurture/index?id=1'),
    banner('games', '/plugins/roll-room/web-games/web-games'),
    banner('infinite-turnover', `/plugins/rollover/todayRollover/todayRollover?play_id=${plays.infinite}`),
    banner('anchor', '/plugins/anchor_invite/index'),
    checkIn,
  ],
}

/** What else is shown, they share; none leads to the home that it stands on. */
const bannersOf = (home: string, own: readonly ReturnType<typeof banner>[] = []) => [
  banner('spring', home === 'home' ? ENDLESS_HOME : BOX_HOME),
  banner('newcomer', '/plugins/blind_box/lottery/lottery?series_id=1&box_id='),
  ...own,
  banner('plush', '/pages/goods/list?cat_id=3'),
  banner('cards', '/plugins/blind_box/new-product/new-product-forecast?type=0'),
  banner('party', '', 'jump'),
  banner('badges', 'jump goods', 'goods'),
  banner('friends', '', 'share'),
]

const adverts = [
  {
    picUrl: '/img/blind-box/advert.png',
    name: '今天抽什么？星际猫局 失重假日 正在开箱',
    link: { open_type: 'navigate', url: '/plugins/blind_box/lottery/lottery?series_id=2&box_id=' },
  },
]

const liveConfig = { opened: 1, list: [{ picUrl: '/img/blind-box/live.png', link: { url: 'pages/live/index' } }] }

/**
 * In the unit of world.now() and of the notices' at, as articleList compares them directly.
 */
const NEW_FOR = 7 * DAY

/**
 * The spreads come first, so a handler written out below replaces one of the same name from them.
 */
export const question = {
  ...freightPrompt,
  ...partnerFreight,
  ...seriesLists,
  ...forecastLists,
  ...memberCards,
  ...tracking,
  ...helpCentre,
  bagCategoryList,
  /** What is in a person's wallets. */
  wallets({ world, me }) {
    // Beans and cash are turned into yuan, while points go out as they are. Coupons count only
    // while usable, and boxes adds up the chances over all series: 2 in one and 3 in another make
    // 5.
    const { id, purse } = me()
    const { orders } = world.lottery
    return {
      balance: inYuan(purse.beans),
      market_balance: inYuan(purse.cash),
      use_integral_num: purse.points,
      coupon: world.coupons.of(id).filter(world.coupons.isUsable).length,
      boxes: world.series.reduce((sum, series) => sum + orders.chances(me(), series), 0),
    }
  },
  // Strangers have no key, so keyOf is asked only when there is an account.
  my_hash_key: ({ world, account }) => ({ hash_key: account ? world.lottery.proofs.keyOf(account) : '' }),
  update_hash_key({ world, text, me }: Call<{ hash_key: Value }>) {
    world.lottery.proofs.setKey(me(), text('hash_key'))
    return answer({ msg: '种子已更新，从下一次开盒起生效' })
  },
  /** What pops up over the box-draw home, once a day, and its live entry. */
  homeGetTc(call: Call<{ appid: Value }>) {
    // Adverts that leadsOn turns down are dropped first; if none is left, opened is 0.
    const list = adverts.filter(({ link }) => leadsOn(call, link.url))
    return answer({ data: { opened: list.length ? 1 : 0, times: 1, list }, liveConfig })
  },
  articleList({ world }) {
    const board = notices(world)
    // Only the first page is listed, but the count below runs over the whole board. A notice
    // without a time counts from 0 and so as old, and one of exactly seven days is no longer new.
    return {
      list: pageOf(board, 1).rows,
      in_time_count: board.filter(({ at = 0 }) => world.now() - at < NEW_FOR).length,
    }
  },
  homeBanner(call: Call<{ pageShow: Value }>) {
    // pageShow is read twice: as text it picks the target of the first banner, as a choice it
    // picks the campaigns. Where no campaigns are found, the shared banners remain.
    const all = bannersOf(call.text('pageShow'), call.choice('pageShow', campaigns))
    return { blind_box_banner_list: all.filter(({ page_url }) => leadsOn(call, page_url)) }
  },
} satisfies Handlers
