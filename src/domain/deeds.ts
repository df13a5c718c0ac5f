import type { DataOf } from './answers'
import type { ApiResponse } from './api-response'
import type { EndpointName } from './endpoints'

/** How an order stands. */
export type OrderState = 'unpaid' | 'paid' | 'closed'

/** What the servers tell of the order that a request has made, or begun to pay: with its answer, and anew whenever they are asked. */
export interface AnsweredOrder {
  /** What it is paid by. */
  no: string
  state: OrderState
}

/** Where people find what came of something. */
interface Place<Data = unknown> {
  name: string
  page(state: OrderState, answer: ApiResponse<Data>): string
}

export interface DeedKind<Data = unknown> {
  /** In words, such as "订单". */
  what: string
  /** What happens only once, however often it is tried, such as "扣款". */
  once: string
  place?: Place<Data>
  /** An order that isn't paid waits there. */
  waits?: boolean
  /** What it brings is seen on the page where it was begun, and nowhere before. */
  reveals?: boolean
  /** Asked by GET, the endpoint only reads. */
  byPost?: boolean
  /** Better words for what came of it than the usual ones. */
  done?(answer: ApiResponse<Data>): string
}

const at = (name: string, url: string): Place => ({ name, page: () => url })
const own: Place = {
  name: '我的订单',
  page: (state) => `/pages/order/index/index?isActive=0&status=${{ closed: 0, unpaid: 1, paid: 2 }[state]}`,
}
const market: Place = {
  name: '商城订单',
  page: (state) =>
    `/plugins/jingdong/vexo-shopping-status/vexo-shopping-status?status=${{ closed: 6, unpaid: 2, paid: 3 }[state]}`,
}
const partner = at('我的订单', '/plugins/jingdong/advancedCar/advancedCar?selectedTypeId=2')
const bag = at('赏袋', '/plugins/blind_box/bag/bag')

const order = (place: Place, waits = false): DeedKind => ({ what: '订单', once: '下单或扣款', place, waits })
const advancement = { what: '进阶', once: '消耗赏品' }
const exchange: DeedKind = {
  what: '兑换',
  once: '扣除',
  place: at('我的兑换', '/plugins/integral_mall/exchange/exchange'),
  done: ({ msg }) => `您之前已${msg}`,
}
const shipping = (place: Place): DeedKind => ({ what: '发货申请', once: '发货或扣款', place })
const ring: DeedKind = { what: '抽奖', once: '扣除', place: at('我的中奖记录', '/plugins/pond/prize/prize') }
const draws: DeedKind = { what: '抽赏', once: '扣款', reveals: true, done: () => '您之前购买的盲盒已有结果' }
const application = (place: Place): DeedKind => ({ what: '申请', once: '提交', place, byPost: true })
const saving: DeedKind = { what: '保存', once: '新增', done: () => '您之前提交的内容已保存', byPost: true }
const atDesk: DeedKind = { what: '操作', once: '操作', done: ({ msg }) => `您之前提交的操作已完成（${msg}）`, byPost: true }

/**
 * Everything that takes something from people, gives something away or hands something in. Before one of these leaves the phone it
 * is written down, and its owner learns what came of it, also when the answer gets lost or the app begins anew.
 */
export const deedKinds = {
  'mch.order_submit': order(own, true),
  'integral_mall.order_submit': order(own, true),
  'fission.order_submit': order(own, true),
  'pond.order_submit': order(own, true),
  'exchange.exchange_submit': order(own, true),
  'vexo_shopping_market.create': order(market, true),
  'vexo_shopping_market.re_create': order(market, true),
  'jd.balance_pay': order(partner),
  'panicBuying.order_submit': order(at('我的订单', '/pages/order/index/index?isActive=6&status=0')),
  'market.card_coupon_place': order(at('我的订单', '/pages/order/index/index?isActive=1&status=0')),
  'new_integral.exchange': order(at('我的订单', '/pages/order/index/index')),
  'newHome.createOrder': { what: '付款', once: '扣款', place: at('商城', '/pages/web/web-tmall') },
  'question.monthlyOrderCreate': {
    ...order(at('我的卡包', '/pages/coupon/vipCards/vipCards?activeTab=1')),
    done: () => '恭喜你，购买成功！会员卡已放入“我的卡包”',
  },
  'new_recharge.pay_data': { what: '付款', once: '扣款' },

  'order.pay': draws,
  'order.open_box': draws,
  'blind_box.pay_data_wx': draws,
  'pond.lottery': ring,
  'pond.lottery_pond_all': ring,

  'blind_box.complete_order': shipping(own),
  'jd.send_out_order': shipping(partner),
  'jd.Jd_send_out_order_merge': shipping(partner),

  'blind_box.advance_exchange': {
    ...advancement,
    place: {
      name: '进阶记录',
      page: (_state, { data }) => `/plugins/blind_box/advanced_recording/advanced_recording?kind=${data?.type ?? ''}`,
    },
  },
  'jd.save_advance': { ...advancement, place: at('进阶记录', '/plugins/jingdong/recordingList/recordingList') },
  'blind_box.start_compose': {
    what: '合成',
    once: '消耗赏品',
    place: bag,
    done: ({ data }) => `您之前合成的${data.name}已放入赏袋`,
  },

  'integral_mall.order': exchange,
  'new_integral.exchangeCoupon': exchange,
  'new_integral.doExchange': {
    what: '兑换',
    once: '兑换',
    place: at('兑换记录', '/plugins/exchange-center/exchange-records/exchange-records'),
    done: ({ msg }) => `您之前${msg}`,
  },
  'new_integral.convert_balance': { what: '积分转换', once: '扣除' },
  'set_up.nickname': { what: '昵称修改', once: '扣除积分' },
  'integral_mall.buy_balance': {
    what: '交易请求',
    once: '扣除积分',
    place: at('积分交易', '/plugins/transaction/index'),
    done: ({ msg }) => `您之前${msg}`,
  },
  'integral_mall.sure_buy_balance': {
    what: '交易',
    once: '扣除',
    place: { name: '积分交易', page: (_state, { data }) => `/plugins/transaction/index?status=${data?.status ?? ''}` },
    // Taken or refused.
    done: ({ msg }) => `您之前处理的积分交易：${msg}`,
  },

  'order.refund': application(at('售后列表', '/pages/order/refund/index')),
  'order.cancel': application(at('售后列表', '/pages/order/refund/index')),
  'order.refund_express': application(at('售后列表', '/pages/order/refund/index')),
  'order.appraise': { what: '评价', once: '提交', byPost: true },
  'jd.after_sales_lunch': application(at('换货申请', '/plugins/jingdong/requestExchange/requestExchange')),
  'vexo_shopping_market.refund_apply': application(
    at('我的售后', '/plugins/jingdong/vexo-shopping-status/vexo-shopping-returned-status'),
  ),
  'vexo_shopping_market.refund_express': application(
    at('我的售后', '/plugins/jingdong/vexo-shopping-status/vexo-shopping-returned-status'),
  ),
  'user.apply': application(at('亏损补偿', '/pages/user-center/claims-compensation/claims-compensation')),
  'card.createHuifuAccount': { what: '绑卡申请', once: '绑卡' },
  'check_in.supple_sign': { what: '补签', once: '消耗补签卡', place: at('签到', '/plugins/check_in/index/index') },
  'question.submit': {
    what: '反馈',
    once: '提交',
    place: at('反馈历史', '/plugins/user_feature_feedback/feedback-history/feedback-history'),
  },

  'app_admin.goods_edit': saving,
  'app_admin.cat_edit': saving,
  'mch.mch_cat_edit': saving,
  'app_admin.user_recharge': { ...atDesk, once: '充值或扣除' },
  'app_admin.load_boxes': atDesk,
  'app_admin.load_boxes_fore': atDesk,
  'app_admin.cash_save': atDesk,
  'app_admin.cash_apply': atDesk,
  'app_admin.close_finance': atDesk,
  'order.clerk_qr_code': { what: '核销', once: '核销', byPost: true },
  'app_admin.order_cancel': atDesk,
  'app_admin.order_refund': atDesk,
  'app_admin.order_send': atDesk,
} satisfies { [Name in EndpointName]?: DeedKind<DataOf<Name>> }

export type DeedName = keyof typeof deedKinds

export const kindOf = (name: DeedName): DeedKind => deedKinds[name]

/** Nobody knows yet. */
export const openWords = ({ what, once }: DeedKind): string => `${what}结果确认中，请稍后再次提交，不会重复${once}`

const states = { unpaid: '待付款', awaited: '已付款，结果确认中', paid: '已成功', closed: '已关闭' }

/** What came of it, for whoever didn't hear it then. */
export function outcomeWords({ what, place, done }: DeedKind, state: keyof typeof states, answer: ApiResponse): string {
  if (done && state === 'paid') return done(answer)
  return `您之前提交的${what}${states[state]}${place ? `，可在“${place.name}”中查看` : ''}`
}
