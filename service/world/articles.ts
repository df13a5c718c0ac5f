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
      '每次开盒时，系统把时间种子、您的种子和本单的第几抽（从0数起）用“-”连在一起，计算SHA-256哈希值。',
      '哈希值的前13位换算成0到1之间的小数，乘以号码总数，得出中奖号码；号码落在哪个赏品的范围内，开出的就是哪个赏品。',
      '种子可以随时修改，修改后从下一次开盒起生效。',
    ),
  },
  {
    id: 74,
    type: 25,
    title: '发货与运费说明',
    content: paragraphs(
      '1.官方零售价满99元包邮，不满收取运费12元；内蒙古、新疆、西藏、青海、宁夏、甘肃、海南满299元包邮，不满收取20元。',
      '2.申请发货后48小时内寄出，预售赏品以页面公布的出荷时间为准。',
    ),
  },
]
