import { address } from '../kit/query'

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
  return CARD_PACKS.includes(Number(playId)) ? drawPages.cards : drawPages.box
}

/** The draw page of a series, with or without one of its boxes. */
export const seriesAddress = (series: { id: number | string; playId: number | string; boxId?: number | string }): string =>
  address(drawPageOf(series.playId), { box_id: series.boxId ?? '', series_id: series.id })
