/*
 * Decides by which HTTP methods an endpoint is asked, from two tables of names: one for POST
 * alone, one for GET and POST together. A name in neither table falls to GET, so a new endpoint
 * that is posted to has to be entered here. The tables are read twice, by `methodsOf` at run time
 * and by `MethodOf` in the compiler. Both look at the table of two methods first, and that order
 * has to stay the same for their answers to agree.
 */
import type { EndpointName, Group, Key } from './endpoints'

/**
 * Each key is checked against its own group, so through `satisfies` a name that the group doesn't
 * have fails to compile. The `as const` on the tables keeps the literal names, which a plain
 * annotation with this type would lose.
 */
export type Keys = { [G in Group]?: readonly Key<G>[] }

/** What the app sends by POST: whatever is saved so, and what asks with more than an address should hold. */
// prettier-ignore
const posted = {
  app_admin: [
    'all_num', 'all_num_ykL', 'bind_kinds', 'cash_apply', 'cash_save', 'cat_destroy', 'close_finance', 'delete_all_boxes',
    'goods_destroy', 'goods_switch', 'index', 'load_boxes', 'load_boxes_fore', 'order_cancel', 'order_refund', 'review_switch', 'series_del', 'table',
    'user_recharge',
  ],
  app_api: [
    'apple_app_login', 'bind_open_id', 'change_pwd', 'code_login', 'quick_login',
    'related_accounts', 'send_code', 'username_login', 'wx_app_login',
  ],
  blind_box: [
    'advance_exchange', 'anchor_submit', 'bag_lock', 'boxes_range_data', 'collect_box', 'collect_box_no',
    'collect_status', 'complete_order', 'compose_config', 'express_info', 'get_ali_auth',
    'get_ali_code', 'get_delivery_detail', 'get_prop_timing', 'identity_card_insert', 'infinite_series', 'join_queue',
    'lottery_result', 'out_original_queue', 'out_queue', 'pay_data_wx', 'queue_status', 'review',
    'shareImg', 'start_compose', 'start_lock_box', 'stop_lock_box', 'subscribe_state',
    'subscribe_state_cancel', 'use_prop', 'user_coupon',
  ],
  card: ['confirmOrder', 'createHuifuAccount'],
  check_in: ['bind_sign', 'get_supple_sign', 'supple_sign'],
  exchange: ['exchange_preview', 'exchange_submit'],
  fission: ['order_preview', 'order_submit', 'unite'],
  index: ['checkIdentityCard'],
  integral_mall: ['buy_balance', 'order', 'order_preview', 'order_submit'],
  invite_new: ['invite_data', 'invite_detail', 'invite_poster', 'invite_profit_data'],
  jd: [
    'Jd_send_out_order_merge', 'after_sales_lunch', 'avdance_stuff_v2', 'balance_pay', 'cancel_after_sales',
    'cancelle_order', 'car_edit', 'card_car_add', 'change_area', 'clean_footprint', 'clear_search',
    'jd_express', 'receipt', 'save_advance', 'send_out_order', 'user_coupon_jd',
  ],
  market: ['card_coupon_place'],
  mch: ['mch_cat_destroy', 'order_preview', 'order_submit'],
  newHome: ['createOrder', 'result', 'tmallTrail'],
  new_integral: [
    'doExchange', 'exchange', 'exchangeCoupon', 'message_read', 'qaActivity_finalSubmit',
    'qaActivity_start', 'qaActivity_submit', 'readAll', 'receive', 'share_coupon', 'switchAccount',
  ],
  new_recharge: ['get_jump_info'],
  order: [
    'check_chance', 'city_map', 'create_order', 'delivery', 'get_result', 'open_box', 'package', 'pay',
    'refund', 'refund_cancel', 'refund_express', 'trail', 'usable_coupon_list',
  ],
  panicBuying: ['order_submit'],
  passport: ['login', 'logout'],
  phone: ['binding'],
  question: [
    'drawLottery', 'infiniteBoxType', 'monthlyActivation', 'monthlyAutoSend', 'monthlyClaimBenefits',
    'monthlyOrderCreate', 'submit', 'update_hash_key',
  ],
  pond: ['order_preview', 'order_submit'],
  roll: ['join'],
  set_up: ['avatar', 'log_off', 'nickname'],
  task: ['daily_get_task', 'daily_get_task_all', 'daily_task_list'],
  upload: ['file'],
  user: ['address_default', 'address_destroy', 'apply', 'edit_info', 'use_frame'],
  vexo_shopping_market: [
    'add', 'change', 'collected_add', 'create', 'footprint_clear', 'order_result', 're_create', 'received',
    'refund_apply', 'refund_cancel', 'refund_express', 'refund_trail', 'repay_trail', 'rmAll', 'rmOne',
    'trail',
  ],
} as const satisfies Keys

/** What is read by GET and saved by POST, or asked so where an address is too short for what is asked. */
// prettier-ignore
const both = {
  app_admin: [
    'cat_edit', 'comment_edit', 'goods_edit', 'load_boxes_data', 'open_time_edit', 'order_address', 'order_send', 'review_detail',
    'pay_type_setting_edit', 'payment_code_edit', 'series_edit', 'setting_edit',
  ],
  blind_box: ['pack_order'],
  fission: ['activity'],
  mch: ['mch_cat_edit'],
  order: ['appraise', 'cancel', 'clerk_qr_code'],
  user: ['address'],
} as const satisfies Keys

/**
 * Joins group and key into a union of full names, such as "card.confirmOrder". The mapped type
 * builds the names group by group, and indexing it by its own keys gathers them into one union.
 */
type NamesIn<Table extends Keys> = {
  [G in keyof Table & string]: Table[G] extends readonly string[] ? `${G}.${Table[G][number]}` : never
}[keyof Table & string]

/**
 * `MethodOf` gives this whole union only for names in `both`: "user.address" may go either way,
 * "user.apply" is POST. A name typed as a plain string matches neither table and comes out as GET.
 */
export type Method = 'GET' | 'POST'

/** The same for the compiler: a request by another one is none. */
export type MethodOf<Name extends string> =
  Name extends NamesIn<typeof both> ? Method : Name extends NamesIn<typeof posted> ? 'POST' : 'GET'

/** Whether an endpoint is one of these. */
export const stands = (keys: Keys, name: string) => {
  // The name has to be group and key with one dot between: "order.cancel" is looked up as "cancel"
  // in the list of `order`. A group that the table lacks counts as not found instead of throwing.
  const [group, key] = name.split('.')
  return (keys as Record<string, readonly string[]>)[group]?.includes(key) ?? false
}

/** The methods by which the app asks an endpoint; every other one is refused. All that isn't named here is asked by GET. */
export function methodsOf(name: EndpointName): readonly string[] {
  // This comes before the look at `posted`, so a name entered in both tables would keep its GET.
  if (stands(both, name)) return ['GET', 'POST']
  return stands(posted, name) ? ['POST'] : ['GET']
}
