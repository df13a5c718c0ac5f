/** What moved a purse, as all its books tell it. */
export interface Movement {
  id: number
  /** 1 in, 2 out. */
  type: number | string
  desc: string
  created_at: string
}

/** Where a movement came from, too. */
export interface MovementDetail extends Omit<Movement, 'id'> {
  order_no: string
  order_refund_no: string
  /** The draw that it belongs to. */
  series_info: { play_id: number | string; series_id: number | string; box_id: number | string } | ''
}

/** What a point becomes where points are turned into cash, in cents. */
export const CENTS_OF_A_POINT = 14

/** What a 岚豆 is worth among people who trade. */
const POINTS_FOR_A_BEAN = 100
/** Whether an offer brings less than half of what is usual. */
export const isPoorOffer = ({ points, beans }: { points: number; beans: number }): boolean =>
  points < (beans * POINTS_FOR_A_BEAN) / 2

const signs: Record<string, string> = { 1: '+', 2: '-' }

/** "+12.50", "-590"; nothing where it is neither in nor out. */
export function signed(type: number | string, amount: number | string): string {
  const sign = signs[type]
  return sign ? sign + amount : ''
}
