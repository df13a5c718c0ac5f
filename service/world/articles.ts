/**
 * Builds the shop's texts as one array, made anew at each call of `createArticles`. The rows of
 * the notice table become articles dated back from `now`, and the fixed texts follow them without
 * a date. Nothing is sorted here, so the notices come newest first just because the table is
 * written that way.
 */
export interface Article {
  /**
   * A notice gets 900 minus its place in the table: the first is 900, the twelfth 889. A new row
   * at the top therefore moves each older notice to the next lower number. The fixed texts stay at
   * 130 and below.
   */
  id: number
  /** Some articles are asked for by what they are about. */
  type?: number
  title: string
  content: string
  /** When a notice was put up; other texts have no date. */
  at?: number
}

/**
 * A notice from 3 days ago is dated `now` - 259_200_000, so it keeps the time of day of `now`.
 */
const DAY = 86_400_000

/** What hangs on the notice board, the newest first: days ago, title, text. */
const notices: [daysAgo: number, title: string, text: string][] = [
  [1, '周末狂欢：倍开箱最高10倍', '本周六、周日全天，倍开箱系列开放10倍档位，数量有限，先到先得。'],
  [3, '新品上架：糯米团子 毛茸茸集市', '摸起来像刚出炉的面包。首批26箱今日上架，Last赏为典藏公仔。'],
  [6, '发货提速通知', '即日起，现货赏品申请发货后24小时内寄出，大促期间除外。'],
  [12, '关于海盐企鹅 告别巡演下架的说明', '该系列售完即止，已抽出的赏品照常发货，不受影响。'],
  [18, '赏袋保管期延长至180天', '赏袋里的宝贝可以多住一阵子了，到期前我们会提醒您。'],
  [25, '客服工作时间调整', '在线客服工作时间调整为每天9:00至23:00。'],
  [33, '防诈骗提醒', '官方客服不会向您索要验证码，也不会要求转账。请通过应用内的客服入口联系我们。'],
  [41, '盲盒概率公示', '每个系列的赏品余量与实时概率都可以在抽赏页面查看，抽取结果可以核验。'],
  [52, '春季物流公告', '部分地区受天气影响，送达时间可能延后1至2天。'],
  [60, '社区公约更新', '请友善交流，尊重每一位收藏家。'],
  [75, '积分规则说明', '100积分可抵扣1元，抽赏、签到和邀请好友都可以获得积分。'],
  [90, 'vexo购 正式上线', '欢迎来到 vexo购，祝您每一抽都有好运气。'],
]

/**
 * Texts go in as they stand, so a `<` or `&` in one counts as markup. 'a' and 'b' give
 * '<p>a</p><p>b</p>'.
 */
const paragraphs = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('')

/** The shop's texts: agreements, notes and explanations. */
export const createArticles = (now: number): Article[] => [
  ...notices.map(([daysAgo, title, text], index) => ({
    id: 900 - index,
    title,
    content: paragraphs(text),
    at: now - daysAgo * DAY,
  })),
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
  {
    id: 116,
    type: 16,
    title: '新人福利',
    content: paragraphs(
      '欢迎来到vexo购！注册后即送优惠券，在“我的”里可以找到。',
      '第一次抽赏前，不妨先看看“赏品余量”，挑一箱自己喜欢的。',
      '抽到的赏品会放进赏袋，满99元包邮到家。',
    ),
  },
  {
    id: 117,
    type: 17,
    title: '更多福利',
    content: paragraphs('每月的抽赏榜和欧皇榜都在首页公布。', '加入官方福利群，第一时间知道上新和优惠。'),
  },
  {
    id: 129,
    title: '下载vexo购',
    content: paragraphs('复制链接，在浏览器中打开即可下载最新版本。'),
  },
]
