/*
 * A table says for each deed how to prepare the world, which page to open and what to tap, and one
 * test runs every row twice: first the request never arrives, then it is carried out but its
 * answer is lost. After each loss the app restarts on a neutral page, where it must say nothing in
 * the first case and report the outcome once in the second. What the app remembers across restarts
 * lies in the device storage under 'deeds', which several tests read directly. The later tests
 * reuse rows for several losses at once, a logout, a freight payment and a late bank.
 */
import { expect, test } from 'vitest'
import { encodePieces } from '@/composables/advancement'
import { api } from '@/core/asking/api'
import type { DeedName } from '@/domain/deeds'
import { drawPages } from '@/domain/draws/series'
import type { EndpointName } from '@/domain/endpoints'
import { paramsText } from '@/domain/params'
import { phone as device } from '@/kit'
import { linkTo } from '@/kit/query'
import type { Goods } from '../service/world/goods/goods'
import type { World } from '../service/world/index'
import { stores } from '../service/world/parcels/places'
import { buy } from './buy'
import { visit, type Visit } from './visit'
import { win } from './win'

const MINUTE = 60_000

/** A tap, or whatever else somebody does. */
type Step = string | RegExp | ((phone: Visit) => Promise<unknown>)

/**
 * The at function runs while the world is being built, before any page opens. It may therefore
 * change the world or the storage first and then return an address that contains the ids it has
 * just created.
 */
interface Row {
  /** Where it is done; the world has what that needs. */
  at(world: World): string
  /** None where it begins with the page. */
  steps: Step[]
  /**
   * Rows without this run as the collector.
   */
  as?: 'owner'
  /** What else gets lost: it would tell what happened at once. */
  also?: EndpointName
  /** What people read afterwards, "您之前…" where nothing else is said. */
  told?: string | RegExp
  /** There is an order that nobody has paid, and that waits nowhere: nothing has happened. */
  isSilent?: boolean
}

/**
 * Returns a step instead of typing at once, since the rows are built long before there is a phone.
 */
const type =
  (field: string, text: string): Step =>
  (phone) =>
    phone.type(field, text)
const picks =
  (field: string): Step =>
  async (phone) => {
    // The fields are looked up again on every try, because the one that is wanted may not be drawn
    // yet when the step begins.
    const lines = () => [...phone.element.querySelectorAll<HTMLElement>('.van-field')]
    const line = await phone.until(() => lines().find(({ innerText }) => innerText.includes(field)))
    line.click()
    // Nothing is chosen in the list, so the option that it opens with is the one confirmed.
    await phone.tap('确定')
  }

/**
 * The rows give their orders, pieces and points to this account, the first one in the world.
 */
const me = ({ accounts }: World) => accounts.all[0]
/** Goods that anybody can have without further ado. */
const plain = ({ delivery, stock, styles, limit, least, noDeliveryTo, negotiable, sellsTo, preSale }: Goods) =>
  delivery === 'express' &&
  stock > 20 &&
  styles[0].stock > 5 &&
  !limit &&
  least === 1 &&
  !noDeliveryTo.length &&
  !negotiable &&
  !sellsTo &&
  !preSale

const CHECKOUT = '/pages/order-submit/order-submit'
/**
 * The preview and submit endpoints travel in the link and come from the same group, so one
 * checkout page serves four deeds and the group decides which of them is begun.
 */
const mall = (group: 'mch' | 'integral_mall' | 'fission' | 'pond', entry: object) =>
  linkTo(CHECKOUT, {
    mch_list: [{ mch_id: 0, ...entry }],
    preview_url: api[group].order_preview,
    submit_url: api[group].order_submit,
  })
/**
 * The first style is taken unseen, so the goods must have one in stock; plain checks exactly that
 * style.
 */
const one = ({ id, styles }: { id: number; styles: { id: number }[] }) => ({
  id,
  attr: [],
  num: 1,
  cart_id: 0,
  goods_attr_id: styles[0].id,
})

/** Goods that travel for a freight. */
const partnerLine = (world: World) => {
  // Goods with a limit, little stock or places they are not sent to are left out, since any of
  // these could stop the order before the deed is begun.
  const goods = world.goods.partner.goods.find(
    ({ price, limit, stock, noDeliveryTo }) => price < 10_000 && !limit && stock > 20 && !noDeliveryTo.length,
  )!
  const [style] = goods.styles
  // Prices in the world are a hundred times what the page is given: a style at 2500 gets a
  // sellPrice of 25.
  return { goods, style, line: { sku_id: style.id, sku_num: 1, image: '', sellPrice: style.price / 100, sku_name: goods.name } }
}

/** One piece in the bag that is worth so much in 岚豆. */
function ownsPiece(world: World, cents: number): void {
  const [series] = world.lottery.series
  // The value is divided by 0.3 and rounded up so that the piece never falls short of the amount.
  // For 3100 that makes 10334, and 0.3 of it is 3100.2. The rows find the piece on the page by the
  // name 大赏.
  const prize = { ...series.prizes[0], id: 199_999, name: '大赏', value: Math.ceil(cents / 0.3) }
  // The bag is emptied before the piece goes in, so whoever reads the bag afterwards finds this
  // piece alone.
  world.lottery.bag.forget(me(world))
  world.lottery.bag.put({ at: 0, person: me(world), series, won: [{ prize, num: 1 }] })
}

/** An order of the collector that was paid so long ago. */
function paidBefore(world: World, ago: number, from?: 'market' | 'partner') {
  let order!: ReturnType<typeof buy>
  // The purchase is planned for a moment that has already passed, so that the order is made as of
  // then and not as of now.
  world.agenda.at(world.now() - ago, () => void (order = buy(world, { from })))
  // This runs the planned purchase before the function returns. Without it order would still be
  // undefined, which the exclamation mark above hides from the type checker.
  world.agenda.catchUp()
  return order
}

/** Something that its buyer is to send back. */
function returning(world: World, from?: 'market') {
  // The order matters: something paid for, then a claim on its first line, then the shop's
  // consent, and only after that is there a return whose parcel number can be filled in.
  const order = paidBefore(world, 20 * MINUTE, from)
  const claim = world.claims.ask(order, [order.lines[0]], { kind: 'return', reason: '有划痕' })
  world.claims.agree(claim)
  return claim
}
/**
 * Shared by both rows that report a returned parcel; the one for the mall first has to open the
 * form.
 */
const sentBack = [type('联系电话', '13800000001'), type('快递单号', 'YT100'), type('快递公司', '圆通'), '提交', '确认']

/** The shop has promised to pay out what somebody wants. */
function agreed({ cashOuts }: World): string {
  // This expects the world to begin with a cash-out of this kind, and picks the first. The rows
  // that use it then look under 待打款, where agreed ones wait for their money.
  cashOuts.agree(cashOuts.all().find(({ kind }) => kind === 'blind_box')!)
  return '/pages/app_admin/cash/cash'
}

const MARKET = '/plugins/jingdong/vexo-shopping-order/vexo-shopping-order'
/**
 * The id of the series that is opened on the page for infinite draws.
 */
const ENDLESS = 3

/**
 * The Record type demands a row for every deed name, so a new deed does not compile until somebody
 * has described here how it is done.
 */
const rows: Record<DeedName, Row> = {
  'mch.order_submit': {
    at: ({ goods }) => mall('mch', { goods_list: [one(goods.mall.goods.find(plain)!)] }),
    steps: ['提交订单'],
    told: '您之前提交的订单待付款',
  },
  'integral_mall.order_submit': {
    // Goods that also cost money are passed over, so that the order is paid in points alone and no
    // payment sheet gets between the last step and the answer.
    at: ({ goods }) =>
      mall('integral_mall', { goods_list: [one(goods.points.goods.find((entry) => plain(entry) && !entry.price)!)] }),
    steps: ['提交订单', '确定'],
  },
  'fission.order_submit': {
    at(world) {
      const { redPackets, lottery } = world
      const campaign = redPackets.campaign(1)
      const wall = redPackets.join(me(world), campaign)
      // The friends have to join before the unlocking, whose result supplies both the reward id
      // and the goods for the checkout.
      for (const friend of lottery.crowd.slice(0, 9)) redPackets.join(friend, campaign, me(world))
      const { id, piece } = redPackets.unlock(me(world), wall.id, 15)
      return mall('fission', { reward_log_id: id, goods_list: [one(piece!.goods)] })
    },
    steps: ['提交订单', '确定'],
  },
  'pond.order_submit': {
    at(world) {
      const grid = world.nineGrids.grid(1)
      // Prizes without a style get no chance at all, so the draw must end on goods. Otherwise
      // there would be no piece to put into the order.
      for (const prize of grid.prizes) prize.chance = prize.styleId ? 5000 : 0
      const { id, piece } = world.nineGrids.draw(me(world), grid)
      return mall('pond', { pond_id: id, goods_list: [one(piece!.goods)] })
    },
    steps: ['提交订单', '确定'],
  },
  'exchange.exchange_submit': {
    at: ({ vouchers }) => `/pages/index/index?scene=${vouchers.all[0].print}`,
    steps: ['立即领取', '提交订单', '确定'],
  },
  'vexo_shopping_market.create': {
    at({ goods }) {
      const { id, styles } = goods.market.goods.find(plain)!
      return linkTo(MARKET, { params: paramsText({ arr: [{ goods_id: id, goods_num: '1', rule_id: styles[0].id, id: 0 }] }) })
    },
    steps: ['确认订单', '确定'],
    told: '您之前提交的订单待付款',
  },
  'vexo_shopping_market.re_create': {
    // The order to be paid again has to exist and be unpaid, so it is bought here and named in the
    // address by its id.
    at: (world) => `${MARKET}?type=again&payId=${buy(world, { from: 'market', unpaid: true }).id}`,
    steps: [/^使用积分/, '确认订单', '确定'],
    told: '您之前提交的订单',
  },
  'jd.balance_pay': {
    at(world) {
      // The address of this page carries no goods; they are left in the device storage under
      // 'buy-data' instead.
      device.storage.set('buy-data', JSON.stringify([partnerLine(world).line]))
      return '/plugins/jingdong/goodsOrder/goodsOrder'
    },
    steps: ['确认订单', '确定'],
  },
  'panicBuying.order_submit': {
    at({ goods: { sale }, now }) {
      // The sale must have begun and have more than ten minutes to run, so that it does not end
      // while the steps are being taken.
      const isOn = ({ stock, flashSale }: Goods) => stock && flashSale!.from < now() && flashSale!.to! > now() + 10 * MINUTE
      return `/plugins/flashSale/settlement/settlement?goods_id=${sale.goods.find(isOn)!.id}`
    },
    steps: ['确认订单', '确定'],
  },
  'market.card_coupon_place': {
    at: () =>
      linkTo('/plugins/cardCouponOrder/index', {
        advance_id: 50_002,
        detailId: 511,
        selectedCards: { brand_name: '芒果影音会员' },
        selectedSpecsItem: { card_name: '月卡', price: '25.00' },
      }),
    steps: ['确认订单', '确定'],
  },
  'new_integral.exchange': {
    at({ goods: { limited } }) {
      const goods = limited.goods.find(({ stock }) => stock)!
      const parms = { id: goods.id, goods_name: goods.name, goods_pic: '', integral: goods.styles[0].points }
      return linkTo('/plugins/integral_mall/shipment/shipment', { parms: paramsText(parms) })
    },
    steps: ['确认订单', '确定'],
  },
  'newHome.createOrder': {
    at({ accounts, goods, sales }) {
      const found = goods.mall.goods.find(plain)!
      const pieces = [{ goods: found, style: found.styles[0], count: 1 }]
      return `/plugins/shop_market/t-mall/t-mall?order_no=${sales.order(accounts.all[0], { seller: 'tmall', pieces, outside: true }).no}`
    },
    steps: [/^岚豆/, '确认支付', '确定'],
  },
  'question.monthlyOrderCreate': {
    at: () => linkTo('/plugins/benefitCenter/cardsPay/cardsPay', { param: { card_id: 1 } }),
    steps: ['立即购买', '确定'],
    isSilent: true,
  },
  'new_recharge.pay_data': {
    at(world) {
      const order = buy(world, { unpaid: true })
      // The order is billed before the page opens, because the address refers to it by its number.
      world.sales.bill(order)
      return `/pages/balance/order_pay/order_pay?pay_id=${order.no}`
    },
    steps: ['微信支付', '去支付'],
    isSilent: true,
  },

  'order.pay': {
    at: () => `${drawPages.box}?series_id=1&box_id=1`,
    steps: ['岚×1', '立即兑换'],
    also: 'order.get_result',
  },
  'order.open_box': {
    at({ accounts, books, lottery }) {
      const [person] = accounts.all
      books.open(person, { points: 1_000_000 })
      const choice = {
        kind: 'chances',
        series: lottery.boxes.seriesOf(1),
        count: 3,
        times: 1,
        coupon: 0,
        usePoints: true,
      } as const
      // Three chances are ordered and paid for before the visit, so the steps on the page use up
      // chances instead of paying for a draw. The person needs the points first, since the order
      // is created with usePoints.
      lottery.orders.pay(lottery.orders.create(person, choice), 'outside')
      return `${drawPages.box}?series_id=1&box_id=1`
    },
    steps: ['岚×1', /使用/, '使用'],
  },
  'blind_box.pay_data_wx': {
    at({ accounts, books, lottery }) {
      const [person] = accounts.all
      books.open(person, { points: 1_000_000 })
      const series = lottery.boxes.seriesOf(ENDLESS)
      const choice = { kind: 'draw', series, count: 1, times: 1, coupon: 0, usePoints: true } as const
      // The order is created but left unpaid, and its id goes into the link as pay_id. Opening the
      // page is then enough to begin the deed, which is why the row has no steps.
      const { id } = lottery.orders.create(person, choice, { box: lottery.boxes.boxOf(ENDLESS, 1) })
      return linkTo(drawPages.infinite, { series_id: ENDLESS, para_jump: { pay_id: id, appid: 'wx' } })
    },
    steps: [],
    also: 'order.get_result',
  },
  'pond.lottery': { at: () => '/plugins/pond/index/index?activity_id=1', steps: [/立即/] },
  'pond.lottery_pond_all': {
    at({ accounts, rewards }) {
      // Draws are given beforehand so that drawing all of them at once has something to work on.
      rewards.give(accounts.all[0], [{ kind: 'draw', amount: 5, id: 1 }], '')
      return '/plugins/pond/index/index?activity_id=1'
    },
    steps: [/立即/, '一键抽取'],
  },

  'blind_box.complete_order': {
    at: (world) => linkTo('/plugins/blind_box/packing-boxes/packing-boxes', { pack_order: [win(world, 'D')] }),
    steps: ['确认发货'],
  },
  'jd.send_out_order': {
    at(world) {
      const { goods, style, line } = partnerLine(world)
      const pieces = [{ goods, style, count: 1 }]
      // The pieces are already given and the order waits, so what is left to do on the page is to
      // have it sent.
      const { no } = world.sales.order(me(world), { seller: 'partner', pieces, given: true, waits: true })
      return linkTo('/plugins/jingdong/advancedOrder/advancedOrder', {
        params: paramsText([{ ...line, sku_id: no, id: style.id }]),
      })
    },
    steps: ['确认订单', '确定'],
  },
  'jd.Jd_send_out_order_merge': {
    at(world) {
      const { style, line } = partnerLine(world)
      // The piece is worth 100 more than the style costs, so it covers the price. It must be in
      // the bag before the next line reads the bag to learn its id.
      ownsPiece(world, style.price + 100)
      const [piece] = world.lottery.bag.lying(me(world).id)
      const lines = [{ ...line, id: style.id, uuids: encodePieces([piece.id]) }]
      return linkTo('/plugins/jingdong/advancedOrder/advancedOrder', { params: paramsText(lines), jump: 'advanced' })
    },
    steps: ['确认订单', '确定'],
  },

  'blind_box.advance_exchange': {
    at(world) {
      // The piece is made to be worth slightly more than the target, so a single one is enough to
      // advance.
      ownsPiece(world, world.advancements.find(30_001).worth + 100)
      return '/plugins/blind_box/advanced/advanced?catsId=30001'
    },
    steps: ['大赏', /^进阶$/, '确定进阶'],
  },
  'jd.save_advance': {
    at(world) {
      const { style } = partnerLine(world)
      ownsPiece(world, style.price + 100)
      return `/plugins/jingdong/jdAdvanced/jdAdvanced?sku_id=${style.id}`
    },
    steps: ['大赏', /^进阶$/, '确定进阶'],
  },
  'blind_box.start_compose': {
    at(world) {
      // Old pieces are cleared away first, so the five won next are what the page offers. The
      // steps pick three times, then wait for a percentage before they begin.
      world.lottery.bag.forget(me(world))
      win(world, 'D', 5)
      return '/plugins/synthesizer/index'
    },
    steps: ['D赏 x', '确定', 'D赏 x', '确定', 'D赏 x', '确定', (phone) => phone.sees('%'), '立即合成'],
    told: /您之前合成的.+已放入赏袋/,
  },

  'integral_mall.order': { at: () => '/plugins/integral_mall/coupon/coupon?id=17&type=prop', steps: ['立即兑换', '确认'] },
  'new_integral.exchangeCoupon': { at: () => '/plugins/integral_mall/coupon/coupon?id=2', steps: ['立即兑换', '确认'] },
  'new_integral.doExchange': {
    at: () => '/plugins/exchange-center/index/index',
    steps: [type('请输入兑换码', 'VEXO2026'), '立即兑换'],
    told: '您之前兑换成功，获得积分 * 500',
  },
  'new_integral.convert_balance': { at: () => '/plugins/integral_mall/index/index', steps: ['(临时功能)', '确认', '确定'] },
  'set_up.nickname': { at: () => '/plugins/set_up/index', steps: [/^昵称/, type('用户昵称', '换个名字'), '确定'] },
  'integral_mall.buy_balance': {
    at: () => '/pages/user-center/integral-detail/integral-detail',
    steps: ['发起交易', type('用户中心', '10003'), type('您给对方', '100'), type('对方给您', '1'), '发送交易请求'],
  },
  'integral_mall.sure_buy_balance': {
    at({ accounts: { all }, trades }) {
      // Somebody else's offer has to be open, or there would be nothing to refuse. Refusing is a
      // deed as well, with its own text afterwards.
      trades.offer(all[2], all[0], 100, 100)
      return '/plugins/transaction/index'
    },
    steps: ['拒绝'],
    told: '您之前处理的积分交易：已拒绝交易请求',
  },

  'order.refund': {
    at: (world) => {
      const order = paidBefore(world, 20 * MINUTE)
      return `/pages/order/refund/refund?id=${order.id}&detail_id=${order.lines[0].id}&type=1`
    },
    steps: [picks('退款原因'), '提交'],
  },
  'order.cancel': {
    // Unlike the refund above, this order is bought at the present moment and has not been sent.
    at: (world) => `/pages/order/refund/order-refund?id=${buy(world).id}`,
    steps: [picks('退款原因'), '提交'],
  },
  'order.refund_express': {
    at: (world) => `/pages/order/refund-detail/refund-detail?id=${returning(world).order.id}`,
    steps: ['填写退货单号', ...sentBack],
  },
  'order.appraise': {
    at(world) {
      const order = buy(world)
      // The state is set by hand because receiving comes after sending; only then is the order
      // ready to be appraised.
      order.state = 'sent'
      world.parcels.receive(order)
      return `/pages/order/appraise/appraise?id=${order.id}`
    },
    steps: ['提交'],
  },
  'jd.after_sales_lunch': {
    at(world) {
      // The address names no order, so the page has to find this one by itself; it is bought an
      // hour back in time.
      paidBefore(world, 60 * MINUTE, 'partner')
      return linkTo('/plugins/jingdong/requestExchange/requestExchange', { params: {} })
    },
    steps: [
      ...['申请售后', '换货原因', '商品与页面描述不符', '确认'],
      type('请输入原因', '颜色不对'),
      async (phone) => phone.hasPhotos(100),
      ...['添加图片', '请选择上门取件时间', /月\d+日/, '上午', '确定', '提交', '确定'],
    ],
  },
  'vexo_shopping_market.refund_apply': {
    at(world) {
      // Bought without a delay, since the page is opened on a list of orders by status and the
      // steps start from there.
      buy(world, { from: 'market' })
      return '/plugins/jingdong/vexo-shopping-status/vexo-shopping-status?status=3'
    },
    steps: ['申请售后', '下一步', type('补充描述', '买错了'), '提交审核'],
  },
  'vexo_shopping_market.refund_express': {
    at: (world) => `/plugins/jingdong/vexo-shopping-after-sales/vexo-shopping-exchange?id=${returning(world, 'market').id}`,
    steps: sentBack,
  },
  'user.apply': { at: () => '/pages/user-center/claims-compensation/claims-compensation', steps: ['补偿申请'] },
  'card.createHuifuAccount': {
    at: () => '/plugins/bindBank/bindBank',
    steps: [
      async (phone) => {
        // The form is filled by assigning to the page's own fields, not by typing. Renaming one of
        // those fields breaks this step, although nothing on the screen has changed.
        const { realName: name, cardNo: cert_no, mobile: mobile_no } = me(phone.world)
        const validity = { cert_begin_date: '2020-01-01', cert_validity_type: '1' }
        const card = { card_no: '6217000010001234', prov_id: 2, area_id: 3, agreed: true }
        Object.assign(phone.page(), { name, cert_no, mobile_no, ...validity, ...card })
      },
      '确定绑卡',
    ],
  },
  'check_in.supple_sign': { at: () => '/plugins/check_in/index/index', steps: [/^\d+月\d+日$/, '确定'] },
  'question.submit': {
    at: () => '/plugins/user_feature_feedback/user_feature_feedback',
    steps: [type('问题描述', '这条只应该出现一次'), '提交反馈', '确定'],
  },

  'app_admin.goods_edit': {
    as: 'owner',
    at: ({ goods }) => `/pages/app_admin/add-goods/add-goods?id=${goods.mall.goods.find(plain)!.id}`,
    steps: ['保存'],
  },
  'app_admin.cat_edit': {
    as: 'owner',
    at: () => '/pages/goods-edit/cat-edit/cat-edit',
    steps: [type('分类名称', '徽章'), '保存'],
  },
  'mch.mch_cat_edit': {
    as: 'owner',
    at: () => '/pages/goods-edit/cat-edit/cat-edit?mch_id=11',
    steps: [type('分类名称', '徽章'), '保存'],
  },
  'app_admin.user_recharge': {
    as: 'owner',
    at: () => '/pages/app_admin/user/user',
    steps: ['充值扣除', type('数量', '30'), '确认'],
  },
  'app_admin.load_boxes': {
    as: 'owner',
    at: () => '/pages/app_admin/lottery-manage/manage/index',
    steps: [/^更多操作/, '补箱', '确认'],
  },
  'app_admin.load_boxes_fore': {
    as: 'owner',
    at: () => '/pages/app_admin/lottery-manage/manage/index',
    steps: [/^更多操作/, '补箱', '预补箱', '确认'],
  },
  'app_admin.cash_save': { as: 'owner', at: () => '/pages/app_admin/cash/cash', steps: ['通过', '确认'] },
  'app_admin.cash_apply': { as: 'owner', at: agreed, steps: ['待打款', '打款', '确认'] },
  'app_admin.close_finance': { as: 'owner', at: agreed, steps: ['待打款', '打款', '线下打款', '确认'] },
  'order.clerk_qr_code': {
    as: 'owner',
    // An order collected in a store has no address, so the usual one is taken away explicitly. The
    // page gets the order's number here, not its id.
    at: (world) => `/pages/order/clerk/clerk?id=${buy(world, { store: stores[0], address: undefined }).no}`,
    steps: ['确认核销', '确定'],
  },
  'app_admin.order_cancel': {
    as: 'owner',
    at: (world) => `/pages/app_admin/order-detail/order-detail?id=${buy(world).id}`,
    steps: ['取消订单', '确定'],
  },
  'app_admin.order_refund': {
    as: 'owner',
    at(world) {
      const order = buy(world)
      // The claim must be waiting before the owner opens the list, because the steps go on to
      // agree to it.
      world.claims.ask(order, order.lines, { kind: 'refund', reason: '不想要了' })
      return '/pages/app_admin/order/order'
    },
    steps: ['售后', '处理售后', '同意', '确认'],
  },
  'app_admin.order_send': {
    as: 'owner',
    at: (world) => `/pages/app_admin/send/send?id=${buy(world).id}`,
    steps: ['无需物流', type('请输入物流内容', '同事顺路带去'), '确认发货'],
  },
}
/**
 * The app starts and restarts here, away from the page of the deed, so that a message about the
 * outcome cannot come from that page itself.
 */
const ELSEWHERE = '/pages/order-submit/map'

// Each row goes through both kinds of loss in the same world, the harmless one first. Whatever the
// first run left behind would therefore show up in the second.
test.each(Object.entries(rows))('%s: whoever lost every answer and the app hears once what came of it', async (key, row) => {
  const name = key as DeedName
  let at = ''
  const phone = await visit(ELSEWHERE, {
    as: row.as ?? 'collector',
    storage: { agree: true, popupAgain: true },
    // The address is only known once the world exists. It is kept in the outer variable, and void
    // keeps the callback from returning it.
    world: (world) => void (at = row.at(world)),
  })
  /** What has left the phone, each tap once. */
  const begun = () =>
    new Set(
      phone
        .headersOf(name)
        .filter((headers) => headers.has('X-Attempt') && !headers.has('X-Recall'))
        .map((headers) => headers.get('X-Attempt')),
    ).size
  // Does the deed under the given disturbance, waits until the app admits that it does not know
  // the result, and restarts it.
  const lose = async (how: 'lost' | 'unreachable') => {
    // Attempts from an earlier run are still counted, so the wait below has to compare with this
    // number and not with zero.
    const before = begun()
    // Some pages also read by the endpoint that they save with.
    if (row.steps.length) await phone.page().$pages.open(at)
    if (row.steps.length) await phone.settles()
    // For rows with steps the disturbance starts after the page has loaded; for those without, it
    // has to be in place before the page opens, because opening it begins the deed.
    phone.behaves(name, how)
    // Not awaited, as opening this page may hang on the very answer that is being held back.
    if (!row.steps.length) void phone.page().$pages.open(at)
    for (const step of row.steps) await (typeof step === 'function' ? step(phone) : phone.tap(step))
    // The request must have left before the test goes on. The text names the endpoint, so that a
    // failing row is easy to find.
    await phone.until(() => begun() > before, `${name} was not asked`)
    // The second endpoint fails only once the deed has been asked for, and it recovers before the
    // restart. In between it would give away the result.
    if (row.also) phone.behaves(row.also, how)
    await phone.sees(/结果确认中|网络开了会儿小差/)
    if (row.also) phone.recovers(row.also)
    // The network is back a moment after the app.
    phone.behaves(name, 'unreachable', 1)
    await phone.restart(ELSEWHERE)
  }
  phone.timeFlies()

  // It never arrived: there is nothing to hear, and it can still be done.
  await lose('unreachable')
  // Nothing else like it can be begun before that is known.
  await phone.until(() => !device.storage.get('deeds'), 'Nobody found out that nothing had happened')
  // Only a settled page can prove silence; an earlier look might just be too soon for the message.
  await phone.settles()
  expect(phone.text()).not.toMatch(row.told ?? '您之前')

  // This time the deed is carried out and only its answer goes missing, so the app has something
  // to report.
  await lose('lost')
  if (!row.isSilent) {
    await phone.sees(row.told ?? '您之前')
    await phone.tap(/知道了|确定/)
    // The message has been acknowledged, so another restart must not bring it back; the check
    // below relies on that.
    await phone.restart(ELSEWHERE)
  }
  await phone.settles()
  expect(phone.text()).not.toMatch(row.told ?? '您之前')
  // One attempt for each of the two losses. A third would mean that the app had begun the deed
  // again on its own, for example by ordering twice.
  expect(begun()).toBe(2)
})

test('whoever lost several answers hears of each, and of none later because the servers of another are down', async () => {
  const names = ['integral_mall.order_submit', 'new_integral.exchangeCoupon'] as const
  let pages: string[] = []
  const phone = await visit(ELSEWHERE, {
    as: 'collector',
    // Both addresses are made in the same world, so the two deeds belong to one person and wait
    // side by side.
    world: (world) => void (pages = names.map((name) => rows[name].at(world))),
  })
  phone.timeFlies()
  for (const [index, name] of names.entries()) {
    phone.behaves(name, 'lost')
    await phone.page().$pages.open(pages[index])
    await phone.settles()
    // The cast holds because the two chosen rows consist of plain texts only; a row with a typing
    // step would not work here.
    for (const step of rows[name].steps) await phone.tap(step as string)
    // The list must have grown by one each time: at least one entry after the first deed, two
    // after the second.
    await phone.until(() => device.storage.get('deeds').length > index)
    await phone.sees('结果确认中')
  }
  // Only the later deed can be answered now. Its message has to come although the earlier one,
  // which is first in line, still gets no answer.
  phone.recovers(names[1])
  await phone.restart(ELSEWHERE)
  await phone.sees('您之前已兑换成功')
  await phone.tap('知道了')
  // No restart follows, so the app has to keep asking by itself until the first answer arrives.
  phone.recovers(names[0])
  await phone.sees('您之前提交的订单已成功')
})

test('whoever was logged out before the answer came hears of it after the next login', async () => {
  let at = ''
  const phone = await visit(ELSEWHERE, {
    as: 'collector',
    world: (world) => void (at = rows['integral_mall.order_submit'].at(world)),
  })
  const { accounts, sales } = phone.world
  const person = me(phone.world)
  const before = sales.all.length
  await phone.page().$pages.open(at)
  await phone.settles()
  phone.behaves('integral_mall.order_submit', 'lost', 1)
  await phone.tap('提交订单')
  await phone.tap('确定')
  // The order must exist on the server before the logout; otherwise there would be no outcome to
  // hear of later.
  await phone.until(() => sales.all.length > before)
  accounts.logOut(person.token)
  await phone.sees('立即登录')
  // This stands for the next login: the token goes back into the storage, and the restarted app
  // finds it there.
  device.storage.set('_USER_ACCESS_TOKEN', person.token)
  await phone.restart(ELSEWHERE)
  await phone.sees('您之前提交的订单已成功')
})

test.each([
  ['blind_box.complete_order', '申请成功'],
  ['jd.send_out_order', '结果确认中'],
] as const)(
  '%s: whoever has paid the freight, and lost the answer after that, hears once that it has left',
  async (name, says) => {
    let at = ''
    const phone = await visit(ELSEWHERE, {
      as: 'collector',
      world(world) {
        at = rows[name].at(world)
        // With an empty purse the freight cannot be covered from it, so the payment sheet has to
        // appear. The purse is emptied after the row has prepared its world.
        Object.assign(me(world).purse, { points: 0, beans: 0, cash: 0 })
      },
    })
    await phone.page().$pages.open(at)
    await phone.settles()
    for (const step of rows[name].steps) await phone.tap(step as string)
    await phone.sees('确认付款')
    phone.timeFlies()
    // The answers start to get lost only now, with the payment sheet open, so the request that led
    // to it was still answered and just what follows the payment is in doubt.
    phone.behaves(name, 'lost')
    await phone.tap('确认付款')
    await phone.sees(says)
    await phone.restart(ELSEWHERE)
    phone.recovers(name)
    // Where the page has already said 申请成功, the person knows the result and must not hear it
    // again. Only the other row has news left after the restart.
    if (says === '结果确认中') {
      await phone.sees('您之前提交的发货申请已成功')
      await phone.tap('知道了')
    }
    await phone.settles()
    expect(phone.text()).not.toContain('您之前')
    // Nothing may stay behind in the storage either, or a later start could bring the message
    // back.
    expect(device.storage.get('deeds')).toBeFalsy()
  },
)

test('whoever has paid is never told that they still have to, however late the bank is', async () => {
  let at = ''
  const phone = await visit(ELSEWHERE, {
    as: 'collector',
    world(world) {
      at = rows['vexo_shopping_market.create'].at(world)
      // Neither points nor beans are left, so the order has to be paid through the payment sheet.
      world.books.open(me(world), { points: 0, beans: 0 })
    },
  })
  // Without this endpoint the app cannot learn that the payment went through and has to rely on
  // what it noted itself.
  phone.behaves('vexo_shopping_market.order_result', 'unreachable')
  await phone.page().$pages.open(at)
  await phone.settles()
  for (const step of ['确认订单', '确定', '确认付款']) await phone.tap(step)
  // The restart has to wait for this mark. It is the phone's own record of the payment, and
  // nothing else could contradict the server's answer below.
  await phone.until(() => device.storage.get('deeds')[0]?.isPaid)
  // The answer is real except for its state, which claims that the order is unpaid, as it would be
  // while the bank's word is still on its way.
  phone.behaves('vexo_shopping_market.create', (answer) => ({ ...answer, order: { ...answer.order!, state: 'unpaid' } }))
  await phone.restart(ELSEWHERE)
  // The person's own payment outweighs the state in the answer: the text says paid and awaiting
  // the result, not 待付款.
  await phone.sees('您之前提交的订单已付款，结果确认中')
  await phone.tap('知道了')
  await phone.restart(ELSEWHERE)
  await phone.settles()
  // Once acknowledged, the message stays away after another restart, even though the order is
  // still reported as unpaid.
  expect(phone.text()).not.toContain('您之前')
})
