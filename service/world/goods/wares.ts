/*
 * Holds the templates from which goods are made: boxed collectibles, one badge made to order, and
 * things for the home. The first two are written out by hand and draw their pictures through one
 * shared helper. The household wares are computed instead: each row of a compact table gives three
 * wares, and the row and place of each settle its colours, while the kind settles its sizes and
 * picture files. Nothing here changes after loading, and wares of one kind share the same size
 * lists, so whoever reads them must not alter them in place.
 */
import { pictureOf } from './heroes'

/** A value may cost a multiple of the goods' price. */
export type Value = string | [name: string, times: number]

/** What a goods is made from: goods of one ware differ in brand, picture and price. */
export interface Ware {
  /**
   * Also serves as the narrow category of a household ware, whose shelf repeats it as its second
   * entry.
   */
  name: string
  /** Its categories, the wide one and the narrow one. */
  shelf: [string, string]
  subtitle: string
  /** Views of a goods are numbered; 0 is its cover. Goods of one name look the same in every catalogue. */
  picture: (goods: { brand: string; edition: number; index: number }, view: number) => string
  /**
   * One choice is made from each group, so the styles multiply: three colours and two heights give
   * six. A ware with no groups has nothing to choose. A bare string leaves the price as it is,
   * while a pair such as 整套 with 2.8 turns 100 yuan into 280.
   */
  groups: [name: string, values: Value[]][]
  material: string
  /**
   * Text to be read, not a choice. Where the measure depends on the style it only points to the
   * chosen value, as the cushion and the mug do, so it can't be parsed for numbers.
   */
  size: string
  /**
   * One figure for the whole ware: the display case weighs 1600 with three layers and with five.
   * No multiple for weight exists beside the one for price.
   */
  weight: number
  /** In yuan. */
  price: [lowest: number, highest: number]
  story: string[]
}

/**
 * How many picture numbers each edition has to itself. Views must stay below this: view 10 of
 * edition 2 would be number 30, which is already the cover of edition 3.
 */
const VIEWS = 10
/**
 * Binds a kind of drawing and leaves brand, edition and view for later. Edition and view are
 * folded into one number, so edition 2 seen in view 3 is drawn as 23. The index is ignored here,
 * unlike in the household pictures.
 */
const drawn =
  (kind: string): Ware['picture'] =>
  ({ brand, edition }, view) =>
    pictureOf(kind, brand, edition * VIEWS + view)

/** For people who love boxed collectibles. */
export const collectibles: Ware[] = [
  {
    name: '午后茶会系列手办',
    shelf: ['潮玩手办', '系列手办'],
    subtitle: '三点一刻，茶已经泡好了',
    picture: drawn('goods/tea'),
    groups: [
      ['款式', ['草莓茶裙', '蓝莓礼帽', '抹茶斗篷']],
      ['规格', ['单只', ['整套', 2.8]]],
    ],
    material: 'PVC、ABS',
    size: '约 7 × 6 × 11 cm',
    weight: 180,
    price: [59, 129],
    story: ['茶杯、方糖和小银勺都能取下来，换一个位置，就是另一个下午。', '每一只都由画师手绘表情，嘴角的弧度各不相同。'],
  },
  {
    name: '星空旅行盲盒挂件',
    shelf: ['盒中扭蛋', '挂件'],
    subtitle: '挂在包上，走到哪里都有星星',
    picture: drawn('goods/charm'),
    groups: [['款式', ['流星', '月牙', '小行星', '望远镜']]],
    material: '软胶、合金',
    size: '约 5 × 4 × 7 cm',
    weight: 45,
    price: [39, 69],
    story: ['合金扣反复开合三千次不松动，背着跑步也不会掉。', '星星部分在暗处会发出微光。'],
  },
  {
    name: '限定款大号公仔',
    shelf: ['毛绒玩偶', '公仔'],
    subtitle: '抱起来，比你想的还要大一圈',
    picture: drawn('goods/plush'),
    groups: [],
    material: '短毛绒、PP 棉',
    size: '约 38 × 30 × 55 cm',
    weight: 1250,
    price: [199, 399],
    story: ['全国限量两千只，每一只都缝有独立编号。', '表布可以拆下来手洗。'],
  },
  {
    name: '四季花园桌面摆件',
    shelf: ['潮玩手办', '桌面摆件'],
    subtitle: '在书桌上种一座小花园',
    picture: drawn('goods/garden'),
    groups: [['季节', ['春樱', '夏荷', '秋枫', '冬梅']]],
    material: '树脂',
    size: '约 10 × 10 × 13 cm',
    weight: 420,
    price: [89, 169],
    story: ['四款可以拼成完整的一圈，中间正好放下一盏小灯。', '花瓣与叶片分开开模，边缘薄而不利。'],
  },
  {
    name: '夜光收藏版',
    shelf: ['潮玩手办', '夜光手办'],
    subtitle: '关灯以后，它才真正醒来',
    picture: drawn('goods/glow'),
    groups: [['光色', ['薄荷绿', '海盐蓝']]],
    material: 'PVC、夜光粉',
    size: '约 8 × 7 × 14 cm',
    weight: 230,
    price: [99, 199],
    story: ['在灯下放十分钟，能亮大约六小时。', '附带编号收藏卡和防尘罩。'],
  },
  {
    name: '周年纪念礼盒',
    shelf: ['盒中扭蛋', '礼盒'],
    subtitle: '把一整年的故事装进一个盒子',
    picture: drawn('box'),
    groups: [['版本', ['标准版', ['典藏版', 1.9]]]],
    material: '纸、PVC、棉',
    size: '约 32 × 24 × 12 cm',
    weight: 980,
    price: [159, 309],
    story: ['内含手办一只、明信片十二张、帆布袋一只。', '典藏版另有一只金色特别款。'],
  },
  {
    name: '迷你展示柜',
    shelf: ['展示收纳', '展示柜'],
    subtitle: '给心爱的它们一个家',
    picture: drawn('goods/case'),
    groups: [
      ['颜色', ['奶白', '樱粉', '墨绿']],
      ['层数', ['三层', ['五层', 1.5]]],
    ],
    material: '亚克力、铝合金',
    size: '约 30 × 18 × 36 cm',
    weight: 1600,
    price: [129, 239],
    story: ['磁吸门轻轻一碰就合上，灰尘进不来。', '隔板高度可以自己调。图中手办不随柜出售。'],
  },
  {
    name: '金属徽章套装',
    shelf: ['文具周边', '徽章'],
    subtitle: '别在衣领上的小小骄傲',
    picture: drawn('goods/badges'),
    groups: [],
    material: '锌合金、珐琅',
    size: '直径约 3 cm，一套六枚',
    weight: 90,
    price: [29, 59],
    story: ['珐琅填色后低温烘烤，颜色不会掉。', '背面双针固定，不会转圈。'],
  },
  {
    name: '软胶钥匙扣',
    shelf: ['盒中扭蛋', '钥匙扣'],
    subtitle: '出门前摸一摸，钥匙就在',
    picture: drawn('goods/keyring'),
    groups: [['款式', ['微笑', '眨眼', '打瞌睡']]],
    material: '环保软胶、合金',
    size: '约 6 × 5 cm',
    weight: 35,
    price: [19, 39],
    story: ['捏一捏会慢慢弹回来，没有气味。'],
  },
  {
    name: '绒面抱枕',
    shelf: ['毛绒玩偶', '抱枕'],
    subtitle: '追剧、午睡和发呆的好搭档',
    picture: drawn('goods/cushion'),
    groups: [['尺寸', ['40 cm', ['55 cm', 1.4]]]],
    material: '水晶绒、PP 棉',
    size: '以所选尺寸为准',
    weight: 600,
    price: [69, 119],
    story: ['枕芯可以取出，枕套能放进洗衣机。', '两面图案不同，翻个面就是新的一天。'],
  },
  {
    name: '加厚帆布袋',
    shelf: ['展示收纳', '帆布袋'],
    subtitle: '装得下书，也装得下周末',
    picture: drawn('goods/bag'),
    groups: [['尺寸', ['日常款', ['大号', 1.3]]]],
    material: '16 安棉帆布',
    size: '约 36 × 40 cm',
    weight: 260,
    price: [49, 89],
    story: ['内袋刚好放下一只盲盒和一部手机。', '油墨渗进布纹里，洗过也不裂。'],
  },
  {
    name: '陶瓷马克杯',
    shelf: ['文具周边', '杯具'],
    subtitle: '第一口咖啡，由它陪你',
    picture: drawn('goods/mug'),
    groups: [
      ['颜色', ['奶油', '雾蓝', '豆沙']],
      ['容量', ['350 ml', ['480 ml', 1.2]]],
    ],
    material: '高温瓷',
    size: '以所选容量为准',
    weight: 420,
    price: [45, 79],
    story: ['杯底也画了一张脸，喝完才看得见。', '可以进微波炉和洗碗机。'],
  },
  {
    name: '桌面手机支架',
    shelf: ['文具周边', '支架'],
    subtitle: '替你举着手机，从不喊累',
    picture: drawn('goods/stand'),
    groups: [['颜色', ['薄荷', '蜜桃']]],
    material: 'ABS、硅胶',
    size: '约 9 × 8 × 11 cm',
    weight: 150,
    price: [35, 59],
    story: ['底部有防滑垫，横着竖着都放得稳。'],
  },
  {
    name: '艺术微喷海报',
    shelf: ['文具周边', '海报'],
    subtitle: '墙上开一扇小小的窗',
    picture: drawn('goods/poster'),
    groups: [['装裱', ['仅画芯', ['木框', 2.2], ['金属框', 2.6]]]],
    material: '无酸艺术纸',
    size: '约 42 × 60 cm',
    weight: 300,
    price: [39, 99],
    story: ['限量编号，随画附收藏证书。', '十二色微喷，放在窗边也不易褪色。'],
  },
  {
    name: '闪卡补充包',
    shelf: ['收藏卡牌', '卡包'],
    subtitle: '撕开的那一秒，最想要的就在里面',
    picture: drawn('goods/pack'),
    groups: [['规格', ['单包', ['整盒', 18]]]],
    material: '300 克卡纸、镭射膜',
    size: '约 6 × 9 cm，每包五张',
    weight: 20,
    price: [12, 25],
    story: ['每包必有一张闪卡。', '整盒附赠磁吸卡砖一枚。'],
  },
  {
    name: '千片拼图',
    shelf: ['文具周边', '拼图'],
    subtitle: '把一个下雨天慢慢拼起来',
    picture: drawn('goods/puzzle'),
    groups: [['片数', ['500 片', ['1000 片', 1.5]]]],
    material: '蓝芯卡纸',
    size: '约 50 × 70 cm',
    weight: 720,
    price: [59, 99],
    story: ['背面分区印有字母，卡住的时候翻过来看看。', '附同尺寸海报和一小包备用胶。'],
  },
]

/**
 * Used for all three groups of the badge, which makes 10 × 10 × 10 = 1000 styles, the number its
 * subtitle promises. The place of a letter also sets its price: the last one, 海 being before it,
 * costs 1 + 9 / 20 = 1.45 times as a pattern and 1 + 9 / 10 = 1.9 times as a border. Reordering
 * the letters therefore changes prices, and adding one makes the subtitle wrong.
 */
const letters = ['晨', '午', '夜', '风', '花', '雪', '月', '山', '海', '云']

/** Whoever orders it puts it together from three times ten parts. */
export const madeToOrder: Ware = {
  name: '自由搭配定制徽章',
  shelf: ['文具周边', '徽章'],
  subtitle: '一千种组合，总有一枚只属于你',
  picture: drawn('goods/badge'),
  groups: [
    ['底色', letters.map((name) => `${name}色`)],
    ['图案', letters.map((name, index): Value => [`${name}之图`, 1 + index / 20])],
    ['边框', letters.map((name, index): Value => [`${name}纹边`, 1 + index / 10])],
  ],
  material: '锌合金、珐琅',
  size: '直径约 4 cm',
  weight: 30,
  price: [39, 49],
  story: ['选好底色、图案和边框，我们为你单独制作。'],
}

/** The partner sells what one needs at home. A kind is drawn by the name of its picture. */
const household: [first: string, second: string, picture: string, price: [number, number], thirds: string[]][] = [
  ['手机数码', '耳机音箱', 'headphones', [129, 899], ['头戴耳机', '游戏耳机', '儿童耳机']],
  ['手机数码', '电脑外设', 'keyboard', [99, 599], ['机械键盘', '无线键盘', '键鼠套装']],
  ['手机数码', '影像器材', 'camera', [399, 2999], ['拍立得', '运动相机', '儿童相机']],
  ['手机数码', '智能手表', 'watch', [199, 1599], ['运动手表', '儿童手表', '健康手环']],
  ['家用电器', '厨房电器', 'kettle', [79, 399], ['电热水壶', '养生壶', '咖啡壶']],
  ['家用电器', '灯具照明', 'lamp', [49, 459], ['护眼台灯', '氛围夜灯', '落地灯']],
  ['家用电器', '环境电器', 'fan', [89, 699], ['循环扇', '桌面风扇', '无叶风扇']],
  ['居家生活', '杯壶水具', 'bottle', [39, 199], ['保温杯', '运动水壶', '焖烧杯']],
  ['居家生活', '收纳整理', 'basket', [19, 129], ['收纳筐', '桌面收纳', '衣物收纳']],
  ['居家生活', '晴雨用具', 'umbrella', [39, 159], ['折叠伞', '长柄伞', '遮阳伞']],
  ['箱包鞋靴', '双肩背包', 'backpack', [99, 499], ['通勤背包', '书包', '户外背包']],
  ['箱包鞋靴', '旅行箱包', 'suitcase', [199, 999], ['登机箱', '托运箱', '旅行套装']],
  ['箱包鞋靴', '运动鞋', 'shoe', [159, 799], ['跑步鞋', '休闲鞋', '板鞋']],
  ['食品饮料', '茶与咖啡', 'tea', [29, 189], ['乌龙茶', '花果茶', '挂耳咖啡']],
  ['食品饮料', '休闲零食', 'snack', [12, 89], ['坚果', '饼干', '果干']],
  ['母婴玩具', '积木拼插', 'blocks', [69, 499], ['大颗粒积木', '磁力片', '城市积木']],
  ['母婴玩具', '毛绒玩具', 'bear', [39, 259], ['安抚玩偶', '大号抱偶', '手偶']],
]

/**
 * The first name is what a buyer reads, the second is part of a file name. The order counts: each
 * household ware takes a run of neighbouring entries, so moving or adding one recolours nearly the
 * whole catalogue and asks for other picture files.
 */
const palette: [name: string, picture: string][] = [
  ['云白', 'white'],
  ['墨黑', 'black'],
  ['雾蓝', 'blue'],
  ['限定橙', 'orange'],
  ['薄荷绿', 'mint'],
  ['樱花粉', 'pink'],
  ['暖黄', 'yellow'],
]
/**
 * Colours per household ware, and at the same time the number of views that show one colour each.
 * It must not exceed the length of the palette, or a ware would offer the same colour twice.
 */
const COLOURS = 4
/**
 * Keyed by the picture name of the kind, not by category. A kind without an entry gets no second
 * group, which is why the lookup below is tested first. Shoes cost the same in every size, while
 * six bags of a snack cost 5.4 times one bag, less than six bought singly.
 */
const sizes: Record<string, [string, Value[]]> = {
  shoe: ['尺码', ['36', '37', '38', '39', '40', '41', '42', '43']],
  suitcase: ['尺寸', ['20 寸', ['24 寸', 1.2], ['28 寸', 1.4]]],
  bottle: ['容量', ['350 ml', ['500 ml', 1.1], ['750 ml', 1.25]]],
  tea: ['规格', ['尝鲜装', ['家庭装', 2.6]]],
  snack: ['规格', ['单袋', ['六袋', 5.4], ['整箱', 10]]],
}
/**
 * These names must match the picture names in the table above. Food has no colours, so its only
 * group comes from the sizes: a food kind without an entry there would have nothing to choose.
 */
const foods = ['tea', 'snack']

/** What the partner sells, each with its three categories. Neighbouring categories begin with other colours. */
export const householdWares: { first: string; ware: Ware }[] = household.flatMap(([first, second, kind, price, thirds], row) =>
  thirds.map((third, place) => {
    // Decides three things together: no colour group, pictures named with any instead of a colour,
    // and a material that refers to the packaging.
    const isFood = foods.includes(kind)
    // Where in the palette the ware begins. The first row gives 6, 9 and 12, which are places 6, 2
    // and 5 of seven. The next ware always starts 3 further on, or 4 back when a new row begins,
    // and the same place one row down 2 further on. None of these is a multiple of seven, so such
    // neighbours never begin alike.
    const turn = (row + 3) * 2 + place * 3
    // Wraps round the end of the palette: a turn of 6 takes places 6, 0, 1 and 2, which are
    // yellow, white, black and blue.
    const colours = Array.from({ length: COLOURS }, (_, index) => palette[(turn + index) % palette.length])
    // Views 0 to 3 show the colours in the order in which the group lists them, so the two must
    // stay in step. Later views have no colour of their own and fall back to the first.
    const colourOf = (view: number) => (isFood ? 'any' : (colours[view] ?? colours[0])[1])
    return {
      first,
      ware: {
        name: third,
        shelf: [second, third],
        subtitle: '好用的东西，用着用着就忘了它的存在',
        // Later views carry their number at the end, since their colour alone would name the cover
        // again: for the first headphones view 0 ends in yellow.png and view 5 in yellow-5.png.
        // For food, views 0 to 3 are all one file. Brand and edition play no part.
        picture: ({ index }, view) => `/img/household/${kind}-${index}-${colourOf(view)}${view < COLOURS ? '' : `-${view}`}.png`,
        groups: [
          ...(isFood ? [] : [['颜色', colours.map(([name]) => name)] satisfies [string, Value[]]]),
          ...(sizes[kind] ? [sizes[kind]] : []),
        ],
        material: isFood ? '见外包装配料表' : '环保材料',
        size: '以实物为准',
        weight: 800,
        price,
        story: ['送货上门，支持开箱验货。', '七天无理由退换，全国联保。'],
      },
    }
  }),
)
