/** The shop's characters. What each of them looks like, `service/pictures/figure/cast.ts` says. */
export const heroes = [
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
] as const
export type Hero = (typeof heroes)[number]

/** The character that a text names, if it names one. */
export const heroIn = (text: string): Hero | undefined => heroes.find((name) => text.includes(name))

/**
 * The address of a picture: what it is, "figure" or "goods/mug", and whose. A character is drawn as everybody knows
 * it; `which` only chooses its clothes, its pose and the ground.
 */
export function pictureOf(kind: string, name: string, which: number | string): string {
  const hero = heroIn(name)
  const isFamily = !kind.includes('/')
  return `/img/${kind}${isFamily ? '/' : '-'}${hero ? `${hero}-` : ''}${which}.png`
}
