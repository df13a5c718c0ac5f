/*
 * Builds the shop's texts as one list: the dated notices first, then agreements, rules and
 * explanations without a date. Titles are plain text, while contents are HTML put together from
 * paragraphs and links. The postage, the number of rooms a day and the code word are imported, so
 * these texts follow when the values change. The caller hands in the time, and the dates of the
 * notices are counted back from it once, when the list is built.
 */
import { DAY } from '../../../src/domain/dates'
import { CODE_WORD, ROOMS_FOR_ONE } from '../campaigns/roll-rooms'
import { prizePostage } from '../parcels/freight'

export interface Article {
  /**
   * Notices count down from 900 by their place, so the newest of the twelve has 900 and the oldest
   * 889. Putting a new one on top moves the others: what was 900 becomes 899. The other texts have
   * fixed numbers, which have to stay below that range.
   */
  id: number
  /** Some articles are asked for by what they are about. */
  type?: number
  /**
   * For a notice this also makes the file name of its picture, percent-encoded because of the
   * Chinese characters. Whoever rewords such a title has to rename the picture as well.
   */
  title: string
  /**
   * Has to be shown as HTML. A notice starts with its picture, 702 by 300, followed by a single
   * paragraph.
   */
  content: string
  /** When a notice was put up; other texts have no date. */
  at?: number
}

/**
 * The values are set into Chinese sentences just as they are, so each must read as a part of one.
 */
const { near, far, farProvinces } = prizePostage
/**
 * Put together once, when the module loads, for the purchase notes and the welcome to newcomers.
 * It has no full stop, because both sentences add their own after it.
 */
const postage = `${near.free}，偏远地区${far.free}`

/** What hangs on the notice board, the newest first: days ago, title, text. */
const notices: [daysAgo: number, title: string, text: string][] = [
  [1, '周末狂欢：倍开箱最高10倍', '本周六、周日全天，倍开箱系列开放10倍档位，数量有限，先到先得。'],
  [3, '新品上架：糯米团子 毛茸茸集市', '摸起来像刚出炉的面包。首批26箱今日上架，Last赏为特别色公仔。'],
  [6, '发货提速通知', '即日起，现货赏品申请发货后48小时内寄出，大促期间除外。'],
  [12, '关于海盐企鹅 告别巡演下架的说明', '该系列售完即止，已抽出的赏品照常发货，不受影响。'],
  [18, '赏袋没有保管期限', '赏袋里的宝贝想住多久就住多久，凑齐了再一起发货也不迟。'],
  [25, '客服工作时间调整', '在线客服工作时间调整为每天9:00至23:00。'],
  [33, '防诈骗提醒', '官方客服不会向您索要验证码，也不会要求转账。请通过应用内的客服入口联系我们。'],
  [41, '盲盒概率公示', '每个系列的赏品余量与实时概率都可以在抽赏页面查看，抽取结果可以核验。'],
  [52, '春季物流公告', '部分地区受天气影响，送达时间可能延后1至2天。'],
  [60, '社区公约更新', '请友善交流，尊重每一位收藏家。'],
  [75, '积分规则说明', '100积分可抵扣1元，抽赏、签到和邀请好友都可以获得积分。'],
  [90, 'vexo购 正式上线', '欢迎来到 vexo购，祝您每一抽都有好运气。'],
]

/** Leads to a page of the app. */
const link = (page: string, words: string) => `<a href="${page}">${words}</a>`
/**
 * The service agreement and the privacy policy share this link, so both lead to the same page. It
 * has to stand below the link function, a constant that can't be called before its own line has
 * run.
 */
const leave = link('/plugins/set_up/remove-account/index', '注销账号')

/**
 * Each text becomes a paragraph of its own, with nothing between them; no texts give an empty
 * string. Nothing is escaped, which is what lets the links inside a text work. An ampersand or
 * angle bracket that is meant literally must therefore be written as an entity.
 */
const paragraphs = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('')

/** The shop's texts: agreements, notes and explanations. */
export const createArticles = (now: number): Article[] => [
  ...notices.map(([daysAgo, title, text], index) => ({
    id: 900 - index,
    title,
    content: `<p><img src="/img/notice/${encodeURIComponent(title)}.png" alt="" width="702" height="300"></p>${paragraphs(text)}`,
    at: now - daysAgo * DAY,
  })),
  {
    // The one that is meant when none is named.
    id: 0,
    title: '服务协议',
    content: paragraphs(
      '一、vexo购为您提供盲盒抽赏、商城购物、赏品发货与进阶等服务。注册即表示您同意本协议。',
      '二、请使用本人的手机号注册并妥善保管账号。一人可以有多个账号，但账号不得出租或出售。',
      `三、积分、岚豆和优惠券仅限在本应用内使用，不可兑换现金，见《${link('/pages/balance/vipRules/vipRules', '岚豆使用规则')}》。`,
      `四、您可以随时${leave}。注销后，账号中的赏品、积分、岚豆和优惠券一并清除，无法恢复。`,
      '五、协议有变化时，我们会提前在公告中告知。',
    ),
  },
  {
    id: 32,
    title: '用户购买协议',
    content: paragraphs(
      '一、盲盒商品具有随机性，购买前请确认您已了解该系列的赏品与概率。',
      '二、抽出的赏品会放入赏袋，您可以申请发货，或用于进阶与合成。',
      '三、盲盒一经打开，非质量问题不支持退换。',
      '四、未成年人禁止下单。请理性消费，量力而行。',
    ),
  },
  {
    id: 33,
    title: '隐私政策',
    content: paragraphs(
      '一、我们收集什么：您的手机号、昵称、头像和收货地址，以及抽赏、订单和支付的记录。实名认证时另需姓名和证件号码。',
      '二、我们用来做什么：登录、发货、售后、实名核验，以及在您同意后提醒您上新和开售。',
      '三、谁会看到：物流公司看到收货信息，支付机构看到订单金额。除此之外，我们不会把您的信息交给别人。',
      '四、我们保存多久：账号存在期间。注销账号后，依法必须保留的订单记录除外，其余信息都会删除。',
      `五、您可以做什么：随时在应用内查看、更正您的信息，或者${leave}。`,
      '六、有疑问请联系在线客服，我们会在15个工作日内答复。',
    ),
  },
  {
    id: 142,
    type: 3,
    title: '亏损补偿规则',
    content: paragraphs(
      '1.当月抽赏的花费高于所得赏品的官方零售价，即为亏损；每次抽赏只计算一次。',
      '2.亏损满50元可以获得补偿，为亏损金额的10%，以积分或岚豆发放。',
      '3.每月最多申请3次，审核通过后自动发放。',
    ),
  },
  {
    id: 69,
    type: 19,
    title: '购买须知',
    content: paragraphs(`2.盲盒为概率性商品，请理性消费；3.开出的赏品请在赏袋中查看，${postage}。`),
  },
  {
    id: 130,
    title: '哈希算法说明',
    content: paragraphs(
      '每次开盒时，系统把时间种子、您的种子和本单的第几抽（从0数起）用“-”连在一起，计算SHA-256哈希值。',
      '哈希值的前13位换算成0到1之间的小数，乘以号码总数，得出中奖号码；号码落在哪个赏品的范围内，开出的就是哪个赏品。',
      '有幸运数字的系列，哈希值的最后13位同样换算成小数，乘以10后取整，就是这一抽摇出的数字。',
      '种子可以随时修改，修改后从下一次开盒起生效。',
    ),
  },
  {
    id: 74,
    type: 25,
    title: '发货与运费说明',
    content: paragraphs(
      `1.官方零售价${near.free}，不满收取运费${near.postage}；${farProvinces}${far.free}，不满收取${far.postage}。`,
      '2.申请发货后48小时内寄出，预售赏品以页面公布的出荷时间为准。',
      `3.在商城下单时，门店附近可由骑手送达，点此查看${link('/pages/order-submit/map', '配送范围')}。`,
    ),
  },
  {
    id: 118,
    type: 23,
    title: '兑换规则',
    content: paragraphs(
      '1.每个兑换码只能使用一次，兑换后不退不换。',
      '2.兑换所得会立即放入您的账户或“我的优惠券”，可在兑换记录中查看。',
      '3.兑换码印在宣传单和纪念卡上，请妥善保管，不要转发给他人。',
    ),
  },
  {
    id: 116,
    type: 16,
    title: '新人福利',
    content: paragraphs(
      '欢迎来到vexo购！注册后即送优惠券，在“我的”里可以找到。',
      '第一次抽赏前，不妨先看看“赏品余量”，挑一箱自己喜欢的。',
      `抽到的赏品会放进赏袋，${postage}。`,
    ),
  },
  {
    id: 117,
    type: 17,
    title: '更多福利',
    content: paragraphs('欧皇抽赏榜每天更新，可在“我的－排行榜”查看。', '加入官方福利群，第一时间知道上新和优惠。'),
  },
  {
    id: 118,
    type: 18,
    title: '官方福利群',
    content: paragraphs(
      '加入官方福利群，第一时间知道上新和优惠。',
      '保存下方客服的二维码，用微信扫一扫添加好友，备注“进群”即可。',
      '官方客服不会向您索要验证码，也不会要求转账。',
    ),
  },
  {
    id: 114,
    type: 14,
    title: '售后须知',
    content: paragraphs(
      '1.未发货的商品审核通过后直接退款，已发货的商品需要寄回后退款。',
      '2.收到商品后请先验货：确认收货之后不能再申请售后。请保持商品和包装完整。',
      '3.退款按支付方式原路退回：积分、岚豆退回账户，支付宝支付的部分退回支付宝。',
    ),
  },
  {
    id: 115,
    type: 15,
    title: '退货须知',
    content: paragraphs(
      '1.请把商品连同包装和赠品一起寄回，并妥善保留快递单。',
      '2.寄回地址：上海市黄浦区人民大道200号 vexo购售后中心，电话021-62340001。',
      '3.请如实填写快递公司和单号，仓库签收后为您退款或寄出换新商品。',
    ),
  },
  {
    id: 140,
    type: 8,
    title: '岚豆使用规则',
    content: paragraphs(
      '1.岚豆可在商城购物时抵扣，1岚豆等于1元，不可提现。',
      '2.消消乐返还、活动奖励和积分交易所得的岚豆即时到账。',
      '3.订单取消或退款时，已使用的岚豆原路退回。',
    ),
  },
  {
    id: 141,
    type: 22,
    title: '京东专区公告',
    content: paragraphs(
      '1.本专区商品由京东发货，支持岚豆、积分和进阶三种兑换方式。',
      '2.商品暂不配送至新疆、西藏、香港、澳门和台湾，部分商品不配送至青海，下单前请确认收货地址。',
      '3.签收后七天内可以申请换货。',
    ),
  },
  {
    id: 145,
    type: 20,
    title: '福利时刻规则',
    content: paragraphs(
      '1.福利时刻全天开放，每个整点开五个房间，每个房间的开奖时间写在房间里。',
      `2.房间进行中点击“立即参与”即可，每人每个房间限参与一次，每天可参与${ROOMS_FOR_ONE}场。口令房间需要输入当天的口令，口令见页面上方的公告。`,
      '3.开奖时从参与的人中随机抽取，人人机会相同，每人最多中一件。“见者有份”不开奖，参与即得，领完为止。',
      '4.赏品放入赏袋，优惠券放入“我的优惠券”，并通过消息通知您。',
    ),
  },
  {
    id: 146,
    type: 21,
    title: `福利时刻口令：${CODE_WORD}`,
    content: paragraphs(`口令房间每个整点开放，输入“${CODE_WORD}”即可参与。`, '口令不分先后，开奖前输入都有效。'),
  },
  {
    id: 144,
    type: 24,
    title: '答题挑战规则',
    content: paragraphs(
      '1.每天可以答题3次，每次10道单选题，限时3分钟。答对一题得10分，答错和跳过不扣分。',
      '2.开始答题即消耗一次机会。时间到后自动交卷，已提交的答案有效。',
      '3.今日排行取每人当天的最高分，本期排行把每天的最高分相加；分数相同时，用时短的排在前面，每题不足3秒的按3秒计。',
      '4.每天24:00结算今日排行，每周日24:00结算本期排行，前10名的奖励自动放入您的账户、“我的优惠券”或赏袋。',
    ),
  },
  {
    id: 129,
    title: '下载vexo购',
    content: paragraphs('复制链接，在浏览器中打开即可下载最新版本。'),
  },
]
