/*
 * Builds the app's route list from a table of page titles, once, when the module is first loaded.
 * A title's two keys give the path, and the path alone then finds the rest: the screen file, the
 * window settings that differ from the global style, and the pages to fetch ahead. A new page
 * therefore needs a title entry and a file at the matching place, and the other tables only where
 * it departs from the usual. The entry route comes from a module of its own, and by default the
 * app's start imports this table dynamically, apart from that route.
 */
import type { Component } from 'vue'
import type { Route, WindowStyle } from '@/kit/pages'
import { entryRoute } from './entry-route'

/** The titles of all pages, by package and by path inside the package. */
const packages: Record<string, Record<string, string>> = {
  'plugins/exchange-center': {
    'index/index': '兑换中心',
    'exchange-records/exchange-records': '兑换记录',
  },
  'plugins/roll-room': {
    'index/index': '',
    'activity-detail/activity-detail': '',
    'web-games/web-games': '',
  },
  'pages/index': {
    index: '',
  },
  'pages/web': {
    web: '',
    pay: '',
    'web-tmall': '',
    'web-game': '',
  },
  'plugins/home': {
    'index/index': '闪购专区',
    'flash-sale/flash-sale': '闪购专区',
    'home-goods-detail/home-goods-detail': '',
    'calendarPage/calendarPage': '发售日历',
    'calendar-search-list/calendar-search-list': '发售日历列表',
    'home-second-page/home-second-page': '',
    'home-second-more/home-second-more': '',
  },
  'plugins/shop_market': {
    'index/index': '商城',
    'shipment/shipment': '订单结算',
    't-mall/t-mall': '订单结算',
    'tmall-advanced/tmall-advanced': '进阶',
  },
  'plugins/user_feature_feedback': {
    user_feature_feedback: '意见反馈',
    'feedback_and_help/feedback_and_help': '反馈与功能',
    'single-problem/single-problem': '',
    'feedback-history/feedback-history': '反馈历史',
    'single-feedback-history/single-feedback-history': '',
  },
  'plugins/blind_box': {
    'collect/collect_content': '箱子收藏',
    'new-product/new-product-forecast': '新品预告',
    'index/index': 'vexo购',
    'real-name/index': '支付宝实名认证',
    'lottery/lottery': '详情',
    'lottery/lottery-wuxian': '无限赏',
    'lottery/record': '中赏记录',
    'lottery-box/lottery-box': '选择赏箱',
    'user-rule/user-rule': '',
    'lottery-result/lottery-result': '',
    'bag/bag': '赏袋',
    'bag/bag-sub': '赏袋',
    'top/top': '排行榜',
    'advanced/advanced': '进阶',
    'advanced/advancedCard': '进阶',
    'advanced_recording/advanced_recording': '记录',
    'collection/collection': '集集乐进度',
    'buy-blind-box/buy-blind-box': '购买盲盒',
    'disassemble-cards/disassemble-cards': '',
    'disassemble-cards/cards-bag/index': '',
    'disassemble-cards/cards-advanced/index': '合成列表',
    'cards-guzi-list/cards-guzi-list': '',
    'packing-boxes/packing-boxes': '',
  },
  'plugins/fission': {
    'index/index': '',
    'log/log': '',
  },
  'plugins/aliOrderDetail': {
    index: '订单详情',
  },
  'plugins/jingdong': {
    'index/index': '京东',
    'search/index': '',
    'tabsList/index': '',
    'firstClassify/firstClassify': ' ',
    'secondClassifly/secondClassifly': ' ',
    'goodsDetail/goodsDetail': '',
    'goodsOrder/goodsOrder': '订单结算',
    'shoppingCar/shoppingCar': '购物车',
    'advancedOrder/advancedOrder': '订单结算',
    'advancedCar/advancedCar': '我的订单',
    'goodsMore/goodsMore': '',
    'jdAdvanced/jdAdvanced': '',
    'recordingList/recordingList': '',
    'searchHistory/searchHistory': '',
    'browsingHistory/browsingHistory': '浏览记录',
    'requestExchange/requestExchange': '换货申请',
    'completeRequest/completeRequest': '',
    'vexo_shopping_market/vexo_shopping_market': '',
    'vexo_shopping_search/vexo_shopping_search': '',
    'vexo-shopping-goods-detail/vexo-shopping-goods-detail': '商品详情',
    'vexo-shopping-center/vexo-shopping-center': '用户中心',
    'vexo-shopping-car/vexo-shopping-car': '购物车',
    'vexo-shopping-collection/vexo-shopping-collection': '我的收藏',
    'vexo-shopping-order/vexo-shopping-order': '',
    'vexo-shopping-status/vexo-shopping-returned-status': '我的售后',
    'vexo-shopping-status/vexo-shopping-status': '我的订单',
    'vexo-shopping-order-detail/vexo-shopping-order-detail': '',
    'vexo-shopping-order-detail/vexo-shopping-order-returned': '',
    'vexo-shopping-after-sales/vexo-shopping-after-sales': '申请售后',
    'vexo-shopping-after-sales/vexo-shopping-exchange': '退货详情',
    'vexo_shopping_market_second/vexo_shopping_market_second': '',
  },
  'plugins/flashSale': {
    'index/index': '限时抢购',
    'saleDetail/saleDetail': '',
    'settlement/settlement': '结算',
  },
  'plugins/benefitCenter': {
    'index/index': '',
    'drawDetails/drawDetails': '抽奖详情',
    'cardsPay/cardsPay': '',
    'todayBenefit/todayBenefit': '',
    'claimRecords/claimRecords': '本周权益领取记录',
    'vipRules/vipRules': '会员权益',
  },
  'plugins/outWeb': {
    index: '',
  },
  'plugins/transferInfo': {
    index: '转赠记录',
  },
  'plugins/invite_new': {
    index: '活动列表',
    'invite-detail/invite-detail': '',
    'invite-record/index': '我的邀请记录',
    'activity-rule/index': '活动规则',
  },
  'plugins/anchor_invite': {
    index: '邀请码',
  },
  'pages/rules': {
    index: '规则',
  },
  'pages/coupon': {
    'list/list': '',
    'details/details': '',
    'details/details-no-share': '',
    'give/give': '优惠券中心',
    'index/index': '',
    'vipCards/vipCards': '我的卡包',
    'couponCards/couponCards': '我的优惠券',
  },
  'pages/cats': {
    cats: '分类',
  },
  'pages/balance': {
    'pay-view': '',
    balance: '',
    detail: '交易详情',
    'order_pay/order_pay': '订单',
    'vipRules/vipRules': '',
  },
  'pages/goods': {
    list: '商品列表',
    goods: '商品详情',
  },
  'pages/member': {
    'index/index': '',
    'index/experience-record/experience-record': '经验记录',
    'upgrade/upgrade': '升级会员',
    'detail/detail': '会员特权说明',
  },
  'pages/user-center': {
    'user-center': '用户中心',
    'integral-detail/integral-detail': '',
    'integral-detail/detail-item': '积分详情',
    'app-login-page/index': '',
    'another-login/another-login': '',
    'password-login/index': '',
    'one-login/index': '',
    'retrieve-password/index': '',
    'claims-compensation/claims-compensation': '',
    'my-blind-box/my-blind-box': '我的盲盒',
    'buy-blind-recording/buy-blind-recording': '盲盒购买记录',
    'settings/settings': '设置',
    'user-message/user-message': '通知中心',
    'message-detail/message-detail': '',
    'coupon-over/coupon-over': '',
  },
  'pages/address': {
    address: '收货地址',
    'address-edit': '编辑地址',
  },
  'pages/order-submit': {
    'order-submit': '结算',
    'address-pick': '选择地址',
    'store-pick': '选择门店',
    'pay-result': '提交完成',
    map: '配送范围',
    'vip-card': '结算',
  },
  'pages/poster': {
    goods: '生成商品海报',
    poster: '海报',
  },
  'pages/goods-edit': {
    'goods-cat/goods-cat': '编辑商品分类',
    'cat-setting/cat-setting': '分类管理',
    'cat-edit/cat-edit': '',
  },
  'plugins/pond': {
    'index/index': '九宫格抽奖',
    'prize/prize': '中奖记录',
  },
  'plugins/check_in': {
    'index/index': '',
  },
  'plugins/integral_mall': {
    'index/index': '',
    'goods/goods': '商品详情',
    'coupon/coupon': '',
    'exchange/exchange': '我的兑换',
    'integral-exchange/integral-exchange': '积分限兑',
    'shipment/shipment': '订单结算',
  },
  'pages/app_admin': {
    'index/index': '',
    'order-message/order-message': '订单消息',
    'order/order': '订单管理',
    'change-add/change-add': '修改地址',
    'express/express': '快递信息',
    'send/send': '物流信息',
    'order-detail/order-detail': '订单详情',
    'user/user': '用户管理',
    'goods/goods': '商品管理',
    'add-goods/add-goods': '添加商品',
    'goods-attr/goods-attr': '商品规格',
    'goods-attr-edit/goods-attr-edit': '规格值编辑',
    'goods-attr-info/goods-attr-info': '规格明细',
    'goods-detail/goods-detail': '商品图文描述',
    'goods-card/goods-card': '卡券',
    'comment-detail/comment-detail': '评论详情',
    'comment/comment': '评论管理',
    'setting/setting': '商城设置',
    'setting/pay/index': '支付方式',
    'cash/cash': '退豆申请',
    'review-message/review-message': '审核消息',
    'mch-detail/mch-detail': '详情',
    'payment-code/payment-code': '收款码',
    'region-detail/region-detail': '代理申请详情',
    'community-detail/community-detail': '团长申请详情',
    'open-time/open-time': '设置时间段',
    'lottery-manage/index/index': '首页',
    'lottery-manage/day/index': '每日榜单',
    'lottery-manage/day/detail/index': '详情',
    'lottery-manage/manage/index': '盲盒管理',
    'lottery-manage/setting/index': '设置',
    'lottery-manage/edit-detail/index': '编辑',
  },
  'pages/order': {
    'index/index': '我的订单',
    'search/search': '订单搜索',
    'order-detail/order-detail': '订单详情',
    'express-detail/express-detail': '物流详情',
    'refund/refund': '',
    'refund/select-refund-type': '选择售后类型',
    'refund/order-refund': '',
    'refund/index': '售后列表',
    'refund-detail/refund-detail': '订单售后',
    'clerk/clerk': '订单核销',
    'appraise/appraise': '订单评价',
    'appraise-finish/index': '评价完成',
    'express-list/express-list': '物流列表',
    'city-map/city-map': '查看位置',
  },
  'pages/cardCoupon': {
    'order-detail/index': '订单详情',
  },
  'plugins/synthesizer': {
    index: '合成器',
  },
  'plugins/cardCouponOrder': {
    index: '订单结算',
  },
  'plugins/daily_tasks': {
    index: '每日任务',
    'answers-challenge/answers-challenge': '答题挑战',
    'answers-detail/answers-detail': '答题挑战',
  },
  'pages/cart': {
    cart: '购物车',
  },
  'pages/article': {
    'article-list/article-list': '',
    'article-detail/article-detail': '',
  },
  'pages/store': {
    store: '门店列表',
    detail: '店铺详情',
  },
  'pages/search': {
    search: '搜索页',
  },
  'pages/comments': {
    comments: '全部评价',
  },
  'pages/disabled': {
    disabled: '提示页',
  },
  'plugins/set_up': {
    index: '设置',
    'avatarPendant/avatarPendant': '设置',
    'remove-account/index': '注销账号',
    'select-login/index': '选择登录账号',
  },
  'plugins/transaction': {
    index: '积分交易',
  },
  'plugins/bindBank': {
    bindBank: '绑定银行卡',
  },
  'pages/customer': {
    index: '联系客服',
  },
  'plugins/nurture': {
    index: '养成活动',
  },
  'plugins/rollover': {
    'todayRollover/todayRollover': '流水抽奖',
    'yesterdayRollover/yesterdayRollover': '昨日流水奖励',
    'rewardRules/rewardRules': '奖励规则',
  },
  'pages/binding': {
    binding: '绑定手机号',
  },
}

/**
 * For pages that go without the standard title bar. The setting leaves a title from the table in
 * place: "/plugins/blind_box/advanced/advanced" ends up with both its title and the custom style.
 * Where a page needs more than this, the object is spread into a new one, as for the draw index
 * with its distance of 80, so that the additions stay with that page.
 */
const ownHead: Partial<WindowStyle> = { navigationStyle: 'custom' }
/**
 * The text colour goes along with the background, so these pages don't depend on the text style of
 * the global settings. Several pages point to this same object, so a change here reaches them all;
 * a page that should look different needs an object of its own.
 */
const red: Partial<WindowStyle> = { navigationBarBackgroundColor: '#ff0000', navigationBarTextStyle: 'white' }
/**
 * Sets the bar's background and nothing else, so the text style still comes from the global
 * settings. The area behind the page's content is a separate setting, `backgroundColor`, which is
 * why "/plugins/roll-room/index/index" spreads this object and adds that colour itself.
 */
const white: Partial<WindowStyle> = { navigationBarBackgroundColor: '#FFFFFF' }

/** Windows that differ from the global style in more than their title. */
const windows: Record<string, Partial<WindowStyle>> = {
  '/pages/index/index': ownHead,
  '/plugins/blind_box/index/index': { ...ownHead, onReachBottomDistance: 80 },
  '/plugins/blind_box/advanced/advanced': ownHead,
  '/plugins/blind_box/advanced/advancedCard': ownHead,
  '/plugins/invite_new/invite-detail/invite-detail': ownHead,
  '/pages/user-center/app-login-page/index': ownHead,
  '/pages/user-center/one-login/index': { ...ownHead, navigationBarTextStyle: 'white' },
  '/pages/user-center/another-login/another-login': white,
  '/pages/user-center/password-login/index': white,
  '/pages/user-center/retrieve-password/index': white,
  '/pages/order-submit/order-submit': { navigationStyle: 'default' },

  '/plugins/exchange-center/exchange-records/exchange-records': red,
  '/plugins/home/home-second-more/home-second-more': red,
  '/plugins/blind_box/disassemble-cards/cards-bag/index': red,
  '/plugins/blind_box/disassemble-cards/cards-advanced/index': red,
  '/plugins/shop_market/tmall-advanced/tmall-advanced': red,
  '/pages/user-center/user-message/user-message': red,

  '/plugins/shop_market/index/index': white,
  '/plugins/jingdong/firstClassify/firstClassify': white,
  '/plugins/jingdong/secondClassifly/secondClassifly': white,
  '/plugins/jingdong/goodsDetail/goodsDetail': white,
  '/plugins/jingdong/advancedOrder/advancedOrder': white,
  '/plugins/jingdong/advancedCar/advancedCar': white,
  '/pages/user-center/settings/settings': white,
  '/plugins/set_up/index': white,
  '/plugins/set_up/remove-account/index': white,
  '/plugins/set_up/select-login/index': white,
  '/plugins/transaction/index': white,
  '/plugins/bindBank/bindBank': white,
  '/plugins/shop_market/t-mall/t-mall': white,
  '/plugins/roll-room/index/index': { ...white, backgroundColor: '#ffffff' },

  '/plugins/daily_tasks/answers-detail/answers-detail': { disableSwipeBack: true },
  '/plugins/blind_box/new-product/new-product-forecast': { enablePullDownRefresh: true },
  '/pages/goods/list': { onReachBottomDistance: 80 },
}

/**
 * A beginning of paths rather than a path, used below to pick pages to fetch ahead. The closing
 * slash confines it to this one package: without it, a package whose name merely starts with
 * "blind_box" would match too. Longer beginnings narrow the choice: with "lottery/lottery" added
 * it fits "/plugins/blind_box/lottery/lottery" and "/plugins/blind_box/lottery/lottery-wuxian",
 * but neither "/plugins/blind_box/lottery/record" nor
 * "/plugins/blind_box/lottery-box/lottery-box".
 */
const drawPages = '/plugins/blind_box/'

/** What follows a page most often: the code of the pages whose paths begin so is fetched ahead. */
const likelyNext: Record<string, string> = {
  [entryRoute.path]: `${drawPages}lottery/lottery`,
  '/pages/index/index': entryRoute.path,
  '/pages/user-center/user-center': entryRoute.path,
  '/plugins/blind_box/bag/bag': drawPages,
  '/plugins/blind_box/index/index': drawPages,
  '/plugins/blind_box/lottery/lottery': drawPages,
  '/plugins/blind_box/lottery/lottery-wuxian': drawPages,
}

/** The pop-up that offers a newer version: transparent, over the page below, without a title bar. */
const upgradePopup: Route = {
  path: '/app-upgrade/popup',
  meta: {},
  window: {
    navigationStyle: 'custom',
    backgroundColor: 'transparent',
    disableScroll: true,
    animationType: 'fade-in',
    animationDuration: 200,
  },
}

/** A page's file lies at the path of its route; the parts of a page have names that begin with a capital. */
const screens = import.meta.glob<{ default: Component }>(['./pages/**/[a-z]*.vue', './plugins/**/[a-z]*.vue'])

/**
 * Joins what the tables hold about one path. `path` must start with a slash and carry no ".vue",
 * since the same string is the key for windows and pages ahead and the middle of the file name.
 * For "/plugins/blind_box/index/index" the title from the table and the custom head with its
 * distance of 80 make up the window, the loader comes from "./plugins/blind_box/index/index.vue",
 * and the draw pages are fetched ahead. A key in those tables that matches no path exactly has no
 * effect and raises no error.
 */
function route(path: string, title: string): Route {
  // The glob's keys are relative to this folder, so "/pages/cart/cart" is looked up as
  // "./pages/cart/cart.vue", capitals and all. The glob isn't eager: each value is a function that
  // imports the file when called, and this lookup loads nothing yet. Where no file matches, the
  // result is undefined.
  const load = screens[`.${path}.vue`]
  // An empty title is falsy and spreads to nothing, so the title of the global style holds; a
  // single space is truthy and is kept as a title. The settings of the windows table come last and
  // would win over the title. A route without a file has an undefined `load` rather than a
  // function that fails. Otherwise `load` unwraps the default export, and a failed import rejects
  // to whoever called it. `ahead` stays undefined for pages that the table doesn't name.
  return {
    path,
    meta: {},
    window: { ...(title && { navigationBarTitleText: title }), ...windows[path] },
    load: load && (async () => (await load()).default),
    ahead: likelyNext[path],
  }
}

/**
 * Flattens packages and their pages into one list, in the order in which they are written:
 * "pages/web" with "pay" gives "/pages/web/pay". This runs while the module loads, so it has to
 * stay below the tables and the glob that `route` reads. The function itself is hoisted, but those
 * constants are not, and using them earlier would throw a ReferenceError.
 */
const featureRoutes = Object.entries(packages).flatMap(([root, titles]) =>
  Object.entries(titles).map(([path, title]) => route(`/${root}/${path}`, title)),
)

/**
 * The entry route is copied to receive its pages ahead, which leaves the object in its own module
 * unchanged. The app's start hands over that original as well, so two separate objects share one
 * path, and comparing them by identity would fail. Neither the entry route nor the pop-up may also
 * appear among the packages, because the tests demand that paths be unique. The tests further
 * expect exactly one route marked `isQuit`; the pop-up and the feature routes have an empty
 * `meta`, so the mark comes from the entry route.
 */
export const routes: readonly Route[] = [{ ...entryRoute, ahead: likelyNext[entryRoute.path] }, upgradePopup, ...featureRoutes]
