/** A series of boxes, as lists show it. */
export interface Series {
  id: number
  name: string
  /** How it is drawn: 10 endless, 14 and 15 card packs, others from numbered boxes. */
  playId: number
  /** For one draw, in cents. */
  price: number
}

const seeds: [name: string, playId: number, price: number][] = [
  ['云朵兔 云端下午茶', 1, 5900],
  ['星际猫局 失重假日', 1, 6900],
  ['铁皮先锋 终局之战', 10, 3900],
  ['深海奇谈 珊瑚秘宝', 1, 4900],
  ['月球邮差 第一封信', 14, 2900],
  ['森林信使 四季来信', 1, 5500],
  ['糯米团子 元气早餐', 15, 1900],
  ['山海小怪 百兽图', 10, 4500],
]

export const createSeries = (): Series[] => seeds.map(([name, playId, price], index) => ({ id: index + 1, name, playId, price }))
