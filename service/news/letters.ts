import { applicationNames, applicationStates } from '../../src/domain/application'
import { DAY } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money'
import { partnerStates } from '../../src/domain/partner-order'
import { amountsInWords } from '../records/after-sales'
import { goodsPage } from '../records/goods'
import { isShipment, type Own } from '../records/own-orders'
import { rewardName, rewardsInWords } from '../records/rewards'
import { hasLetter } from '../world/books'
import { announced } from '../world/draws/series'
import type { World } from '../world/index'
import { levels, type Account } from '../world/people/accounts'
import { benefitText } from '../world/people/levels'
import { boards, leads, type Letter } from '../world/people/messages'
import { Refusal } from '../world/refusal'
import type { HeldCoupon } from '../world/sales/coupons'
import { titleOf } from '../world/sales/index'
import type { News, Order } from '../world/sales/order'

const TRADES = '/plugins/transaction/index'
const TREE = '/plugins/nurture/index?id=1'
const QUIZ = '/plugins/daily_tasks/answers-challenge/answers-challenge'
const LEVEL = '/pages/member/index/index'
const OWN_ORDER = '/pages/order/order-detail/order-detail'
const MARKET_ORDER = '/plugins/jingdong/vexo-shopping-order-detail/vexo-shopping-order-detail'
const PARTNER_ORDERS = '/plugins/jingdong/advancedCar/advancedCar'
const SERIES_DESK = '/pages/app_admin/lottery-manage/manage/index'

const system = (text: string, to: Omit<Letter, 'board' | 'text'>): Letter => ({ board: boards.system, text, ...to })
const activity = (text: string, to: Omit<Letter, 'board' | 'text'>): Letter => ({ board: boards.activity, text, ...to })

/** Where the buyer finds an order. */
function pageOf(own: Own): Pick<Letter, 'lead' | 'link'> {
  const seller = isShipment(own) ? 'mall' : own.seller
  if (seller === 'cards') return { lead: leads.cards }
  const { sent, cancelled } = partnerStates
  if (seller === 'partner')
    return { lead: leads.page, link: `${PARTNER_ORDERS}?selectedTypeId=${own.state === 'closed' ? cancelled : sent}` }
  return { lead: leads.page, link: `${seller === 'market' ? MARKET_ORDER : OWN_ORDER}?id=${own.id}` }
}

/** Where somebody finds what they wanted to pay. */
function placeOf({ lottery, sales }: World, person: Account, number: string): Pick<Letter, 'lead' | 'link' | 'about' | 'playId'> {
  const order = sales.of(person).find(({ payments }) => payments.some(({ no }) => no === number))
  if (order) return pageOf(order)
  const draw = lottery.orders.of(person).find(({ no }) => no === number)
  return draw ? { lead: leads.series, about: draw.series.id, playId: draw.series.playId } : { lead: leads.orders }
}

function newsInWords({ sales }: World, order: Order, news: News): string {
  const title = titleOf(order)
  if (news.kind === 'dropped') return `您的${title}订单已被商家取消`
  const amounts = amountsInWords(news.amounts)
  if (news.kind === 'lapsed') return `您未在期限内支付${title}的尾款，订单已关闭，定金（${amounts}）不予退还`
  const isTurnedBack =
    order.seller === 'partner' && order.state === 'closed' && !order.doneAt && order.lines.every(({ price }) => !price)
  const text = amounts ? `您的${title}已退款，${amounts}已原路退回` : `您的${title}订单已取消`
  if (isTurnedBack) return `${text}，进阶材料已退回赏袋`
  return order.win && !sales.isClaimed(order.win) ? `${text}，奖品可重新兑换` : text
}

/** Writes to people about what becomes of their things. */
export function writeToPeople(world: World): void {
  const { accounts, agenda, bank, books, coupons, goods, lottery, messages, now, parcels, sales, trades } = world

  parcels.onSent(({ carrier, no, lines }, own) => {
    const more = lines.length > 1 ? `等${lines.length}种` : ''
    messages.send(own.person, system(`您的${lines[0].name}${more}已由${carrier.name}寄出，运单号${no}`, pageOf(own as Own)))
  })
  sales.onNews((order, news) => messages.send(order.person, system(newsInWords(world, order, news), pageOf(order))))
  bank.onTurnedAway(({ number, subject, cents }, person) => {
    if (!accounts.byId(person.id)) return
    const text = `您为${subject}支付的￥${inYuan(cents)}未能成交，已原路退回`
    messages.send(person, system(text, placeOf(world, person, number)))
  })
  lottery.shipments.onCancelled((shipment) =>
    messages.send(shipment.person, system('您申请发货的赏品已被商家取消发货，赏品和运费已退回', pageOf(shipment))),
  )
  sales.onChange(({ seller, state, person, lines }) => {
    if (seller === 'cards' && state === 'sent')
      messages.send(person, system(`您购买的${lines[0].name}已发放，请在订单中查看卡密`, { lead: leads.cards }))
  })

  trades.onChange(({ state, from, to, points }) => {
    const open = { lead: leads.page, link: TRADES }
    if (state === 'open') messages.send(to, system(`您收到一笔${points}积分的交易请求，请在两小时内处理`, open))
    if (state === 'done') messages.send(from, system(`您发起的${points}积分交易已完成`, open))
  })

  books.onEntry((entry) => {
    if (!hasLetter(entry)) return
    const { person, purse, amount, title } = entry
    if (purse === 'points') messages.send(person, system(`${title}，${amount}积分已到账`, { lead: leads.points }))
    if (purse === 'beans') messages.send(person, system(`${title}，${amount / 100}岚豆已到账`, { lead: leads.beans }))
    if (purse === 'cash') messages.send(person, system(`${title}，${inYuan(amount)}元已退回余额`, { lead: leads.orders }))
  })

  world.applications.onDecided(({ type, person, state, remark }) => {
    const outcome = state === applicationStates.passed ? '已通过' : `未通过${remark && `：${remark}`}`
    messages.send(person, system(`您的${applicationNames[type]}申请${outcome}`, { lead: leads.page }))
  })

  world.levels.onReached((person, level) => {
    const gifts = benefitText(world.levels.benefits[level])
    messages.send(
      person,
      activity(`恭喜您升级为${levels[level].name}会员，等级福利已到账：${gifts}`, { lead: leads.page, link: LEVEL }),
    )
  })

  world.quiz.onPrize((person, board, rank, prize) => {
    const text = `恭喜您获得答题挑战${board === 'day' ? '每日' : '每期'}排行第${rank}名，奖励已到账：${rewardsInWords(world, [prize])}`
    messages.send(person, activity(text, { lead: leads.page, link: QUIZ }))
  })

  world.turnoverDraws.onWon((person, prize) =>
    messages.send(
      person,
      activity(`恭喜您在昨日流水抽奖中被抽中，奖励已到账：${rewardsInWords(world, [prize])}`, { lead: leads.turnover }),
    ),
  )
  world.nurture.onGrown((person, { name, rewards }) => {
    const text = `您的幸运树${name}了，奖励已到账：${rewardsInWords(world, rewards)}`
    messages.send(person, activity(text, { lead: leads.page, link: TREE }))
  })
  world.rollRooms.onWon(({ id, title }, person, prize) => {
    const text = `恭喜您在福利时刻“${title}”中奖，${rewardName(world, prize)}已到账`
    messages.send(person, activity(text, { lead: leads.rollRoom, about: id }))
  })

  /** Coupons that end on one day share a message. */
  function tellOfEnd({ id, owner }: HeldCoupon, lead: 4 | 7): void {
    const person = accounts.byId(owner)
    const coupon = coupons.of(owner).find((held) => held.id === id && !held.order)
    if (!person || !coupon) return
    const known = messages.of(person, boards.system).find((message) => message.lead === lead && now() - message.at < DAY)
    const all = [...(known?.coupons ?? []), coupon]
    const text =
      lead === leads.endingCoupons ? `您有${all.length}张优惠券即将过期，请尽快使用` : `您有${all.length}张优惠券已过期`
    if (known) Object.assign(known, { coupons: all, text })
    else messages.send(person, system(text, { lead, coupons: all }))
  }
  coupons.onGiven((coupon) => {
    if (coupon.kind.days < 0) return
    agenda.at(coupon.end - DAY, () => tellOfEnd(coupon, leads.endingCoupons))
    agenda.at(coupon.end, () => tellOfEnd(coupon, leads.endedCoupons))
  })

  for (const series of world.series.filter(({ status }) => status === announced))
    agenda.at(series.opensAt, () => {
      const { id, name, playId } = series
      for (const person of accounts.all)
        if (world.reminders.isWanted(person, series))
          messages.send(person, activity(`您预约的${name}开售了`, { lead: leads.series, about: id, playId }))
    })

  lottery.calendar.onFailure(({ series: { name }, boxes }, reason) => {
    if (!(reason instanceof Refusal)) console.error(reason)
    const text = `${name}的${boxes}箱未能补上：${reason instanceof Refusal ? reason.message : '系统繁忙'}`
    for (const person of accounts.all.filter(({ isAdmin }) => isAdmin))
      // What fails every day is said once, until it has been read.
      if (!messages.of(person, boards.system).some((message) => message.text === text && !message.isRead))
        messages.send(person, system(text, { lead: leads.page, link: SERIES_DESK }))
  })

  goods.onReminder(({ userId, goodsId, at }) =>
    agenda.at(at, () => {
      const person = accounts.byId(userId)
      const name = goods.byId(goodsId)?.name
      if (person) messages.send(person, activity(`您关注的${name}还有5分钟开售`, { lead: leads.page, link: goodsPage(goodsId) }))
    }),
  )
}
