import { advanceTypes, type AdvanceType } from '../../../src/domain/goods/advancement'
import { newSecret } from '../secrets'
import { blankGoods, type Goods, type GoodsStyle } from './goods'

/** How an electronic card is redeemed: by a number with its password, or by a link with its code. */
const secretKinds = { password: 101, link: 302 } as const

/** Rights that are sold as cards, and what has to be known about them. */
export interface CardOffer {
  id: number
  kind: AdvanceType
  brand: string
  picture: string
  rules: string[]
  /** How they are redeemed. */
  secretKind?: number
  variants: { id: number; name: string; worth: number; stock: number }[]
}

/** What its buyer redeems it with. */
export interface CardSecret {
  type: number
  code: string
  pass: string
  url: string
  url_pass: string
}

export const cardOffers = (): CardOffer[] => [
  {
    id: 50_001,
    kind: advanceTypes.redPacket,
    brand: '支付宝红包',
    picture: '/img/voucher/packet.png',
    rules: ['每次进阶一个，填写与实名一致的支付宝账号。', '24小时内到账，账号填写有误无法补发。'],
    variants: [
      { id: 501, name: '10元', worth: 1000, stock: 200 },
      { id: 502, name: '50元', worth: 5000, stock: 60 },
      { id: 503, name: '100元', worth: 10_000, stock: 0 },
    ],
  },
  {
    id: 50_002,
    kind: advanceTypes.coupon,
    brand: '芒果影音会员',
    picture: '/img/voucher/film.png',
    rules: ['卡密在订单中查看。', '卡密自发放起一年内有效，兑换后不退不换。', '同一影音账号可叠加使用。'],
    variants: [
      { id: 511, name: '月卡', worth: 2500, stock: 300 },
      { id: 512, name: '季卡', worth: 6800, stock: 120 },
      { id: 513, name: '年卡', worth: 19_800, stock: 40 },
    ],
  },
  {
    id: 50_003,
    kind: advanceTypes.coupon,
    brand: '三点一刻咖啡券',
    picture: '/img/voucher/coupon.png',
    rules: ['打开链接，凭验证码领取后到店出示。', '自发放起九十天内有效，兑换后不退不换。'],
    secretKind: secretKinds.link,
    variants: [
      { id: 521, name: '中杯', worth: 1800, stock: 240 },
      { id: 522, name: '大杯', worth: 2400, stock: 160 },
    ],
  },
]

/** The category of the shop front where they lie. */
export const CARD_SHELF = 8001

const letters = (count: number) => newSecret().toUpperCase().slice(0, count)
const inFours = (text: string) => text.match(/.{4}/g)!.join('-')

export function issueCard({ secretKind = secretKinds.password }: Goods): CardSecret {
  const isLink = secretKind === secretKinds.link
  return {
    type: secretKind,
    code: isLink ? '' : inFours(letters(16)),
    pass: isLink ? '' : letters(8),
    url: isLink ? `https://card.vexogou.example/${newSecret()}` : '',
    url_pass: isLink ? letters(6) : '',
  }
}

/** The same cards as goods: those that are sold and those that pieces are turned into come out of one stock. */
export function asGoods({ id, brand, picture, rules, variants, secretKind }: CardOffer): Goods {
  const styles = variants.map((variant, index): GoodsStyle => ({
    id: variant.id,
    choice: [index],
    picture,
    price: variant.worth,
    points: 0,
    weight: 0,
    get stock() {
      return variant.stock
    },
    set stock(left) {
      variant.stock = left
    },
  }))
  const values = variants.map(({ id: attr_id, name: attr_name }) => ({ attr_id, attr_name, pic_url: picture }))
  return Object.assign(blankGoods(0), {
    id,
    name: brand,
    title: brand,
    brand,
    secretKind: secretKind ?? secretKinds.password,
    cover: picture,
    pictures: [picture],
    description: rules.map((rule) => `<p>${rule}</p>`).join(''),
    price: Math.min(...styles.map(({ price }) => price)),
    styles,
    attrGroups: [{ attr_group_id: 1, attr_group_name: '规格', attr_list: values }],
  } satisfies Partial<Goods>)
}
