import { localDateTime } from '../../src/domain/dates'
import { inYuan } from '../../src/domain/money/money'
import type { Movement, MovementDetail } from '../../src/domain/money/purse'
import type { Entry, PurseName } from '../world/books'

export const directions = { in: 1, out: 2 } as const

/** Points are whole, everything else has two decimals. */
export const inPurse = (purse: PurseName, amount: number): number | string => (purse === 'points' ? amount : inYuan(amount))

/** A movement as every book tells it; each names the amount in its own way. */
export const movement = ({ id, at, title, with: other, amount, purse }: Entry) => ({
  record: {
    id,
    desc: title + (other?.nickname ?? ''),
    created_at: localDateTime(at),
    type: amount > 0 ? directions.in : directions.out,
  },
  moved: inPurse(purse, Math.abs(amount)),
})

/** Where a movement came from. */
export const origin = ({ order = '', refund = '', draw }: Entry): Omit<MovementDetail, keyof Movement> => ({
  order_no: order,
  order_refund_no: refund,
  series_info: draw ? { series_id: draw.seriesId, play_id: draw.playId, box_id: draw.boxId } : '',
})
