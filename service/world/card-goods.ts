import type { CardOffer } from './advancements'
import type { Goods, GoodsStyle } from './goods'
import { newSecret } from './secrets'

/** How an electronic card is redeemed: by a number with its password, or by a link with its code. */
export const secretKinds = { password: 101, link: 302 } as const

/** What its buyer redeems it with. */
export interface CardSecret {
  type: number
  code: string
  pass: string
  url: string
  url_pass: string
}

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
    ...{ id: variant.id, choice: [index], picture, price: variant.worth, points: 0, weight: 0 },
    get stock() {
      return variant.stock
    },
    set stock(left) {
      variant.stock = left
    },
  }))
  const values = variants.map(({ id: attr_id, name: attr_name }) => ({ attr_id, attr_name, pic_url: picture }))
  return {
    ...{ id, name: brand, title: brand, subtitle: '', categories: [], brand, secretKind: secretKind ?? secretKinds.password },
    ...{ cover: picture, pictures: [picture], video: '', description: rules.map((rule) => `<p>${rule}</p>`).join('') },
    ...{ price: Math.min(...styles.map(({ price }) => price)), points: 0, originalPrice: 0, memberPrice: 0, cardDiscount: '' },
    ...{ sales: 0, styles, facts: [], attrGroups: [{ attr_group_id: 1, attr_group_name: '规格', attr_list: values }] },
    ...{ negotiable: false, withdrawn: false, delivery: 'express', least: 1, limit: 0, noDeliveryTo: [] },
    ...{ released: 0, sellsFrom: 0 },
    get stock() {
      return styles.reduce((sum, { stock }) => sum + stock, 0)
    },
  }
}
