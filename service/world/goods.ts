import type { AttrGroup } from '../../src/domain/goods'
import type { Env } from './env'

/** One value for every attribute group, with a price and a stock of its own. */
export interface GoodsStyle {
  id: number
  /** Indexes into the values of the groups, in the groups' order. */
  choice: number[]
  picture: string
  /** In cents. */
  price: number
  stock: number
  /** In grams. */
  weight: number
}

/** A time of lower prices. */
export interface FlashSaleTime {
  from: number
  /** Without an end it goes on until it is taken back. */
  to?: number
  /** In cents. */
  price: number
  stock: number
}

export interface MarketGoods {
  id: number
  name: string
  subtitle: string
  categoryId: number
  brandId: number
  cover: string
  pictures: string[]
  /** In cents, of the cheapest style. */
  price: number
  /** What it cost before, in cents. */
  originalPrice: number
  /** For members, in cents; 0 when they pay the same. */
  memberPrice: number
  /** What holders of a member card pay, in tenths: "9.5"; an empty text when they pay the same. */
  cardDiscount: string
  sales: number
  /** Of all styles together. */
  readonly stock: number
  attrGroups: AttrGroup[]
  /** At least one; a goods without attributes has just this one. */
  styles: GoodsStyle[]
  facts: { label: string; value: string }[]
  /** HTML. */
  description: string
  /** Bought by talking to the shop. */
  negotiable: boolean
  withdrawn: boolean
  /** Pieces that one person may buy; 0 for any number. */
  limit: number
  /** The moment from which it is sold. */
  sellsFrom: number
  flashSale?: FlashSaleTime
}

/** Values may cost a multiple of the goods' price. */
type Value = string | [name: string, times: number]

interface Line {
  name: string
  subtitle: string
  /** Views of a goods are numbered; 0 is its cover. */
  picture: (index: number, view: number) => string
  groups: [name: string, values: Value[]][]
  material: string
  size: string
  weight: number
  story: string[]
}

const drawn = (family: string) => (index: number, view: number) => `/img/${family}/g${index}${view ? `-${view}` : ''}.png`
const figure = drawn('figure')
const VIEWS = 10
/** The pictures of goods take turns by number: display case, keyring, cushion, and so on. */
const KINDS_OF_WARE = 8
const ware = (kind: number) => (index: number, view: number) => `/img/goods/${KINDS_OF_WARE * (index * VIEWS + view) + kind}.png`

const lines: Line[] = [
  {
    name: '午后茶会系列手办',
    subtitle: '三点一刻，茶已经泡好了',
    picture: figure,
    groups: [
      ['款式', ['草莓茶裙', '蓝莓礼帽', '抹茶斗篷']],
      ['规格', ['单只', ['整套', 2.8]]],
    ],
    material: 'PVC、ABS',
    size: '约 7 × 6 × 11 cm',
    weight: 180,
    story: ['茶杯、方糖和小银勺都能取下来，换一个位置，就是另一个下午。', '每一只都由画师手绘表情，嘴角的弧度各不相同。'],
  },
  {
    name: '星空旅行盲盒挂件',
    subtitle: '挂在包上，走到哪里都有星星',
    picture: figure,
    groups: [['款式', ['流星', '月牙', '小行星', '望远镜']]],
    material: '软胶、合金',
    size: '约 5 × 4 × 7 cm',
    weight: 45,
    story: ['合金扣反复开合三千次不松动，背着跑步也不会掉。', '星星部分在暗处会发出微光。'],
  },
  {
    name: '限定款大号公仔',
    subtitle: '抱起来，比你想的还要大一圈',
    picture: figure,
    groups: [],
    material: '短毛绒、PP 棉',
    size: '约 38 × 30 × 55 cm',
    weight: 1250,
    story: ['全国限量两千只，每一只都缝有独立编号。', '表布可以拆下来手洗。'],
  },
  {
    name: '四季花园桌面摆件',
    subtitle: '在书桌上种一座小花园',
    picture: figure,
    groups: [['季节', ['春樱', '夏荷', '秋枫', '冬梅']]],
    material: '树脂',
    size: '约 10 × 10 × 13 cm',
    weight: 420,
    story: ['四款可以拼成完整的一圈，中间正好放下一盏小灯。', '花瓣与叶片分开开模，边缘薄而不利。'],
  },
  {
    name: '夜光收藏版',
    subtitle: '关灯以后，它才真正醒来',
    picture: figure,
    groups: [['光色', ['薄荷绿', '海盐蓝']]],
    material: 'PVC、夜光粉',
    size: '约 8 × 7 × 14 cm',
    weight: 230,
    story: ['在灯下放十分钟，能亮大约六小时。', '附带编号收藏卡和防尘罩。'],
  },
  {
    name: '周年纪念礼盒',
    subtitle: '把一整年的故事装进一个盒子',
    picture: drawn('box'),
    groups: [['版本', ['标准版', ['典藏版', 1.9]]]],
    material: '纸、PVC、棉',
    size: '约 32 × 24 × 12 cm',
    weight: 980,
    story: ['内含手办一只、明信片十二张、帆布袋一只。', '典藏版另有一只金色特别款。'],
  },
  {
    name: '迷你展示柜',
    subtitle: '给心爱的它们一个家',
    picture: ware(0),
    groups: [
      ['颜色', ['奶白', '樱粉', '墨绿']],
      ['层数', ['三层', ['五层', 1.5]]],
    ],
    material: '亚克力、铝合金',
    size: '约 30 × 18 × 36 cm',
    weight: 1600,
    story: ['磁吸门轻轻一碰就合上，灰尘进不来。', '隔板高度可以自己调。图中手办不随柜出售。'],
  },
  {
    name: '金属徽章套装',
    subtitle: '别在衣领上的小小骄傲',
    picture: drawn('ip'),
    groups: [],
    material: '锌合金、珐琅',
    size: '直径约 3 cm，一套六枚',
    weight: 90,
    story: ['珐琅填色后低温烘烤，颜色不会掉。', '背面双针固定，不会转圈。'],
  },
  {
    name: '软胶钥匙扣',
    subtitle: '出门前摸一摸，钥匙就在',
    picture: ware(1),
    groups: [['款式', ['微笑', '眨眼', '打瞌睡']]],
    material: '环保软胶、合金',
    size: '约 6 × 5 cm',
    weight: 35,
    story: ['捏一捏会慢慢弹回来，没有气味。'],
  },
  {
    name: '绒面抱枕',
    subtitle: '追剧、午睡和发呆的好搭档',
    picture: ware(2),
    groups: [['尺寸', ['40 cm', ['55 cm', 1.4]]]],
    material: '水晶绒、PP 棉',
    size: '以所选尺寸为准',
    weight: 600,
    story: ['枕芯可以取出，枕套能放进洗衣机。', '两面图案不同，翻个面就是新的一天。'],
  },
]

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const FIRST_ID = 5001
/** Prices end in 90 cents. */
const priceTag = (cents: number) => Math.max(1, Math.round(cents / 100)) * 100 - 10

/** Goods by their place in the catalogue that are sold in a way of their own. */
const soldOut = [7, 33, 58]
const negotiable = [17, 62]
const limited = [2, 22, 45]
const upcoming = new Map([
  [11, 30 * MINUTE],
  [28, 2 * DAY + 3 * HOUR],
])
const flashSales: [index: number, from: number, to?: number][] = [
  [3, -2 * HOUR, 26 * HOUR],
  [12, -HOUR, 5 * HOUR],
  [24, -DAY],
  [31, 20 * HOUR, 44 * HOUR],
  [40, -3 * DAY, -HOUR],
]

function combinations(groups: Line['groups']): number[][] {
  return groups.reduce<number[][]>(
    (all, [, values]) => all.flatMap((choice) => values.map((_, index) => [...choice, index])),
    [[]],
  )
}

const nameOf = (value: Value) => (typeof value === 'string' ? value : value[0])
const timesOf = (value: Value) => (typeof value === 'string' ? 1 : value[1])

export function createGoods(
  { random, now }: Env,
  brands: { id: number; name: string }[],
  categoryCount: number,
  count: number,
): MarketGoods[] {
  const start = now()
  return Array.from({ length: count }, (_, index) => {
    const brand = brands[index % brands.length]
    const line = lines[index % lines.length]
    const price = (Math.floor(random() * 290) + 19) * 100 - 10
    const sales = Math.floor(random() * 1800)
    const stock = soldOut.includes(index) ? 0 : Math.floor(random() * 300) + 1
    const picture = (view: number) => line.picture(index, view)
    const cover = picture(0)
    const attrGroups = line.groups.map(([name, values], group) => ({
      attr_group_id: group + 1,
      attr_group_name: name,
      attr_list: values.map((value, place) => ({
        attr_id: place + 1,
        attr_name: nameOf(value),
        pic_url: group === 0 && place ? picture(place) : cover,
      })),
    }))
    const choices = combinations(line.groups)
    const styles = choices.map((choice, place) => ({
      id: (FIRST_ID + index) * 100 + place,
      choice,
      picture: attrGroups[0]?.attr_list[choice[0]].pic_url ?? cover,
      price: priceTag(choice.reduce((cents, value, group) => cents * timesOf(line.groups[group][1][value]), price)),
      // The last style of a goods with many is the first to run out.
      stock: choices.length > 3 && place === choices.length - 1 ? 0 : Math.ceil(stock / choices.length),
      weight: line.weight,
    }))
    const sale = flashSales.find(([place]) => place === index)
    return {
      id: FIRST_ID + index,
      name: `${brand.name} ${line.name}`,
      subtitle: line.subtitle,
      categoryId: (index % categoryCount) + 2,
      brandId: brand.id,
      cover,
      pictures: [cover, picture(7), picture(8), picture(9)],
      price: Math.min(...styles.map((style) => style.price)),
      originalPrice: index % 3 === 0 ? 0 : priceTag(price * 1.25),
      memberPrice: index % 4 === 1 ? priceTag(price * 0.95) : 0,
      cardDiscount: index % 6 === 2 ? '9.5' : '',
      sales,
      get stock() {
        return this.styles.reduce((sum, style) => sum + style.stock, 0)
      },
      attrGroups,
      styles,
      facts: [
        { label: '品牌', value: brand.name },
        { label: '材质', value: line.material },
        { label: '尺寸', value: line.size },
        { label: '适用年龄', value: '14 岁以上' },
      ],
      description: [
        `<p><strong>${line.subtitle}</strong></p>`,
        ...line.story.map((words, place) => `<p>${words}</p><p><img src="${picture(7 + place)}" alt=""></p>`),
        '<p>手工涂装，个体之间会有细微差别；颜色以实物为准。</p>',
      ].join(''),
      negotiable: negotiable.includes(index),
      withdrawn: false,
      limit: limited.includes(index) ? 2 : 0,
      sellsFrom: start + (upcoming.get(index) ?? -DAY),
      flashSale: sale && {
        from: start + sale[1],
        to: sale[2] === undefined ? undefined : start + sale[2],
        price: priceTag(price * 0.7),
        stock: Math.ceil(stock / 3),
      },
    }
  })
}
