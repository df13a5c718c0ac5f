export interface Article {
  id: number
  /** Some articles are asked for by what they are about. */
  type?: number
  title: string
  content: string
}

const paragraphs = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('')

/** The shop's texts: agreements, notes and explanations. */
export const createArticles = (): Article[] => [
  {
    id: 32,
    title: '用户购买协议',
    content: paragraphs(
      '一、盲盒商品具有随机性，购买前请确认您已了解该系列的赏品与概率。',
      '二、抽出的赏品会放入赏袋，您可以申请发货、兑换或进阶。',
      '三、盲盒一经打开，非质量问题不支持退换。',
      '四、未成年人禁止下单。请理性消费，量力而行。',
    ),
  },
  {
    id: 69,
    type: 19,
    title: '购买须知',
    content: paragraphs('2.盲盒为概率性商品，请理性消费；3.开出的赏品请在赏袋中查看，满99元包邮。'),
  },
  {
    id: 130,
    title: '哈希算法说明',
    content: paragraphs(
      '每次开盒时，系统把您的种子、时间种子与订单号连在一起计算哈希值。',
      '哈希值换算出的数字落在哪个赏品的范围内，开出的就是哪个赏品。',
      '种子可以随时修改，修改后从下一次开盒起生效。',
    ),
  },
]
