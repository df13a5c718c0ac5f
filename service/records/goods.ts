/*
 * Turns a goods into the records that pages read: a short entry for lists, the data of the
 * attribute picker, and the full page, which is built from both of these and then adds or replaces
 * fields. Nothing is kept between calls; each record is worked out afresh from the goods, the
 * account if there is one, and the world's clock. Prices stay in cents while they are compared or
 * subtracted and pass through `inYuan` only on their way into a record. Without an account the
 * same records come out, with no member price marked, no coupon received and no favourite.
 */
import { localDateTime } from '../../src/domain/dates'
import type { FlashSale, GoodsDetail, GoodsItem, Sku } from '../../src/domain/goods/goods'
import { inYuan } from '../../src/domain/money/money'
import { couponTypes } from '../../src/domain/sales/coupon'
import {
  counted,
  flashSaleOf,
  limitInWords,
  memberPrice,
  type FlashSaleTime,
  type Goods,
  type GoodsStyle,
  isOffShelf,
} from '../world/goods/goods'
import type { World } from '../world/index'
import { postageInWords } from '../world/parcels/freight'
import { userInfo, type Account } from '../world/people/accounts'
import { waresOf } from '../world/sales/coupons'
import { comingWith } from '../world/sales/goods-coupons'
import { couponRecord } from './coupons'

/** What the servers write where a sale has no end. */
export const NO_END = '2099-12-31 23:59:59'

export const goodsPage = (id: number) => `/pages/goods/goods?id=${id}`

/** Withdrawn, or its time is over. */
export const isOver = ({ now }: World, goods: Goods): boolean => isOffShelf(goods, now())

/** Nothing is taken off a price to talk about. */
const vipCardOffer = (goods: Goods, account?: Account) => ({
  discount: goods.negotiable ? '' : goods.cardDiscount,
  is_vip_card_user: account ? (userInfo(account).is_vip_card_user ?? 0) : 0,
})

/** What members pay less for it; nobody is told of a price to talk about. */
const levelPrice = (goods: Goods, account?: Account): string => {
  // The goods is handed over twice: once as the goods itself, once as the thing whose price is
  // asked for. `goodsAttributes` puts a style in that second place to get the price of one style.
  const price = memberPrice(goods, goods, account)
  // An empty string stands for "no lower price", and `isCheaper` relies on that being falsy. An
  // equal price counts as no advantage.
  return price < goods.price && !goods.negotiable ? inYuan(price) : ''
}

/** Whether somebody pays less for a goods than strangers are told. */
const isCheaper = (goods: Goods, account?: Account): boolean => Boolean(account && levelPrice(goods, account))

/** A goods as lists show it. */
export const goodsItem = (goods: Goods, account?: Account): GoodsItem => ({
  id: goods.id,
  mch_id: 0,
  sign: 'goods',
  type: 'goods',
  name: goods.name,
  cover_pic: goods.cover,
  goods_stock: goods.stock,
  is_level: isCheaper(goods, account) ? 1 : 0,
  level_price: levelPrice(goods, account),
  is_negotiable: goods.negotiable ? 1 : 0,
  vip_card_appoint: vipCardOffer(goods, account),
  price_content: goods.negotiable ? '价格面议' : `￥${inYuan(goods.price)}`,
  sales: `已售${counted(goods, goods.sales)}`,
  original_price: inYuan(goods.negotiable ? 0 : goods.originalPrice),
  page_url: goodsPage(goods.id),
  video_url: goods.video,
})

/**
 * Spells out which attribute values make up a style. `choice` holds one number for each attribute
 * group, matched by position: [1, 0] means the second value of the first group and the first value
 * of the second. Reordering the groups or their values without rewriting `choice` would name the
 * wrong attributes, and a number past the end of a list throws.
 */
export const choiceOf = ({ attrGroups }: Goods, { choice }: GoodsStyle): Sku['attr_list'] =>
  choice.map((value, place) => {
    const { attr_group_id, attr_group_name, attr_list } = attrGroups[place]
    const { attr_id, attr_name } = attr_list[value]
    return { attr_group_id, attr_group_name, attr_id, attr_name }
  })

/** What the attribute picker needs; the lists merge it into their own record of the goods. */
export const goodsAttributes = (world: World, goods: Goods, account?: Account) => ({
  id: goods.id,
  mch_id: 0,
  type: 'goods',
  attr_groups: goods.attrGroups,
  attr: goods.styles.map((style): Sku => ({
    id: style.id,
    attr_list: choiceOf(goods, style),
    price: inYuan(style.price),
    price_member: inYuan(memberPrice(goods, style, account)),
    stock: style.stock,
    pic_url: style.picture,
    no: style.no ?? `VX${style.id}`,
    weight: style.weight,
  })),
  price: inYuan(goods.price),
  level_show: isCheaper(goods, account) ? 1 : 0,
  goods_num: goods.stock,
  buy_goods_auth: true,
  sell_time: Math.max(0, Math.ceil((goods.sellsFrom - world.now()) / 1000)),
  min_number: goods.least,
  limit_buy: { status: goods.limit ? 1 : 0, type: 'all', value: goods.limit },
  unit: goods.unit ?? '件',
})

/**
 * The end is exclusive and the start inclusive. With a sale from 100 to 200, the clock at 99 gives
 * status 1, at 100 status 2, and at 200 no sale at all. A sale without `to` never runs out and
 * shows `NO_END`. The discount is the amount taken off, not the price that remains: 5000 cents
 * sold at 4500 gives 500.
 */
function flashSale(goods: Goods, { from, to, price }: FlashSaleTime, now: number): FlashSale | null {
  if (to !== undefined && to <= now) return null
  return {
    time_status: now < from ? 1 : 2,
    start_at: localDateTime(from),
    end_at: to === undefined ? NO_END : localDateTime(to),
    min_discount: inYuan(goods.price - price),
    discount_type: 2,
    cover: '',
    url: `/plugins/flashSale/saleDetail/saleDetail?id=${goods.id}`,
  }
}

/** What can be received towards this goods. Coupons take nothing off points. */
function couponsFor({ coupons }: World, goods: Goods, account?: Account): GoodsDetail['goods_coupon_center'] {
  // A price of zero ends it here, before any kind of coupon is looked at.
  if (!goods.price) return []
  const wares = waresOf(goods)
  return coupons.kinds
    .filter((kind) => {
      // An empty `only` means the coupon is good for everything; otherwise one matching ware is
      // enough. A coupon limited to A and B covers a goods whose wares are just B.
      const covers = !kind.only.length || kind.only.some(({ ware }) => wares.includes(ware))
      // Postage coupons are left out even when they cover the goods and are on offer.
      return covers && coupons.isOffered(kind) && kind.type !== couponTypes.postage
    })
    .map((kind) => ({ ...couponRecord(kind), is_receive: account && coupons.hasReceived(account.id, kind.id) ? 1 : 0 }))
}

/** What the shop promises with its goods. */
export const promises = [
  { name: '正品保障', remark: '所有商品均由品牌方直接供货，假一赔十。' },
  { name: '7天无理由', remark: '签收之日起七天内，未拆封的商品可以无理由退货。' },
  { name: '48小时内发货', remark: '付款后四十八小时内交给快递，预售商品除外。' },
]

/**
 * The keys must match the values of a goods' `delivery`, because `wayInWords` looks the words up
 * by them.
 */
export const waysToBuyers = { express: '快递送货上门', city: '同城配送，当天送达', offline: '到店自提' }

/** How a goods comes to its buyers, what they pay for that, and where it doesn't go. */
export function wayInWords({ delivery, noDeliveryTo }: Goods, postage: string): string {
  // Postage is named only where something is brought to the buyer; collecting in the shop leaves
  // it out.
  const way = delivery === 'offline' ? waysToBuyers.offline : `${waysToBuyers[delivery]}，${postage}`
  // Places are joined into one bracket, so 西藏 and 新疆 give （西藏、新疆不配送）. With an empty list nothing
  // is appended.
  return way + (noDeliveryTo.length ? `（${noDeliveryTo.join('、')}不配送）` : '')
}

/** A goods as its own page shows it. */
export function goodsDetail(world: World, goods: Goods, account?: Account): GoodsDetail {
  const prices = goods.styles.map((style) => style.price)
  // Needs at least one style: the maximum of an empty list is -Infinity, which would end up in
  // `price_max`. The lower end of the range is `goods.price` itself, so that has to be the price
  // of the cheapest style.
  const highest = Math.max(...prices)
  const sale = flashSaleOf(goods)
  // Wraps a bare price the way `memberPrice` expects it, so both ends of the range get the same
  // member terms.
  const forMembers = (price: number) => inYuan(memberPrice(goods, { price }, account))
  // The order of the spreads matters, since later fields win: `sales` from `goodsItem` is a
  // phrase, and the plain number below replaces it. Promises are numbered from 1, so a goods with
  // [1, 3] shows the first and third; one without a list shows them all.
  return {
    ...goodsItem(goods, account),
    ...goodsAttributes(world, goods, account),
    subtitle: goods.subtitle,
    pic_url: goods.pictures.map((pic_url) => ({ pic_url })),
    price_min: inYuan(goods.price),
    price_max: inYuan(highest),
    price_member_min: forMembers(goods.price),
    price_member_max: forMembers(highest),
    sales: goods.sales,
    is_sales: world.settings.mallSetting.is_show_sales_num,
    is_finish_sell: isOver(world, goods) ? 1 : 0,
    services: promises.filter((_, place) => goods.promises?.includes(place + 1) ?? true),
    guarantee_title: '',
    guarantee_pic: '',
    param_name: '商品参数',
    param_content: goods.facts,
    goods_coupon_center: couponsFor(world, goods, account),
    goods_marketing_award: {
      integral: 0,
      card: [],
      balance: 0,
      coupon: comingWith(world.coupons, goods, world.now()).map(({ id, count }) => ({
        name: world.coupons.kind(id).name,
        num: count,
      })),
    },
    goods_marketing: { limit: goods.limit ? limitInWords(goods) : '', shipping: '', pickup: '' },
    express: wayInWords(goods, postageInWords(memberPrice(goods, goods, account))),
    plugin_extra: { flash_sale: sale ? flashSale(goods, sale, world.now()) : null, composition: null },
    extra_quick_share: {
      share_text: [goods.name, goods.subtitle].filter(Boolean).join('｜'),
      share_pic: goods.pictures.map((pic_url) => ({ pic_url })),
    },
    app_share_pic: '',
    app_share_title: '',
    favorite: Boolean(account && world.goods.favouritesOf(account.id).has(goods.id)),
    template_message_list: [{ template_id: 'sale-reminder' }],
    detail: goods.description,
  }
}
