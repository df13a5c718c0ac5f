/*
 * Serves the member cards: the kinds on offer, their draws and news, and the cards a person owns
 * with their daily rewards. Kinds are shown through offer and owned cards through ownedRecord,
 * while rightsOf writes the terms for both. Buying, joining, activating and claiming are passed on
 * to world.memberCards, which keeps the state. Calls that use me need a person, whereas those that
 * read account also answer visitors.
 */
import type { Value } from '../../src/domain/answers'
import { dayStart, localDate, localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import type { CardNews, OwnedCard } from '../world/campaigns/member-cards/index'
import type { CardKind } from '../world/campaigns/member-cards/kinds'
import { refuse } from '../world/refusal'
import type { Reward } from '../world/rewards'

/**
 * From a card's length in days to the app's number for it. A kind with another length would need
 * an entry here, or monthlyList could never show it.
 */
const types = { 7: 1, 30: 2 } as const
/** What the rewards of a day are to the app, which has an icon for each. */
const awardTypes: Partial<Record<Reward['kind'], number>> = { points: 1, beans: 2, cash: 2, coupon: 3 }
const OTHER_AWARD = 4

/** What the lists of draws ask for: those that wait, that were won, and that were lost. */
const outcomes = { won: 1, lost: 2, waiting: 5 } as const

/**
 * Conditions that don't hold leave false in the list, which the filter removes before joining. The
 * line about stock appears only for kinds that have some and aren't given out by a draw.
 */
const rightsOf = ({ days, awards, isSent, stock, draw }: CardKind): string =>
  [
    `<p>持卡期间，每天可领取：${awards.map(({ name }) => name).join('、')}。</p>`,
    `<p>商城带有 S-VIP 标记的商品，持卡期间享受会员卡折扣。</p>`,
    `<p>${isSent ? '每日权益打开应用即自动到账。' : '每日权益需手动领取，当天未领取会失效。'}</p>`,
    `<p>激活当天起 ${days} 天内有效；同款会员卡生效期间再次激活，将在其到期后接续生效。</p>`,
    stock > 0 && !draw && '<p>库存每月1日恢复。</p>',
  ]
    .filter(Boolean)
    .join('')

/**
 * For a person who has entered the draw, isJoin carries the code of the entry, and otherwise an
 * empty text. is_card_lottery tells that there is a draw at all, is_draw that its winners are
 * known.
 */
const offer = ({ world, account }: Call, kind: CardKind) => ({
  id: kind.id,
  name: kind.name,
  image: kind.picture,
  price: inYuan(kind.price),
  is_card_lottery: Boolean(kind.draw),
  isJoin: (account && world.memberCards.entryIn(kind, account)?.code) ?? '',
  joinNum: kind.draw?.entries.length ?? 0,
  is_draw: Boolean(kind.draw?.won),
  end_time: kind.draw ? localDateTime(kind.draw.at) : '',
})

/**
 * A card that hasn't begun has no from, and without a to its end is shown as an empty text.
 */
function ownedRecord({ memberCards }: Call['world'], card: OwnedCard) {
  const { id, code, kind, from, to } = card
  return {
    id,
    code,
    name: kind.name,
    image: kind.picture,
    // Of one that waits: when it would begin.
    efficacy_at: localDateTime(from ?? memberCards.beginOf(card)),
    lose_efficacy_at: to ? localDateTime(to) : '',
  }
}

const newsRecord = ({ id, kind, type, at }: CardNews) => ({
  id,
  card_id: kind.id,
  type,
  created_at: localDateTime(at),
  image: kind.picture,
  name: kind.name,
  price: inYuan(kind.price),
})

/** A person's draws with one outcome; they are told with the time of the draw. */
function drawsOf({ world, me }: Call, wanted: number) {
  const person = me()
  return world.memberCards.kinds.flatMap((kind) => {
    const { draw, id, picture, name, price } = kind
    const entry = world.memberCards.entryIn(kind, person)
    if (!draw || !entry) return []
    // Winners are recognised by identity, so entryIn has to give the very objects that stand in
    // won. Until won is set, the entry counts as waiting (5); afterwards it is either won (1) or
    // lost (2).
    const outcome = !draw.won ? outcomes.waiting : draw.won.includes(entry) ? outcomes.won : outcomes.lost
    if (outcome !== wanted) return []
    return [{ id, card_id: id, type: 0, created_at: localDateTime(draw.at), image: picture, name, price: inYuan(price) }]
  })
}

/** What came of every day since a card began, the latest first. Today counts once its rewards were given. */
function daysOf({ world }: Call, { kind, from = Infinity, to, given }: OwnedCard) {
  // Say a card began on Monday at 15:00, rewards were given that day only, and it is now
  // Wednesday. Monday gets type 1 with the time of giving, Tuesday type 2 with the start of the
  // day, and Wednesday ends the loop as still open. Reversed, Tuesday comes first. A card that
  // hasn't begun takes Infinity as its start, so no day lies before now.
  const today = localDate(world.now())
  const days = []
  for (let day = dayStart(from); day < Math.min(to, world.now()); day = dayStart(day, 1)) {
    const at = given.get(localDate(day))
    if (at === undefined && localDate(day) === today) break
    days.push({ name: kind.awards.map(({ name }) => name), created_at: localDateTime(at ?? day), type: at === undefined ? 2 : 1 })
  }
  return days.reverse()
}

export const memberCards = {
  monthlyList(call: Call<{ limit: Value; page: Value; type: Value }>) {
    const kinds = call.world.memberCards.kinds.filter(({ days }) => types[days] === call.number('type', 1))
    return pageOf(kinds, call.number('page', 1), call.number('limit', 10)).rows.map((kind) => offer(call, kind))
  },
  /** Whoever reads their news has seen it. */
  monthlyMessageList(call: Call<{ limit: Value; page: Value; type: Value }>) {
    const { world, me, number } = call
    const [wanted, page, limit] = [number('type'), number('page', 1), number('limit', 10)]
    // A type other than 0 asks for draws with that outcome, and these leave the news unread.
    if (wanted) return pageOf(drawsOf(call, wanted), page, limit).rows
    const { rows } = pageOf(world.memberCards.newsFor(me()), page, limit)
    // Only the rows of this page are marked, so news on later pages still counts in
    // monthlyMessageCount.
    world.memberCards.markRead(rows)
    return rows.map(newsRecord)
  },
  monthlyMessageCount: ({ world, account }) =>
    account ? world.memberCards.newsFor(account).filter(({ seen }) => !seen).length : 0,

  getCardDetail(call: Call<{ card_id: Value }>) {
    const kind = call.world.memberCards.kindOf(call.number('card_id'))
    const { limit, stock, left, days } = kind
    return {
      ...offer(call, kind),
      type: types[days],
      purchase_limit: limit,
      stock,
      stock_current: left,
      detail_image: rightsOf(kind),
    }
  },
  monthlyOrderCreate(call: Call<{ id: Value; pay_price: Value; send_price: Value }>) {
    const { world, me, cents, number } = call
    // Compares in cents what the app showed with the present price, so nobody orders at a price
    // that has changed meanwhile.
    if (cents('pay_price') !== world.memberCards.kindOf(number('id')).price) refuse('价格已变化，请重新确认')
    return { pay_id: world.memberCards.order(me(), number('id')) }
  },
  // The result of due is dropped by void, so the app gets no data from this call.
  checkMonthlyStock: ({ world, me, text }: Call<{ appid: Value; bank_card_id: Value; id: Value; pay_type: Value }>) =>
    void world.bank.due(me(), text('id')),

  drawLotteryDetail(call: Call<{ card_id: Value; id: Value }>) {
    const { account, number } = call
    // A missing or zero card_id falls back to id.
    const kind = call.world.memberCards.kindOf(number('card_id') || number('id'))
    const { draw } = kind
    // These are called without their object, so they mustn't rely on this. The same holds for of
    // and stateOf in myMonthlyList.
    const { entryIn, hasBought, hasWon } = call.world.memberCards
    const mine = account && entryIn(kind, account)
    // Later fields override those of offer: is_draw becomes 1 or 0, and stock becomes the number
    // of winners if there is a draw. The draw field stays undefined until there are winners.
    return {
      ...offer(call, kind),
      is_draw: draw?.won ? 1 : 0,
      stock: draw?.winners ?? kind.stock,
      avatar: account?.avatar ?? '',
      nickname: account?.nickname ?? '',
      memo: draw?.terms ?? [],
      draw: draw?.won && {
        detail_json: draw.won.map((entry) => ({
          avatar: entry.person.avatar,
          nickname: entry.person.nickname,
          code: entry.code,
          myDraw: entry === mine,
        })),
        my: Boolean(account && hasWon(account, kind)),
        is_buy: Boolean(account && hasBought(account, kind)),
      },
      detail_image: rightsOf(kind),
    }
  },
  drawLottery({ world, me, number }: Call<{ id: Value }>) {
    world.memberCards.join(me(), number('id'))
    return answer({ msg: '报名成功' })
  },

  myMonthlyList({ world, me, number }: Call<{ limit: Value; page: Value; status: Value }>) {
    const { of, stateOf } = world.memberCards
    const cards = of(me()).filter((card) => stateOf(card) === number('status', 2))
    return pageOf(cards, number('page', 1), number('limit', 10)).rows.map((card) => ownedRecord(world, card))
  },
  myMonthlyDetail({ world, me, number }: Call<{ id: Value }>) {
    const card = world.memberCards.own(me(), number('id'))
    const isGiven = world.memberCards.isGiven(card)
    return {
      ...ownedRecord(world, card),
      card_id: card.kind.id,
      is_auto_send: card.kind.isSent ? 1 : 0,
      is_get: isGiven,
      award_json: card.kind.awards.map(({ kind, name }) => ({ type: awardTypes[kind] ?? OTHER_AWARD, name })),
      detail_image: rightsOf(card.kind),
    }
  },
  monthlyActivation({ world, me, number }: Call<{ id: Value }>) {
    world.memberCards.activate(me(), number('id'))
    return answer({ msg: '激活成功' })
  },
  // Goes by the card's code, whereas activation goes by its id.
  monthlyClaimBenefits({ world, me, text }: Call<{ code: Value }>) {
    world.memberCards.claim(me(), text('code'))
    return answer({ msg: '领取成功' })
  },
  // The whole history is built first and then cut into pages.
  getBenefitsList: (call: Call<{ card_id: Value; id: Value; page: Value }>) =>
    pageOf(daysOf(call, call.world.memberCards.own(call.me(), call.number('id'))), call.number('page', 1)).rows,
  // Without an account this does nothing and refuses nothing.
  monthlyAutoSend({ world, account }) {
    if (account) world.memberCards.send(account)
  },
} satisfies Handlers
