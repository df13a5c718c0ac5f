/*
 * Brings goods into the partner's shape: a short row for lists, and a page for one style with the
 * options that lead to the others. A style's `choice` holds one number for each option group, the
 * position of its value in that group's attr_list. Names and options both rely on these positions,
 * so groups or values can't be reordered without changing the choices too.
 */
import type { PartnerDimension, PartnerGoods, PartnerItem } from '../../src/domain/goods/partner-goods'
import { inYuan } from '../../src/domain/money/money'
import type { Goods, GoodsStyle } from '../world/goods/goods'

/** As the partner names its pictures: from the folder of its host. */
export const partnerPath = (picture: string) => picture.replace(/^\/img\//, '')

/**
 * A choice of [1, 0] adds the second value of the first group and the first value of the second.
 */
export const partnerName = ({ name, attrGroups }: Goods, { choice }: GoodsStyle): string =>
  [name, ...choice.map((value, group) => attrGroups[group].attr_list[value].attr_name)].join(' ')

/**
 * Each label lists the styles that have its value, in stock or not. Only the first group has
 * pictures.
 */
const dimensions = ({ attrGroups, styles }: Goods): PartnerDimension[] =>
  attrGroups.map(({ attr_group_id, attr_group_name, attr_list }, group) => ({
    dim: attr_group_id,
    saleName: attr_group_name,
    saleLabelMap: Object.fromEntries(
      attr_list.map(({ attr_id, attr_name, pic_url }, value) => [
        `label${attr_id}`,
        {
          labelName: attr_name,
          skuIdSet: styles.filter(({ choice }) => choice[group] === value).map(({ id }) => id),
          imagePath: group ? undefined : partnerPath(pic_url),
        },
      ]),
    ),
  }))

/** A goods of the partner in one choice of its options, with all others that there are. */
export function partnerGoods(goods: Goods, style: GoodsStyle): PartnerGoods {
  // Puts the style's own picture first and keeps it from showing twice: b with a, b, c gives b, a,
  // c.
  const pictures = [...new Set([style.picture, ...goods.pictures])]
  return {
    buy_limit: goods.limit ? { day_total: goods.limit, month_total: goods.limit } : {},
    detail: {
      sellPrice: inYuan(style.price),
      skuName: partnerName(goods, style),
      imageList: pictures.map((shortPath, index) => ({ id: index + 1, shortPath })),
      introduceImgList: goods.pictures.slice(1),
      lowestBuy: goods.least,
      paramGroupAttrList: [
        {
          paramGroupName: '主体',
          paramAttributeList: goods.facts.map(({ label, value }) => ({ paramAttrName: label, paramAttrValList: [value] })),
        },
      ],
      defaultImagePath: style.picture,
    },
    similar: dimensions(goods),
  }
}

/** Lists show the first choice of options that can be had. */
export function partnerItem(goods: Goods): PartnerItem {
  // Goods that are sold out show their first style, so there must be at least one.
  const style = goods.styles.find(({ stock }) => stock > 0) ?? goods.styles[0]
  return { id: style.id, thumb: partnerPath(style.picture), name: goods.name, price: inYuan(style.price) }
}
