import type { DataOf } from '../answers'
import type { ApiResponse } from '../api-response'
import type { PushedBox } from './box-news'
import type { PrizeTier } from './draw'
import type { Throne } from './throne'

/** A big prize that somebody has just drawn. */
export interface BigPrize {
  series_id: number | string
  avatar: string
  nickname: string
  time: string
  goods_alias: string
  name: string
  pay_time: number | string
}

/** The counters of prizes that are guaranteed after so many draws. */
export interface GuaranteeNews {
  new_data_gua_data?: PrizeTier[]
  /** Whose draw it was, and how far their own counter is now. */
  new_data_user_id?: number | string
  new_data_max_gua_num?: number | string
  new_data_gua_yu?: unknown
  bd_cz?: unknown
}

interface BoxNumber {
  series_id: number | string
  box_id: number | string
}

export interface LuckyNumber extends BoxNumber {
  pray_num: number | string
}

export interface DuelNews extends BoxNumber, DataOf<'blind_box.win_loss_user_log'> {}

/** What became of somebody's payment. */
export interface PaymentNews {
  /** One of `codes`, or 200 when there are prizes. */
  status?: number
  msg?: string
  pay_id?: number | string
}

type Ladder = Omit<DataOf<'blind_box.bigger'>, 'biggerKinds'>
type Found<Data> = Pick<ApiResponse<Data>, 'code' | 'data'>

/** What comes with a command; `type` says which of it. */
interface LiveCommand extends Partial<LuckyNumber>, Partial<Ladder>, GuaranteeNews, PaymentNews {
  type?: 'dongDongDetail' | 'roundLog' | 'pushRoundLastLast' | 'pkQueue' | 'pray' | 'safety'
  dongDongDetail?: Found<DataOf<'blind_box.dong_dong_record'>>
  round_log?: Found<DataOf<'new_integral.round_log'>>
  pushRoundLastLast?: Found<DataOf<'new_integral.round_lastLast_log'>>
  pkQueue?: Found<DataOf<'new_integral.pk_queue'>>
}

/** What the live channel pushes to those who look at a box: one record may bring several kinds of news. */
export interface LiveRecord extends GuaranteeNews {
  cmd?: 'BOX' | 'lotteryResult'
  data?: LiveCommand
  new_data_box?: PushedBox
  new_data_big_kinds?: BigPrize[]
  new_data_be_current_data?: Throne
  win_loss_user_log?: DuelNews
  /** What came on top of a draw: for whoever `new_data_user_id` names, or each with its owner. */
  pond_arr?: string[]
  xiaoxiao?: { user_id: number; content: string }[]
  /** Who looks at the box. */
  is_avatar?: 1
  avatarList?: string[]
  count?: number
}
