/*
 * Turns events of the shop into messages for the people concerned. `writeToPeople` registers a
 * handler with each part of the world once; afterwards those parts call the handlers, which word a
 * letter and hand it to `messages`. Reminders go through the agenda instead and look at the facts
 * again when their time comes, since things may have been used, extended or withdrawn by then.
 * Coupon letters are the exception to one letter per event: they gather several coupons and are
 * renewed or corrected.
 */
import { DAY, localMinute, SECOND } from '../../src/domain/dates'
import { DRAW_HOME, seriesAddress } from '../../src/domain/draws/series'
import { inYuan } from '../../src/domain/money/money'
import { tradeStates } from '../../src/domain/money/trade'
import { applicationNames, applicationStates } from '../../src/domain/people/application'
import { linkTo } from '../../src/kit/query'
import { tierName } from '../records/draws'
import { goodsPage } from '../records/goods'
import { rewardName, rewardsInWords } from '../records/rewards'
import { hasLetter } from '../world/books'
import { onLastDay, type Season } from '../world/campaigns/season'
import { boardIds } from '../world/campaigns/tasks'
import { pagePlay } from '../world/draws/series'
import { isOffShelf } from '../world/goods/goods'
import type { World } from '../world/index'
import { levels, type Account } from '../world/people/accounts'
import { benefitText } from '../world/people/levels'
import { boards, leads, type Letter } from '../world/people/messages'
import { Refusal } from '../world/refusal'
import type { HeldCoupon } from '../world/sales/coupons'
import { writeToBuyers } from './order-letters'

const TRADES = '/plugins/transaction/index'
const CARD_DRAW = '/plugins/benefitCenter/drawDetails/drawDetails'
const TREE = '/plugins/nurture/index?id=1'
const QUIZ = '/plugins/daily_tasks/answers-challenge/answers-challenge'
const INVITATION = '/plugins/invite_new/invite-detail/invite-detail'
const PACKETS = '/plugins/fission/log/log'
const WALL = '/plugins/fission/index/index'
const CHECK_IN = '/plugins/check_in/index/index'
const TASKS = '/plugins/daily_tasks/index'
const LEVEL = '/pages/member/index/index'
const COLLECTION = '/plugins/blind_box/collection/collection'
const BAG = '/plugins/blind_box/bag/bag?type=XH'
const SERIES_DESK = '/pages/app_admin/lottery-manage/manage/index'

const system = (text: string, to: Omit<Letter, 'board' | 'text'>): Letter => ({ board: boards.system, text, ...to })
const activity = (text: string, to: Omit<Letter, 'board' | 'text'>): Letter => ({ board: boards.activity, text, ...to })

/** Writes to people about what becomes of their things. */
export function writeToPeople(world: World): void {
  const { accounts, agenda, books, coupons, goods, lottery, messages, now, trades } = world

  writeToBuyers(world)

  trades.onChange((trade) => {
    const { state, from, to, points } = trade
    // `linkNow` is a function, so it reads `trade.state` when it is called: a letter about an open
    // trade can lead to the finished ones once the trade is done. The `state` taken out above
    // stays that of this change.
    const open = { lead: leads.page, linkNow: () => `${TRADES}?status=${tradeStates[trade.state]}` }
    // The receiver hears of the request, the sender of its completion; any other state writes
    // nothing.
    if (state === 'open') messages.send(to, system(`您收到一笔${points}积分的交易请求，请在两小时内处理`, open))
    if (state === 'done') messages.send(from, system(`您发起的${points}积分交易已完成`, open))
  })

  books.onEntry((entry) => {
    if (!hasLetter(entry)) return
    const { person, purse, amount, title } = entry
    if (purse === 'points') messages.send(person, system(`${title}，${amount}积分已到账`, { lead: leads.points }))
    // Beans are held in hundredths: an amount of 250 reads as 2.5.
    if (purse === 'beans') messages.send(person, system(`${title}，${amount / 100}岚豆已到账`, { lead: leads.beans }))
    if (purse === 'cash') messages.send(person, system(`${title}，${inYuan(amount)}元已退回余额`, { lead: leads.orders }))
  })

  world.applications.onDecided(({ type, person, state, remark }) => {
    // A remark is added only to a rejection, and only if there is one, so that no colon is left
    // hanging.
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
  world.memberCards.onWon((person, { id, name }) => {
    const link = linkTo(CARD_DRAW, { param: JSON.stringify({ card_id: id }) })
    messages.send(person, activity(`恭喜您在${name}抽奖中中奖，三天内可按标价购买`, { lead: leads.page, link }))
  })
  world.invitations.onKept((friend, { id: invite_id, name, newcomer }) => {
    const text = `恭喜您获得“${name}”新人礼，奖励已到账：${rewardsInWords(world, [newcomer])}`
    messages.send(friend, activity(text, { lead: leads.page, link: linkTo(INVITATION, { invite_id }) }))
  })
  world.nurture.onGrown((person, { name, rewards }) => {
    const text = `您的幸运树${name}了，奖励已到账：${rewardsInWords(world, rewards)}`
    messages.send(person, activity(text, { lead: leads.page, link: TREE }))
  })
  world.redPackets.onEnding(({ person, wall, piece, until }) => {
    const text = `您在${wall.campaign.name}获得的${piece?.goods.name}还未兑换，请在${localMinute(until)}前兑换，逾期失效`
    messages.send(person, activity(text, { lead: leads.page, link: PACKETS }))
  })

  /** What people have reached in a season and not fetched ends with it. */
  function tellOfLastDay(season: Readonly<Season>, name: string, link: string, unclaimed: (person: Account) => number): void {
    // Counting waits until the last day, so it covers accounts that joined after this was set up
    // and leaves out what has been fetched meanwhile.
    onLastDay(agenda, season, () => {
      for (const person of accounts.all) {
        const count = unclaimed(person)
        const text = `您有${count}份${name}奖励还未领取，请在${localMinute(season.to)}前领取，逾期失效`
        // Zero means nothing was reached or everything was fetched, and then no letter is due.
        if (count) messages.send(person, activity(text, { lead: leads.page, link }))
      }
    })
  }
  const wall = world.redPackets.campaign(1)
  const board = world.tasks.board(boardIds.season)
  tellOfLastDay(world.checkIn.season, '签到', CHECK_IN, world.checkIn.unclaimed)
  tellOfLastDay(wall, wall.name, linkTo(WALL, { activity_id: wall.id }), (person) => world.redPackets.unopened(person, wall))
  // A board may come without a season; it then has no last day to warn of.
  if (board.season) tellOfLastDay(board.season, board.name, TASKS, (person) => world.tasks.unclaimed(person, board))
  world.checkIn.onAtRisk((person, count) => {
    const text = `您有${count}份连续签到奖励还未领取，断签后失效，请尽快领取`
    messages.send(person, activity(text, { lead: leads.page, link: CHECK_IN }))
  })

  world.rollRooms.onWon(({ id, title }, person, prize) => {
    // Goods have to be looked for in the bag, while other prizes are credited, so the ending of
    // the sentence differs.
    const arrived = prize.kind === 'goods' ? '已放入赏袋' : '已到账'
    const text = `恭喜您在福利时刻“${title}”中奖，${rewardName(world, prize)}${arrived}`
    messages.send(person, activity(text, { lead: leads.rollRoom, about: id }))
  })

  // Finds the letter that a new coupon is to join. Both kinds stand on the same board and are told
  // apart by their lead alone.
  const letterOfCoupons = (person: Account, lead: 4 | 7) =>
    messages.of(person, boards.system).find((message) => message.lead === lead)
  const soonOver = (all: HeldCoupon[]) => ({ text: `您有${all.length}张优惠券即将过期，请尽快使用`, coupons: all })

  /** One letter tells of all coupons that end soon, another one of those that have ended since it was read. */
  function tellOfEnd({ id, owner }: HeldCoupon, lead: 4 | 7): void {
    const person = accounts.byId(owner)
    // Looks the coupon up again in its owner's wallet. One that is gone from there or belongs to
    // an order was used or given away, and needs no letter.
    const coupon = coupons.of(owner).find((held) => held.id === id && !held.order)
    if (!person || !coupon) return
    const known = letterOfCoupons(person, lead)
    const isEnding = lead === leads.endingCoupons
    // Which coupons of the earlier letter stay in the new one. Those ending soon stay while the
    // owner has them and can use them, read or not. Ended ones stay only while the letter is
    // unread: one unread and two more make three, but after reading the next one counts as one.
    const isNews = (held: HeldCoupon) => (isEnding ? held.owner === owner && coupons.isUsable(held) : !known?.isRead)
    const all = [...(known?.coupons ?? []).filter(isNews), coupon]
    const letter = isEnding ? soonOver(all) : { text: `您有${all.length}张优惠券已过期`, coupons: all }
    // Renewing makes the letter unread again, so a coupon added to a letter already read is still
    // noticed.
    messages.renew(person, { board: boards.system, lead, ...letter })
  }
  /** What has ended, or was used, doesn't end soon any more. */
  function forgetEnd({ owner }: HeldCoupon): void {
    const person = accounts.byId(owner)
    const known = person && letterOfCoupons(person, leads.endingCoupons)
    if (!known) return
    const left = (known.coupons ?? []).filter((held) => held.owner === owner && coupons.isUsable(held))
    // With no coupon left the letter is withdrawn by passing undefined; otherwise its count is
    // brought up to date.
    messages.correct(person, known, left.length ? soonOver(left) : undefined)
  }
  function watchEnd(coupon: HeldCoupon): void {
    const { end, kind } = coupon
    // A negative number of days means that there is no end to watch.
    if (kind.days < 0) return
    // `end` is the date as it was when watching began. If the coupon has been extended since, this
    // warning is dropped, and the entry below sets up a new one.
    agenda.at(end - DAY, () => void (coupon.end === end && tellOfEnd(coupon, leads.endingCoupons)))
    // Extending a coupon touches no entry of the agenda. With an end on day 10 moved to day 15,
    // the entry of day 10 notices the difference and watches again, for days 14 and 15.
    agenda.at(end, () => {
      // It may last longer by now.
      if (coupon.end !== end) return watchEnd(coupon)
      // Comes first and runs for used coupons too: the warning must lose this coupon even if
      // `tellOfEnd` then finds nothing to report.
      forgetEnd(coupon)
      tellOfEnd(coupon, leads.endedCoupons)
    })
  }
  coupons.onGiven(watchEnd)

  lottery.props.onGiven((card) => {
    const { owner, end, kind } = card
    // Cards without a number of days are not watched.
    if (!kind.days) return
    agenda.at(end - DAY, () => {
      const person = accounts.byId(owner)
      // Checked a day before the end rather than when the card is given, because it may be played
      // at any time in between.
      if (!person || card.usedFor) return
      const text = `您的${kind.name}即将过期，请在${localMinute(end)}前抽赏时使用`
      messages.send(person, system(text, { lead: leads.page, link: DRAW_HOME }))
    })
  })

  lottery.turns.onTurn(({ person, box: { id, series }, until }) => {
    // The seconds are worked out once, when the letter is written, and don't count down in it.
    const text = `${series.name}第${id}箱轮到您抽赏啦！请在${(until - now()) / SECOND}秒内抽赏，过时视为放弃`
    messages.send(
      person,
      system(text, { lead: leads.page, link: seriesAddress({ id: series.id, playId: pagePlay(series), boxId: id }) }),
    )
  })

  lottery.collections.onCompleted((person, { series: { id: series_id, name }, collection, prize }) => {
    // A collection without a prize of its own pays with a coupon; `reward` then holds the number
    // of the coupon's kind.
    const reward = prize?.name ?? coupons.kind(Number(collection.reward)).name
    const text = `恭喜您集齐${name}的${collection.tiers.map(tierName).join('、')}，奖励已到账：${reward}`
    messages.send(person, activity(text, { lead: leads.page, link: linkTo(COLLECTION, { series_id }) }))
  })

  lottery.orders.onOpened(({ account, series, count }) => {
    const text = `您预购的${series.name}有${count}抽已为您开启，赏品已放入赏袋`
    messages.send(account, system(text, { lead: leads.page, link: BAG }))
  })

  lottery.calendar.onOpen((series) => {
    const { id: about, name } = series
    // The same list of reminders serves the opening here and the cancellation below, so people
    // hear of either without asking twice.
    for (const person of world.reminders.take(series))
      messages.send(person, activity(`您预约的${name}开售了`, { lead: leads.series, about, playId: pagePlay(series) }))
  })

  // The outer function only receives the series; people are looked up and written to when the
  // function it returns is called.
  world.endings.keep('series', (series) => () => {
    for (const person of world.reminders.take(series))
      messages.send(person, activity(`您预约的${series.name}已取消开售`, { lead: leads.page, link: DRAW_HOME }))
  })

  lottery.calendar.onFailure(({ series: { name }, boxes }, reason) => {
    // A `Refusal` carries words fit for an administrator. Anything else is unexpected: its details
    // go to the console, and the letter just says that the system is busy.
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
      const item = goods.byId(goodsId)
      // An item that has vanished or left the shelves since the reminder was set will not go on
      // sale, so the reminder lapses silently.
      if (!person || !item || isOffShelf(item, now())) return
      messages.send(person, activity(`您关注的${item.name}还有5分钟开售`, { lead: leads.page, link: goodsPage(goodsId) }))
    }),
  )
}
