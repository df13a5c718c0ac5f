import type { Env } from './index'

export interface Brand {
  id: number
  name: string
  icon: string
  categoryId: number
}

export interface MarketGoods {
  id: number
  name: string
  categoryId: number
  brandId: number
  cover: string
  /** In cents. */
  price: number
  sales: number
  stock: number
}

const categories = ['推荐', '潮玩手办', '毛绒玩偶', '收藏卡牌', '盒中扭蛋', '文具周边', '展示收纳']

const brandNames = [
  '云朵兔',
  '星际猫局',
  '森林信使',
  '甜梦熊',
  '铁皮先锋',
  '月球邮差',
  '海盐企鹅',
  '花园小鹿',
  '像素小队',
  '深海奇谈',
  '纸片剧场',
  '山海小怪',
  '泡芙狐',
  '复古电台',
  '糯米团子',
  '雨天青蛙',
  '零点侦探',
  '风筝少年',
  '薄荷恐龙',
  '晴天娃娃',
  '齿轮城堡',
  '奶油幽灵',
  '夏日金鱼',
]

const lines = [
  '午后茶会系列手办',
  '星空旅行盲盒挂件',
  '限定款大号公仔',
  '四季花园桌面摆件',
  '夜光收藏版',
  '周年纪念礼盒',
  '迷你展示柜',
  '金属徽章套装',
  '软胶钥匙扣',
  '绒面抱枕',
]

const GOODS = 120

/** The app's own market: categories, brands and goods. */
export function createMarket({ random }: Env) {
  const cates = categories.map((name, index) => ({ id: index + 1, name }))
  const brands: Brand[] = cates.flatMap(({ id }) =>
    brandNames
      .slice(0, id === 1 ? brandNames.length : 12)
      .map((name, index) => ({ id: id * 100 + index, name, icon: `/img/ip/${name}.png`, categoryId: id })),
  )
  const goods: MarketGoods[] = Array.from({ length: GOODS }, (_, index) => {
    const brand = brands[index % brandNames.length]
    return {
      id: 5001 + index,
      name: `${brand.name} ${lines[index % lines.length]}`,
      categoryId: (index % (categories.length - 1)) + 2,
      brandId: brand.id,
      cover: index % 3 ? `/img/figure/g${index}.png` : `/img/goods/${index}.png`,
      price: (Math.floor(random() * 290) + 19) * 100 - 10,
      sales: Math.floor(random() * 1800),
      stock: Math.floor(random() * 300),
    }
  })
  return { cates, brands, goods }
}
