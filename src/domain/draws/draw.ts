import type { Value } from '../answers'
import type { BoxLock } from './queue'

/** So many draws of a series, as they are priced. */
export interface DrawChoice {
  series_id: Value
  play_id: Value
  /** 1: draws to open later, 2: draws opened at once. */
  type: 1 | 2
  num: number
  /** What each is worth, and costs. */
  times?: number
  user_coupon_id: Value
  /** 1: points pay as far as they go. */
  use_pulse: number
}

/** The same as they are ordered. */
export interface DrawOrderForm extends DrawChoice {
  box_id: Value
  /** The box as the person has seen it; none for draws to open later. */
  filling?: number
  pay_type: string
  /** The points that the person was shown. */
  userBalance: number
  prop_id?: Value
  /** The chosen places of the box. */
  sort_arr?: number[]
}

/** One prize of a box, as the draw pages show it. */
export interface PrizeTier extends ShownPrize {
  goods_id: number
}

/** What is shown of a prize, whether it is still to be won or was just drawn. */
export interface ShownPrize {
  /** The tier: SP, A, B, First, Last ... */
  kinds: string
  kinds_name: string
  name: string
  cover_pic: string
  costPrice?: number | string
  costPriceDesc?: string
  /** Pieces left, and pieces the box started with; nothing for what never runs out. */
  total?: number
  sum?: number
  num?: number
  /** "3.25%", or "附赠" for a prize that comes on top. */
  refresh_probability?: string
  price?: number | string
  /** Of the series it belongs to, whose play decides how it is shown. */
  play_id?: number | string
  /** Among all pieces of the box, for draws that can be checked. */
  lottery_min_no?: number
  lottery_max_no?: number
  /** When it can be sent out, and that it can by now. */
  sell_begin_time?: string
  can_delivery?: number | string
  /** 1: of the win pool, 3: of the lose pool. */
  pk?: number
  isPk?: boolean
  is_times?: number
  /** A guaranteed prize with its counters. */
  safty?: boolean
  chou?: number
  /** So many draws are missing to it. */
  yu?: number
  has_one?: boolean | number
  /** An empty-car entry and what is missing to it. */
  empty?: boolean
  gua_num?: number
  emptyRemain?: number
  /** In a collection: its price in shops, and whether the person has it. */
  cost_price?: number | string
  is_has?: number | boolean
  boxShadow?: string
}

/** A box with what is left in it. */
export interface BlindBox {
  box_id: number
  bind_kinds: PrizeTier[]
  cardRemain: number
  /** What of it can be bought: others have paid for the rest in advance. */
  sale_remain: number
  total: number
  /** 1 while only the person whose turn it is may draw. */
  need_queue: number | ''
  can_buy_all: number | string
  buy_all_limit: number
  pay_count_total: number
  pay_count_need: number
  /** Another number each time that it was filled, and the pieces taken since. What is older changes nothing. */
  filling: number
  taken: number
}

/** A box among others, with the pieces left and filled in of each tier. */
export interface BoxSummary extends Pick<BlindBox, 'box_id' | 'cardRemain'> {
  bind_kinds: { kinds: string; total: number; sum: number }[]
}

/** The series behind a draw page. */
export interface DrawSeries {
  id: number
  name: string
  price: number | string
  pic_url_2: string
  play_id: number | string
  /** One of `saleStates`. */
  status: number
  is_close: number
  /** Seconds until it goes off the shelf. */
  end_timestamp: number
  pay_currency: number | string
  buy_description: string
  ios_buy_description: string
  activity_type: number
  activity_setting: unknown
  remark: string
  /** "每天 12:00-14:00开抽", while it is closed. */
  opening_hours?: string
  /** Seconds until its hours begin or end; 0 where it has none. */
  hours_change: number
  /** Packs: how many prizes are in one, how many are sold at once, and what they say of themselves. */
  single_package?: number
  all_package?: number
  detail?: string
}

/** The multipliers that a series offers. */
export interface TimesSetting {
  s_open_times: number | string
  /** 1: one of a list; 0: any whole number up to `max_time`. */
  time_type: number | string
  time_data: (string | number)[]
  max_time: number
}

/** What a draw brought. */
export interface DrawnPrize {
  kinds: string
  kinds_name: string
  name: string
  cover_pic: string
  num: number
  can_delivery: string
  sell_begin_time: string
  is_time: number
  pk?: number
  boxShadow?: string
}

/** What an order has brought. */
export interface DrawnOrder {
  pay_id: number | string
  num: number | string
  lottery_kinds: DrawnPrize[]
  /** What the card did that was played with it. */
  prop_msg: string
}

export interface DrawResult {
  msg: string
  prizes: DrawnPrize[]
  /** How many draws there were. */
  count: number
  happyKill: boolean | unknown[]
  /** The payment it came of, as the live channel names it. */
  pay_id?: number | string
}

export interface PaymentMethod {
  key: string
  name: string
  icon: string
  isChoose?: boolean
}

/** A count of draws, or everything that is left. */
export type DrawCount = number | 'all'

/** What the servers tell of a box; the parts of a page read the fields they are about. */
export interface BoxAnswer {
  series_data: DrawSeries
  currentBoxesData: BlindBox
  boxNum: number
  gua_list: PrizeTier[]
  max_gua_num: number
  gua_yu: unknown
  empty_list: PrizeTier[]
  user_empty_info: { chou: number | string } | ''
  user_id: number | string
  user_avatar: string
  mall_id: number
  times_setting: TimesSetting
  btnNumChecked: (number | string)[]
  open_once_more: number
  openPray: number | string
  prayNum?: number
  lock_box_data: BoxLock
  /** PK mode. */
  open_win_loss: number
  /** Whether codes are redeemed, prizes collected and draws bought in advance here. */
  redeemCode: number
  jj_open: number
  open_preorder: number
  openBgm: number
  voiceUrl: string
  /** The prize grows with every draw, and everybody may have a part in it. */
  open_bigger: number
  open_bigger_party: number
  /** People choose their places themselves. */
  open_blind_mode: number
  /** 2: everybody can check how the prizes were drawn. */
  lottery_function: number
  /** HTML: what is told once when the series opens. */
  windowContent: string
  pond_data: { is_show_pond: number; pond_pay_count: number; pond_activity_id: number }
}

/** The name of a prize where its series stands above: without the character that both are named after. */
export function nameWithin(series: string, prize = ''): string {
  const hero = ` ${series.split(' ', 1)[0]}`
  return hero.length > 1 && prize.length > hero.length && prize.endsWith(hero) ? prize.slice(0, -hero.length) : prize
}
