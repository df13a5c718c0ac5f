import { DAY, momentOf, readDate } from '../dates'

/** How a card that somebody owns stands, by the numbers of the servers. */
export const cardStates = { waiting: 1, inForce: 2, over: 3, ahead: 4 } as const
export type CardState = (typeof cardStates)[keyof typeof cardStates]

/** In the order of the tabs. */
export const cardTabs = [
  { id: cardStates.inForce, name: '生效中' },
  { id: cardStates.ahead, name: '待生效' },
  { id: cardStates.waiting, name: '待激活' },
  { id: cardStates.over, name: '已失效' },
]

/** A card that somebody owns. */
export interface MemberCard {
  id: number | string
  code: string
  name: string
  image: string
  /** When it begins; of one that waits, when it would if it were activated now. */
  efficacy_at: string
  lose_efficacy_at: string
}

/** What a card brings every day. */
export interface CardAward {
  type: number | string
  name: string
}

/** The same card with what it brings today. */
export interface MemberCardDetail extends MemberCard {
  /** The card on sale that it was bought as. */
  card_id: number | string
  /** 1: nothing has to be claimed. */
  is_auto_send: number | string
  is_get: boolean | number
  award_json: CardAward[]
  detail_image: string
}

/** A card on sale. Some are sold only to those who win a draw. */
export interface MemberCardOffer {
  id: number | string
  name: string
  image: string
  price: number | string
  is_card_lottery: boolean
  /** The code with which the person takes part; empty while they don't. */
  isJoin: number | string
  joinNum: number | string
  is_draw: boolean | number
  /** When the winners are drawn. */
  end_time: string
}

/** News about a card, or a draw that the person took part in. */
export interface CardMessage {
  id: number | string
  card_id: number | string
  type: number | string
  created_at: string
  image: string
  name: string
  price: number | string
}

/** Whole days until a card ends; 0 once it has. */
export const daysLeft = (end: string | undefined, now: number): number => Math.max(0, Math.floor((readDate(end) - now) / DAY))

/** The icons of the rewards, by their type; a goods has the last one. */
const awardIcons: Record<string, string> = { 1: 'points', 2: 'wallet', 3: 'coupon', 5: 'mine' }
export const awardIcon = ({ type }: CardAward): string => awardIcons[String(type)] ?? 'card'

/** A moment of this year is told without the year. */
export const newsTime = (at: string, now: number): string =>
  momentOf(readDate(at)).year === momentOf(now).year ? at.slice(5) : at

/** The types of news whose card lies in the person's own bag by now. */
const ownedNews = [3, 5, 6, 7]
export const isAboutOwnCard = ({ type }: Pick<CardMessage, 'type'>): boolean => ownedNews.includes(Number(type))

export const newsTitles: Record<string, string> = {
  1: '抽奖报名成功，请留意开奖时间',
  2: '恭喜中奖！您已获得购卡资格',
  3: '购买成功，会员卡已放入卡包，快去激活吧',
  4: '很遗憾，本次抽奖未中奖',
  5: '系统赠送您一张会员卡',
  6: '好友送您一张会员卡',
  7: '活动奖励的会员卡已到账',
}
