import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import type { ApiResponse } from '@/domain/api-response'
import type { BlindBox } from '@/domain/draws/draw'
import { appIdentity } from '@/siteinfo'

interface Asking {
  /** Nobody has opened it yet. */
  peek?: boolean
  /** The box as it was: only its news come then. */
  known?: BlindBox
}

/** Asks for a box of a series; without one the servers choose. */
export function askBox(series_id: number | string, box_id: number | string, { peek, known }: Asking = {}) {
  const seen = known && { filling: known.filling, taken: known.taken }
  const data = { series_id, box_id, appid: appIdentity.wechatAppId, ...seen }
  return request({ url: api.blind_box.boxes, data, peek })
}

/** What the list that leads to a series has shown of it: the draw page begins with that. */
export interface KnownSeries {
  name?: string
  picture?: string
  playId?: number | string
  /** Its big prize grows: the page has a ladder in place of the picture. */
  isBigger?: boolean
}

/** What a draw page gets in memory: its box is on the way before the page is built. */
export interface BoxAhead {
  boxAhead: Promise<ApiResponse>
  known?: KnownSeries
  /** It was asked for while the finger still rested on the series: the visit itself is yet to be told. */
  isPeek: boolean
}
