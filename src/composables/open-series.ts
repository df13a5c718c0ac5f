import { inform, RED } from '@/core/dialogs'
import { drawPageOf } from '@/domain/series'
import { phone } from '@/kit'
import { askBox, type BoxAhead } from './draw/ask-box'

const WIDEST_PHONE = 500

/** Draws are for phones; on anything else the person is told so. */
export function mayDraw(): boolean {
  const { platform, screenWidth } = phone.device.systemInfo()
  if (['ios', 'android'].includes(platform) && screenWidth <= WIDEST_PHONE) return true
  void inform('请您切换手机端使用', { confirmText: '收到', confirmColor: RED })
  return false
}

export interface SeriesChoice {
  id: number | string
  playId: number | string
  /** One of its boxes; without it the draw page chooses. */
  boxId?: number | string
  /** The draw page, where the play type alone doesn't decide. */
  page?: string
}

/** Opens the draw page of a series. */
export function openSeries({ id, playId, boxId = '', page = drawPageOf(playId) }: SeriesChoice): void {
  if (!mayDraw()) return
  const boxAhead = askBox(id, boxId)
  boxAhead.catch(() => {})
  void phone.pages.open(page, { series_id: id, box_id: boxId }, { boxAhead } satisfies BoxAhead)
}
