import { address } from '../kit/query'

/** A series as the lists of the app show it. */
export interface BoxSeries {
  id: number | string
  name: string
  play_id: number | string
  pic_url_1: string
  price: number | string
  old_price?: number | string
  /** "0": in money, "1": in points. */
  pay_currency?: number | string
  /** 1 on sale, 2 pre-sale, 3 sold out, 4 announced. */
  status?: number | string
  /** The box that a tap opens. */
  addNewBoxId?: number | string
  /** "2026-12-31 20:00:00": when an announced series goes on sale. */
  fore_time?: string
  is_close?: number | string
  /** Seconds until it goes off the shelf. */
  end_timestamp?: number | string
  open_auto_lottery?: number | string
  open_auto_lottery_time?: string
  /** Badge pictures: right corner, and a list with commas for the left one. */
  pic_url_3?: string
  pic_url_4?: string
  addNew?: number | string
  round_sort_remain?: number | string
  round_sort_total?: number | string
  remark?: string
  /** Boxes left, and all of them. */
  remain?: number | string
  boxes_num?: number | string
  open_blind_mode?: number | string
  is_bigger?: number | string
  /** All draws so far. */
  box_count?: number | string
  /** 1: it is sold in a mini program, there under `jump_series_id`. */
  is_open_jump?: number | string
  jump_series_id?: number | string
}

const INFINITE = 10
const CARD_PACKS = [14, 15]

export const drawPages = {
  box: '/plugins/blind_box/lottery/lottery',
  infinite: '/plugins/blind_box/lottery/lottery-wuxian',
  cards: '/plugins/blind_box/disassemble-cards/disassemble-cards',
}

/** The draw page that a play type is drawn on. */
export function drawPageOf(playId: number | string): string {
  if (Number(playId) === INFINITE) return drawPages.infinite
  return isCardPack(playId) ? drawPages.cards : drawPages.box
}

export const isCardPack = (playId: number | string): boolean => CARD_PACKS.includes(Number(playId))

/** The draw page of a series, with or without one of its boxes. */
export const seriesAddress = (series: { id: number | string; playId: number | string; boxId?: number | string }): string =>
  address(drawPageOf(series.playId), { box_id: series.boxId ?? '', series_id: series.id })
