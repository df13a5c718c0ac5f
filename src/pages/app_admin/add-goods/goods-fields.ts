/*
 * Describes the merchant's form for one goods as data. One function turns option lists and page
 * openers into three titled groups of fields, another gives the values that a new goods starts
 * from. The two are tied by the field keys, which name properties of the record, so a key has to
 * change in both. Conditions read the current record, which lets a switch such as use_attr decide
 * which other fields apply.
 */
import type { GoodsDescPiece } from '@/composables/desk/description'
import type { DeskRecord, Edited, Field, Option } from '@/composables/desk/fields'
import { is } from '@/domain/flags'

/**
 * Each list feeds one field: services the chips, postage the wheel of `freight`, delivery the
 * wheel of `shipping`.
 */
export interface Choices {
  services: Option[]
  postage: Option[]
  delivery: Option[]
}

/** The parts of a goods that have pages of their own. */
export interface PartPages {
  /**
   * These take no arguments, so whoever supplies them must know which goods is being edited.
   */
  cats: () => unknown
  attr: () => unknown
  detail: () => unknown
  cards: () => unknown
}

/** The description is edited piece by piece. */
export type GoodsForm = Edited<'app_admin.goods_edit'> & { goods_detail: GoodsDescPiece[] }

/**
 * The two conditions are exact opposites: either the link to the styles applies, or price, stock,
 * number and weight of the goods itself, never both.
 */
const hasStyles = ({ use_attr }: GoodsForm) => is(use_attr)
const hasNone = (record: GoodsForm) => !hasStyles(record)
/**
 * A missing list gives an empty string. Two entries labelled A and B give "A、B"; categories are
 * read by `label`, cards by `name`.
 */
const names = (list: any[] | undefined, key: string) => (list ?? []).map((one) => one[key]).join('、')

/**
 * The lists are taken as they are at the call, so a list that is replaced later needs a new call.
 */
export const goodsFields = ({ services, postage, delivery }: Choices, open: PartPages): Record<string, Field<GoodsForm>[]> => ({
  商品信息: [
    { kind: 'pictures', key: 'pic_url', title: '商品图片', most: 9, required: true },
    { kind: 'text', key: 'name', title: '商品名称', placeholder: '请输入商品名称', most: 100, long: true, required: true },
    { kind: 'text', key: 'subtitle', title: '副标题', placeholder: '请输入副标题', most: 100 },
    {
      kind: 'link',
      key: 'cats',
      title: '商品分类',
      placeholder: '请选择',
      required: true,
      shows: ({ cats }) => names(cats, 'label'),
      open: open.cats,
    },
    {
      kind: 'link',
      key: 'goods_detail',
      title: '商品图文描述',
      placeholder: '未设置',
      // Tells only that there is a description; a missing or empty one gives an empty string.
      shows: ({ goods_detail }) => (goods_detail?.length ? '已设置' : ''),
      open: open.detail,
    },
  ],
  价格库存: [
    { kind: 'text', key: 'unit', title: '单位', placeholder: '件', most: 5 },
    { kind: 'number', key: 'original_price', title: '原价', placeholder: '请输入原价', decimal: true, unit: '元' },
    { kind: 'switch', key: 'use_attr', title: '多规格', off: 0 },
    {
      kind: 'link',
      key: 'attr',
      title: '商品规格',
      placeholder: '未设置',
      required: true,
      when: hasStyles,
      // Counts the entries of `attr`: three of them read "3种规格".
      shows: ({ attr }) => (attr?.length ? `${attr.length}种规格` : ''),
      open: open.attr,
    },
    {
      kind: 'number',
      key: 'price',
      title: '售价',
      placeholder: '请输入售价',
      decimal: true,
      unit: '元',
      required: true,
      when: hasNone,
    },
    { kind: 'number', key: 'stock', title: '库存', placeholder: '请输入库存', required: true, when: hasNone },
    { kind: 'text', key: 'no', title: '货号', placeholder: '请输入货号', when: hasNone },
    { kind: 'number', key: 'weight', title: '重量', placeholder: '请输入重量', decimal: true, unit: 'g', when: hasNone },
  ],
  购买与配送: [
    { kind: 'number', key: 'min_number', title: '起购数量', placeholder: '1', required: true },
    { kind: 'switch', key: 'limit_buy_status', title: '限购', off: 0 },
    {
      kind: 'number',
      key: 'limit_buy_value',
      title: '每人限购',
      placeholder: '请输入数量',
      required: true,
      // The amount is required, but only while the limit is switched on.
      when: ({ limit_buy_status }) => is(limit_buy_status),
    },
    { kind: 'wheel', key: 'shipping', title: '配送方式', options: delivery, required: true },
    { kind: 'wheel', key: 'freight', title: '配送范围', options: postage, required: true },
    { kind: 'switch', key: 'is_default_services', title: '默认服务', off: 0 },
    {
      kind: 'chips',
      key: 'services',
      title: '商品服务',
      options: services,
      // The other way round than the limit above: the chips apply while the default services are
      // off. A new goods has them on, so it begins without the chips.
      when: ({ is_default_services }) => !is(is_default_services),
    },
    {
      kind: 'link',
      key: 'cards',
      title: '卡券',
      placeholder: '未添加卡券',
      shows: ({ cards }) => names(cards, 'name'),
      open: open.cards,
    },
  ],
})

/** What a new goods begins with. */
export const newGoods = (): DeskRecord => ({
  pic_url: [],
  name: '',
  subtitle: '',
  cats: [],
  goods_detail: [],
  cards: [],
  services: [],
  attr: [],
  attr_groups: [],
  unit: '件',
  original_price: '',
  use_attr: 0,
  price: '',
  stock: '',
  no: '',
  weight: '',
  min_number: 1,
  limit_buy_status: 0,
  limit_buy_value: '',
  shipping: 'express',
  freight: 1,
  is_default_services: 1,
  detail: '',
})
