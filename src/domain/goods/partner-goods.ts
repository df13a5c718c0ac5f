import type { Encoded, Value } from '../answers'
import type { ConsigneeForm } from '../parcels/address'
import type { ShownPrice } from '../sales/order-form'

/** One label of an option, such as a colour, and every goods of the family that carries it. */
export interface PartnerLabel {
  labelName: string
  skuIdSet: (number | string)[]
  imagePath: string | undefined
  selected?: boolean
}

/** An option of a family of goods, its labels by a key that is never shown. */
export interface PartnerDimension {
  dim: number | string
  saleName: string
  saleLabelMap: Record<string, PartnerLabel>
}

export interface PartnerGoodsDetail {
  sellPrice: number | string
  skuName: string
  imageList: { id: number | string; shortPath: string }[]
  introduceImgList: string[]
  /** The fewest that one can buy. */
  lowestBuy: number | string
  paramGroupAttrList: {
    paramGroupName: string
    paramAttributeList: { paramAttrName: string; paramAttrValList: string[] }[]
  }[]
  defaultImagePath: string
}

/** A goods of the partner. Each choice of options is a goods of its own. */
export interface PartnerGoods {
  /** How many one person may buy in a day and in a month; 0 for any number. */
  buy_limit: { day_total?: number | string; month_total?: number | string } | ''
  detail: PartnerGoodsDetail
  similar: PartnerDimension[]
}

/** A goods as the partner's lists show it. */
export interface PartnerItem {
  id: number | string
  thumb: string
  name: string
  price: number | string
}

/** What is being bought from the partner. The pages before a checkout leave it in the storage, under `buy-data`. */
export interface PartnerLine {
  sku_id: number | string
  sku_num: number | string
  isSelected?: boolean
  image: string
  sellPrice: number | string
  sku_name: string
  /** Pieces that one order must have at least. */
  lowestBuy?: number | string
  /** Why it can't be ordered as it stands; empty while it can. */
  trouble?: string
}

/** Goods and their numbers, as they are sent. */
export interface PartnerLines {
  sku_info: Encoded<Pick<PartnerLine, 'sku_id' | 'sku_num'>[]>
}

export interface PartnerOrderForm extends PartnerLines, ConsigneeForm, ShownPrice {
  source_type: 'balance'
  /** "car" for what lies in the cart. */
  buy_type: string
  pay_type: string
  coupon_id: Value
}

/** Has goods sent out that prizes were turned into. */
export interface DispatchForm extends ConsigneeForm {
  /** The freight, in yuan. */
  price: Value
  source_type: 'advance'
  pay_type: 'bag'
  pay_way: string
  token: string
  /** The order for a freight that was paid outside the app. */
  order_no: string
  appid: string
  /** Orders whose goods wait, */
  order_sn?: Value[]
  /** or goods together with the prizes that become them in the same step. */
  sku_id?: Value
  sku_num?: Value
  uuids?: string
}

/** The regions as the partner numbers them. */
export interface PartnerArea {
  provinceId: number | string
  cityId: number | string
  countyId: number | string
  townId: number | string
}
