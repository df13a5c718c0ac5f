import { linkTo } from '../../kit/query'
import { localDateTime, readDate } from '../dates'
import { is } from '../flags'

/** A series as the lists of the app show it. */
export interface BoxSeries {
  id: number | string
  name: string
  play_id: number | string
  pic_url_1: string
  /** The one on its own page. */
  pic_url_2: string
  price: number | string
  old_price: number | string
  /** "0": in money, "1": in points. */
  pay_currency: number | string
  /** One of `saleStates`. */
  status: number | string
  /** The box that a tap opens. */
  addNewBoxId: number | string
  /** "2026-12-31 20:00:00": when an announced series goes on sale. */
  fore_time: string
  is_close: number | string
  /** Seconds until it goes off the shelf. */
  end_timestamp: number | string
  open_auto_lottery: number | string
  open_auto_lottery_time: string
  /** Badge pictures: right corner, and a list with commas for the left one. */
  pic_url_3: string
  pic_url_4: string
  addNew: number | string
  round_sort_remain?: number | string
  round_sort_total?: number | string
  remark: string
  /** Boxes left, and all of them. */
  remain: number | string
  boxes_num: number | string
  open_blind_mode: number | string
  is_bigger: number | string
  /** All draws so far. */
  box_count: number | string | undefined
  /** 1: it is sold in a mini program, there under `jump_series_id`. */
  is_open_jump: number | string
  jump_series_id?: number | string
}

/** What one draw costs, in words; the yuan sign is that of the page. */
export const drawPrice = (
  { price, pay_currency }: { price: BoxSeries['price']; pay_currency?: BoxSeries['pay_currency'] },
  yuan = '￥',
): string => (is(pay_currency) ? `${Number(price)}积分` : `${yuan}${price}`)

/** How a series stands in its `status`. */
export const saleStates = { onSale: 1, preSale: 2, soldOut: 3, announced: 4 } as const

/** How a series is drawn. */
export const plays = {
  classic: 1,
  queue: 3,
  multiplied: 5,
  infinite: 10,
  capsules: 11,
  places: 12,
  flipCards: 13,
  cardPacks: 14,
  goodsPacks: 15,
} as const

/** The mall's badge picture of a play type. */
const badges = new Map([
  ['1', 'yifanshang'],
  ['2', 'shuangsuiji'],
  ['3', 'vexobanshang'],
  ['4', 'jifenshang'],
  ['5', 'dansuiji'],
  ['6', 'sansuiji'],
  ['7', 'feiqiu'],
  ['8', 'suijibaotao'],
  ['9', 'suijifeiqiu'],
  ['10', 'infinite'],
  ['11', 'gashapon'],
  ['12', 'dong'],
  ['13', 'fanfanle'],
])

export const playBadge = (playId: BoxSeries['play_id']): string => badges.get(playId as string) ?? ''

/** "03-05 09:07" for an announced series; nothing while the moment is open. */
export function saleStart(foreTime: string | undefined): string {
  const time = readDate(foreTime)
  return time ? localDateTime(time).slice(5, 16) : ''
}

/** Where the boxes of all series are. */
export const DRAW_HOME = '/pages/index/index'

export const drawPages = {
  box: '/plugins/blind_box/lottery/lottery',
  infinite: '/plugins/blind_box/lottery/lottery-wuxian',
  cards: '/plugins/blind_box/disassemble-cards/disassemble-cards',
}

/** The draw page that a play type is drawn on. */
export function drawPageOf(playId: number | string): string {
  if (Number(playId) === plays.infinite) return drawPages.infinite
  return isCardPack(playId) ? drawPages.cards : drawPages.box
}

export const isCardPack = (playId: number | string): boolean =>
  [plays.cardPacks, plays.goodsPacks].some((play) => play === Number(playId))

/** The draw page of a series, with or without one of its boxes. */
export const seriesAddress = (series: { id: number | string; playId: number | string; boxId?: number | string }): string =>
  linkTo(drawPageOf(series.playId), { box_id: series.boxId ?? '', series_id: series.id })
