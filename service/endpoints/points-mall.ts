/*
 * Runs the points mall and its exchange counter: goods for points, coupons and prop cards for
 * points or beans, posters, and histories of what was had. Offers are looked up by offerIn, which
 * checks their kind, and are taken through take, which settles the price before anything is handed
 * over. Limited goods go another way, as orders of the seller "points". The payment numbers of
 * requests and the purse names of offers are translated both ways at the top.
 */
import type { Value } from '../../src/domain/answers'
import { dayStart, localDateTime, SECOND } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import type { PosterForm } from '../../src/domain/poster'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { couponRecord } from '../records/coupons'
import { goodsDetail, wayInWords } from '../records/goods'
import type { Offer } from '../world/campaigns/offers'
import type { Goods } from '../world/goods/goods'
import type { World } from '../world/index'
import { banner } from '../world/owner/banners'
import { refuse } from '../world/refusal'
import { receiverOf } from './order-terms'
import { goodsPoster, makePoster, posterChoices } from './posters'

/** How something is paid for, as the app asks for offers and shows them. */
const payTypes: Record<number, Offer['pays'] | undefined> = { 1: 'beans', 2: 'points' }
/**
 * The reverse of payTypes; a change to one needs the same change in the other.
 */
const payTypeOf = ({ pays }: Offer) => (pays === 'beans' ? 1 : 2)

const FIRST_LIMITED = 10
/**
 * The value of type that asks the counter for daily offers.
 */
const DAILY = 1

const banners = [
  banner('tasks', '/plugins/daily_tasks/index'),
  banner('check-in', '/plugins/check_in/index/index'),
  banner('codes', '/plugins/exchange-center/index/index'),
].map((one) => ({ ...one, params: '' }))
const customize = {
  top_bg: '/img/purse/points.png',
  integral_text: '#ffffff',
  integral_num_text: '#ffffff',
  exchange_icon: '/img/icon/gift-light.png',
  exchange_text: '#ffffff',
  log_icon: '/img/icon/record-light.png',
  log_text: '#ffffff',
}

const listed = ({ goods }: Call['world']) => goods.points.goods.filter(({ withdrawn }) => !withdrawn)

/** What it costs, under the names of both purses. */
const priceOf = ({ pays, price }: Offer) => ({
  integral_num: pays === 'points' ? price : 0,
  price: pays === 'beans' ? inYuan(price) : 0,
})

/** A goods for points, and perhaps some money. */
const priced = ({ points, price, originalPrice, stock, video }: Goods) => ({
  integralMallGoods: { integral_num: points },
  price: inYuan(price),
  original_price: inYuan(originalPrice),
  goods_stock: stock,
  buy_goods_auth: 1,
  goodsWarehouse: { video_url: video },
})

const chosen = (world: World, id: number): Goods => world.goods.points.byId(id) ?? refuse('该商品已删除或已下架')

/**
 * The opening fields are added for daily offers alone, since spreading false adds nothing. The
 * test is against undefined, so a daily value of 0 still counts as daily. An offer is open from
 * the exact moment of opensAt onwards.
 */
const couponOffer = ({ world, account }: Call, offer: Offer) => ({
  id: offer.id,
  ...priceOf(offer),
  not_get_num: world.offers.leftFor(offer, account),
  coupon: couponRecord(world.coupons.kind(offer.gives.id)),
  ...(offer.daily !== undefined && {
    start_time: localDateTime(world.offers.opensAt(offer)),
    open_status: world.now() >= world.offers.opensAt(offer) ? 1 : 0,
  }),
})

/** What people should know of an offer. */
const rulesOf = ({ daily }: Offer, rule: string): string => (daily === undefined ? `${rule}兑换名额每月1日恢复。` : rule)

/** An offer of this kind, whichever number is sent. */
function offerIn({ world, number }: Call<{ id: Value }>, kind: Offer['gives']['kind']): Offer {
  const offer = world.offers.offer(number('id'))
  // The kind must match because gives.id is later looked up among coupons or among props, and the
  // same number could mean something in both.
  return offer.gives.kind === kind ? offer : refuse('该商品已下架')
}

const pageInPoints = ({ id }: Goods) => `/plugins/integral_mall/goods/goods?goods_id=${id}`

export const pointsMall = {
  // Visitors see 0 points.
  index: ({ account }) => ({ banners, setting: { customize }, userInfo: { integral: account?.purse.points ?? 0 } }),
  cats: ({ world }) => ({ list: world.goods.points.within(0).map(({ id, name }) => ({ id, name })) }),
  goods({ world, number }: Call<{ cat_id: Value; page: Value }>) {
    const category = number('cat_id')
    // Category 0 sets no condition and shows the whole list.
    const found = listed(world).filter(({ categories }) => !category || categories.includes(category))
    // No page length is passed here while the answer states a pageSize of 10, so pageOf's own
    // default has to agree with that.
    const { rows, pages } = pageOf(found, number('page', 1))
    return {
      list: rows.map((goods) => ({ id: goods.id, name: goods.name, cover_pic: goods.cover, ...priced(goods) })),
      pagination: { pageSize: 10, page_count: pages },
    }
  },
  goods_detail(call: Call<{ id: Value }>) {
    const goods = chosen(call.world, call.number('id'))
    // This record is the base of the answer; the fields written after its spread below replace
    // those of the same name, so their order matters.
    const record = goodsDetail(call.world, goods, call.account)
    // Matches by position: the record's attr entries must be in the same order as goods.styles, or
    // a style would show another one's points.
    const attr = record.attr.map((sku, index) => ({ ...sku, extra: { name: '积分', value: goods.styles[index].points } }))
    // Members pay the same here as everybody, and nobody pays for the way.
    return {
      detail: { ...record, cover_pic: goods.cover, ...priced(goods), attr, level_show: 0, express: wayInWords(goods, '包邮') },
    }
  },
  poster(call: Call<{ goods_id: Value }>) {
    const goods = chosen(call.world, call.number('goods_id'))
    return goodsPoster(call, goods, pageInPoints(goods))
  },
  poster_config(call: Call<{ goods_id: Value }>) {
    const goods = chosen(call.world, call.number('goods_id'))
    return { config: posterChoices, info: goodsPoster(call, goods, pageInPoints(goods)) }
  },
  // Builds the same poster information that poster and poster_config answer with, so the picture
  // agrees with what they describe.
  poster_generate(call: Call<PosterForm & { goods_id?: Value }>) {
    const goods = chosen(call.world, call.number('goods_id'))
    return makePoster(call, goodsPoster(call, goods, pageInPoints(goods)))
  },

  detail(call: Call<{ id: Value }>) {
    const offer = offerIn(call, 'coupon')
    // The coupon is taken out of the record so that its rule can be replaced: an offer that is not
    // daily gets a sentence about its monthly renewal added, a daily one keeps the rule as it is.
    const { coupon, ...record } = couponOffer(call, offer)
    return { detail: { ...record, coupon: { ...coupon, rule: rulesOf(offer, coupon.rule) }, pay_type: payTypeOf(offer) } }
  },
  integral_mall_detail(call: Call<{ id: Value }>) {
    const offer = offerIn(call, 'prop')
    const { lottery, now, offers } = call.world
    // A kind without days has expire_type 1 and empty times. With days, the card runs from the
    // start of today, and one second is taken off its end so that the last valid moment is shown:
    // an end at midnight reads as 23:59:59 of the day before.
    const kind = lottery.props.kind(offer.gives.id)
    return {
      title: kind.name,
      not_get_num: offers.leftFor(offer, call.account),
      remark: rulesOf(offer, `${kind.desc}。`),
      ...priceOf(offer),
      // Of one that is had now.
      expire_type: kind.days ? 2 : 1,
      begin_time: kind.days ? localDateTime(dayStart(now())) : '',
      end_time: kind.days ? localDateTime(lottery.props.endOf(kind) - SECOND) : '',
    }
  },
  /** Takes an offered prop card. */
  order(call: Call<{ id: Value }>) {
    // A refusal inside take ends the call, so the success message is not reached.
    take(call, offerIn(call, 'prop'))
    return answer({ msg: '兑换成功，道具卡可在抽赏时使用' })
  },
} satisfies Handlers

/** Takes an offer at the price that was shown, or refuses. */
function take({ world, me, agree }: Call, offer: Offer): void {
  // The price is agreed before the offer is taken, so a refusal costs nothing. Points are scaled
  // by 100 to match amounts in hundredths: 50 points are agreed as 5000, while a price in beans is
  // already in that unit.
  agree(offer.pays === 'points' ? offer.price * 100 : offer.price)
  world.offers.take(me(), offer)
}

/** Nothing is left for whoever has had theirs. */
function limitedRecord({ world, account }: Call, goods: Goods) {
  const { id, cover, name, points, stock, limit } = goods
  // A limit of 0 means no limit, and visitors see the real stock. With a limit of 1 and one piece
  // ordered, left_stock becomes 0 for that account even if others can still order.
  const isHad = account && limit > 0 && world.stock.orderedBy(account.id, goods) >= limit
  return { id, goods_pic: cover, goods_name: name, integral: points, left_stock: isHad ? 0 : stock }
}

export const pointsCounter = {
  /** The offers for one purse; those without one cost nothing and are received in the coupon centre. */
  coupon(call: Call<{ page: Value; pay_type?: Value; type: Value }>) {
    const { world, account, number } = call
    // A missing or unknown pay type gives undefined, which selects the free coupons below.
    const pays = payTypes[number('pay_type')]
    const page = number('page', 1)
    if (!pays) {
      const free = world.coupons.kinds.filter((kind) => world.coupons.isOffered(kind, account?.id))
      const record = (kind: (typeof free)[number]) => {
        // Sent as text, and '0' for visitors. It is placed after the spread of couponRecord so
        // that it takes precedence.
        const is_receive = account && world.coupons.hasReceived(account.id, kind.id) ? '1' : '0'
        return { id: kind.id, integral_num: 0, price: 0, not_get_num: kind.left, coupon: { ...couponRecord(kind), is_receive } }
      }
      return { list: pageOf(free, page).rows.map(record) }
    }
    const isDaily = number('type') === DAILY
    const offers = world.offers.offered(account).filter((offer) => offer.pays === pays)
    // Compares two booleans, so the daily list gets daily coupons and the other list gets the
    // rest.
    const coupons = offers.filter(({ gives, daily }) => gives.kind === 'coupon' && (daily !== undefined) === isDaily)
    // Props are added to the daily answer alone, whatever their own daily value, and are not
    // paged: each page repeats them.
    const props = offers.filter(({ gives }) => gives.kind === 'prop')
    return {
      list: pageOf(coupons, page).rows.map((offer) => couponOffer(call, offer)),
      ...(isDaily && {
        IntegralMallProp: props.map((offer) => ({
          id: offer.id,
          prop_id: offer.gives.id,
          ...priceOf(offer),
          name: world.lottery.props.kind(offer.gives.id).name,
        })),
      }),
    }
  },
  exchangeCoupon(call: Call<{ id: Value }>) {
    take(call, offerIn(call, 'coupon'))
    return answer({ msg: '兑换成功，优惠券已放入“我的优惠券”' })
  },
  coupon_order(call: Call<{ limit: Value; new_pay_type: Value; page: Value }>) {
    const { world, me, number } = call
    const pays = payTypes[number('new_pay_type')]
    const done = world.offers.of(me()).filter(({ offer }) => offer.gives.kind === 'coupon' && offer.pays === pays)
    // The id is that of the exchange made, not of the offer.
    return pageOf(done, number('page', 1), number('limit', 10)).rows.map(({ id, offer }) => ({
      id,
      is_pay: 1,
      integralCoupon: { ...priceOf(offer), coupons: couponRecord(world.coupons.kind(offer.gives.id)) },
    }))
  },

  integral_goods_list(call: Call<{ limit: Value; page: Value }>) {
    const { world, number } = call
    const { rows, pages } = pageOf(world.goods.limited.goods, number('page', 1), number('limit', FIRST_LIMITED))
    // An empty list still reports one page.
    return { data: rows.map((goods) => limitedRecord(call, goods)), last_page: Math.max(1, pages) }
  },
  /** One piece of the limited goods, for points alone. */
  exchange(call: Call<{ id: Value; name: string; mobile: string; address: string; remark: string }>) {
    const { world, me, number, text, shown } = call
    const goods = world.goods.limited.byId(number('id')) ?? refuse('该商品已下架')
    // The request names no style or count, so it is the first style, once.
    const pieces = [{ goods, style: goods.styles[0], count: 1 }]
    world.sales.order(me(), {
      seller: 'points',
      pieces,
      address: receiverOf(text('name'), text('mobile'), text('address')),
      shown,
    })
    return answer({ msg: '兑换成功' })
  },
  /** Everything that somebody has had for points. */
  goodsLog({ world, me, number }: Call<{ limit: Value; page: Value }>) {
    // Unpaid orders and closed ones are left out.
    const had = world.sales.of(me(), 'points').filter(({ paidAt, state }) => paidAt && state !== 'closed')
    const lines = had.flatMap(({ id: order, lines }) =>
      lines.map(({ id, picture, name, points, count }) => ({
        id: order * 100 + id,
        goods_pic: picture,
        goods_name: name,
        integral: points * count,
      })),
    )
    // Pages count lines, not orders, so an order's lines may be split between two pages.
    const { rows, pages } = pageOf(lines, number('page', 1), number('limit', 10))
    return { data: rows, last_page: Math.max(1, pages) }
  },
} satisfies Handlers
